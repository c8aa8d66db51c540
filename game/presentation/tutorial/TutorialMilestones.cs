using MenuSystem;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Regularly checks which lesson conditions are met, and updates their triggers. Ensures a pause between lessons.</summary>
/// <param name="pendingLessons">The lessons that have not been shown yet.</param>
/// <param name="awaitedLessons">The lessons that have been shown but not completed, by the trigger that completes them.</param>
internal sealed class TutorialMilestones(List<TutorialData> pendingLessons, Dictionary<string, List<TutorialData>> awaitedLessons)
{
    private const float UpdateInterval = 1;
    private const float MinimumLessonInterval = 60;

    /// <summary>
    /// The time without any touch that must pass before most lessons start, in seconds. A busy player would dismiss a lesson without
    /// reading it.
    /// </summary>
    private const float MinimumTouchPause = 2;
    private const string LessonIntervalTrigger = "time_to_learn";
    private const string TouchPauseTrigger = "has_paused";

    /// <summary>
    /// Triggers that stay active once their condition has been met. The conditions are checked regularly, but other classes may add a
    /// trigger earlier.
    /// </summary>
    private static readonly (string Trigger, Func<bool> IsMet)[] PermanentTriggers =
    [
        ("discovered_level2_tomato", static () => CropUtils.GetDiscoveredLevel("tomato") > 2),
        ("reached_level_2", static () => Player.xpLevel >= 2),
        ("opened_storage", static () => Main.GetInstance().menuManager.activeMenu?.type == MenuType.Storage),
    ];

    /// <summary>Triggers that are removed when their condition is no longer met. Only those that a lesson needs are checked.</summary>
    private static readonly (string Trigger, Func<bool> IsMet)[] ChangingTriggers =
    [
        ("can_buy_land", static () => HasEntity(GameMatcher.Tile, IsAffordable) && IsLandScarce()),
        ("has_bought_land", static () => HasEntity(GameMatcher.Tile, IsPurchasedLand)),
        ("found_unidentified_crop", static () => HasEntity(GameMatcher.UnidentifiedCrop, static crop => crop.unidentifiedCrop.isVisible)),
        ("received_first_order_for_bread", HasBakeryOrder),
        ("owns_bakery", static () => HasEntity(GameMatcher.Building, static entity => entity.building.data.id == BakeryPlacement.BakeryId)),
        ("has_room_for_bakery", static () => NeedsBakery() && BakeryPlacement.HasFreeSite),
        ("can_make_room_for_bakery",
            static () => NeedsBakery() && !BakeryPlacement.HasFreeSite && BakeryPlacement.FindSiteToClear() != null),
        ("owns_building", static () => HasEntity(GameMatcher.Building, static entity => !entity.building.data.isUnderConstruction)),
        ("has_fetched_from_building", static () => HasCollected("recipe")),
        ("owns_animal", static () => HasEntity(GameMatcher.Animal, static entity => !entity.animal.data.isUnderConstruction)),
        ("has_fetched_from_animal", static () => HasCollected("animal")),
        ("can_merge_houses", static () => MergeableBuildingPairs.Find().Any()),
        ("has_merged_houses", HasMergedHouses),
        ("can_buy_decoration", static () => ConfigUtils.config.decoration.Values.Any(IsAffordable)),
        ("owns_decoration", static () => HasEntity(GameMatcher.Decoration, static _ => true)),
        ("has_daily_challenge", static () => GameServices.GetDailyChallenge().IsChallengeActive()),
        ("can_boost", static () => GameServices.GetAdManager().CanShowRewardedVideo()),
        ("uses_boost", static () => Pools.sharedInstance.game is { hasSeedBoost: true } or { hasHarvestAccelerate: true }),
    ];

    private float _secondsUntilUpdate;
    private float _secondsSinceLesson;
    private float _secondsSinceTouch;

    /// <summary>The names of all tutorial triggers that this class can add.</summary>
    public static IEnumerable<string> Triggers =>
        [.. PermanentTriggers.Concat(ChangingTriggers).Select(static entry => entry.Trigger), LessonIntervalTrigger, TouchPauseTrigger];

    /// <summary>Returns whether the player must finish the lesson before they can continue to play.</summary>
    public static bool IsBlocking(TutorialData lesson) =>
        lesson.id != Lessons.Goodbye && Array.IndexOf(lesson.conditions ?? [], LessonIntervalTrigger) < 0;

    private static PlayerData Player => PlayerUtils.game.player;

