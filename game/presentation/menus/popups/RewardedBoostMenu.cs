using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Offers a boost for a video, or for good.</summary>
public sealed class RewardedBoostMenu() : Menu(MenuType.RewardedBoost, isOverlay: true)
{
    public Button CloseButton = null!;

    internal static SceneObject Build()
    {
        var menu = new RewardedBoostMenu();
        return Ui.Window("Boost", 860, out menu.CloseButton).With(menu);
    }

    protected override void OnStart() => CloseButton.Clicked += menuManager.Pop;
}
