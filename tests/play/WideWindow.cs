using System.Numerics;
using Benchmarks;
using MenuSystem;
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;

namespace Play;

/// <summary>
/// Plays a headless game in the window size of a new player, to find out where to click in the real window. Positions are from 0 to 1,
/// measured from the upper left of the window.
/// </summary>
internal static class WideWindow
{
    public const string StoredSize = "1248 780 free";
    private const int Width = 1248;
    private const int Height = 780;
    private const double TimeoutSeconds = 30;

    /// <summary>A position on the water, away from all controls.</summary>
    public static readonly (double X, double Y) WaterPosition = (0.01, 0.5);

    /// <summary>
    /// Returns the lessons of a new player up to sowing, and where each lesson asks the player to drag, or to click if there is no target.
    /// </summary>
    public static List<(string Lesson, (double X, double Y) From, (double X, double Y)? To)> FindLessons()
    {
        using var host = new HeadlessHost(QuietConsole.StartGame);
        NewPlayer.AcceptTerms(host);
        Rendering.SetWindow(Width, Height);
        var lessons = new List<(string Lesson, (double X, double Y) From, (double X, double Y)? To)>();
        while (lessons.LastOrDefault().Lesson != Lessons.Seed)
        {
            var lesson = WaitForNextLesson(host, lessons.Count);
            var (from, to) = LessonHand.GetGesture(lesson);
            lessons.Add((lesson.id, ToWindowPosition(from), to == null ? null : ToWindowPosition(to.Value)));
            host.PerformGesture(lesson);
        }

        return lessons;
    }

    /// <summary>Returns, for each menu of a saved farm, the clicks that open the menu.</summary>
    public static List<(MenuType Menu, (double X, double Y) Button)[]> FindMenus(string folder)
    {
        using var host = new HeadlessHost(QuietConsole.StartGame, folder);
        for (var waitedSeconds = 0.0; waitedSeconds < TimeoutSeconds && !SavedGame.HasFarm; waitedSeconds += 0.25)
        {
            host.Run(0.25);
        }

        Rendering.SetWindow(Width, Height);
        host.Run(3);
        var menuManager = Main.GetInstance().menuManager;
        var pool = Pools.sharedInstance.game!;
        var hud = menuManager.Object.GetInChildren<InGameMenu>(includeInactive: true)!;
        var firstOrder = hud.OrderScrollRect.GetCurrentListItems()[0].Object;
        return
        [
            [(MenuType.Storage, GetPosition(hud.StorageButton))],
            [(MenuType.Shop, GetPosition(hud.ShopButton))],
            [(MenuType.ScreenshotShare, GetPosition(hud.ScreenshotButton))],
            [(MenuType.DailyChallenge, GetPosition(hud.DailyChallengeItem))],
            .. pool.GetGroup(GameMatcher.Building).Entities.Select(static building => new[] { (MenuType.Building, GetPosition(building)) }),
            [(MenuType.AnimalInfo, GetPosition(pool.GetGroup(GameMatcher.Animal).Entities.First()))],
            [(MenuType.ItemInfo, GetPosition(pool.GetGroup(GameMatcher.Crop).Entities.First()))],
            FindSubmenu(
                GetPosition(hud.SettingsButton),
                MenuType.Settings,
                MenuType.Credits,
                static () => GetMenu<SettingsMenu>().CreditsButton.Object),
            FindSubmenu(
                GetPosition(pool.GetGroup(GameMatcher.Decoration).Entities.First()),
                MenuType.DecorationInfo,
                MenuType.CustomPopup,
                static () => GetMenu<DecorationInfoMenu>().SellButton.Object),
            FindSubmenu(GetPosition(firstOrder), MenuType.InGame, MenuType.LevelUp, static () => GetMenu<InGameMenu>().OrderToolTip.Object),
        ];

        // Opens the first menu to find the button of the second one.
        (MenuType Menu, (double X, double Y) Button)[] FindSubmenu(
            (double X, double Y) firstButton, MenuType first, MenuType second, Func<SceneObject> findSecondButton)
        {
            var window = Rendering.Window;
            host.Tap(
                new Vector2(window.X + ((float)firstButton.X * window.Width), window.Y + ((1 - (float)firstButton.Y) * window.Height)));
            host.Run(1);
            var secondButton = GetPosition(findSecondButton());
            menuManager.PopToRoot();
            host.Run(1);
            return [(first, firstButton), (second, secondButton)];
        }
    }

    private static T GetMenu<T>()
        where T : Menu => Main.GetInstance().menuManager.Object.GetInChildren<T>(includeInactive: true)!;

    /// <summary>Runs the game until the next lesson starts.</summary>
    private static TutorialData WaitForNextLesson(HeadlessHost host, int completedLessonCount)
    {
        for (var waitedSeconds = 0.0; waitedSeconds < TimeoutSeconds; waitedSeconds += 0.25)
        {
            if (Main.tutorialController is { isRunning: true, activeTutorial: { } lesson } && lesson.step > completedLessonCount)
            {
                return lesson;
            }

            // The game shows each newly discovered item until the player clicks.
            if (SavedGame.HasFarm && Main.GetInstance().menuManager.activeMenu?.type == MenuType.ItemDiscovered)
            {
                host.Run(1.5);
                host.Tap(new Vector2(Rendering.Window.X + 40, Screen.Height / 2f));
            }

            host.Run(0.25);
        }

        throw new TimeoutException($"No lesson has started {TimeoutSeconds} seconds after lesson {completedLessonCount}.");
    }

    private static (double X, double Y) GetPosition(Component component) => GetPosition(component.Object);

    private static (double X, double Y) GetPosition(SceneObject sceneObject)
    {
        var transform = sceneObject.Get<UiTransform>()!;
        return ToWindowPosition(transform.ToScreen(transform.Area).Center);
    }

    private static (double X, double Y) GetPosition(Entity entity)
    {
        var position = entity.view.controller.position;
        return ToWindowPosition(Camera.Main.WorldToScreen(new Vector2(position.X, position.Y)));
    }

    /// <summary>Converts a screen position to a position from 0 to 1 in the window.</summary>
    private static (double X, double Y) ToWindowPosition(Vector2 point)
    {
        var window = Rendering.Window;
        return ((point.X - window.X) / window.Width, 1 - ((point.Y - window.Y) / window.Height));
    }
}
