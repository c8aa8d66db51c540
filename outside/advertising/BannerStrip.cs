using System.Collections;
using System.Numerics;
using Nexo;

namespace Outside.Advertising;

/// <summary>A banner ad over the game, which loads by itself and regularly shows another neighbour.</summary>
/// <param name="x">The distance from the left edge of the screen, in pixels.</param>
/// <param name="y">The distance from the top edge of the screen, in pixels.</param>
/// <param name="width">The width in density-independent units, as is the height.</param>
internal sealed class BannerStrip(AdPlugin plugin, string slot, int x, int y, int width, int height) : AdObject
{
    /// <summary>The time between two attempts to load an ad, in real seconds.</summary>
    private const float Pause = 30;

    private Vector2 _place = new(x, y);
    private SceneObject? _canvas;
    private Routine? _loading;
    private bool _isWanted;

    public void Show()
    {
        if (_isWanted)
        {
            return;
        }

        _isWanted = true;
        if (_canvas.Exists())
        {
            Appear();
        }
        else
        {
            _loading = Routines.Start(Load());
        }
    }

    public void Hide()
    {
        _isWanted = false;
        _loading?.Stop();
        if (_canvas.Exists())
        {
            _canvas.SetActive(false);
        }

        if (AdPlugin.Ads.Banner == slot)
        {
            AdPlugin.Ads.Banner = null;
        }
    }

    public void Move(int toX, int toY)
    {
        _place = new Vector2(toX, toY);
        _canvas?.Child(0).Get<Rectangle>()!.AnchoredPosition = new Vector2(toX, -toY);
    }

    public void End()
    {
        Hide();
        _canvas?.Destroy();
    }

    /// <summary>Retries until an ad has loaded. Only the first failure is reported.</summary>
    private IEnumerator Load()
    {
        var isFailureReported = false;
        while (true)
        {
            var loadSeconds = AdPlugin.Ads.Manners.LoadSeconds;
            yield return loadSeconds > 0 ? Wait.RealSeconds(loadSeconds) : null;

            var settings = AdPlugin.Ads.Manners;
            if (settings is { Load: AdOutcome.Good, Show: AdOutcome.Good } && Reachability.IsOnline)
            {
                break;
            }

            if (!isFailureReported && settings.Load != AdOutcome.Silent)
            {
                Tell("AdFailedToDisplay");
            }

            isFailureReported = true;
            yield return Wait.RealSeconds(Pause);
        }

        var loadedAdDetails = new { SlotName = slot, SlotType = "1", Network = "neighbours" };
        AdPlugin.Send("OnBannerAdLoaded", new { objectHashCode = Code, loadedAdDetails });
        Appear();
    }

    private void Appear()
    {
        if (!_canvas.Exists())
        {
            var phone = PlatformServices.Phone.Profile;
            var size = new Vector2(MathF.Min(phone.Width, phone.PixelsOf(width)), phone.PixelsOf(height));
            _canvas = BannerView.Build(_place, size, onClick: () => Tell("AdClicked")).Wake();
            _canvas.KeepAcrossScenes();
        }

        _canvas.SetActive(true);
        AdPlugin.Ads.Banner = slot;
        Tell("AdDisplayed");
        plugin.Track(Guid.NewGuid().ToString("N"), slot, surface: null, isBanner: true, creative: "banner");
    }

    private void Tell(string message) => AdPlugin.Send($"OnBanner{message}", new { objectHashCode = Code, surfaceName = "" });
}
