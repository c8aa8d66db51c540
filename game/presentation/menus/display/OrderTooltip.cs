using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Tells below an order what it needs. Tapping it delivers.</summary>
public sealed class OrderTooltip : PointingTooltip
{
    /// <summary>Where the coins of the reward start.</summary>
    public SceneObject coinImage = null!;

    /// <summary>Points to an order that can be delivered.</summary>
    public SceneObject readyArrow = null!;
    public SceneObject notReadyArrow = null!;

    public void Show(Func<float> place) => ShowBelow(place, readyArrow, notReadyArrow);
}
