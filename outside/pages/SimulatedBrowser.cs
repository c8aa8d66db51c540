using Nexo;

namespace Outside.Pages;

/// <summary>Shows the pages of the practice servers over the resting game. Only those of real ones open in the player's own browser.</summary>
/// <param name="isReal">Whether a server lies out there in the network.</param>
/// <param name="readOwn">Finds a page, in a language, that the program has too, for when its server is silent.</param>
public sealed class SimulatedBrowser(Func<Uri, bool>? isReal = null, Func<Uri, string, Task<string?>>? readOwn = null) : IBrowser
{
    public bool Open(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var target) || target.Scheme != Uri.UriSchemeHttps)
        {
            EngineConsole.LogWarning($"'{SecretMask.MaskUrl(address)}' is no address of a page.");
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
