using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Animates a satisfied customer who waves before leaving.</summary>
public sealed class CustomerFarewell : Component
{
    private const float Duration = 1.5f;
    private const float WaveCount = 4;
    private const float EntranceEnd = 0.12f;
    private const float ExitStart = 0.8f;
    private Vector3 _position;

    public Image CustomerImage = null!;

    /// <summary>The waving hand. Its pivot is at the wrist.</summary>
    public SceneObject Hand = null!;

    /// <param name="position">The world position where the customer was waiting.</param>
    public void Play(Sprite customerSprite, Vector3 position)
    {
        Tweens.Cancel(Object);
        CustomerImage.Sprite = customerSprite;
        _position = position;
        Object.SetActive(true);
        SetProgress(0);
        Tweens.Value(0, 1, Duration, SetProgress, Object).OnComplete(() => Object.SetActive(false));
    }

    /// <param name="progress">The share of the animation that is over, from 0 to 1.</param>
    private void SetProgress(float progress)
    {
        var entrance = Math.Clamp(progress / EntranceEnd, 0, 1);
        var exit = Math.Clamp((progress - ExitStart) / (1 - ExitStart), 0, 1);

        var graphics = Object.GetOrAdd<GraphicGroup>();
        graphics.VisualScale = new Vector2(0.6f + (0.4f * entrance) + (0.15f * MathF.Sin(entrance * MathF.PI)));
        graphics.Alpha = entrance * (1 - exit);

        var hop = 0.06f * MathF.Abs(MathF.Sin(progress * WaveCount * MathF.PI));
        Object.Position = _position + new Vector3(0, ((0.5f * exit) + hop) * FarmCamera.Scale, 0);
        Hand.LocalAngles = new Vector3(0, 0, 24 * MathF.Sin(progress * WaveCount * MathF.Tau));
    }
}
