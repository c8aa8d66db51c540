using System.Numerics;

namespace Nexo;

/// <content>Tweens for UI elements.</content>
public static partial class Tweens
{
    public static Tween MoveAnchored(UiTransform target, Vector2 position, float seconds) => Start(
        target.Object,
        seconds,
        () => new Vector3(target.AnchoredPosition, 0),
        (progress, start) => target.AnchoredPosition = Vector2.Lerp(new Vector2(start.X, start.Y), position, progress));

    /// <summary>Changes the opacity of a graphic, such as text or an image.</summary>
    public static Tween Fade(Graphic target, float alpha, float seconds) => Start(
        target.Object,
        seconds,
        () => new Vector3(target.Color.A),
        (progress, start) => target.Color = target.Color.WithAlpha(float.Lerp(start.X, alpha, progress)));
}
