using System.Numerics;
using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Celebrates a new level and shows what it unlocks. Closing it pays the bonus.</summary>
public sealed class LevelUpMenu() : TurningMenu(MenuType.LevelUp, "levelinfo_menu")
{
    private static readonly Vector3 PurseAboveCamera = new(0, 8.25f, 0);

    public Button OkButton = null!;

    internal static SceneObject Build()
    {
        var menu = new LevelUpMenu();
        return Ui.Window("Level up!", 860, out menu.CloseButton).Beside(StandsBeside.Fields()).With(menu).Children(
            Ui.Box("star").Size(640, 330).Children(
                Ui.Rays(620).StoreIn(out menu.AnimatedImage),
                Ui.Image("ui/star").Size(330, 330),
                Ui.Text("", Styles.Title).BindText("player.xpLevel").Offset(0, -12).Scaled(1.5f)),
            Ui.Row(gap: 16).Children(
                Ui.Image("ui/coin").Size(84, 84),
                Ui.Text("", Styles.Number).BindText("levelup.goldamount", "+{0}")),
            Ui.Column(gap: 16).ShownIf("levelup.unlockedcontainer").Children(
                Ui.Text("New for your farm", Styles.Body),
                Ui.Row(gap: 16).Children(
                    Unlocked("plant"),
                    Unlocked("building"),
                    Unlocked("animal"),
                    Unlocked("decoration"))),
            Ui.Button("Great!", Styles.Green).StoreIn(out menu.OkButton),
            Confetti.Build());
    }

    public override void OnMenuDidDisappear()
    {
        base.OnMenuDidDisappear();

        // A popup may cover the menu for a while; it is closed once.
        if (presentingMenu == null)
        {
            PayBonus();
        }
    }

    protected override void OnStart()
    {
        base.OnStart();
        OkButton.Clicked += onCloseButtonClicked;
    }

    /// <summary>Whoever serves one customer after the other would close the sheet unseen.</summary>
    private protected override bool IsClosedBy(PointerEvent beside) => false;

    private static void PayBonus()
    {
        AnimationUtils.CreateCoinCollectionAnimation(PlayerUtils.PayLevelUpBonus(), Camera.Main.Object.Position + (PurseAboveCamera * FarmView.Scale));
        if (PlayerUtils.game.player.xpLevel == 2)
        {
            TutorialController.context.AddTrigger("reached_level_2");
        }
    }

    private static UiBuilder Unlocked(string kind) =>
        Ui.Box(kind, Styles.RecessedPanel).Size(238, 230).ShownIf($"levelup.{kind}container").Children(
            Ui.BoundImage($"levelup.{kind}image").Size(150, 150).Top(16),
            Ui.Name($"levelup.{kind}name", Styles.Small with { Size = 29 }).FillWidth(18).Height(40).Bottom(14).ShrinkToFit());
}
