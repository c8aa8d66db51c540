using Nexo.Entities;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <content>Harvesting, merging and planting.</content>
internal sealed partial class SimulatedPlayer
{
    /// <summary>The number of tiles that are kept free for plants that can soon be merged.</summary>
    private const int TilesForMerging = 2;
    private const double SecondsBetweenHarvests = 12;

    /// <summary>If customers have to wait longer than this for a crop, in seconds, the player plants more of it.</summary>
    private const double LongWait = 90;

    /// <summary>
    /// A seed for an order is bought despite savings if it costs at most this fraction of the player's gold (a tenth), because the order
    /// earns more.
    /// </summary>
    private const int SmallPart = 10;
    private DateTimeOffset _nextHarvest;

    private static Entity[] Crops => Pool.GetGroup(GameMatcher.Crop).Entities;

    private static Entity[] Items => Pool.GetGroup(GameMatcher.GridElement).Entities;

    private static IEnumerable<Entity> Tiles => Pool.grid.tiles.Cast<Entity>();

    private static bool HasPair => Items.GroupBy(Kind.Of).Any(static items => items.Key is { Level: > 0, IsCrop: true } && items.Count() > 1);

    private static int FreeTiles => Tiles.Count(static tile => IsFree(tile.tile));

    private static bool IsFree(TileComponent tile) => tile.data.isBought && Pool.grid.items[tile.position.x, tile.position.y] == null;

    /// <summary>Catches a flying seed, if there is space for the plant.</summary>
    private bool CatchSeed()
    {
        var seeds = Pool.GetGroup(GameMatcher.FlyingSeed);
        if (seeds.Count == 0 || FreeTiles <= TilesForMaker())
        {
            return false;
        }

        var seed = Array.Find(seeds.Entities, static e => e.hasView && e.view.controller.position.Y is > -6 and < 6);
        if (seed == null)
        {
            return false;
        }

        Spend(1);
        new FloatingInputController().ActivateFlyingSeed(seed);
        return true;
    }

    /// <summary>Harvests everything that is ripe, at intervals.</summary>
    private bool Harvest()
    {
        if (_host.Now < _nextHarvest)
        {
            return false;
        }

        var ripe = Array.FindAll(Items, IsRipe);
        Array.ForEach(ripe, static e => e.isHarvest = true);
        var sweep = ripe.Length == 0 ? 0 : 1 + (ripe.Length * 0.12);
        Spend(sweep);

        // On a large farm, harvesting should not take up all of the player's time.
        _nextHarvest = _host.Now.AddSeconds(Math.Max(SecondsBetweenHarvests, sweep * _pace * 3));
        return ripe.Length > 0;
    }

    private static bool IsRipe(Entity e) =>
        (e.hasCrop && e.crop.data.fruitAmount > 0)
        || (e.hasAnimal && e.animal.data.productAmount > 0)
        || (e.hasBuilding && e.building.data.readyAmount > 0);

    /// <summary>
    /// Merges two equal items, the smallest first. Larger plants are only merged if the farm is full or the daily challenge needs them.
    /// </summary>
    private bool Merge()
    {
        var isFull = FreeTiles <= TilesForMerging + TilesForMaker();
        return MergePair(kind => (isFull || kind.Level <= 2 || !kind.IsCrop || IsMissingForChallenge(kind.Id)) && !IsKeptForChallenge(kind));
    }

    private bool MergePair(Predicate<Kind> isWanted)
    {
        var pairs = Items.GroupBy(Kind.Of).Where(static items => items.Key.Level > 0 && items.Count() > 1);
        if (pairs.Where(items => isWanted(items.Key)).MinBy(static items => items.Key.Level) is not { } pair)
        {
            return false;
        }

        pair.First().AddPlacement(Pool.gridEntity!, pair.ElementAt(1).gridElement.origin);
        Diary.Merges++;
        Spend(1.2);
        return true;
    }

    /// <summary>Returns whether the daily challenge needs an item of this kind, and there are fewer than three of them.</summary>
    private static bool IsKeptForChallenge(Kind kind) =>
        GameServices.GetDailyChallenge().IsChallengeActive()
        && Player.dailyChallenge!.orders.Exists(order => order.type == kind.Id && order.level == kind.Level)
        && Crops.Count(e => Kind.Of(e) == kind) < 3;

