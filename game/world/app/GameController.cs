using System.Collections;
using Nexo;
using Nexo.Entities;
using Vrelworks.Framework.Core.App;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;

namespace Vrelworks.Orchado;

/// <summary>Runs the farm: updates its systems in every frame, saves when the player leaves, and cleans up at the end.</summary>
public sealed class GameController : Component
{
    private Systems? _systems;

    public SaveManager saveManager { get; set; } = null!;

    private static Pool GamePool => Pools.sharedInstance.game!;

    /// <summary>Creates the farm's systems, in the order in which they run in each frame.</summary>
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

    /// <summary>Advances the growth of a crop by the time that the player was away, in seconds.</summary>
    public void AddTimeForCrops(Entity entity, float seconds)
    {
        OfflineProgress.Advance(entity.crop.data, seconds);
        var view = entity.FindView<CropViewController>();
        view?.UpdateVisual();
        if (entity.isUnidentifiedSeed && entity.crop.data.level > 1)
        {
            entity.isUnidentifiedSeed = false;
            view?.ShowCropName();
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

    protected override void OnStart() => VXApp.RunStartupStep("The farm could not be opened.", CreateFarm);

    protected override void OnUpdate()
    {
        if (_systems != null)
        {
            SessionUtils.IncreaseDuration(Time.UnscaledDeltaTime);
            _systems.Execute();
            _systems.Cleanup();
        }
    }

    /// <summary>Saves the farm and completes all running animations, before the entities are destroyed.</summary>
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
        var startType = GetStartType(endGameType);
        if (startType != null)
        {
            AnalyticsUtils.SendStartEvent(startType);
        }
    }

    private static string? GetStartType(string endGameType) => endGameType switch
    {
        "endg" => "newg",
        "rewarded" => "from_rewarded",
        "interstitial" => "from_interstitial",
        _ => null,
    };

    /// <summary>Creates the farm. If that fails, the farm is neither updated nor saved.</summary>
    private void CreateFarm()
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

    private void HandleOnPause(object? sender, EventArgs e) => HandleApplicationPause(isPaused: true);

    private void HandleOnResume(object? sender, EventArgs e) => HandleApplicationPause(isPaused: false);

    private void HandleApplicationPause(bool isPaused)
    {
        SavedGame.PausedAt = isPaused ? Clock.UtcNow : null;
        var session = SessionUtils.sessionData;
        if (session == null)
        {
            return;
        }

        if (isPaused)
        {
            HandlePause(session);
        }
        else if (session.canResumeFromBackground)
        {
            // The end of the session has already been reported, so a new session starts.
            HandleResume(session);
        }
    }

    private static void HandlePause(SessionData session)
    {
        SavedGame.Save();
        // An interstitial has already sent its own end event when it was shown.
        if (session.endGameType is "endg" or "rewarded")
        {
            AnalyticsUtils.SendEndEvent(session.endGameType);
            session.canResumeFromBackground = true;
        }
    }

    private void HandleResume(SessionData session)
    {
        // The player left the game, instead of only watching an advertisement.
        if (session.endGameType == "endg")
        {
            SavedGame.IncreaseGameIndex();
            GameServices.GetAdManager().SetInitialOrderInterstitialCounter();
        }

        StartCoroutine(SendEventsAfterOneFrame(session.endGameType));
        var game = PlayerUtils.game;
        var timeBoost = game.player.permanentTimeBoost;
        var boostedSeconds = OfflineProgress.GetSecondsSince(game.world!.savedTime) * timeBoost;
        EngineConsole.Log($"Game continue with: {boostedSeconds} extra seconds (Time Boost: {timeBoost})");
        AddElapsedTime(boostedSeconds);
        if (Lessons.IsDone(Lessons.Seed))
        {
            UiUtils.UpdateContext();
        }

        SessionUtils.InitSessionData();
    }

    /// <summary>Advances the farm by the time that passed while the player was away.</summary>
    /// <param name="seconds">The time in seconds, including the player's time boost.</param>
    private void AddElapsedTime(float seconds)
    {
        ForEachEntity(GameMatcher.Crop, crop => AddTimeForCrops(crop, seconds));
        ForEachEntity(GameMatcher.Building, building => BuildingUtils.AdvanceAfterPause(building, seconds));
        ForEachEntity(GameMatcher.Animal, animal => AnimalUtils.AddTimeForAnimals(animal, seconds));
        if (GamePool.hasHarvestAccelerate)
        {
            GamePool.ReplaceHarvestAccelerate(GamePool.harvestAccelerate.timer - seconds);
        }

        // A permanent seed boost has no remaining time.
        var isSeedBoostTemporary = GamePool.hasSeedBoost && GamePool.seedBoost.timer > 0;
        if (isSeedBoostTemporary)
        {
            GamePool.ReplaceSeedBoost(GamePool.seedBoost.timer - seconds);
        }
    }

    private static void ForEachEntity(Matcher matcher, Action<Entity> action) => Array.ForEach(GamePool.GetGroup(matcher).Entities, action);
}
