using MenuSystem;
using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>A general-purpose dialog with a message and up to two buttons.</summary>
public sealed class CustomPopupMenu() : WindowMenu(MenuType.CustomPopup, "custompopup_menu")
{
    internal static SceneObject Build()
    {
        var menu = new CustomPopupMenu();
        var content = Ui.Column(gap: 20).Children(
            Ui.Image("ui/clock").Size(110, 110).ShownIf("custompopup.waiting"),
            Ui.Box("room below the ribbon").Height(14).ShownIf("custompopup.speaks"),
            Ui.BoundOptionalText("custompopup.headline", Styles.Headline),
            Ui.BoundOptionalText("custompopup.text", Styles.Body with { Size = 37 }).FontSizeInWideWindow(Styles.Body.Size),
            Ui.TileGrid("custompopup.fields", 76),
            Ui.Row(gap: 30).Children(
                BuildButton("custompopup.button1", Styles.Wood),
                BuildButton("custompopup.button2", Styles.Green).BindImage("custompopup.button2.picture")));
        return Ui.Backdrop("popup").With(menu).Children(
            Ui.Box("sheet", Styles.UntitledWindow).Width(820).Column().With<PopIn>()
                .With(new CustomBuildingMenuSizeBinding { path = "custompopup.size", content = content.UiTransform }).Children(
                    content,
                    Ui.BoundImage("custompopup.speaker").IgnoreLayout().Size(361, 380).Top(-400).ShownIf("custompopup.speaks"),
                    Ui.Ribbon(Ui.BoundText("custompopup.title", Styles.Title), 670).ShownIf("custompopup.speaks"),
                    Ui.CloseButton(out menu.CloseButton).ShownIf("custompopup.closebutton.active"))).SheetWidthInWideWindow(Dialog.Width);
    }

    /// <summary>
    /// Closes the dialog. If it has no close button but exactly one other button, triggers that button instead. A dialog without buttons
    /// stays open until the game closes it.
    /// </summary>
    public override bool HandleBackButton()
    {
        if (CloseButton.Object.ActiveSelf)
        {
            return base.HandleBackButton();
        }

        HandleEnter();
        return true;
    }

    /// <summary>
    /// Triggers the button if the dialog has only one. With two buttons, Enter does nothing, because the player must decide.
    /// </summary>
    public override void HandleEnter()
    {
        var hasFirstButton = HasButton(1);
        var hasSecondButton = HasButton(2);
        var hasOneButton = hasFirstButton != hasSecondButton;
        if (isAnimating || !hasOneButton)
        {
            return;
        }

        var buttonNumber = hasFirstButton ? 1 : 2;
        UiUtils.uiContext.GetValue<Action>($"custompopup.button{buttonNumber}.listener")?.Invoke();

        static bool HasButton(int buttonNumber) => UiUtils.uiContext.GetValue<bool>($"custompopup.button{buttonNumber}.active");
    }

    private static UiBuilder BuildButton(string path, BoxStyle style) =>
        Ui.Box(path, style).Row().Padding(new Insets(72, 36, 72, 26)).BindClick($"{path}.listener").ShownIf($"{path}.active").Children(
            Ui.BoundText($"{path}.text", style.Text).ShrinkToFit(330));
}
