/*
 * Wave sets the picture and place, then a tween passes Show a time from 0 to 1, from which alone
 * it derives size, opacity, height and hand angle.
 */
using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A happy customer waves before he goes.</summary>
public sealed class Farewell : Component
{
    private const float Seconds = 1.5f;
    private const float Waves = 4;
    /// <summary>
    /// Fractions of the whole time: he is fully there after 0.18 seconds and starts to fade at 1.2.
    /// </summary>
    private const float Coming = 0.12f;
    private const float Going = 0.8f;
    private Vector3 _place;

    public Image Face = null!;

    /// <summary>Turns about the wrist.</summary>
    public SceneObject Hand = null!;

    /// <param name="place">Where he has waited.</param>
    public void Wave(Sprite customer, Vector3 place)
    {
        Tweens.Cancel(Object);
        Face.Sprite = customer;
        _place = place;
        Object.SetActive(true);
        Show(0);
        Tweens.Value(0, 1, Seconds, Show, Object).OnComplete(() => Object.SetActive(false));
    }

    private void Show(float time)
    {
        var look = Object.GetOrAdd<GraphicGroup>();
        var (come, go) = (Math.Clamp(time / Coming, 0, 1), Math.Clamp((time - Going) / (1 - Going), 0, 1));
        // The sine is 0 at both ends, so the scale runs from 0.6 to 1; halfway it is 0.8 + 0.15 =
        // 0.95.
        look.VisualScale = new Vector2(0.6f + (0.4f * come) + (0.15f * MathF.Sin(come * MathF.PI)));
        look.Alpha = come * (1 - go);
        // The absolute value gives four hops, one per full swing of the hand.
        var hop = 0.06f * MathF.Abs(MathF.Sin(time * Waves * MathF.PI));
        Object.Position = _place + new Vector3(0, ((0.5f * go) + hop) * FarmView.Scale, 0);
        Hand.LocalAngles = new Vector3(0, 0, 24 * MathF.Sin(time * Waves * MathF.Tau));
    }
}
