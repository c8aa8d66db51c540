using Kit;
using Nexo;

namespace Outside.Pages;

/// <summary>A browser window over the paused game. A link to the game closes the window and is opened in the game.</summary>
internal static class PageWindow
{
    private const float Highest = 1400;

    public static void Open(Uri address, Func<Uri, string, Task<string?>>? readOwn) => Overlay.Show(overlay =>
    {
        var dialog = new Dialog(address.Host, PageRoom.Width + 120) { Refused = () => overlay.Close() };
        var window = dialog.Build(Ui.Column(gap: 30).Wide().Out(out SceneObject place));
        var page = new PageRoom(place, Highest) { ReadOwn = readOwn, Leaves = OpenInGame };
        page.Open(address);
        return window;

        bool OpenInGame(Uri link)
        {
            if (!LeadsToGame(link))
            {
                return false;
            }

            dialog.Close(() => overlay.Close(() => DeepLinks.Receive(link)));
            return true;
        }
    });

    /// <summary>Returns whether a link opens the game. A phone would read these paths from the app's manifest.</summary>
    private static bool LeadsToGame(Uri link) =>
        link.AbsolutePath.StartsWith("/store-return/", StringComparison.Ordinal)
        || link.AbsolutePath.StartsWith("/store-open/", StringComparison.Ordinal);
}
