using System.Numerics;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;

namespace Game.Tests.Tutorial;

/// <summary>A small farm with a UI of two menus and one button, for testing single lessons.</summary>
internal sealed class LessonStage : IDisposable
{
    public static readonly Rect Hole = new(-100, -100, 200, 200);
    private readonly StillFarm _farm = new();

    public LessonStage(params TutorialData[] lessons)
    {
        var display = new Display(MenuType.InGame);
        var canvas = Ui.Canvas("interface").With(new MenuManager { rootMenu = display }).Children(
            Ui.Box("display").Fill().With(display).Children(
                Ui.Button("below the hole", new BoxStyle("ui/panel")).Size(60, 60).OnClick(() => Clicks++)),
            Ui.Box("shop").Fill().With(new Display(MenuType.Shop))).AddToScene();
        Main.GetInstance().menuManager.Object.DestroyNow();
        Menus = canvas.Get<MenuManager>()!;
        Main.GetInstance().menuManager = Menus;
        Main.GetInstance().inputDisabler = SceneObject.Create("disabler");
        Main.GetInstance().inputDisabler!.SetActive(false);
        Host.RunFrames(3);
        _farm.Config.tutorials = lessons;
        _farm.Config.grid = new GridConfigData { tierPrices = [1000] };
        _farm.Config.decoration = [];
        CropUtils.SetDiscoveredLevel("tomato", 4);
        Begin();
    }

    public HeadlessHost Host => _farm.Host;

    public MenuManager Menus { get; }

    public TutorialController Runner { get; private set; } = null!;

    public StillFarm Farm => _farm;

    /// <summary>The number of clicks on the button below the highlighted area.</summary>
    public int Clicks { get; private set; }

    public List<string> Completed { get; } = [];

    /// <summary>The text of the lesson on the screen, or null if no lesson is shown or a menu hides it.</summary>
    public static string? Speech =>
        SceneObject.Find("TutorialPanel")?.GetInChildren<Label>()?.Text;

    public static bool IsBlocked => SceneObject.Find("disabler") != null;

    /// <summary>Creates a lesson that highlights the centre of the screen and shows its own ID as text.</summary>
    public static TutorialData Lesson(string id, string dismissWhen = "tap_anywhere", params string[] conditions) => new()
    {
        id = id,
        type = "game",
        popupText = id,
        popupRect = new Rect(540, 1500, 800, 200),
        dismissWhen = dismissWhen,
        conditions = conditions,
        showHighlight = true,
        highlightRects = [Hole],
        highlightTransparency = 0.5f,
    };

    /// <summary>Starts the lessons as a start of the game does.</summary>
    public void Begin()
    {
        Runner?.Disable();
        Runner = new TutorialController(_farm.Config.tutorials!) { isEnabled = true };
        Runner.OnStepComplete += Completed.Add;
    }

    public void Run(double seconds = 0.1)
    {
        for (var until = Host.Now.AddSeconds(seconds); Host.Now < until;)
        {
            Host.RunFrames();
            Runner.Update(Time.DeltaTime);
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

    public void Dispose() => _farm.Dispose();

    private sealed class Display(MenuType type) : Menu(type, isOverlay: false)
    {
        public override void Present(Action onComplete) => onComplete();
    }
}
