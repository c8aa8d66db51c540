using Nexo.Entities;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <content>Orders, buildings, animals, land and decorations.</content>
internal sealed partial class SimulatedPlayer
{
    private const int MaxLevel = 5;
    private static readonly IntVector2 BlockSize = new(2, 2);
    private DateTime _dateOfLastChallenge;
    private int _movesForNextBuilding;

    private bool CompleteOrder()
    {
        var orders = GameServices.GetOrders();
        var readyOrder = Player.orders.activeOrders.Find(orders.IsOrderReady);
        if (readyOrder == null)
        {
            return false;
        }

        SpendTime(seconds: 2.5);
        History.AddOrder(readyOrder.rewardGold);
        return orders.tryCompleteQuest(readyOrder.id);
    }

    private bool CompleteDailyChallenge()
    {
        var challengeService = GameServices.GetDailyChallenge();
        var isReady = challengeService.CanCompleteChallenge();
        var challenge = challengeService.GetActiveChallenge();
        if (challenge != null && challenge.startDate != _dateOfLastChallenge)
        {
            // Record whether the challenge can be completed as soon as it appears. Such a challenge needs no effort.
            _dateOfLastChallenge = challenge.startDate;
            History.ChallengesReadyAtStart.Add(isReady);
        }

        if (!isReady || challenge == null)
        {
            return false;
        }

        SpendTime(seconds: 3);
        History.AddChallenge(DailyChallengeUtils.GetCoinReward(challenge));
        challengeService.CompleteChallenge();
        return true;
    }

    private bool FeedAnimal()
    {
        var hungryAnimal = Array.Find(Pool.GetGroup(GameMatcher.Animal).Entities, CanFeed);
        if (hungryAnimal == null)
        {
            return false;
        }

        UiUtils.Animal.SetCurrentAnimal(hungryAnimal);
        AnimalUtils.FeedAnimal();
        SpendTime(seconds: 2);
        return true;
    }

    private static bool CanFeed(Entity pen)
    {
        var animal = pen.animal.data;
        var config = Config.animals[animal.id];
        return animal is { isUnderConstruction: false, isActive: false }
            && animal.productAmount < config.capacity[animal.level - 1]
            && OrderDemand.GetSpareAmount(config.animalFeed) >= config.feedCost[animal.level - 1];
    }

    /// <summary>
    /// Starts a recipe in an idle building, preferably one whose product an order needs. Returns false if no recipe was started.
    /// </summary>
    private bool StartRecipe()
    {
        foreach (var entity in Pool.GetGroup(GameMatcher.Building).Entities)
        {
            var isIdle = entity.building.data is { isUnderConstruction: false, activeRecipe: null };
            // Buildings must be idle to be merged, so those that can be merged do not start a recipe.
            if (!isIdle || HasMergePartner(entity))
            {
                continue;
            }

            if (ChooseRecipe(entity.building.data) is { } recipe)
            {
                BuildingUtils.StartCrafting(entity, recipe);
                SpendTime(seconds: 2.5);
                return true;
            }
        }

        return false;
    }

    /// <summary>
    /// Returns whether the farm has another building that can be merged with this one. Buildings must be idle to be merged.
    /// </summary>
    private static bool HasMergePartner(Entity idle) => Array.Exists(
        Pool.GetGroup(GameMatcher.Building).Entities,
        other => other != idle && BuildingUtils.IsMergeable(other.building.data, idle.building.data));

    /// <summary>Returns the recipe that the building should start, or null if no product is needed.</summary>
    /// <remarks>
    /// Prefers a product that an order needs. Otherwise, chooses a scarce product, but only if there are plenty of ingredients.
    /// </remarks>
    private static RecipeData? ChooseRecipe(BuildingGridData building)
    {
        var recipes = Config.buildings[building.id].GetRecipes(building.level)
            .Where(static recipe => HasIngredients(recipe, batchCount: 1))
            .ToArray();
        var recipeForOrder = Array.Find(recipes, static recipe => OrderDemand.GetMissingAmount(recipe.outputId[0]) > 0);
        if (recipeForOrder != null)
        {
            return recipeForOrder;
        }

        // The missing amount is negative if there is more than the orders need.
        return recipes.Where(static recipe => HasIngredients(recipe, batchCount: 4))
            .Where(static recipe => OrderDemand.GetMissingAmount(recipe.outputId[0]) > -recipe.outputAmount[0])
            .MaxBy(static recipe => OrderDemand.GetMissingAmount(recipe.outputId[0]));
    }

