using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The tooltip below an order that lists its requirements. Tapping the tooltip delivers the order.</summary>
public sealed class OrderTooltip : PointingTooltip
{
    /// <summary>The coin image where the animation of the reward starts.</summary>
    public SceneObject coinImage = null!;

    /// <summary>The arrow that is shown if the order can be delivered.</summary>
    public SceneObject readyArrow = null!;
    public SceneObject notReadyArrow = null!;

    public void Show(Func<float> getTargetX) => ShowBelow(getTargetX, readyArrow, notReadyArrow);
}
