using System.Collections;
using Nexo;
using Nexo.Entities;
using Vrelworks.Framework.Core.App;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;

namespace Vrelworks.Orchado;

/// <summary>Runs the farm: its systems each frame, what happens when the player leaves and comes back, and its end.</summary>
public sealed class GameController : Component
{
    private Systems? _systems;

    public SaveManager saveManager { get; set; } = null!;

    private static Pool GamePool => Pools.sharedInstance.game!;

    /// <summary>All that happens on the farm in a frame, in this order.</summary>
    public Systems createSystems(Pools pools)
    {
        var pool = pools.game!;
        return new Systems()
            .Add(new IncrementTickSystem(), pool)
            .Add(new InitializeGameSystem(), pool)
            .Add(new ViewSystem(Object), pool)
            .Add(new AddObjectNameSystem(), pool)
            .Add(new SelectionSystem(), pool)
            .Add(new MergeHighlightSystem(), pool)
            .Add(new PositionSystem(), pool)
            .Add(new ScaleSystem(), pool)
            .Add(new AngleSystem(), pool)
            .Add(new PlacementSystem(), pool)
            .Add(new MergeSystem(), pool)
            .Add(new CropSystem(), pool)
            .Add(new BuildingSystem(), pool)
            .Add(new AnimalSystem(), pool)
            .Add(new HarvestAccelerateSystem(), pool)
            .Add(new SeedBostSystem(), pool)
            .Add(new HarvestSystem(), pool)
            .Add(new ComposterSystem(), pool)
            .Add(new HarvestParticleSystem(), pool)
            .Add(new ParticleDestroySystem(), pool)
            .Add(new FlyingSeedSystem(), pool)
            .Add(new DailyChallengeSystem(), pool)
            .Add(new DestroyEntitySystem(), pool);
    }

    /// <summary>Lets the time away pass for a crop.</summary>
    public void AddTimeForCrops(Entity e, float timeDiff)
    {
        TimeAway.Credit(e.crop.data, timeDiff);
        var view = e.ViewAs<CropViewController>();
        view?.UpdateVisual();
        if (e.isUnidentifiedSeed && e.crop.data.level > 1)
        {
            e.isUnidentifiedSeed = false;
            view?.TellWhatItIs();
        }
    }

    protected override void OnCreated() => saveManager = SceneObject.Create("SaveManager").Add<SaveManager>();

    protected override void OnEnabled()
    {
        AppLifeCycleManager.OnPause += HandleOnPause;
        AppLifeCycleManager.OnResume += HandleOnResume;
    }

    protected override void OnDisabled()
    {
        AppLifeCycleManager.OnPause -= HandleOnPause;
        AppLifeCycleManager.OnResume -= HandleOnResume;
    }

    protected override void OnStart() => VXApp.RunStartupStep("The farm could not be opened.", BuildFarm);

    protected override void OnUpdate()
    {
        if (_systems != null)
        {
            SessionUtils.IncreaseDuration(Time.UnscaledDeltaTime);
            _systems.Execute();
            _systems.Cleanup();
        }
    }

    /// <summary>Saves first; what ends after that finds its entities still there.</summary>
    protected override void OnDestroyed()
    {
        saveManager.Save();
        saveManager.Object.Destroy();
        SavedGame.HasFarm = false;
        Tweens.CompleteAll();
        _systems?.TearDown();
        _systems?.DeactivateCollectors();
        GamePool.ClearComponentStacks();
        GamePool.ClearGroups();
        GamePool.DestroyAllEntities();
        GamePool.ResetCreationIndex();
        GamePool.RemoveEventHandlers();
    }

    private static IEnumerator SendEventsAfterOneFrame(string endGameType)
    {
        yield return null;
        if (StartTypeAfter(endGameType) is { } startType)
        {
            AnalyticsUtils.SendStartEvent(startType);
        }
    }

    private static string? StartTypeAfter(string endGameType) => endGameType switch
    {
        "endg" => "newg",
        "rewarded" => "from_rewarded",
        "interstitial" => "from_interstitial",
        _ => null,
    };

    /// <summary>A farm that cannot be built is neither run nor saved.</summary>
    private void BuildFarm()
    {
        var systems = createSystems(Pools.sharedInstance);
        try
        {
            systems.Initialize();
            _systems = systems;
        }
        catch
        {
            GamePool.DestroyAllEntities();
            throw;
        }
    }

    private void HandleOnPause(object? sender, EventArgs e) => HandleApplicationPause(true);

    private void HandleOnResume(object? sender, EventArgs e) => HandleApplicationPause(false);

    private void HandleApplicationPause(bool isPaused)
    {
        SavedGame.LeftAt = isPaused ? Clock.UtcNow : null;
        if (SessionUtils.sessionData is not { } session)
        {
            return;
        }

        if (isPaused)
        {
            Leave(session);
        }
        else if (session.canResumeFromBackground)
        {
            ComeBack(session);
        }
    }

    private static void Leave(SessionData session)
    {
        SavedGame.Save();
        if (session.endGameType is "endg" or "rewarded")
        {
            AnalyticsUtils.SendEndEvent(session.endGameType);
            session.canResumeFromBackground = true;
        }
    }

    private void ComeBack(SessionData session)
    {
        if (session.endGameType == "endg")
        {
            SavedGame.IncreaseGameIndex();
            GameServices.GetAdManager().SetInitialOrderInterstitialCounter();
        }

        StartRoutine(SendEventsAfterOneFrame(session.endGameType));
        var (player, world) = (PlayerUtils.game.player, PlayerUtils.game.world!);
        var extra = TimeAway.Since(world.savedTime) * player.permanentTimeBoost;
        EngineConsole.Log($"Game continue with: {extra} extra seconds (Time Boost: {player.permanentTimeBoost})");
        Credit(extra);
        if (Lessons.IsDone(Lessons.Seed))
        {
            UiUtils.UpdateContext();
        }

        SessionUtils.InitSessionData();
    }

    private void Credit(float extra)
    {
        ForAll(GameMatcher.Crop, crop => AddTimeForCrops(crop, extra));
        ForAll(GameMatcher.Building, building => BuildingUtils.CatchUp(building, extra));
        ForAll(GameMatcher.Animal, animal => AnimalUtils.AddTimeForAnimals(animal, extra));
        if (GamePool.hasHarvestAccelerate)
        {
            GamePool.ReplaceHarvestAccelerate(GamePool.harvestAccelerate.timer - extra);
        }

        // The permanent one has no end that could come closer.
        if (GamePool.hasSeedBoost && GamePool.seedBoost.timer > 0)
        {
            GamePool.ReplaceSeedBoost(GamePool.seedBoost.timer - extra);
        }
    }

    private static void ForAll(Matcher kind, Action<Entity> action) =>
        Array.ForEach(GamePool.GetGroup(kind).Entities, action);
}
