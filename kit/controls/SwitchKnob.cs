using System.Numerics;
using Nexo;

namespace Kit;

/// <summary>Animates the knob and the colour of a switch when its toggle changes.</summary>
internal sealed class SwitchKnob(Toggle toggle, Image lit, Image knob) : Component
{
    private const float Way = 56;
    private const float Speed = 9;
    private float _place;

    protected override void OnEnabled()
    {
        _place = toggle.IsOn ? 1 : 0;
        Show();
    }

    protected override void OnUpdate()
    {
        var target = toggle.IsOn ? 1 : 0;
        if (_place == target)
        {
            return;
        }

        var distance = MathF.Sign(target - _place) * Speed * Time.UnscaledDeltaTime;
        _place = Math.Clamp(_place + distance, 0, 1);
        Show();
    }

    private void Show()
    {
        var easedPosition = _place * _place * (3 - (2 * _place));
        knob.Rectangle.AnchoredPosition = new Vector2((easedPosition - 0.5f) * Way, 0);
        lit.Color = Color.White.WithAlpha(easedPosition);
    }
}
