/*
 * Builds the window for the selected decoration and handles its sale. Build binds the window's
 * texts and image to paths under "decoration.popup" and attaches the menu to it, and OnStart
 * connects the sell button. Sell opens a confirmation dialog, and only its callback sells the
 * decoration.
 */
using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows information about a decoration, which the player can sell.</summary>
public sealed class DecorationInfoMenu() : WindowMenu(MenuType.DecorationInfo, "decorationinfo_menu")
{
    public Button SellButton = null!;

    internal static SceneObject Build()
    {
        // The menu must exist first, because the out arguments below write the buttons into its
        // fields.
        var menu = new DecorationInfoMenu();
        var sellButton = Ui.SellButton("decoration.popup.reward", out menu.SellButton);
        var title = Ui.BoundText("decoration.popup.title", Styles.Title);
        var positioner = SheetPositioner.BesideItem(UiUtils.Decoration.GetCurrentDecoration);
        var window = Ui.Window(title, 820, out menu.CloseButton, sellButton).PositionedBy(positioner);
        return window.With(menu).Children(
            Ui.Box("decoration", Styles.Stage).Size(640, 320).Children(
                Ui.BoundImage("decoration.popup.image").Size(290, 290)),
            Ui.BoundOptionalText("decoration.popup.infotext", Styles.Body));
    }

    protected override void OnStart()
    {
        base.OnStart();
        SellButton.Clicked += Sell;
    }

    protected override void onCloseButtonClicked()
    {
        // Resets the selection to the game's grid entity, or to null if no game exists, before the
        // base class handles the closing.
        UiUtils.Decoration.SetCurrentDecoration(Pools.sharedInstance.game?.gridEntity);
        base.onCloseButtonClicked();
    }

    private void Sell()
    {
        SendEvent("sell");
        GameServices.PlayEffect("uitap");
        if (UiUtils.Decoration.GetCurrentDecoration() is not { hasDecoration: true } decoration)
        {
            return;
        }

        // The texts use the decoration selected now, but the callback looks up the selection again
        // when the player confirms.
        var config = DecorationUtils.GetDecorationConfig(decoration.decoration.data.id);
        SaleConfirmation.Show(
            $"Sell\n{config.name}?",
            "Selling an item removes it\nfrom the grid, permanently",
            SaleConfirmation.FormatPrice(config.sellPrice),
            static () => DecorationUtils.SellDecoration(UiUtils.Decoration.GetCurrentDecoration()!));
    }
}
