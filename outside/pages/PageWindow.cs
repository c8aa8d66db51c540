using Kit;
using Nexo;

namespace Outside.Pages;

/// <summary>The browser: pages on a sheet over the resting game. A link to the game closes it and goes there.</summary>
internal static class PageWindow
{
    private const float Highest = 1400;

    public static void Open(Uri address, Func<Uri, string, Task<string?>>? readOwn) => Overlay.Show(overlay =>
    {
        var dialog = new Dialog(address.Host, PageRoom.Width + 120) { OnCancel = () => overlay.Close() };
        var window = dialog.Build(Ui.Column(gap: 30).FillWidth().StoreIn(out SceneObject place));
        new PageRoom(place, Highest)
        {
            ReadOwn = readOwn,
            Leaves = link =>
            {
                if (LeadsToGame(link))
                {
                    dialog.Close(() => overlay.Close(() => DeepLinks.HandleLink(link)));
                    return true;
                }

                return false;
            },
        }.Open(address);
        return window;
    });

    /// <summary>What a phone knows from the papers of the installed program.</summary>
    private static bool LeadsToGame(Uri link) =>
        link.AbsolutePath.StartsWith("/store-return/", StringComparison.Ordinal)
        || link.AbsolutePath.StartsWith("/store-open/", StringComparison.Ordinal);
}
