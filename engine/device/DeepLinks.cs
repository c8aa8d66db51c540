namespace Nexo;

/// <summary>Receives the links that start the game or are opened while the game runs.</summary>
public static class DeepLinks
{
    /// <summary>The maximum length of a link, in characters. Longer links are rejected.</summary>
    public const int MaxLength = 2048;

    static DeepLinks() => StaticState.OnReset(() =>
    {
        Received = null;
        LaunchLink = null;
    });

    /// <summary>Raised on the main thread for each link that is opened while the game runs.</summary>
    public static event Action<Uri>? Received;

    /// <summary>The link that started the program, or null.</summary>
    public static Uri? LaunchLink { get; private set; }

    /// <summary>Parses a link to the game, which starts with "https:" or "orchado:". Returns null for any other text.</summary>
    public static Uri? Parse(string text)
    {
        if (text.Length > MaxLength || !Uri.TryCreate(text, UriKind.Absolute, out var link))
        {
            return null;
        }

        // The link can be longer than the text, because special characters are escaped.
        var isSupported = link.Scheme is "https" or "orchado" && link.AbsoluteUri.Length <= MaxLength;
        return isSupported ? link : null;
    }

    /// <summary>Handles a link from the operating system. Called by the host.</summary>
    public static void HandleLink(Uri link)
    {
        if (!GameLoop.IsPlaying)
        {
            LaunchLink = link;
            return;
        }

        MainThread.Post(() => SafeInvoker.Raise(Received, link));
    }
}
