using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Asks whether the player wants to watch a video for more orders.</summary>
public sealed class RewardedTooltip : PointingTooltip
{
    public SceneObject arrow = null!;

    public void Show(float x) => ShowBelow(x, arrow);
}
