/*
 * Offers a ready matcher for each component kind, so that callers can ask a pool for the entities
 * of a kind without building a matcher each time. The property initializers run once, when the
 * class is initialized, and each passes its slot from GameComponentIds to Of, which makes the
 * matcher and attaches the component names. PoolUniques passes some of these matchers to
 * Pool.GetGroup to find the entities that hold unique values.
 */
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>One matcher for each component kind, made once.</summary>
public static class GameMatcher
{
    /// <summary>
    /// The getter returns the same instance on each call, so a change to its state would reach
    /// everyone who uses this matcher.
    /// </summary>
    public static Matcher Angle { get; } = Of(GameComponentIds.Angle);

    public static Matcher Animal { get; } = Of(GameComponentIds.Animal);

    public static Matcher Building { get; } = Of(GameComponentIds.Building);

    public static Matcher Compost { get; } = Of(GameComponentIds.Compost);

    public static Matcher Composter { get; } = Of(GameComponentIds.Composter);

    public static Matcher Crop { get; } = Of(GameComponentIds.Crop);

    public static Matcher Decoration { get; } = Of(GameComponentIds.Decoration);

    public static Matcher Destroy { get; } = Of(GameComponentIds.Destroy);

    public static Matcher Draggable { get; } = Of(GameComponentIds.Draggable);

    public static Matcher Dragged { get; } = Of(GameComponentIds.Dragged);

    public static Matcher FlyingSeed { get; } = Of(GameComponentIds.FlyingSeed);

    public static Matcher GameStatus { get; } = Of(GameComponentIds.GameStatus);

    public static Matcher Grid { get; } = Of(GameComponentIds.Grid);

    public static Matcher GridConfig { get; } = Of(GameComponentIds.GridConfig);

    public static Matcher GridElement { get; } = Of(GameComponentIds.GridElement);

    public static Matcher HarvestAccelerate { get; } = Of(GameComponentIds.HarvestAccelerate);

    /// <summary>
    /// The slot comes from the constant of the same name, not from the position of the property, so
    /// these properties can be reordered freely, unlike the arrays in GameComponentIds.
    /// </summary>
    public static Matcher Harvest { get; } = Of(GameComponentIds.Harvest);

    public static Matcher HarvestParticle { get; } = Of(GameComponentIds.HarvestParticle);

    public static Matcher InputStatus { get; } = Of(GameComponentIds.InputStatus);

    public static Matcher Merge { get; } = Of(GameComponentIds.Merge);

    public static Matcher ObjectName { get; } = Of(GameComponentIds.ObjectName);

    public static Matcher Particle { get; } = Of(GameComponentIds.Particle);

    public static Matcher Placement { get; } = Of(GameComponentIds.Placement);

    public static Matcher Position { get; } = Of(GameComponentIds.Position);

    public static Matcher Prefab { get; } = Of(GameComponentIds.Prefab);

    public static Matcher Scale { get; } = Of(GameComponentIds.Scale);

    public static Matcher SeedBoost { get; } = Of(GameComponentIds.SeedBoost);

    public static Matcher Selected { get; } = Of(GameComponentIds.Selected);

    public static Matcher Tick { get; } = Of(GameComponentIds.Tick);

    public static Matcher Tile { get; } = Of(GameComponentIds.Tile);

    public static Matcher UnidentifiedCrop { get; } = Of(GameComponentIds.UnidentifiedCrop);

    public static Matcher UnidentifiedSeed { get; } = Of(GameComponentIds.UnidentifiedSeed);

    public static Matcher View { get; } = Of(GameComponentIds.View);

    /// <summary>
    /// Expects a slot from GameComponentIds, since the names attached below are indexed by those
    /// numbers.
    /// </summary>
    private static Matcher Of(int kind)
    {
        var matcher = Matcher.AllOf(kind);
        // Without the names a matcher knows its kind only as a number, such as 12 for Grid. This
        // is the array that Pools also passes to the game pool, so both use the same names.
        matcher.ComponentNames = GameComponentIds.componentNames;
        return matcher;
    }
}