    private static bool HasIngredients(RecipeData recipe, int batchCount) =>
        CropUtils.IsCropInStock(recipe.inputId[0]) && OrderDemand.GetSpareAmount(recipe.inputId[0]) >= recipe.inputAmount[0] * batchCount;

    /// <summary>
    /// Buys the next building or pen. If there is no space for it, makes space instead. Returns false if neither is possible.
    /// </summary>
    private bool BuyBuildingOrPen()
    {
        var next = FindNextBuildingOrPen();
        if (next == null || Player.softCurrency < next.Value.Cost)
        {
            return false;
        }

        var hasSpace = GridUtils.GetRandomEmptyTileWithSize(Pool.gridEntity!, BlockSize).x >= 0;
        if (!hasSpace)
        {
            return MakeSpace();
        }

        var id = next.Value.Id;
        if (Config.buildings.ContainsKey(id))
        {
            BuildingUtils.BuyBuilding(id);
        }
        else
        {
            AnimalUtils.BuyAnimal(id);
        }

        History.AddPurchase(id);
        History.MovesPerBuilding.Add(_movesForNextBuilding);
        _movesForNextBuilding = 0;
        SpendTime(seconds: 4);
        return true;
    }

    /// <summary>
    /// Returns the amount of gold that the player saves for the next building, pen or tile, or 0 if all prices are out of reach.
    /// </summary>
    private static int GetSavings()
    {
        var savingsForMaker = GetPriceWithinReach(FindNextBuildingOrPen()?.Cost);

        // The player saves for land only as long as there is something to merge in the meantime.
        var needsLand = FreeTileCount <= TilesForMerging && HasPair;
        var savingsForLand = needsLand ? GetPriceWithinReach(FindCheapestTile()?.tile.data.price) : 0;
        return Math.Max(savingsForMaker, savingsForLand);
    }

    /// <summary>Returns the number of tiles to keep free for the next building or pen.</summary>
    private static int GetReservedTileCount() => GetPriceWithinReach(FindNextBuildingOrPen()?.Cost) > 0 ? BlockSize.x * BlockSize.y : 0;

    /// <summary>
    /// Returns the price if the player already has more than a fifth of it. Otherwise returns 0, because saving for it would take too long.
    /// </summary>
    private static int GetPriceWithinReach(int? price) => Player.softCurrency * 5L > price ? price.Value : 0;

    /// <summary>Returns the cheapest building or pen that is worth buying, either new or for merging, or null if there is none.</summary>
    private static (string Id, int Cost)? FindNextBuildingOrPen()
    {
        var buildings = Config.buildings.Values.Where(static building => BuildingUtils.IsBuildingUnlocked(building.id))
            .Select(static building => (Id: building.id, Cost: building.purchaseCost));
        var animals = Config.animals.Values.Where(static animal => AnimalUtils.IsAnimalUnlocked(animal.id))
            .Select(static animal => (Id: animal.id, Cost: animal.purchaseCost));
        foreach (var item in buildings.Concat(animals).OrderBy(static item => item.Cost))
        {
            if (IsWorthBuying(item))
            {
                return item;
            }
        }

        return null;
    }

    /// <summary>Returns whether a building or pen is worth buying.</summary>
    /// <remarks>
    /// A player who already owns one of the same kind only buys more if they can pay for as many as they need to reach the next level by
    /// merging.
    /// </remarks>
    private static bool IsWorthBuying((string Id, int Cost) candidate)
    {
        var buildings = Items.Where(item => item.hasBuilding && item.building.data.id == candidate.Id)
            .Select(static item => item.building.data.level);
        var pens = Items.Where(item => item.hasAnimal && item.animal.data.id == candidate.Id).Select(static item => item.animal.data.level);
        int[] ownedLevels = [.. buildings, .. pens];
        if (ownedLevels.Length == 0)
        {
            return true;
        }

        // Merging two items raises the level by 1, so an item of level n consists of 2^(n-1) bought ones.
        var highestLevel = ownedLevels.Max();
        var ownedItemCount = ownedLevels.Sum(static level => 1 << (level - 1));
        var missingItemCount = (1 << highestLevel) - ownedItemCount;

        // The player spends less than half of their gold on merging, and could still afford two more items.
        const int SpareItemCount = 2;
        var requiredGold = candidate.Cost * (missingItemCount + SpareItemCount) * 2;
        return highestLevel < MaxLevel && missingItemCount > 0 && Player.softCurrency > requiredGold;
    }

