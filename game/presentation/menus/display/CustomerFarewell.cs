using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Animates a satisfied customer who waves before leaving.</summary>
public sealed class CustomerFarewell : Component
{
    private const float Duration = 1.5f;
    private const float WaveCount = 4;

    /// <summary>The fraction of the animation after which the customer is fully visible.</summary>
    private const float EntranceEnd = 0.12f;

    /// <summary>The fraction of the animation after which the customer starts to disappear.</summary>
    private const float ExitStart = 0.8f;
    private const float StartScale = 0.6f;

    /// <summary>
    /// The extra size of the customer halfway through the entrance, as a fraction of the final size. Without the extra size, the customer
    /// would grow steadily.
    /// </summary>
    private const float Overshoot = 0.15f;
    private const float HopHeight = 0.06f;
    private const float ExitHeight = 0.5f;

    /// <summary>The maximum rotation of the waving hand in degrees.</summary>
    private const float WaveAngle = 24;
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

    /// <param name="progress">The progress of the animation, from 0 to 1.</param>
    private void SetProgress(float progress)
    {
        var entrance = Math.Clamp(progress / EntranceEnd, 0, 1);
        var exit = Math.Clamp((progress - ExitStart) / (1 - ExitStart), 0, 1);

        var graphics = Object.GetOrAdd<GraphicGroup>();
        var growth = StartScale + ((1 - StartScale) * entrance);
        var overshoot = Overshoot * MathF.Sin(entrance * MathF.PI);
        graphics.VisualScale = new Vector2(growth + overshoot);
        graphics.Alpha = entrance * (1 - exit);

        var hop = HopHeight * MathF.Abs(MathF.Sin(progress * WaveCount * MathF.PI));
        var rise = ExitHeight * exit;
        Object.Position = _position + new Vector3(0, (rise + hop) * FarmCamera.Scale, 0);
        Hand.LocalAngles = new Vector3(0, 0, WaveAngle * MathF.Sin(progress * WaveCount * MathF.Tau));
    }
}
