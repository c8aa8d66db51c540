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
        if (_place != target)
        {
            _place = Math.Clamp(_place + (MathF.Sign(target - _place) * Speed * Time.UnscaledDeltaTime), 0, 1);
            Show();
        }
    }

    private void Show()
    {
        var eased = _place * _place * (3 - (2 * _place));
        knob.Rectangle.AnchoredPosition = new Vector2((eased - 0.5f) * Way, 0);
        lit.Color = Color.White.WithAlpha(eased);
    }
}
