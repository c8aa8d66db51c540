using Nexo;

/// <summary>Begins black and lets the screen appear; then its object is switched off.</summary>
public sealed class ScreenFade : Component
{
    private const float Seconds = 0.5f;

    protected override void OnEnabled()
    {
        var overlay = Object.GetOrAdd<Image>();
        (overlay.Sprite, overlay.Color) = (Image.WhiteSprite, Color.Black);
        Tweens.Fade(overlay, 0, Seconds).WithEase(Ease.OutQuad).OnComplete(() => Object.SetActive(false));
    }
}
