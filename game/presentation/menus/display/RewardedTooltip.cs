using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Asks whether the player wants to watch a video for more orders.</summary>
public sealed class RewardedTooltip : Component
{
    public void Show() => Object.SetActive(true);

    public void Hide() => Object.SetActive(false);
}
