using Nexo.Entities;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <content>Harvesting, merging and planting.</content>
internal sealed partial class SimulatedPlayer
{
    /// <summary>The number of tiles that are kept free for plants that can soon be merged.</summary>
    private const int TilesForMerging = 2;
    private const double MinSecondsBetweenHarvests = 12;

    /// <summary>
    /// The longest time in seconds that customers should wait for a crop. If they would wait longer, the player plants more of the crop.
    /// </summary>
    private const double LongWait = 90;

    /// <summary>
    /// The player buys seeds for orders even if they are saving gold, provided that they have at least this many times the price of the
    /// seed.
    /// </summary>
    private const int SmallPriceDivisor = 10;

    /// <summary>The number of seeds that the player must be able to afford before they buy a seed that no order needs.</summary>
    private const int MinAffordableSeeds = 3;
    private DateTimeOffset _nextHarvest;

    private static Entity[] Crops => Pool.GetGroup(GameMatcher.Crop).Entities;

    private static Entity[] Items => Pool.GetGroup(GameMatcher.GridElement).Entities;

    private static IEnumerable<Entity> Tiles => Pool.grid.tiles.Cast<Entity>();

    private static bool HasPair =>
        Items.GroupBy(ItemKind.FromItem).Any(static items => items.Key is { Level: > 0, IsCrop: true } && items.Count() > 1);

    private static int FreeTileCount => Tiles.Count(static tile => IsFree(tile.tile));

    private static bool IsFree(TileComponent tile) => tile.data.isBought && Pool.grid.items[tile.position.x, tile.position.y] == null;

    /// <summary>Catches a seed that is flying past, if there is space to plant it. Returns false if no seed was caught.</summary>
    private bool CatchSeed()
    {
        const float MaxDistanceFromCenter = 6;
        var flyingSeeds = Pool.GetGroup(GameMatcher.FlyingSeed);
        if (flyingSeeds.Count == 0 || FreeTileCount <= GetReservedTileCount())
        {
            return false;
        }

        var visibleSeed = Array.Find(
            flyingSeeds.Entities,
            static seed => seed.hasView && Math.Abs(seed.view.controller.position.Y) < MaxDistanceFromCenter);
        if (visibleSeed == null)
        {
            return false;
        }

        SpendTime(seconds: 1);
        new FloatingInputController().ActivateFlyingSeed(visibleSeed);
        return true;
    }

    /// <summary>Harvests everything that is ripe. Returns false if nothing is ripe, or if the last harvest was only a moment ago.</summary>
    private bool Harvest()
    {
        const double SecondsPerItem = 0.12;
        if (_host.Now < _nextHarvest)
        {
            return false;
        }

        var ripeItems = Array.FindAll(Items, IsRipe);
        Array.ForEach(ripeItems, static item => item.isHarvest = true);
        var harvestSeconds = ripeItems.Length == 0 ? 0 : 1 + (ripeItems.Length * SecondsPerItem);
        SpendTime(harvestSeconds);

        // On a large farm, harvesting should take up at most a quarter of the player's time.
        var minPauseSeconds = harvestSeconds * _durationFactor * 3;
        _nextHarvest = _host.Now.AddSeconds(Math.Max(MinSecondsBetweenHarvests, minPauseSeconds));
        return ripeItems.Length > 0;
    }

    private static bool IsRipe(Entity item) =>
        (item.hasCrop && item.crop.data.fruitAmount > 0)
        || (item.hasAnimal && item.animal.data.productAmount > 0)
        || (item.hasBuilding && item.building.data.readyAmount > 0);

    /// <summary>Merges two identical items of the lowest possible level. Returns false if nothing was merged.</summary>
    /// <remarks>Larger plants are only merged if the farm is full or the daily challenge needs them.</remarks>
    private bool Merge()
    {
        var isFull = FreeTileCount <= TilesForMerging + GetReservedTileCount();
        return MergePair(kind =>
        {
            var isWorthMerging = isFull || kind.Level <= 2 || !kind.IsCrop || IsMissingForChallenge(kind.Id);
            return isWorthMerging && !IsKeptForChallenge(kind);
        });
    }

