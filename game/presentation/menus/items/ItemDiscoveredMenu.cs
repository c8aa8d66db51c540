using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows what was merged for the first time.</summary>
public sealed class ItemDiscoveredMenu() : TurningMenu(MenuType.ItemDiscovered, "levelinfo_menu")
{
    public Button OkButton = null!;

    internal static SceneObject Build()
    {
        var menu = new ItemDiscoveredMenu();
        return Ui.Window("Discovered!", 820, out menu.CloseButton).With(menu).Children(
            Ui.Box("item").Size(640, 470).Children(
                Ui.Rays(640).Out(out menu.AnimatedImage),
                Ui.BoundImage("itemdiscovered.image").Size(360, 360)),
            Ui.BoundText("itemdiscovered.text", Looks.Headline).Width(640).Shrinks(),
            Ui.Button("Lovely!", Looks.Green).Out(out menu.OkButton),
            Confetti.Build());
    }

    public override void OnMenuDidDisappear()
    {
        base.OnMenuDidDisappear();
        FirstOrder.Remind();
    }

    protected override void OnStart()
    {
        base.OnStart();
        OkButton.Clicked += onCloseButtonClicked;
    }
}
