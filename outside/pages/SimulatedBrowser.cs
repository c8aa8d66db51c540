using Nexo;

namespace Outside.Pages;

/// <summary>
/// Shows pages of the simulated servers over the paused game. Only pages on real servers are opened in the player's own browser.
/// </summary>
/// <param name="isRealServer">Returns whether a page is on a real server.</param>
/// <param name="readLocalCopy">
/// Returns the program's own copy of a page in the given language, for use when the server is slow or returns an error.
/// </param>
public sealed class SimulatedBrowser(Func<Uri, bool>? isRealServer = null, Func<Uri, string, Task<string?>>? readLocalCopy = null)
    : IBrowser
{
    public bool Open(string url)
    {
        if (!Uri.TryCreate(url, UriKind.Absolute, out var parsedUrl) || parsedUrl.Scheme != Uri.UriSchemeHttps)
        {
            EngineConsole.LogWarning($"Cannot open '{SecretMask.MaskUrl(url)}', because it is not a valid HTTPS address.");
            return false;
        }

        if (isRealServer?.Invoke(parsedUrl) == true)
        {
            return Application.OpenLink(url);
        }

        BrowserWindow.Open(parsedUrl, readLocalCopy);
        return true;
    }
}
