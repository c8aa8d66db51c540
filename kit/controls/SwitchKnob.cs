using System.Numerics;
using Nexo;

namespace Kit;

/// <summary>Animates the knob and the colour of a switch when it is turned on or off.</summary>
internal sealed class SwitchKnob(Toggle toggle, Image onImage, Image knob) : Component
{
    private const float KnobDistance = 56;
    private const float Speed = 9;
    private float _knobPosition;

    protected override void OnEnabled()
    {
        _knobPosition = toggle.IsOn ? 1 : 0;
        UpdateAppearance();
    }

    protected override void OnUpdate()
    {
        var targetKnobPosition = toggle.IsOn ? 1 : 0;
        if (_knobPosition == targetKnobPosition)
        {
            return;
        }

        var step = MathF.Sign(targetKnobPosition - _knobPosition) * Speed * Time.UnscaledDeltaTime;
        _knobPosition = Math.Clamp(_knobPosition + step, 0, 1);
        UpdateAppearance();
    }

    private void UpdateAppearance()
    {
        var easedPosition = _knobPosition * _knobPosition * (3 - (2 * _knobPosition));
        knob.UiTransform.AnchoredPosition = new Vector2((easedPosition - 0.5f) * KnobDistance, 0);
        onImage.Color = Color.White.WithAlpha(easedPosition);
    }
}
