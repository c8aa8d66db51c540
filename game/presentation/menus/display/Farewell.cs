using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Animates a satisfied customer who waves before leaving.</summary>
public sealed class Farewell : Component
{
    private const float Seconds = 1.5f;
    private const float Waves = 4;
    private const float Coming = 0.12f;
    private const float Going = 0.8f;
    private Vector3 _place;

    public Image Face = null!;

    /// <summary>The waving hand. Its pivot is at the wrist.</summary>
    public SceneObject Hand = null!;

    /// <param name="place">The world position where the customer was waiting.</param>
    public void Wave(Sprite customer, Vector3 place)
    {
        Tweens.Cancel(Object);
        Face.Sprite = customer;
        _place = place;
        Object.SetActive(true);
        Show(0);
        Tweens.Value(0, 1, Seconds, Show, Object).OnComplete(() => Object.SetActive(false));
    }

    /// <param name="progress">The share of the animation that is over, from 0 to 1.</param>
    private void Show(float progress)
    {
        var entrance = Math.Clamp(progress / Coming, 0, 1);
        var exit = Math.Clamp((progress - Going) / (1 - Going), 0, 1);

        var graphics = Object.GetOrAdd<GraphicGroup>();
        graphics.Squash = new Vector2(0.6f + (0.4f * entrance) + (0.15f * MathF.Sin(entrance * MathF.PI)));
        graphics.Alpha = entrance * (1 - exit);

        var hop = 0.06f * MathF.Abs(MathF.Sin(progress * Waves * MathF.PI));
        Object.Position = _place + new Vector3(0, ((0.5f * exit) + hop) * FarmView.Scale, 0);
        Hand.LocalAngles = new Vector3(0, 0, 24 * MathF.Sin(progress * Waves * MathF.Tau));
    }
}
