/*
 * Fades a graphic linearly from transparent to the alpha it had at creation, starting over at each
 * enabling and running on unscaled time.
 */
using Nexo;

namespace Kit;

/// <summary>Lets the colour of its object come up softly each time it is shown.</summary>
public sealed class FadeIn : Component
{
    private const float Seconds = 0.15f;
    private Graphic _graphic = null!;
    private float _full;
    private float _time;

    protected override void OnCreated()
    {
        _graphic = Object.Get<Graphic>()!;
        // Kept here because Show overwrites the graphic's alpha from then on.
        _full = _graphic.Color.A;
    }

    protected override void OnEnabled()
    {
        _time = 0;
        Show();
    }

    protected override void OnUpdate()
    {
        if (_time < Seconds)
        {
            // The cap lets the last step land exactly on the full alpha.
            _time = MathF.Min(Seconds, _time + Time.UnscaledDeltaTime);
            Show();
        }
    }

    private void Show() => _graphic.Color = _graphic.Color.WithAlpha(_full * _time / Seconds);
}