    /// <summary>Regularly checks the conditions of the tutorial's triggers. Must be called every frame while no lesson is shown.</summary>
    public void Update(float deltaTime)
    {
        _secondsSinceTouch += deltaTime;
        if (Touch.IsTouched)
        {
            _secondsSinceTouch = 0;
            SetTrigger(LessonIntervalTrigger, isActive: false);
            SetTrigger(TouchPauseTrigger, isActive: false);
        }

        _secondsUntilUpdate -= deltaTime;
        if (_secondsUntilUpdate > 0)
        {
            return;
        }

        _secondsUntilUpdate = UpdateInterval;
        _secondsSinceLesson += UpdateInterval;
        UpdateTriggers();

        var hasPausedTouching = _secondsSinceTouch >= MinimumTouchPause;
        SetTrigger(LessonIntervalTrigger, hasPausedTouching && _secondsSinceLesson >= MinimumLessonInterval);
        SetTrigger(TouchPauseTrigger, hasPausedTouching);
    }

    /// <summary>Updates all tutorial triggers that depend on the state of the game.</summary>
    public void UpdateTriggers()
    {
        foreach (var (trigger, isMet) in PermanentTriggers)
        {
            SetTrigger(trigger, TutorialController.context.HasTrigger(trigger) || isMet());
        }

        foreach (var (trigger, isMet) in ChangingTriggers)
        {
            if (IsTriggerNeeded(trigger))
            {
                SetTrigger(trigger, isMet());
            }
        }
    }

    /// <summary>Restarts the waiting time before the next non-urgent lesson.</summary>
    public void RestartLessonInterval()
    {
        _secondsSinceLesson = 0;
        TutorialController.context.RemoveTrigger(LessonIntervalTrigger);
    }

    internal static bool IsAffordable(Entity tile)
    {
        var land = tile.tile.data;
        return land.isUnlocked && !land.isBought && land.price <= Player.softCurrency;
    }

    private static bool IsAffordable(DecorationConfigData decoration) =>
        decoration.unlockLevel <= Player.xpLevel && decoration.purchaseCost <= Player.softCurrency;

    private static bool IsPurchasedLand(Entity tile)
    {
        var ring = GridUtils.GetRing(tile.tile.gridEntity.gridConfig.gridSize, tile.tile.position);
        return tile.tile.data.isBought && ring > 1;
    }

    /// <summary>Returns whether at most a third of the player's land is empty, so that buying more land is useful.</summary>
    private static bool IsLandScarce()
    {
        var grid = Pools.sharedInstance.game!.grid;
        var ownedTileCount = 0;
        var emptyTileCount = 0;
        foreach (var entity in grid.tiles)
        {
            var tile = entity.tile;
            if (!tile.data.isBought)
            {
                continue;
            }

            ownedTileCount++;
            if (grid.items[tile.position.x, tile.position.y] == null)
            {
                emptyTileCount++;
            }
        }

        return emptyTileCount * 3 <= ownedTileCount;
    }

    /// <summary>
    /// Returns whether the player has ever collected a product of the given type. Unlike ingredients and feed, delivered products stay in
    /// the storage list when their amount is 0.
    /// </summary>
    private static bool HasCollected(string type) => Player.products.Keys.Any(id => ProductUtils.GetProductConfig(id).type == type);

    private static bool HasMergedHouses() =>
        ConfigUtils.config.buildings.Keys.Any(static id => BuildingUtils.GetDiscoveredLevel(id) > 1)
        || ConfigUtils.config.animals.Keys.Any(static id => AnimalUtils.GetDiscoveredLevel(id) > 1);

    private static bool HasBakeryOrder() => Player.orders.activeOrders.Exists(static order => order.requirements.Keys.Any(IsBakeryProduct));

    private static bool IsBakeryProduct(string product) => ProductUtils.GetProductBuildingConfig(product)?.id == BakeryPlacement.BakeryId;

    private static bool NeedsBakery() => HasBakeryOrder() && BuildingUtils.IsBuildingUnlocked(BakeryPlacement.BakeryId);

    private bool IsTriggerNeeded(string trigger)
    {
        foreach (var lesson in pendingLessons)
        {
            if (lesson.skipWhen == trigger || Array.IndexOf(lesson.conditions ?? [], trigger) >= 0)
            {
                return true;
            }
        }

        return awaitedLessons.ContainsKey(trigger);
    }

    private static void SetTrigger(string trigger, bool isActive)
    {
        var context = TutorialController.context;
        if (context.HasTrigger(trigger) == isActive)
        {
            return;
        }

        if (isActive)
        {
            context.AddTrigger(trigger);
        }
        else
        {
            context.RemoveTrigger(trigger);
        }
    }

    private static bool HasEntity(Matcher matcher, Predicate<Entity> condition) =>
        Array.Exists(Pools.sharedInstance.game!.GetGroup(matcher).Entities, condition);
}
