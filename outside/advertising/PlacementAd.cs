using Nexo;

namespace Outside.Advertising;

/// <summary>
/// A full-screen ad with a reward. The player opens it by tapping an icon in the game. When it has ended, the next ad is loaded.
/// </summary>
internal sealed class PlacementAd(AdPlugin plugin, string slot, string surface) : FullScreenAd(plugin, "FullScreen", slot)
{
    private SceneObject? _icon;

    protected override bool IsRewarded => true;

    /// <param name="area">The position and size of the icon in screen pixels, measured from the upper left corner.</param>
    public void ShowIcon(Rect area)
    {
        HideIcon();
        if (!IsLoaded)
        {
            SendFields("OnDAPIconFailedToDisplay");
            return;
        }

        _icon = AdPlacementIcon.Build(area, OpenAd).AddToScene();
        _icon.KeepAcrossScenes();
        SendFields("OnDAPIconDisplayed");
    }

    public void HideIcon() => _icon?.Destroy();

    public override void Release()
    {
        base.Release();
        HideIcon();
    }

    protected override void SendLoaded(object details)
    {
        SendFields("OnDapIconLoaded");
        Send(
            "AdLoaded",
            new { objectHashCode = ObjectHashCode, surfaceName = surface, loadedAdDetails = details, isRewardedAd = IsRewarded });
    }

    protected override void SendFailedToLoad() => SendFields("OnFullScreenAdFailedToLoad");

    protected override void SendFailedToDisplay(string surfaceName, string reason) => SendFields("OnFullScreenAdFailedToDisplay");

    protected override void SendDisplayed(string surfaceName, string impressionId) => SendFields("OnFullScreenAdDisplayed");

    protected override void SendClicked(string surfaceName, string impressionId) => SendFields("OnFullScreenAdClicked");

    protected override void SendDismissed(string surfaceName, string impressionId, bool isWatched)
    {
        SendFields("OnFullScreenAdDismissed", isWatched ? "1" : "0");
        if (isWatched)
        {
            Plugin.ReportReward(impressionId);
        }

        LoadNext();
    }

    protected override void SendLowMemory(string stage, string surfaceName) => SendFields("OnDAPFailedMemoryThreshold", stage);

    private void OpenAd()
    {
        SendFields("OnDAPIconClicked");
        Show(surface);
    }

    private void SendFields(string message, params ReadOnlySpan<string> fields) =>
        AdPlugin.SendMessage(message, JoinFields(':', [surface, .. fields]));
}