    /// <summary>Returns whether the daily challenge needs a plant of this crop at a level that the farm does not have.</summary>
    private static bool IsMissingForChallenge(string id) =>
        GameServices.GetDailyChallenge().IsChallengeActive()
        && Player.dailyChallenge!.orders.Exists(order => order.type == id && CropUtils.GetCrop(id, order.level) == null);

    /// <summary>
    /// Buys a seed: first for the order that would have to wait longest, then for the daily challenge, otherwise the cheapest way to a new
    /// level of plant.
    /// </summary>
    private bool Plant()
    {
        var free = FreeTiles - TilesForMaker();
        if (free <= 0)
        {
            return ClearTile();
        }

        var seeds = PlayerUtils.getUnlockedItemTypes();
        var id = seeds.Where(static id => (CanAfford(id, 1) || Player.softCurrency >= PriceOf(id) * SmallPart) && Demand.SecondsToGrow(id) > LongWait)
                .MaxBy(Demand.SecondsToGrow)
            ?? seeds.Where(static id => CanAfford(id, 3) && IsMissingForChallenge(id)).MinBy(PriceOf)
            ?? seeds.Where(id => CanAfford(id, 3) && (free > TilesForMerging || CanMergeSoon(id))).MinBy(PriceOfNextPlant);
        if (id == null)
        {
            return false;
        }

        CropUtils.BuyCrop(id, 1, true);
        Spend(0.7);
        return true;
    }

    /// <summary>Returns the price of the seeds that are still missing to merge a plant of an undiscovered level.</summary>
    private static double PriceOfNextPlant(string id)
    {
        var next = Math.Max(2, CropUtils.GetDiscoveredLevel(id)) + 1;
        var planted = Crops.Where(e => e.crop.data.id == id).Sum(static e => SeedsFor(Math.Max(2, e.crop.data.level)));
        return next > Config.crops[id].maxLevel ? double.PositiveInfinity : (SeedsFor(next) - planted) * PriceOf(id);
    }

    private static double SeedsFor(int level) => 1 << (level - 2);

    private static int PriceOf(string seed) => Config.crops[seed].purchaseCost[0];

    /// <summary>
    /// Returns whether the player can afford a seed without using savings. Seeds that cost almost nothing are always affordable.
    /// </summary>
    private static bool CanAfford(string seed, int times) =>
        Math.Max(Player.softCurrency - Savings(), Player.softCurrency / 100) >= PriceOf(seed) * times;

    private static bool CanMergeSoon(string id) =>
        CropUtils.GetCrop(id, 2) != null || CropUtils.GetCrop(id, 1) != null || !Array.Exists(Crops, e => e.crop.data.id == id);

    /// <summary>Sells the least valuable plant if the farm is full and nothing can be merged, to make space for a seed.</summary>
    private bool ClearTile()
    {
        var young = Player.hasPermanentSeedBoost ? 3 : 2;
        var least = Crops.Where(e => e.crop.data.level > young && !IsKeptForChallenge(Kind.Of(e)))
            .GroupBy(static e => e.crop.data.id).Where(static plants => plants.Count() > 1).SelectMany(static plants => plants)
            .MinBy(static e => Config.crops[e.crop.data.id].sellReward[e.crop.data.level - 1]);
        if (HasPair || least == null || !CanAfford(PlayerUtils.getLastUnlockedItemType(), 1))
        {
            return false;
        }

        least.isCompost = true;
        Spend(2.5);
        return true;
    }

    /// <summary>Identifies items that look equal and can be merged. The level is 0 if an item cannot be merged.</summary>
    private readonly record struct Kind(string Id, int Level, bool IsCrop)
    {
        public static Kind Of(Entity e) => e switch
        {
            { isDestroy: true } => default,
            { hasCrop: true, crop.data: { level: > 1 } crop } => Below(Config.crops[crop.id].maxLevel, crop.id, crop.level, true),
            { hasUnidentifiedCrop: true, unidentifiedCrop.data: var crop } => new Kind(crop.id, crop.level, false),
            { hasBuilding: true, building.data: { isUnderConstruction: false, activeRecipe: null } building } =>
                Below(Config.buildings[building.id].maxLevel, building.id, building.level, false),
            { hasAnimal: true, animal.data: { isUnderConstruction: false } animal } =>
                Below(Config.animals[animal.id].maxLevel, animal.id, animal.level, false),
            _ => default,
        };

        private static Kind Below(int highest, string id, int level, bool isCrop) => new(id, level < highest ? level : 0, isCrop);
    }
}
