using System.Numerics;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;

namespace Game.Tests.Tutorial;

/// <summary>A small farm with a UI of two menus and one button, for testing single lessons.</summary>
internal sealed class LessonTestFarm : IDisposable
{
    public static readonly Rect HighlightedArea = new(-100, -100, 200, 200);
    private readonly ManualFarm _farm = new();

    public LessonTestFarm(params TutorialData[] lessons)
    {
        var hud = new TestMenu(MenuType.InGame);
        var canvas = Ui.Canvas("interface").With(new MenuManager { rootMenu = hud }).Children(
            Ui.Box("hud").Fill().With(hud).Children(
                Ui.Button("below the hole", new BoxStyle("ui/panel")).Size(60, 60).OnClick(() => ClickCount++)),
            Ui.Box("shop").Fill().With(new TestMenu(MenuType.Shop))).AddToScene();
        Main.GetInstance().menuManager.Object.DestroyNow();
        Menus = canvas.Get<MenuManager>()!;
        Main.GetInstance().menuManager = Menus;
        Main.GetInstance().inputDisabler = SceneObject.Create("disabler");
        Main.GetInstance().inputDisabler!.SetActive(false);
        Host.RunFrames(3);
        _farm.Config.tutorials = lessons;
        _farm.Config.grid = new GridConfigData { tierPrices = [1000] };
        _farm.Config.decoration = [];
        CropUtils.SetDiscoveredLevel("tomato", level: 4);
        StartTutorial();
    }

    public HeadlessHost Host => _farm.Host;

    public MenuManager Menus { get; }

    public TutorialController Controller { get; private set; } = null!;

    public ManualFarm Farm => _farm;

    /// <summary>The number of clicks on the button below the highlighted area.</summary>
    public int ClickCount { get; private set; }

    public List<string> CompletedLessons { get; } = [];

    /// <summary>The text of the lesson on the screen, or null if no lesson is shown or a menu hides it.</summary>
    public static string? LessonText =>
        SceneObject.Find("TutorialPanel")?.GetInChildren<Label>()?.Text;

    public static bool IsInputDisabled => SceneObject.Find("disabler") != null;

    /// <summary>Creates a lesson that highlights the centre of the screen and shows its own ID as text.</summary>
    public static TutorialData CreateLesson(string id, string dismissWhen = "tap_anywhere", params string[] conditions) => new()
    {
        id = id,
        type = "game",
        popupText = id,
        popupRect = new Rect(540, 1500, 800, 200),
        dismissWhen = dismissWhen,
        conditions = conditions,
        showHighlight = true,
        highlightRects = [HighlightedArea],
        highlightTransparency = 0.5f,
    };

    /// <summary>Starts the lessons as the game does at startup.</summary>
    public void StartTutorial()
    {
        Controller?.Disable();
        Controller = new TutorialController(_farm.Config.tutorials!) { isEnabled = true };
        Controller.OnStepComplete += CompletedLessons.Add;
    }

    public void Run(double seconds = 0.1)
    {
        var endTime = Host.Now.AddSeconds(seconds);
        while (Host.Now < endTime)
        {
            Host.RunFrames();
            Controller.Update(Time.DeltaTime);
        }
    }

    /// <summary>Taps a point relative to the centre of the screen, and runs the lessons for a moment.</summary>
    public void Tap(float x, float y)
    {
        var point = new Vector2(540 + x, 960 + y);
        Host.Press(point);
        Run();
        Host.Release(point);
        Run(0.4);
    }

    /// <summary>Taps a point outside the highlighted area, and runs the lessons for a moment.</summary>
    public void TapOutsideHighlight() => Tap(0, 600);

    public void Dispose() => _farm.Dispose();

    private sealed class TestMenu(MenuType type) : Menu(type, isOverlay: false)
    {
        public override void Present(Action onComplete) => onComplete();
    }
}
