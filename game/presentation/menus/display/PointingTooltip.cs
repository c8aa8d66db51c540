using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A tooltip that opens below a target and points to it with an arrow.</summary>
public abstract class PointingTooltip : Component
{
    private const float EdgeMargin = 24;

    /// <summary>
    /// The minimum distance between an arrow and the end of the tooltip, in canvas units. Keeps the arrow off the rounded corners.
    /// </summary>
    private const float CornerMargin = 64;

    /// <summary>How long the target of the tooltip may take to reach its new position after the window was resized, in seconds.</summary>
    private const float SettleTime = 0.8f;

    /// <summary>The maximum time between the two clicks of a double click, in seconds.</summary>
    private const float DoubleClickTime = 0.3f;
    private Func<float> _getTargetX = static () => 0;
    private SceneObject[] _arrows = [];
    private Rect _lastWindow;
    private float _settleTimeLeft;
    private float _shownAt;

    /// <summary>
    /// Whether the tooltip opened so recently that another click is probably the second half of a double click and should not close it.
    /// </summary>
    public bool WasJustOpened => Time.RealTime - _shownAt < DoubleClickTime;

    public void Hide() => Object.SetActive(false);

    /// <summary>
    /// Shows the tooltip below a target. The tooltip stays inside the screen, and its arrows point to the target or as close to it as
    /// possible.
    /// </summary>
    /// <param name="getTargetX">Returns the target's X coordinate in the world. Called again after the window was resized.</param>
    protected void ShowBelow(Func<float> getTargetX, params SceneObject[] arrows)
    {
        _getTargetX = getTargetX;
        _arrows = arrows;
        _lastWindow = Rendering.Window;
        _shownAt = Time.RealTime;
        UpdatePosition();
        Object.SetActive(true);
    }

    protected override void OnUpdate()
    {
        if (_settleTimeLeft > 0)
        {
            _settleTimeLeft -= Time.UnscaledDeltaTime;
            UpdatePosition();
        }
    }

    protected override void OnLateUpdate()
    {
        if (_lastWindow != Rendering.Window)
        {
            _lastWindow = Rendering.Window;
            _settleTimeLeft = SettleTime;
        }
    }

    private void UpdatePosition()
    {
        var targetX = _getTargetX();
        var (leftLimit, rightLimit) = InGameLayout.HorizontalLimits;
        var halfWidth = Object.Get<UiTransform>()!.Size.X / 2;
        var worldUnitsPerCanvasUnit = Object.WorldMatrix.M11;
        var minEdgeDistance = (halfWidth + EdgeMargin) * worldUnitsPerCanvasUnit;
        var centerX = Math.Clamp(targetX, leftLimit + minEdgeDistance, rightLimit - minEdgeDistance);
        Object.Position = Object.Position with { X = centerX };

        var maxArrowOffset = MathF.Max(0, halfWidth - CornerMargin) * worldUnitsPerCanvasUnit;
        foreach (var arrow in _arrows)
        {
            arrow.Position = arrow.Position with { X = Math.Clamp(targetX, centerX - maxArrowOffset, centerX + maxArrowOffset) };
        }
    }
}
