using Kit;
using Nexo;

namespace Outside.Pages;

/// <summary>
/// A browser window over the paused game. If the player follows a link to the game, the window closes and the game opens the link.
/// </summary>
internal static class BrowserWindow
{
    private const float MaximumHeight = 1400;

    public static void Open(Uri url, Func<Uri, string, Task<string?>>? readLocalCopy) => Overlay.Show(overlay =>
    {
        var dialog = new Dialog(url.Host, PageView.Width + 120) { OnCancel = () => overlay.Close() };
        var window = dialog.Build(Ui.Column(gap: 30).FillWidth().StoreIn(out SceneObject container));
        var page = new PageView(container, MaximumHeight) { ReadLocalCopy = readLocalCopy, TryOpenExternally = OpenInGame };
        page.Open(url);
        return window;

        bool OpenInGame(Uri link)
        {
            if (!IsGameLink(link))
            {
                return false;
            }

            dialog.Close(() => overlay.Close(() => DeepLinks.HandleLink(link)));
            return true;
        }
    });

    /// <summary>Returns whether a link opens the game instead of a web page. On a phone, the app's manifest lists such links.</summary>
    private static bool IsGameLink(Uri link) =>
        link.AbsolutePath.StartsWith("/store-return/", StringComparison.Ordinal)
        || link.AbsolutePath.StartsWith("/store-open/", StringComparison.Ordinal);
}
