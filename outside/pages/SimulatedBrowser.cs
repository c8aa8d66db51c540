using Nexo;

namespace Outside.Pages;

/// <summary>Shows pages of the simulated servers over the paused game. Only pages on real servers are opened in the player's own browser.</summary>
/// <param name="isReal">Returns whether a page is on a real server.</param>
/// <param name="readOwn">Returns the program's own copy of a page in the given language, for use when the server does not respond.</param>
public sealed class SimulatedBrowser(Func<Uri, bool>? isReal = null, Func<Uri, string, Task<string?>>? readOwn = null) : IBrowser
{
    public bool Open(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var target) || target.Scheme != Uri.UriSchemeHttps)
        {
            EngineConsole.LogWarning($"Cannot open '{SecretMask.Address(address)}', because it is not a valid HTTPS address.");
            return false;
        }

        if (isReal?.Invoke(target) == true)
        {
            return Application.OpenLink(address);
        }

        PageWindow.Open(target, readOwn);
        return true;
    }
}