    private bool MergePair(Predicate<ItemKind> canMerge)
    {
        var mergeableItems = Items.GroupBy(ItemKind.FromItem)
            .Where(items => items.Key.Level > 0 && items.Count() > 1 && canMerge(items.Key))
            .MinBy(static items => items.Key.Level);
        if (mergeableItems == null)
        {
            return false;
        }

        var target = mergeableItems.ElementAt(1);
        mergeableItems.First().AddPlacement(Pool.gridEntity!, target.gridElement.origin);
        History.MergeCount++;
        SpendTime(seconds: 1.2);
        return true;
    }

    /// <summary>
    /// Returns whether items of this kind must not be merged or sold, because the daily challenge needs them and the farm has fewer than
    /// three.
    /// </summary>
    private static bool IsKeptForChallenge(ItemKind kind) =>
        GameServices.GetDailyChallenge().IsChallengeActive()
        && Player.dailyChallenge!.orders.Exists(order => order.type == kind.Id && order.level == kind.Level)
        && Crops.Count(plant => ItemKind.FromItem(plant) == kind) < 3;

    /// <summary>Returns whether the daily challenge needs a plant of this crop at a level that the farm does not have.</summary>
    private static bool IsMissingForChallenge(string crop) =>
        GameServices.GetDailyChallenge().IsChallengeActive()
        && Player.dailyChallenge!.orders.Exists(order => order.type == crop && CropUtils.GetCrop(crop, order.level) == null);

    /// <summary>
    /// Buys and plants the most useful seed. If the farm is full, sells a plant instead. Returns false if neither was possible.
    /// </summary>
    /// <remarks>
    /// Preferably buys a seed for the order that would have to wait longest. Otherwise, buys a seed for the daily challenge, or a seed of
    /// the crop whose next level is cheapest to reach.
    /// </remarks>
    private bool Plant()
    {
        var freeTileCount = FreeTileCount - GetReservedTileCount();
        if (freeTileCount <= 0)
        {
            return ClearTile();
        }

        var crop = ChooseCrop(freeTileCount);
        if (crop == null)
        {
            return false;
        }

        CropUtils.BuyCrop(crop, level: 1, spendCoin: true);
        SpendTime(seconds: 0.7);
        return true;
    }

    private static string? ChooseCrop(int freeTileCount)
    {
        var crops = PlayerUtils.getUnlockedItemTypes();
        var cropForOrder = crops.Where(static crop => CanBuyForOrder(crop) && OrderDemand.GetGrowingSeconds(crop) > LongWait)
            .MaxBy(OrderDemand.GetGrowingSeconds);
        if (cropForOrder != null)
        {
            return cropForOrder;
        }

        var cropForChallenge = crops.Where(static crop => CanAfford(crop, MinAffordableSeeds) && IsMissingForChallenge(crop))
            .MinBy(GetSeedPrice);
        if (cropForChallenge != null)
        {
            return cropForChallenge;
        }

        return crops.Where(crop => CanAfford(crop, MinAffordableSeeds) && (freeTileCount > TilesForMerging || CanMergeSoon(crop)))
            .MinBy(GetPriceOfNextLevel);
    }

    private static bool CanBuyForOrder(string crop) =>
        CanAfford(crop, seedCount: 1) || Player.softCurrency >= GetSeedPrice(crop) * SmallPriceDivisor;

    /// <summary>
    /// Returns the price of the seeds that the player still needs to reach the crop's next, undiscovered level by merging. Returns infinity
    /// if there is no such level.
    /// </summary>
    private static double GetPriceOfNextLevel(string crop)
    {
        // A seed grows into a plant of level 2 without merging.
        var nextLevel = Math.Max(2, CropUtils.GetDiscoveredLevel(crop)) + 1;
        if (nextLevel > Config.crops[crop].maxLevel)
        {
            return double.PositiveInfinity;
        }

        var plantedSeeds = Crops.Where(plant => plant.crop.data.id == crop)
            .Sum(static plant => GetSeedCount(Math.Max(2, plant.crop.data.level)));
        return (GetSeedCount(nextLevel) - plantedSeeds) * GetSeedPrice(crop);
    }

