using System.Collections;
using System.Numerics;
using Nexo;

namespace Outside.Advertising;

/// <summary>A banner ad over the game, which loads by itself and regularly shows another neighbour.</summary>
/// <param name="x">The distance from the left edge of the screen, in pixels.</param>
/// <param name="y">The distance from the top edge of the screen, in pixels.</param>
/// <param name="width">The width in density-independent units.</param>
/// <param name="height">The height in density-independent units.</param>
internal sealed class BannerAd(AdPlugin plugin, string slot, int x, int y, int width, int height) : AdObject
{
    /// <summary>The delay before another attempt to load an ad, in seconds of real time.</summary>
    private const float RetryDelay = 30;

    private Vector2 _position = new(x, y);
    private SceneObject? _canvas;
    private Coroutine? _loadingCoroutine;
    private bool _isShown;

    public string Slot => slot;

    public void Show()
    {
        if (_isShown)
        {
            return;
        }

        _isShown = true;
        if (_canvas.Exists())
        {
            ShowBanner();
        }
        else
        {
            _loadingCoroutine = Coroutines.Start(LoadAndShow());
        }
    }

    public void Hide()
    {
        _isShown = false;
        _loadingCoroutine?.Stop();
        if (_canvas.Exists())
        {
            _canvas.SetActive(false);
        }

        AdPlugin.Ads.VisibleBanners.Remove(this);
    }

    public void SetPosition(int newX, int newY)
    {
        _position = new Vector2(newX, newY);
        _canvas?.GetChild(0).Get<UiTransform>()!.AnchoredPosition = new Vector2(newX, -newY);
    }

    public void Destroy()
    {
        Hide();
        _canvas?.Destroy();
    }

    /// <summary>Loads and displays an ad. Retries after failures, but reports only the first one.</summary>
    private IEnumerator LoadAndShow()
    {
        var isFirstAttempt = true;
        while (true)
        {
            var loadSeconds = AdPlugin.Ads.Settings.LoadSeconds;
            yield return loadSeconds > 0 ? Wait.RealSeconds(loadSeconds) : null;

            var settings = AdPlugin.Ads.Settings;
            if (settings is { Load: AdOutcome.Succeeded, Show: AdOutcome.Succeeded } && Reachability.IsOnline)
            {
                break;
            }

            if (isFirstAttempt && settings.Load != AdOutcome.NoResponse)
            {
                SendEvent("AdFailedToDisplay");
            }

            isFirstAttempt = false;
            yield return Wait.RealSeconds(RetryDelay);
        }

        var loadedAdDetails = new { SlotName = slot, SlotType = AdPlugin.BannerSlotType, Network = "neighbours" };
        AdPlugin.SendMessage("OnBannerAdLoaded", new { objectHashCode = ObjectHashCode, loadedAdDetails });
        ShowBanner();
    }

    private void ShowBanner()
    {
        if (!_canvas.Exists())
        {
            var phone = PlatformServices.Phone.Profile;
            var size = new Vector2(MathF.Min(phone.Width, phone.ToPixels(width)), phone.ToPixels(height));
            _canvas = BannerView.Build(_position, size, onClick: () => SendEvent("AdClicked")).AddToScene();
            _canvas.KeepAcrossScenes();
        }

        _canvas.SetActive(true);
        AdPlugin.Ads.VisibleBanners.Add(this);
        SendEvent("AdDisplayed");
        plugin.ReportImpression(Guid.NewGuid().ToString("N"), slot, surface: null, isBanner: true, creativeId: "banner");
    }

    private void SendEvent(string message) =>
        AdPlugin.SendMessage($"OnBanner{message}", new { objectHashCode = ObjectHashCode, surfaceName = "" });
}
