using System.Numerics;
using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows the player's new level with everything that it unlocks. Closing the menu pays the level's bonus.</summary>
public sealed class LevelUpMenu() : RotatingImageMenu(MenuType.LevelUp, "levelinfo_menu")
{
    private static readonly Vector3 GoldCounterOffset = new(0, 8.25f, 0);

    public Button OkButton = null!;

    internal static SceneObject Build()
    {
        var menu = new LevelUpMenu();
        return Ui.Window("Level up!", 860, out menu.CloseButton).PositionedBy(SheetPositioner.BesideLand()).With(menu).Children(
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
                    BuildUnlockedItem("plant"),
                    BuildUnlockedItem("building"),
                    BuildUnlockedItem("animal"),
                    BuildUnlockedItem("decoration"))),
            Ui.Button("Great!", Styles.Green).StoreIn(out menu.OkButton),
            Confetti.Build());
    }

    public override void OnMenuDidDisappear()
    {
        base.OnMenuDidDisappear();

        // The menu also disappears while a dialog covers it. The bonus is paid only when the menu closes.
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

    /// <summary>
    /// Prevents a click outside the menu's panel from closing the menu. Otherwise, a player who is tapping the orders in quick succession
    /// could close the menu before noticing it.
    /// </summary>
    private protected override bool IsClosedByClick(PointerEvent click) => false;

    private static void PayBonus()
    {
        var goldCounterPosition = Camera.Main.Object.Position + (GoldCounterOffset * FarmCamera.Scale);
        var bonus = PlayerUtils.GrantLevelUpBonus();
        AnimationUtils.CreateCoinCollectionAnimation(bonus, goldCounterPosition);
        if (PlayerUtils.game.player.xpLevel == 2)
        {
            TutorialController.context.AddTrigger("reached_level_2");
        }
    }

    private static UiBuilder BuildUnlockedItem(string kind) =>
        Ui.Box(kind, Styles.RecessedPanel).Size(238, 230).ShownIf($"levelup.{kind}container").Children(
            Ui.BoundImage($"levelup.{kind}image").Size(140, 140).Top(8),
            Ui.BoundCapitalizedText($"levelup.{kind}name", Styles.Small with { Size = 29 }).FillWidth(10).Height(70).Bottom(10)
                .With<Label>(static label =>
                {
                    label.Wraps = true;
                    label.BalancesLines = true;
                }).ShrinkToFit());
}
