using System.Collections;
using MenuSystem;
using Nexo;
using Vrelworks.Framework.Core.App;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Orchado;

/// <summary>The game's entry in the scene: it starts the services, then the farm.</summary>
public class Main : Component
{
    private const float FirstAdPreparation = 10;
    private const float AdPreparationInterval = 60;
    private const string LeavesDiscovered = "discovered_level2_tomato";
    private static readonly Color Water = new(0.4140625f, 0.73828125f, 0.875f);
    private static Main? _instance;

    static Main() => ProcessState.OnReset(static () =>
    {
        _instance = null;
        DEBUG_MODE = false;
        tutorialController = null;
    });

    /// <summary>Runs crops, pens and buildings faster and lets orders come quickly.</summary>
    public static bool DEBUG_MODE { get; set; }

    /// <summary>The lessons of the running game.</summary>
    public static TutorialController? tutorialController { get; set; }

    public MenuManager menuManager { get; set; } = null!;

    /// <summary>Lies over the farm and takes all touches while it is active.</summary>
    public SceneObject? inputDisabler { get; set; }

    /// <summary>The farm with all that runs it, once the game is played.</summary>
    public SceneObject? game { get; private set; }

    public static Main GetInstance() => _instance ?? throw new InvalidOperationException("The game's entry is not in the scene.");

    /// <summary>Starts the services, and the farm as soon as they run.</summary>
    public void Begin()
    {
        Touch.IsMultiTouchEnabled = false;
        GameServices.Initialize(InitialCall);
    }

    /// <summary>Builds what the farm is made of and begins to play.</summary>
    public void InitialCall()
    {
        Pools.sharedInstance.SetAllPools();
        PooledTemplates.Register(Object);
        StartGame();
    }

    public void SetInputDisabler(bool val)
    {
        inputDisabler?.SetActive(val);
        game?.Get<InputController>()?.gridDraggingController.isEnabled = !val;
    }

    public SaveManager GetSaveManager() => game!.Get<GameController>()!.saveManager;

    public void GameOver()
    {
        game?.Destroy();
        game = null;
        menuManager.PresentMenu(MenuType.Main);
    }

    public void BackToTheMenu() => GameOver();

    protected override void OnCreated()
    {
        _instance = this;
        GameLoop.AfterFirstScene(DebugOptions.Create);
    }

    protected override void OnUpdate() => tutorialController?.Update(Time.DeltaTime);

    private static IEnumerator PrepareAds()
    {
        yield return Wait.Seconds(FirstAdPreparation);
        while (true)
        {
            GameServices.GetAdManager().PrepareInterstitial();
            GameServices.GetAdManager().PrepareRewardedVideo();
            yield return Wait.Seconds(AdPreparationInterval);
        }
    }

    private void StartGame()
    {
        GameServices.GetGDPRClientService().ShowPolicyChangeNoticePopup(new TOSNoticeViewController());
        GameServices.GetOrders().Migrate();
        GameServices.GetAdManager().Initialize();
        GameServices.GetStoreManager().FinishInterruptedPurchases();
        PlayerUtils.PayDueLevelUpBonus();
        AttributionEventUtils.OnLaunch();
        AnalyticsUtils.IniitalizeConstantEvents();
        UiUtils.UpdateContext();
        StartRoutine(PlayAfterOneFrame());
        StartRoutine(PrepareAds());
        Camera.Main.Background = Water;
        PlayerUtils.MigratePermanentHarvestBoost();
    }

    private IEnumerator PlayAfterOneFrame()
    {
        yield return null;
        VXApp.RunStartupStep("The farm could not be opened.", Play);
        yield return null;
        yield return null;

        // What stands now, stays. Aged here, it will not hold up the player in the middle of the game; what the start needed is given back.
        GC.Collect();
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        yield return null;
        GameServices.GetAdManager().Begin();
    }

    private void Play()
    {
        ConfigUtils.InitTutorialData();
        GameServices.GetAudioService().PlayMusic(1, 1);
        game = Templates.Instantiate("Modules/GameModule");
        menuManager.PresentMenu(MenuType.InGame);
        tutorialController = new TutorialController(Array.FindAll(ConfigUtils.config.tutorials!, static lesson => lesson.type == "game"))
        {
            isEnabled = true,
        };
        if (IsReadyToMerge())
        {
            TutorialController.context.AddTrigger(LeavesDiscovered);
        }

        if (Lessons.IsDone(Lessons.Goodbye))
        {
            GameServices.GetAdManager().ShowBanner();
        }
        else
        {
            tutorialController.OnStepComplete += TutorialController_OnStepComplete;
        }
    }

    /// <summary>Whether a lesson was interrupted that only begins when the player discovers something.</summary>
    private static bool IsReadyToMerge()
    {
        var isBeforeFirstOrder = PlayerUtils.game.player.tutorialData is { } lessons && !lessons.GetValueOrDefault(Lessons.Order);
        return (isBeforeFirstOrder && CropUtils.GetDiscoveredLevel("tomato") > 2)
            || (Lessons.IsDone(Lessons.Delivery) && !Lessons.IsDone(Lessons.Seed));
    }

    private void TutorialController_OnStepComplete(string stepId)
    {
        if (stepId == Lessons.Seed)
        {
            AttributionEventUtils.OnTutorialComplete();
        }
        else if (stepId == Lessons.Goodbye)
        {
            GameServices.GetAdManager().ShowBanner();
        }
    }
}
