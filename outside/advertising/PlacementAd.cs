using Nexo;

namespace Outside.Advertising;

/// <summary>An icon over a place in the game, and behind it an ad that pays. When one is over, the next is loaded.</summary>
internal sealed class PlacementAd(AdPlugin plugin, string slot, string surface) : FullScreenAd(plugin, "FullScreen", slot)
{
    private SceneObject? _icon;

    protected override bool IsRewarded => true;

    /// <param name="area">In pixels of the screen, from its upper left corner.</param>
    public void ShowIcon(Rect area)
    {
        HideIcon();
        if (!IsLoaded)
        {
            Tell("OnDAPIconFailedToDisplay");
            return;
        }

        _icon = PlacementIcon.Build(area, Open).AddToScene();
        _icon.KeepAcrossScenes();
        Tell("OnDAPIconDisplayed");
    }

    public void HideIcon() => _icon?.Destroy();

    public override void End()
    {
        base.End();
        HideIcon();
    }

    protected override void TellLoaded(object details)
    {
        Tell("OnDapIconLoaded");
        Send("AdLoaded", new { objectHashCode = Code, surfaceName = surface, loadedAdDetails = details, isRewardedAd = IsRewarded });
    }

    protected override void TellFailedToLoad() => Tell("OnFullScreenAdFailedToLoad");

    protected override void TellFailedToDisplay(string where, string reason) => Tell("OnFullScreenAdFailedToDisplay");

    protected override void TellDisplayed(string where, string impression) => Tell("OnFullScreenAdDisplayed");

    protected override void TellClicked(string where, string impression) => Tell("OnFullScreenAdClicked");

    protected override void TellEnd(string where, string impression, bool isWatched)
    {
        Tell("OnFullScreenAdDismissed", isWatched ? "1" : "0");
        if (isWatched)
        {
            Plugin.Announce(impression);
        }

        Renew();
    }

    protected override void TellLowMemory(string stage, string where) => Tell("OnDAPFailedMemoryThreshold", stage);

    private void Open()
    {
        Tell("OnDAPIconClicked");
        Show(surface);
    }

    private void Tell(string message, params ReadOnlySpan<string> more) => AdPlugin.Send(message, Fields(':', [surface, .. more]));
}
