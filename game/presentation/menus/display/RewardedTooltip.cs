using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Asks whether the player wants to watch a video for more orders.</summary>
public sealed class RewardedTooltip : PointingTooltip
{
    public SceneObject arrow = null!;

    /// <summary>Begins the video; who touches the question itself does not.</summary>
    public Button yes = null!;

    public void Show(Func<float> place) => ShowBelow(place, arrow);
}
