using System.Numerics;
using Nexo;

namespace Kit;

/// <summary>Animates the knob and the colour of a switch when it is turned on or off.</summary>
internal sealed class SwitchKnob(Toggle toggle, Image onImage, Image knob) : Component
{
    private const float KnobDistance = 56;
    private const float Speed = 9;
    private float _position;

    protected override void OnEnabled()
    {
        _position = toggle.IsOn ? 1 : 0;
        UpdateAppearance();
    }

    protected override void OnUpdate()
    {
        var targetPosition = toggle.IsOn ? 1 : 0;
        if (_position == targetPosition)
        {
            return;
        }

        var step = MathF.Sign(targetPosition - _position) * Speed * Time.UnscaledDeltaTime;
        _position = Math.Clamp(_position + step, 0, 1);
        UpdateAppearance();
    }

    private void UpdateAppearance()
    {
        var easedPosition = _position * _position * (3 - (2 * _position));
        knob.Rectangle.AnchoredPosition = new Vector2((easedPosition - 0.5f) * KnobDistance, 0);
        onImage.Color = Color.White.WithAlpha(easedPosition);
    }
}
