using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows the plants that are wanted today, and what they bring.</summary>
public sealed class DailyChallengeMenu() : Menu(MenuType.DailyChallenge, isOverlay: true)
{
    public Button CloseButton = null!;

    internal static SceneObject Build()
    {
        var menu = new DailyChallengeMenu();
        return Ui.Window("Daily challenge", 860, out menu.CloseButton).With(menu);
    }

    protected override void OnStart() => CloseButton.Clicked += menuManager.Pop;
}
