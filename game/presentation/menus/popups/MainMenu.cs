using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lies below all other menus: the title picture that one sees until the farm is ready.</summary>
public sealed class MainMenu() : Menu(MenuType.Main, isOverlay: false)
{
    private const float PatientSeconds = 4;

    /// <summary>Says that the start takes longer than usual.</summary>
    public SceneObject InfoPopup = null!;

    internal static SceneObject Build()
    {
        var menu = new MainMenu();
        return Ui.Box("title").Fill().With(menu).Children(
            Ui.Image("title/farm").Wide().Shift(0, -120),
            Ui.Image("title/logo").Top(190),
            Ui.Box("connecting", Looks.Pill).Row(gap: 16).Bottom(150).Hidden().Out(out menu.InfoPopup).Children(
                Ui.Image("ui/restore").Size(56, 56).Tint(Looks.Brown).With<Turning>(),
                Ui.Text("Still connecting ...", Looks.Body)));
    }

    /// <summary>The way out of the game.</summary>
    public override bool HandleBackButton()
    {
        Application.SendToBackground();
        return true;
    }

    protected override void OnEnabled()
    {
        InfoPopup.SetActive(false);
        Tweens.Call(PatientSeconds, () => InfoPopup.SetActive(true), Object);
    }

    protected override void OnDisabled() => Tweens.Cancel(Object);
}
