namespace Nexo;

/// <summary>Receives the links that start the game or are opened while the game runs.</summary>
public static class DeepLinks
{
    /// <summary>The maximum length of a link, in characters. Longer links are rejected.</summary>
    public const int Longest = 2048;

    static DeepLinks() => ProcessState.OnReset(() =>
    {
        Received = null;
        First = null;
    });

    /// <summary>Raised on the main thread for each link that is opened while the game runs.</summary>
    public static event Action<Uri>? Received;

    /// <summary>The link that started the program, or null.</summary>
    public static Uri? First { get; private set; }

    /// <summary>Parses a link to the game, which starts with "https:" or "orchado:". Returns null for any other text.</summary>
    public static Uri? Read(string text)
    {
        if (text.Length > Longest || !Uri.TryCreate(text, UriKind.Absolute, out var link))
        {
            return null;
        }

        var isSupported = link.Scheme is "https" or "orchado" && link.AbsoluteUri.Length <= Longest;
        return isSupported ? link : null;
    }

    /// <summary>Handles a link from the operating system. Called by the host.</summary>
    public static void Receive(Uri link)
    {
        if (!GameLoop.IsPlaying)
        {
            First = link;
            return;
        }

        MainThread.Post(() => Guard.Raise(Received, link));
    }
}
