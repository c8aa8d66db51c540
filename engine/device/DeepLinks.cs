namespace Nexo;

/// <summary>Links that open the game: the one it was started with, and those that come while it runs.</summary>
public static class DeepLinks
{
    /// <summary>A link with more characters is refused.</summary>
    public const int Longest = 2048;

    static DeepLinks() => ProcessState.OnReset(() =>
    {
        Received = null;
        First = null;
    });

    /// <summary>Raised on the main thread for each link that comes while the game runs.</summary>
    public static event Action<Uri>? Received;

    /// <summary>The link that the program was started with, or none.</summary>
    public static Uri? First { get; private set; }

    /// <summary>Reads a link to the game: a short web address, or one that begins with "orchado:". None for anything else.</summary>
    public static Uri? Read(string text) =>
        text.Length <= Longest && Uri.TryCreate(text, UriKind.Absolute, out var link) && link.Scheme is "https" or "orchado"
            && link.AbsoluteUri.Length <= Longest ? link : null;

    /// <summary>Hosts hand over each link that the system gives them.</summary>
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
