using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The tooltip that offers more orders in return for watching a video.</summary>
public sealed class RewardedTooltip : PointingTooltip
{
    public SceneObject arrow = null!;

    /// <summary>The button that starts the video. Tapping other parts of the tooltip does nothing.</summary>
    public Button yes = null!;

    public void Show(Func<float> getTargetX) => ShowBelow(getTargetX, arrow);
}
