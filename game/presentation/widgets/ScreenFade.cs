using Nexo;

/// <summary>Fades the screen in from black, then deactivates its own scene object.</summary>
public sealed class ScreenFade : Component
{
    private const float Seconds = 0.5f;

    protected override void OnEnabled()
    {
        var overlay = Object.GetOrAdd<Image>();
        overlay.Sprite = Image.WhiteSprite;
        overlay.Color = Color.Black;
        Tweens.Fade(overlay, 0, Seconds).WithEase(Ease.OutQuad).OnComplete(() => Object.SetActive(false));
    }
}
