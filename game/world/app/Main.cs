using System.Collections;
using MenuSystem;
using Nexo;
using Vrelworks.Framework.Core.App;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Orchado;

/// <summary>The entry point of the game in the scene. Starts the services and then the farm.</summary>
public class Main : Component
{
    private const float FirstAdLoadDelay = 10;
    private const float AdLoadInterval = 60;
    private const string TomatoDiscoveredTrigger = "discovered_level2_tomato";
    private static readonly Color WaterColor = new(0.4140625f, 0.73828125f, 0.875f);
    private static Main? _instance;

    static Main() => StaticState.OnReset(static () =>
    {
        _instance = null;
        DEBUG_MODE = false;
        tutorialController = null;
    });

    /// <summary>Whether the farm runs much faster and new orders arrive more quickly, for testing.</summary>
    public static bool DEBUG_MODE { get; set; }

    /// <summary>The controller of the running game's tutorial, or null before the game has started.</summary>
    public static TutorialController? tutorialController { get; set; }

    public MenuManager menuManager { get; set; } = null!;

    /// <summary>An invisible object in front of the farm that blocks all touches while it is active.</summary>
    public SceneObject? inputDisabler { get; set; }

    /// <summary>The farm's root object, or null if no game is running.</summary>
    public SceneObject? game { get; private set; }

    public static Main GetInstance() => _instance ?? throw new InvalidOperationException("The scene has no Main component.");

    /// <summary>Starts the services, and then the farm.</summary>
    public void StartServices()
    {
        Touch.IsMultiTouchEnabled = false;
        GameServices.Initialize(InitialCall);
    }

    /// <summary>Creates the entity pools and templates, and starts the game.</summary>
    public void InitialCall()
    {
        Pools.sharedInstance.SetAllPools();
        PooledTemplates.Register(Object);
        StartGame();
    }

    public void SetInputDisabler(bool isActive)
    {
        inputDisabler?.SetActive(isActive);
        game?.Get<InputController>()?.gridDraggingController.isEnabled = !isActive;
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

    private static IEnumerator LoadAdsRegularly()
    {
        yield return Wait.Seconds(FirstAdLoadDelay);
        while (true)
        {
            GameServices.GetAdManager().PrepareInterstitial();
            GameServices.GetAdManager().PrepareRewardedVideo();
            yield return Wait.Seconds(AdLoadInterval);
        }
    }

    private void StartGame()
    {
        GameServices.GetGDPRClientService().ShowPolicyChangeNoticePopup(new TOSNoticeViewController());
        GameServices.GetOrders().Migrate();
        GameServices.GetAdManager().Initialize();
        GameServices.GetStoreManager().FinishInterruptedPurchases();
        PlayerUtils.GrantDueLevelUpBonus();

        AttributionEventUtils.OnLaunch();
        AnalyticsUtils.IniitalizeConstantEvents();
        UiUtils.UpdateContext();

        StartCoroutine(PlayAfterOneFrame());
        StartCoroutine(LoadAdsRegularly());
        Camera.Main.Background = WaterColor;
        PlayerUtils.MigratePermanentHarvestBoost();
    }

    private IEnumerator PlayAfterOneFrame()
    {
        yield return null;
        VXApp.RunStartupStep("The farm could not be opened.", Play);

        // The farm must be visible before the following steps, which block the game for a while.
        yield return null;
        yield return null;

        // If the farm could not be opened, the start screen has already shown any errors.
        if (SavedGame.HasFarm)
        {
            DataErrorDialog.ShowInDebugBuilds();
        }

        // All objects that exist now are long-lived. Collecting them here moves them to the oldest generation, which avoids long pauses
        // during the game, and returns the memory that was only needed during startup.
        GC.Collect();
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        yield return null;
        GameServices.GetAdManager().StartAdvertising();
    }

    private void Play()
    {
        ConfigUtils.InitTutorialData();
        GameServices.GetAudioService().PlayMusic(volume: 1, pitch: 1);
        game = Templates.Instantiate("Modules/GameModule");
        menuManager.PresentMenu(MenuType.InGame);
        var lessons = Array.FindAll(ConfigUtils.config.tutorials!, static lesson => lesson.type == "game");
        tutorialController = new TutorialController(lessons) { isEnabled = true };
        if (IsTomatoTriggerMissing())
        {
            TutorialController.context.AddTrigger(TomatoDiscoveredTrigger);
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

    /// <summary>
    /// Returns whether the trigger for the discovery of a tomato plant must be added again, because the player discovered the plant before
    /// the game was restarted and has not completed the lesson about seeds yet.
    /// </summary>
    private static bool IsTomatoTriggerMissing()
    {
        // The seed is level 1, so players see this plant as level 2.
        const int DiscoveredPlantLevel = 3;
        var lessonCompletion = PlayerUtils.game.player.tutorialData;
        var isOrderLessonOpen = lessonCompletion != null && !lessonCompletion.GetValueOrDefault(Lessons.Order);
        if (isOrderLessonOpen && CropUtils.GetDiscoveredLevel("tomato") >= DiscoveredPlantLevel)
        {
            return true;
        }

        // The lessons about orders start only after this discovery, so a player who has completed them must have discovered the plant.
        return Lessons.IsDone(Lessons.Delivery) && !Lessons.IsDone(Lessons.Seed);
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
