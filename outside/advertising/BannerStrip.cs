using System.Numerics;
using Nexo;

namespace Outside.Advertising;

/// <summary>A banner over the game: a neighbour with a few words, and another one after a while. It loads by itself.</summary>
/// <param name="x">From the left edge of the screen, in its pixels.</param>
/// <param name="y">From its upper edge.</param>
/// <param name="width">In the phone's own units, as the height.</param>
internal sealed class BannerStrip(AdPlugin plugin, string slot, int x, int y, int width, int height) : AdObject
{
    private Vector2 _place = new(x, y);
    private SceneObject? _canvas;
    private bool _isWanted;

    public void Show()
    {
        if (_isWanted)
        {
            return;
        }

        _isWanted = true;
        var manners = AdPlugin.Ads.Manners;
        if (_canvas.Exists())
        {
            Appear();
        }
        else if (manners.Load != AdOutcome.Silent)
        {
            AdPlugin.Later(manners.LoadSeconds, () =>
            {
                if (!_isWanted)
                {
                    return;
                }

                if (manners.Load != AdOutcome.Good || manners.Show != AdOutcome.Good || !Reachability.IsOnline)
                {
                    _isWanted = false;
                    Tell("AdFailedToDisplay");
                    return;
                }

                AdPlugin.Send("OnBannerAdLoaded", new { objectHashCode = $"{GetHashCode()}", loadedAdDetails = new { SlotName = slot, SlotType = "1", Network = "neighbours" } });
                Appear();
            });
        }
    }

    public void Hide()
    {
        _isWanted = false;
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

    private void Appear()
    {
        if (!_canvas.Exists())
        {
            var phone = Surroundings.Phone.Profile;
            _canvas = BannerView.Build(_place, new Vector2(MathF.Min(phone.Width, phone.PixelsOf(width)), phone.PixelsOf(height)), () => Tell("AdClicked")).Wake();
            _canvas.KeepAcrossScenes();
        }

        _canvas.SetActive(true);
        AdPlugin.Ads.Banner = slot;
        Tell("AdDisplayed");
        plugin.Track(Guid.NewGuid().ToString("N"), slot, null, isBanner: true, "banner");
    }

    private void Tell(string message) => AdPlugin.Send($"OnBanner{message}", new { objectHashCode = $"{GetHashCode()}", surfaceName = "" });
}
