using System.Collections;
using System.Numerics;
using Nexo;

namespace Outside.Advertising;

/// <summary>A banner over the game: a neighbour with a few words, and another one after a while. It loads by itself.</summary>
/// <param name="x">From the left edge of the screen, in its pixels.</param>
/// <param name="y">From its upper edge.</param>
/// <param name="width">In the phone's own units, as the height.</param>
internal sealed class BannerStrip(AdPlugin plugin, string slot, int x, int y, int width, int height) : AdObject
{
    /// <summary>Real seconds after which it is tried again to find something for an empty strip.</summary>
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
        _canvas?.GetChild(0).Get<Rectangle>()!.AnchoredPosition = new Vector2(toX, -toY);
    }

    public void End()
    {
        Hide();
        _canvas?.Destroy();
    }

    /// <summary>Goes on until there is a banner. Only the first failure is told.</summary>
    private IEnumerator Load()
    {
        for (var isTold = false; ; isTold = true)
        {
            yield return AdPlugin.Ads.Manners.LoadSeconds is > 0 and var seconds ? Wait.RealSeconds(seconds) : null;
            var manners = AdPlugin.Ads.Manners;
            if (manners is { Load: AdOutcome.Good, Show: AdOutcome.Good } && Reachability.IsOnline)
            {
                break;
            }

            if (!isTold && manners.Load != AdOutcome.Silent)
            {
                Tell("AdFailedToDisplay");
            }

            yield return Wait.RealSeconds(Pause);
        }

        AdPlugin.Send("OnBannerAdLoaded", new { objectHashCode = Code, loadedAdDetails = new { SlotName = slot, SlotType = "1", Network = "neighbours" } });
        Appear();
    }

    private void Appear()
    {
        if (!_canvas.Exists())
        {
            var phone = PlatformServices.Phone.Profile;
            _canvas = BannerView.Build(_place, new Vector2(MathF.Min(phone.Width, phone.PixelsOf(width)), phone.PixelsOf(height)), () => Tell("AdClicked")).AddToScene();
            _canvas.KeepAcrossScenes();
        }

        _canvas.SetActive(true);
        AdPlugin.Ads.Banner = slot;
        Tell("AdDisplayed");
        plugin.Track(Guid.NewGuid().ToString("N"), slot, null, isBanner: true, "banner");
    }

    private void Tell(string message) => AdPlugin.Send($"OnBanner{message}", new { objectHashCode = Code, surfaceName = "" });
}