    /// <summary>
    /// Moves an item out of the way of a new building or pen, or buys land if there is no free tile for the item. Returns false if neither
    /// is possible.
    /// </summary>
    private bool MakeSpace()
    {
        var buildingSite = FindBlockWithFewestItems();
        var freeTiles = Tiles.Where(tile => IsFree(tile.tile) && buildingSite?.Cells.Contains(tile.tile.position) != true).ToArray();
        if (buildingSite == null || freeTiles.Length < buildingSite.Value.Items.Length)
        {
            return BuyLand(priceFactor: 1);
        }

        buildingSite.Value.Items[0].AddPlacement(Pool.gridEntity!, freeTiles[0].tile.position);
        _movesForNextBuilding++;
        SpendTime(seconds: 1.2);
        return true;
    }

    /// <summary>
    /// Returns the block of 2 x 2 bought tiles with the fewest items, or null if there is none. Ignores blocks with items that occupy
    /// several tiles.
    /// </summary>
    private static (List<IntVector2> Cells, Entity[] Items)? FindBlockWithFewestItems()
    {
        (List<IntVector2> Cells, Entity[] Items)? best = null;
        var gridSize = Pool.gridEntity!.gridConfig.gridSize;
        for (var x = 0; x <= gridSize.x - BlockSize.x; x++)
        {
            for (var y = 0; y <= gridSize.y - BlockSize.y; y++)
            {
                var cells = GridUtils.GetGridPositions(new IntVector2(x, y), BlockSize);
                if (!cells.TrueForAll(static cell => Pool.grid.tiles[cell.x, cell.y].tile.data.isBought))
                {
                    continue;
                }

                var items = cells.Select(static cell => Pool.grid.items[cell.x, cell.y]).OfType<Entity>().ToArray();
                var hasOnlySmallItems = Array.TrueForAll(items, static item => item.gridElement.size == IntVector2.one);
                if (hasOnlySmallItems && (best == null || items.Length < best.Value.Items.Length))
                {
                    best = (cells, items);
                }
            }
        }

        return best;
    }

    /// <summary>Buys a tile if the farm is full and there is enough gold. Returns false if no tile was bought.</summary>
    private bool BuyLand() => FreeTileCount <= GetReservedTileCount() && BuyLand(priceFactor: 1.1f);

    /// <param name="priceFactor">How much gold the player must have, relative to the price of the tile.</param>
    private bool BuyLand(float priceFactor)
    {
        var cheapestTile = FindCheapestTile();
        var savingsForBuilding = GetPriceWithinReach(FindNextBuildingOrPen()?.Cost);
        var availableGold = Player.softCurrency - savingsForBuilding;
        if (cheapestTile == null || availableGold < cheapestTile.tile.data.price * priceFactor)
        {
            return false;
        }

        GridUtils.PurchaseTile(cheapestTile);
        History.AddLand();
        SpendTime(seconds: 1.5);
        return true;
    }

    private static Entity? FindCheapestTile() => Tiles.Where(static tile => tile.tile.data is { isUnlocked: true, isBought: false })
        .MinBy(static tile => tile.tile.data.price);

    /// <summary>Buys a new decoration if it costs less than half of the player's gold. Returns false if nothing was bought.</summary>
    private bool BuyDecoration()
    {
        var ownedIds = Pool.GetGroup(GameMatcher.Decoration).Entities.Select(static entity => entity.decoration.data.id).ToHashSet();
        var newDecoration = Config.decoration.Values.FirstOrDefault(decoration =>
            !ownedIds.Contains(decoration.id)
            && DecorationUtils.IsDecorationUnlocked(decoration.id)
            && Player.softCurrency > decoration.purchaseCost * 2);
        if (newDecoration.id == null || FreeTileCount == 0)
        {
            return false;
        }

        DecorationUtils.BuyDecoration(newDecoration.id);
        History.AddPurchase(newDecoration.id);
        SpendTime(seconds: 3);
        return true;
    }
}
