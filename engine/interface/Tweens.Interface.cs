using System.Numerics;

namespace Nexo;

/// <content>Tweens for UI elements.</content>
public static partial class Tweens
{
    public static Tween MoveAnchored(Rectangle target, Vector2 position, float seconds) => Begin(
        target.Object,
        seconds,
        () => new Vector3(target.AnchoredPosition, 0),
        (part, from) => target.AnchoredPosition = Vector2.Lerp(new Vector2(from.X, from.Y), position, part));

    /// <summary>Changes the opacity of a text or an image.</summary>
    public static Tween Fade(Graphic target, float alpha, float seconds) => Begin(
        target.Object,
        seconds,
        () => new Vector3(target.Color.A),
        (part, from) => target.Color = target.Color.WithAlpha(float.Lerp(from.X, alpha, part)));
}
