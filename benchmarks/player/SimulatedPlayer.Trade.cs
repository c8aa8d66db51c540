using Nexo.Entities;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <content>Orders, buildings, animals, land and decorations.</content>
internal sealed partial class SimulatedPlayer
{
    private const int HighestLevel = 5;
    private static readonly IntVector2 Block = new(2, 2);
    private DateTime _lastChallenge;
    private int _moves;

    private bool Deliver()
    {
        var orders = GameServices.GetOrders();
        if (Player.orders.activeOrders.Find(orders.IsOrderReady) is not { } ready)
        {
            return false;
        }

        Spend(2.5);
        Diary.AddOrder(ready.rewardGold);
        return orders.tryCompleteQuest(ready.id);
    }

    private bool MeetChallenge()
    {
        var challenges = GameServices.GetDailyChallenge();
        var isReady = challenges.CanCompleteChallenge();
        if (challenges.GetActiveChallenge() is { } today && today.startDate != _lastChallenge)
        {
            _lastChallenge = today.startDate;
            Diary.Gifts.Add(isReady);
        }

        if (!isReady)
        {
            return false;
        }

        Spend(3);
        Diary.AddChallenge(DailyChallengeUtils.GetCoinReward(challenges.GetActiveChallenge()!));
        challenges.CompleteChallenge();
        return true;
    }

    private bool Feed()
    {
        if (Array.Find(Pool.GetGroup(GameMatcher.Animal).Entities, CanFeed) is not { } hungry)
        {
            return false;
        }

        UiUtils.Animal.SetCurrentAnimal(hungry);
        AnimalUtils.FeedAnimal();
        Spend(2);
        return true;
    }

    private static bool CanFeed(Entity pen)
    {
        var animal = pen.animal.data;
        var config = Config.animals[animal.id];
        return animal is { isUnderConstruction: false, isActive: false }
            && animal.productAmount < config.capacity[animal.level - 1]
            && Demand.Spare(config.animalFeed) >= config.feedCost[animal.level - 1];
    }

    /// <summary>Starts a recipe in an idle building, preferably one that an order needs.</summary>
    private bool Craft()
    {
        foreach (var e in Pool.GetGroup(GameMatcher.Building).Entities)
        {
            if (e.building.data is { isUnderConstruction: false, activeRecipe: null } building && !IsToBeMerged(e) && Choose(building) is { } recipe)
            {
                BuildingUtils.StartCrafting(e, recipe);
                Spend(2.5);
                return true;
            }
        }

        return false;
    }

    /// <summary>
    /// Returns whether an equal building exists. Such buildings stay idle, because buildings that are producing cannot be merged.
    /// </summary>
    private static bool IsToBeMerged(Entity idle) => Array.Exists(
        Pool.GetGroup(GameMatcher.Building).Entities,
        other => other != idle && BuildingUtils.IsMergeable(other.building.data, idle.building.data));

    private static RecipeData? Choose(BuildingGridData building)
    {
        var possible = Config.buildings[building.id].RecipesAt(building.level).Where(static recipe => HasFor(recipe, 1)).ToArray();
        return Array.Find(possible, static recipe => Demand.Missing(recipe.outputId[0]) > 0)
            ?? possible.Where(static recipe => HasFor(recipe, 4) && Demand.Missing(recipe.outputId[0]) > -recipe.outputAmount[0])
                .MaxBy(static recipe => Demand.Missing(recipe.outputId[0]));
    }

    private static bool HasFor(RecipeData recipe, int batches) =>
        CropUtils.IsCropInStock(recipe.inputId[0]) && Demand.Spare(recipe.inputId[0]) >= recipe.inputAmount[0] * batches;

    /// <summary>Buys the next building or pen, and makes space for it first if necessary.</summary>
    private bool Build()
    {
        if (NextMaker() is not { } maker || Player.softCurrency < maker.Cost)
        {
            return false;
        }

        if (GridUtils.GetRandomEmptyTileWithSize(Pool.gridEntity!, Block).x < 0)
        {
            return MakeRoom();
        }

        _ = Config.buildings.ContainsKey(maker.Id) ? BuildingUtils.BuyBuilding(maker.Id) : AnimalUtils.BuyAnimal(maker.Id);
        Diary.Add(maker.Id);
        Diary.Moves.Add(_moves);
        _moves = 0;
        Spend(4);
        return true;
    }

    /// <summary>
    /// Returns the gold to save for the next building or pen, as soon as it is within reach. On a nearly full farm with something to merge,
    /// this is at least the price of the next tile.
    /// </summary>
    private static int Savings() => Math.Max(
        WithinReach(NextMaker()?.Cost), FreeTiles <= TilesForMerging && HasPair ? WithinReach(NextTile()?.tile.data.price) : 0);

