using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Notices when the farm opens something new, so that a lesson can speak of it, and leaves the player in peace between lessons.</summary>
internal sealed class TutorialMilestones
{
    private const float SecondsBetweenLooks = 1;
    private const float SecondsOfPeace = 60;
    private const string Rested = "time_to_learn";

    private static readonly (string Trigger, Func<bool> HasHappened)[] News =
    [
        ("discovered_level2_tomato", static () => CropUtils.GetDiscoveredLevel("tomato") > 2),
        ("reached_level_2", static () => Player.xpLevel >= 2),
        ("can_buy_land", static () => Player.softCurrency >= ConfigUtils.config.grid.tierPrices[0]),
        ("found_unidentified_crop", static () => Count(GameMatcher.UnidentifiedCrop) > 0),
        ("unlocked_decoration", static () => ConfigUtils.config.decoration.Values.Any(static d => d.unlockLevel <= Player.xpLevel)),
        ("owns_building", static () => HasFinished(GameMatcher.Building, static e => e.building.data.isUnderConstruction)),
        ("owns_animal", static () => HasFinished(GameMatcher.Animal, static e => e.animal.data.isUnderConstruction)),
        ("has_daily_challenge", static () => GameServices.GetDailyChallenge().IsChallengeActive()),
        ("can_boost", static () => GameServices.GetAdManager().CanShowRewardedVideo()),
    ];

    private float _untilLook;
    private float _peace;

    private static PlayerData Player => PlayerUtils.game.player;

    /// <summary>Called each frame in which no lesson runs.</summary>
    public void Update(float deltaTime)
    {
        _untilLook -= deltaTime;
        if (_untilLook > 0)
        {
            return;
        }

        _untilLook = SecondsBetweenLooks;
        _peace += SecondsBetweenLooks;
        foreach (var (trigger, hasHappened) in News)
        {
            AddOnce(trigger, hasHappened);
        }

        if (_peace >= SecondsOfPeace)
        {
            AddOnce(Rested, static () => true);
        }
    }

    /// <summary>A lesson begins: the next one of the kind that can wait comes later.</summary>
    public void Rest()
    {
        _peace = 0;
        TutorialController.context.RemoveTrigger(Rested);
    }

    private static void AddOnce(string trigger, Func<bool> hasHappened)
    {
        var context = TutorialController.context;
        if (!context.HasTrigger(trigger) && hasHappened())
        {
            context.AddTrigger(trigger);
        }
    }

    private static int Count(Matcher kind) => Pools.sharedInstance.game!.GetGroup(kind).Count;

    private static bool HasFinished(Matcher kind, Predicate<Entity> isUnderConstruction) =>
        !Array.TrueForAll(Pools.sharedInstance.game!.GetGroup(kind).Entities, isUnderConstruction);
}
