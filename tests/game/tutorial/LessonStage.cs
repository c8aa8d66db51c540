using System.Numerics;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;

namespace Game.Tests.Tutorial;

/// <summary>A small farm under an interface of two menus and one button, on which lessons are tried.</summary>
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

    /// <summary>How often the button below the hole was clicked.</summary>
    public int Clicks { get; private set; }

    public List<string> Completed { get; } = [];

    /// <summary>What the lesson on screen says; none while there is no lesson or it gives way.</summary>
    public static string? Speech =>
        SceneObject.Find("TutorialPanel")?.GetInChildren<Label>()?.Text;

    public static bool IsBlocked => SceneObject.Find("disabler") != null;

    /// <summary>A lesson with a hole in the middle that says its own name.</summary>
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

    /// <summary>Begins to teach as at a start of the game.</summary>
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

    /// <summary>Taps a point counted from the middle of the view, and lets the lessons go on.</summary>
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