    /// <summary>Returns the number of tiles to keep free for the next building or pen.</summary>
    private static int TilesForMaker() => WithinReach(NextMaker()?.Cost) > 0 ? Block.x * Block.y : 0;

    private static int WithinReach(int? cost) => Player.softCurrency * 5L > cost ? cost.Value : 0;

    /// <summary>Returns the cheapest building or pen that is worth buying, either new or for merging, or null if there is none.</summary>
    private static (string Id, int Cost)? NextMaker()
    {
        var makers = Config.buildings.Values.Where(static building => BuildingUtils.IsBuildingUnlocked(building.id))
            .Select(static building => (Id: building.id, Cost: building.purchaseCost))
            .Concat(Config.animals.Values.Where(static animal => AnimalUtils.IsAnimalUnlocked(animal.id))
                .Select(static animal => (Id: animal.id, Cost: animal.purchaseCost)));
        var next = makers.OrderBy(static maker => maker.Cost).FirstOrDefault(IsWorthBuying);
        return next.Id == null ? null : next;
    }

    /// <summary>
    /// Returns whether to buy a building or pen. Further ones are only bought if there is enough gold for all that the next level needs.
    /// </summary>
    private static bool IsWorthBuying((string Id, int Cost) maker)
    {
        var levels = Items.Where(e => (e.hasBuilding && e.building.data.id == maker.Id) || (e.hasAnimal && e.animal.data.id == maker.Id))
            .Select(static e => e.hasBuilding ? e.building.data.level : e.animal.data.level).ToArray();
        if (levels.Length == 0)
        {
            return true;
        }

        var missing = (1 << levels.Max()) - levels.Sum(static level => 1 << (level - 1));
        return levels.Max() < HighestLevel && missing > 0 && Player.softCurrency > maker.Cost * (missing + 2) * 2;
    }

    /// <summary>Moves an item to help free a block of four tiles, or buys land if there is no space for the items.</summary>
    private bool MakeRoom()
    {
        var size = Pool.gridEntity!.gridConfig.gridSize;
        var blocks = from x in Enumerable.Range(0, size.x - 1)
                     from y in Enumerable.Range(0, size.y - 1)
                     let cells = GridUtils.GetGridPositions(new IntVector2(x, y), Block)
                     where cells.TrueForAll(static cell => Pool.grid.tiles[cell.x, cell.y].tile.data.isBought)
                     let items = cells.Select(static cell => Pool.grid.items[cell.x, cell.y]).OfType<Entity>().ToArray()
                     where Array.TrueForAll(items, static item => item.gridElement.size == IntVector2.one)
                     orderby items.Length
                     select (cells, items);
        var (block, standing) = blocks.FirstOrDefault();
        var elsewhere = Tiles.Where(tile => IsFree(tile.tile) && block?.Contains(tile.tile.position) != true).ToArray();
        if (block == null || elsewhere.Length < standing.Length)
        {
            return BuyLand(1);
        }

        standing[0].AddPlacement(Pool.gridEntity!, elsewhere[0].tile.position);
        _moves++;
        Spend(1.2);
        return true;
    }

    /// <summary>Buys a tile if the farm is full and there is enough gold.</summary>
    private bool BuyLand() => FreeTiles <= TilesForMaker() && BuyLand(1.1f);

    private bool BuyLand(float reserve)
    {
        var cheapest = NextTile();
        if (cheapest == null || Player.softCurrency - WithinReach(NextMaker()?.Cost) < cheapest.tile.data.price * reserve)
        {
            return false;
        }

        GridUtils.PurchaseTile(cheapest);
        Diary.AddLand();
        Spend(1.5);
        return true;
    }

    private static Entity? NextTile() => Tiles.Where(static tile => tile.tile.data is { isUnlocked: true, isBought: false })
        .MinBy(static tile => tile.tile.data.price);

    /// <summary>Buys a new decoration if it costs less than half of the player's gold.</summary>
    private bool Decorate()
    {
        var owned = Pool.GetGroup(GameMatcher.Decoration).Entities.Select(static e => e.decoration.data.id).ToHashSet();
        var next = Config.decoration.Values.FirstOrDefault(thing =>
            !owned.Contains(thing.id) && DecorationUtils.IsDecorationUnlocked(thing.id) && Player.softCurrency > thing.purchaseCost * 2);
        if (next.id == null || FreeTiles == 0)
        {
            return false;
        }

        DecorationUtils.BuyDecoration(next.id);
        Diary.Add(next.id);
        Spend(3);
        return true;
    }
}
