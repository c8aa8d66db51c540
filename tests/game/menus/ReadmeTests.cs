/*
 * Runs a small example menu inside a headless game and checks that the README contains the
 * examples. The first test replaces the game's menu manager with one that knows only a main menu
 * and the diary, then opens and closes the diary by tapping. DiaryMenu.Build creates the window,
 * and MenuType.Diary is the key by which the button asks the manager to present it.
 */
using Kit;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>Tests the examples in the README of the menus, which must be identical to the code here.</summary>
public sealed class ReadmeTests
{
    [Fact]
    public void TheButtonOpensTheMenu()
    {
        using var game = new HeadlessGame();
        game.Player.xpLevel = 7;
        var root = new MainMenu();
        var diary = DiaryMenu.Build();
        diary.SetActive(false);
        var canvas = Ui.Canvas("interface").With(new MenuManager { rootMenu = root }).Children(
            Ui.Box("root").Fill().With(root).Children(
                Ui.Button("Diary", Styles.Green).OnClick(static () => Main.GetInstance().menuManager.PresentMenu(MenuType.Diary))),
            diary).AddToScene();
        // The old manager's object is destroyed first, because this property leads to the new
        // manager after the next assignment.
        Main.GetInstance().menuManager.Object.DestroyNow();
        Main.GetInstance().menuManager = canvas.Get<MenuManager>()!;
        game.Host.RunFrames(3);

        game.Tap("Diary");
        game.WaitForMenuAnimation();
        Assert.Contains(Scene.FindAll<Label>(), static label => label.Text == "You have reached level 7.");

        game.Tap(game.GetMenu<DiaryMenu>().CloseButton);
        Assert.Equal(MenuType.Main, game.ActiveMenu);
    }

    [Fact]
    public void TheReadmeContainsTheseExamples() =>
        Assert.Empty(ReadmeExamples.FindMissing("../../../game/presentation/menus/README.md"));

    /// <summary>Shows what the player has achieved.</summary>
    public sealed class DiaryMenu() : WindowMenu(MenuType.Diary, "diary_menu")
    {
        private Label _text = null!;

        internal static SceneObject Build()
        {
            // The menu must exist before its window, because the out arguments below fill its
            // fields.
            var menu = new DiaryMenu();
            return Ui.Window("Diary", 800, out menu.CloseButton).With(menu).Children(
                Ui.Text("", Styles.Body).StoreIn(out menu._text));
        }

        public override void OnMenuWillAppear()
        {
            // The text is set on each appearance, not in Build, so it follows the current level.
            base.OnMenuWillAppear();
            _text.Text = $"You have reached level {PlayerUtils.game.player.xpLevel}.";
        }
    }
}

/// <summary>Adds the example's menu to the game's menus.</summary>
internal static class DiaryMenuType
{
    extension(MenuType)
    {
        public static MenuType Diary => (MenuType)19;
    }
}