    /// <summary>
    /// Returns how many seeds are needed to get a plant of the given level by merging. One seed grows into a plant of level 2.
    /// </summary>
    private static double GetSeedCount(int level) => 1 << (level - 2);

    private static int GetSeedPrice(string crop) => Config.crops[crop].purchaseCost[0];

    /// <summary>Returns whether the player can pay for the seeds without touching the gold that they are saving.</summary>
    /// <remarks>Seeds that cost at most 1 % of the player's gold are always affordable.</remarks>
    private static bool CanAfford(string crop, int seedCount)
    {
        var availableGold = Math.Max(Player.softCurrency - GetSavings(), Player.softCurrency / 100);
        return availableGold >= GetSeedPrice(crop) * seedCount;
    }

    /// <summary>
    /// Returns whether it is useful to plant this crop, because the new plant could soon be merged or would be the first of its kind.
    /// </summary>
    private static bool CanMergeSoon(string crop) =>
        CropUtils.GetCrop(crop, level: 2) != null
        || CropUtils.GetCrop(crop, level: 1) != null
        || !Array.Exists(Crops, plant => plant.crop.data.id == crop);

    /// <summary>
    /// Sells the least valuable plant if the farm is full and nothing can be merged, to make space for a seed. Returns false if nothing was
    /// sold.
    /// </summary>
    private bool ClearTile()
    {
        if (HasPair || !CanAfford(PlayerUtils.getLastUnlockedItemType(), seedCount: 1))
        {
            return false;
        }

        // New plants are kept, because they can soon be merged. So is the last plant of each crop.
        var levelOfNewPlants = Player.hasPermanentSeedBoost ? 3 : 2;
        var leastValuable = Crops
            .Where(plant => plant.crop.data.level > levelOfNewPlants && !IsKeptForChallenge(ItemKind.FromItem(plant)))
            .GroupBy(static plant => plant.crop.data.id)
            .Where(static plants => plants.Count() > 1)
            .SelectMany(static plants => plants)
            .MinBy(static plant => Config.crops[plant.crop.data.id].sellReward[plant.crop.data.level - 1]);
        if (leastValuable == null)
        {
            return false;
        }

        // The game sells all crops that are marked as compost.
        leastValuable.isCompost = true;
        SpendTime(seconds: 2.5);
        return true;
    }

    /// <summary>
    /// The kind of an item. Two items of the same kind can be merged. Items that cannot be merged have level 0, for example because they
    /// have reached the highest level.
    /// </summary>
    private readonly record struct ItemKind(string Id, int Level, bool IsCrop)
    {
        public static ItemKind FromItem(Entity item) => item switch
        {
            { isDestroy: true } => default,

            // Seeds have level 1, and cannot be merged until they have grown.
            { hasCrop: true, crop.data: { level: > 1 } crop } => Create(crop.id, crop.level, Config.crops[crop.id].maxLevel, isCrop: true),
            { hasUnidentifiedCrop: true, unidentifiedCrop.data: var crop } => new ItemKind(crop.id, crop.level, IsCrop: false),
            { hasBuilding: true, building.data: { isUnderConstruction: false, activeRecipe: null } building } =>
                Create(building.id, building.level, Config.buildings[building.id].maxLevel, isCrop: false),
            { hasAnimal: true, animal.data: { isUnderConstruction: false } animal } =>
                Create(animal.id, animal.level, Config.animals[animal.id].maxLevel, isCrop: false),
            _ => default,
        };

        private static ItemKind Create(string id, int level, int maxLevel, bool isCrop) => new(id, level < maxLevel ? level : 0, isCrop);
    }
}
