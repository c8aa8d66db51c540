using Nexo.Entities;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <content>Harvesting, merging and planting.</content>
internal sealed partial class SimulatedPlayer
{
    /// <summary>The last free tiles are kept for what can be merged at once.</summary>
    private const int TilesForMerging = 2;
    private const double SecondsBetweenHarvests = 12;

    /// <summary>Customers who have to wait longer for a crop get another plant of it.</summary>
    private const double LongWait = 90;

    /// <summary>Also by those who save for something large, when it costs less than this part of their gold: customers bring more.</summary>
    private const int SmallPart = 10;
    private DateTimeOffset _nextHarvest;

    private static Entity[] Crops => Pool.GetGroup(GameMatcher.Crop).Entities;

    private static Entity[] Items => Pool.GetGroup(GameMatcher.GridElement).Entities;

    private static IEnumerable<Entity> Tiles => Pool.grid.tiles.Cast<Entity>();

    private static bool HasPair => Items.GroupBy(Kind.Of).Any(static items => items.Key is { Level: > 0, IsCrop: true } && items.Count() > 1);

    private static int FreeTiles => Tiles.Count(static tile => IsFree(tile.tile));

    private static bool IsFree(TileComponent tile) => tile.data.isBought && Pool.grid.items[tile.position.x, tile.position.y] == null;

    /// <summary>Catches the seeds that drift by, as long as there is room for what they become.</summary>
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

    /// <summary>Sweeps over all that is ripe, now and then.</summary>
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

        // There is more to a large farm than sweeping over it.
        _nextHarvest = _host.Now.AddSeconds(Math.Max(SecondsBetweenHarvests, sweep * _pace * 3));
        return ripe.Length > 0;
    }

    private static bool IsRipe(Entity e) =>
        (e.hasCrop && e.crop.data.fruitAmount > 0)
        || (e.hasAnimal && e.animal.data.productAmount > 0)
        || (e.hasBuilding && e.building.data.readyAmount > 0);

    /// <summary>Merges what is equal, the smallest first; larger plants only when the farm is full.</summary>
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

    /// <summary>Whether the challenge of the day asks for a plant, and there are none to spare.</summary>
    private static bool IsKeptForChallenge(Kind kind) =>
        GameServices.GetDailyChallenge().IsChallengeActive()
        && Player.dailyChallenge!.orders.Exists(order => order.type == kind.Id && order.level == kind.Level)
        && Crops.Count(e => Kind.Of(e) == kind) < 3;

    /// <summary>Whether the challenge of the day asks for a larger plant than there is.</summary>
    private static bool IsMissingForChallenge(string id) =>
        GameServices.GetDailyChallenge().IsChallengeActive()
        && Player.dailyChallenge!.orders.Exists(order => order.type == id && CropUtils.GetCrop(id, order.level) == null);

    /// <summary>Buys a seed of what the customers will have to wait for longest, or else one that brings the next new plant nearer.</summary>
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

    /// <summary>What the seeds cost that are still missing for a plant which the player has never had.</summary>
    private static double PriceOfNextPlant(string id)
    {
        var next = Math.Max(2, CropUtils.GetDiscoveredLevel(id)) + 1;
        var planted = Crops.Where(e => e.crop.data.id == id).Sum(static e => SeedsFor(Math.Max(2, e.crop.data.level)));
        return next > Config.crops[id].maxLevel ? double.PositiveInfinity : (SeedsFor(next) - planted) * PriceOf(id);
    }

    private static double SeedsFor(int level) => 1 << (level - 2);

    private static int PriceOf(string seed) => Config.crops[seed].purchaseCost[0];

    /// <summary>Whoever saves for something large still buys what costs next to nothing.</summary>
    private static bool CanAfford(string seed, int times) =>
        Math.Max(Player.softCurrency - Savings(), Player.softCurrency / 100) >= PriceOf(seed) * times;

    private static bool CanMergeSoon(string id) =>
        CropUtils.GetCrop(id, 2) != null || CropUtils.GetCrop(id, 1) != null || !Array.Exists(Crops, e => e.crop.data.id == id);

    /// <summary>Sells the least plant of a full farm on which nothing can be merged, so that there is room for a seed.</summary>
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

    /// <summary>What an item is to the eye. Its level is 0 while it cannot be merged.</summary>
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
