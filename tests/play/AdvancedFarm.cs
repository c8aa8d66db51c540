using Benchmarks;
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;

namespace Play;

/// <summary>Creates the saved data of a farm that has been played for weeks, using the game's own code.</summary>
internal static class AdvancedFarm
{
    private const int Level = 40;
    private const int CompletedOrders = 3000;
    private static readonly TimeSpan LoadingTimeout = TimeSpan.FromSeconds(30);

    /// <summary>Returns the number of tiles that the player has bought in a saved farm.</summary>
    public static int CountBoughtTiles(string folder)
    {
        using var host = new HeadlessHost(dataFolder: folder);
        return RecordJson.Read<WorldData>(Preferences.GetText("worlddatakey")!)!.tiles.Count(static tile => tile.isBought);
    }

    /// <summary>Returns whether the player has bought the removal of advertisements in a saved farm.</summary>
    public static bool HasRemovedAds(string folder)
    {
        using var host = new HeadlessHost(dataFolder: folder);
        return RecordJson.Read<PlayerData>(Preferences.GetText("player")!)!.hasRemoveAds;
    }

    /// <summary>Returns the number of products in the storage of a saved farm.</summary>
    public static int CountProducts(string folder)
    {
        using var host = new HeadlessHost(dataFolder: folder);
        return RecordJson.Read<PlayerData>(Preferences.GetText("player")!)!.products.Values.Sum(static product => product.amount);
    }

    /// <summary>Creates an advanced farm and saves it in a folder.</summary>
    /// <param name="placeItems">Places items on the new board, or null to place items of every kind.</param>
    /// <param name="hasAds">Whether to show advertisements. Their banner can move everything down at any time.</param>
    public static void Save(string folder, Action<Pool>? placeItems = null, bool hasAds = false)
    {
        using var host = new HeadlessHost(QuietConsole.StartGame, folder);
        NewPlayer.AcceptTerms(host);
        WaitForFarm(host);
        SkipLessons();
        SetProgress(hasAds);
        foreach (var productId in ConfigUtils.config.products.Keys)
        {
            ProductUtils.AddRemoveProduct(productId, 20);
        }

        var pool = Pools.sharedInstance.game!;
        BuyTiles(pool);
        (placeItems ?? PlaceItems)(pool);
        host.Run(1);
    }

    private static void WaitForFarm(HeadlessHost host)
    {
        for (var waitedSeconds = 0.0; !SavedGame.HasFarm; waitedSeconds += host.FrameDuration)
        {
            if (waitedSeconds > LoadingTimeout.TotalSeconds)
            {
                throw new TimeoutException($"The farm has not loaded within {LoadingTimeout.TotalSeconds} seconds.");
            }

            host.RunFrames();
        }
    }

    private static void SkipLessons()
    {
        Main.tutorialController!.Disable();
        Array.ForEach(ConfigUtils.config.tutorials!, static lesson => lesson.isCompleted = true);
    }

    private static void SetProgress(bool hasAds)
    {
        var player = PlayerUtils.game.player;

        // Special offers would cover the farm.
        player.hasStarterPack = true;
        player.hasBoosterPack = true;
        player.hasRemoveAds = !hasAds;
        player.xpLevel = Level;
        player.softCurrency = 50_000;
        player.orders.lastGivenOrderId = CompletedOrders;

        // The next completed order reaches a new level.
        player.xpAfterCurrentLevel = PlayerUtils.xpForNextLevel() - 1;
    }

    /// <summary>Buys all tiles except one in the upper middle of the screen.</summary>
    private static void BuyTiles(Pool pool)
    {
        var tileForSale = GetCellFromCenter(0, 6);
        foreach (var tile in pool.GetGroup(GameMatcher.Tile).Entities.Select(static tile => tile.tile.data))
        {
            tile.isUnlocked = true;
            tile.isBought = tile.position != tileForSale;
        }
    }

    /// <summary>Returns the position of a cell on the board.</summary>
    /// <param name="column">The column, relative to the middle one, where the camera starts.</param>
    /// <param name="row">The row, counted from the bottom of the board.</param>
    public static IntVector2 GetCellFromCenter(int column, int row) => new((ConfigUtils.config.grid.gridSize.x / 2) + column, row);

    /// <summary>Places items of every kind on the board until it is full.</summary>
    private static void PlaceItems(Pool pool)
    {
        AnimalUtils.CreateAnimalEntity(pool, GetCellFromCenter(-2, 1), new AnimalGridData { id = "cow", level = 2, isActive = true });
        AnimalUtils.CreateAnimalEntity(pool, GetCellFromCenter(1, 1), new AnimalGridData { id = "chicken", level = 3 });
        BuildingUtils.CreateBuildingEntity(pool, GetCellFromCenter(-2, 4), new BuildingGridData { id = "bakery", level = 2 });
        BuildingUtils.CreateBuildingEntity(pool, GetCellFromCenter(1, 4), new BuildingGridData { id = "juicery", level = 3 });
        DecorationUtils.CreateDecorationEntity(pool, GetCellFromCenter(-2, 0), DecorationUtils.CreateDecorationData("gnome"));
        var crops = ConfigUtils.config.crops.Keys.ToArray();
        for (var i = 0; GridUtils.HasEmptyTile(pool.gridEntity!); i++)
        {
            var cropId = crops[i % crops.Length];

            // Mixes the levels from 1 to 11.
            var level = 1 + (i * 5 % 11);
            var cell = GridUtils.GetRandomEmptyTileFrom(pool.gridEntity!);
            CropUtils.CreateCropEntity(pool, cell, CropUtils.CreateCropData(cropId, level, hasSeedBoost: false));
        }
    }
}
