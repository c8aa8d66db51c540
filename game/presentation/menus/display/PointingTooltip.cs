using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A bubble that opens below something and points to it.</summary>
public abstract class PointingTooltip : Component
{
    private const float FromEdge = 24;

    /// <summary>An arrow on a round corner would hang in the air.</summary>
    private const float Corner = 64;

    /// <summary>Seconds until what it points to stands at its new place after it was moved.</summary>
    private const float Settling = 0.8f;

    /// <summary>Seconds from the first half of a double click to the second.</summary>
    private const float Double = 0.3f;
    private Func<float> _place = static () => 0;
    private SceneObject[] _arrows = [];
    private Rect _window;
    private float _untilSettled;
    private float _shownAt;

    /// <summary>Whether a click that would close it is the second half of the one that has opened it: some people click everything twice.</summary>
    public bool IsNew => Time.RealTime - _shownAt < Double;

    public void Hide() => Object.SetActive(false);

    /// <summary>Shows the bubble below a place of the world. It stays on the screen, while its arrows point to the place itself, or as near to it as they reach.</summary>
    /// <param name="place">Asked again when the window has changed.</param>
    protected void ShowBelow(Func<float> place, params SceneObject[] arrows)
    {
        (_place, _arrows, _window, _shownAt) = (place, arrows, Drawing.Window, Time.RealTime);
        Place();
        Object.SetActive(true);
    }

    protected override void OnUpdate()
    {
        if (_untilSettled > 0)
        {
            _untilSettled -= Time.UnscaledDeltaTime;
            Place();
        }
    }

    protected override void OnLateUpdate()
    {
        if (_window != Drawing.Window)
        {
            (_window, _untilSettled) = (Drawing.Window, Settling);
        }
    }

    private void Place()
    {
        var place = _place();
        var (left, right) = WideDisplay.Edges;
        var half = Object.Get<Rectangle>()!.Size.X / 2;
        var (reach, side) = ((half + FromEdge) * Object.WorldMatrix.M11, MathF.Max(0, half - Corner) * Object.WorldMatrix.M11);
        var middle = Math.Clamp(place, left + reach, right - reach);
        Object.Position = Object.Position with { X = middle };
        foreach (var arrow in _arrows)
        {
            arrow.Position = arrow.Position with { X = Math.Clamp(place, middle - side, middle + side) };
        }
    }
}
