using MenuSystem;
using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>Says something and offers up to two answers.</summary>
public sealed class CustomPopupMenu() : WindowMenu(MenuType.CustomPopup, "custompopup_menu")
{
    internal static SceneObject Build()
    {
        var menu = new CustomPopupMenu();
        var content = Ui.Column(gap: 20).Children(
            Ui.Image("ui/clock").Size(110, 110).ShownIf("custompopup.waiting"),
            Ui.Box("room below the ribbon").Height(14).ShownIf("custompopup.speaks"),
            Ui.Line("custompopup.headline", Styles.Headline),
            Ui.Line("custompopup.text", Styles.Body with { Size = 37 }).FontSizeInWideWindow(Styles.Body.Size),
            Ui.Fields("custompopup.fields", 76),
            Ui.Row(gap: 30).Children(
                Answer("custompopup.button1", Styles.Wood),
                Answer("custompopup.button2", Styles.Green).BindImage("custompopup.button2.picture")));
        return Ui.Shade("popup").With(menu).Children(
            Ui.Box("sheet", Styles.Sheet).Width(820).Column().With<PopIn>()
                .With(new CustomBuildingMenuSizeBinding { path = "custompopup.size", content = content.Rectangle }).Children(
                    content,
                    Ui.BoundImage("custompopup.speaker").IgnoreLayout().Size(361, 380).Top(-400).ShownIf("custompopup.speaks"),
                    Ui.Ribbon(Ui.BoundText("custompopup.title", Styles.Title), 560).ShownIf("custompopup.speaks"),
                    Ui.CloseButton(out menu.CloseButton).ShownIf("custompopup.closebutton.active"))).SheetWidthInWideWindow(Dialog.Width);
    }

    /// <summary>Without a button to close it, the key gives the answer if there is only one. What has none waits for the game to close it.</summary>
    public override bool HandleBackButton()
    {
        if (CloseButton.Object.ActiveSelf)
        {
            return base.HandleBackButton();
        }

        HandleEnter();
        return true;
    }

    /// <summary>Gives the answer if there is only one, which never decides anything.</summary>
    public override void HandleEnter()
    {
        var isFirst = HasAnswer(1);
        if (!isAnimating && isFirst != HasAnswer(2))
        {
            UiUtils.uiContext.GetValue<Action>($"custompopup.button{(isFirst ? 1 : 2)}.listener")?.Invoke();
        }

        static bool HasAnswer(int number) => UiUtils.uiContext.GetValue<bool>($"custompopup.button{number}.active");
    }

    private static UiBuilder Answer(string path, BoxStyle look) =>
        Ui.Box(path, look).Row().Padding(new Insets(72, 36, 72, 26)).BindClick($"{path}.listener").ShownIf($"{path}.active").Children(
            Ui.BoundText($"{path}.text", look.Text).ShrinkToFit(330));
}
