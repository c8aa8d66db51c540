using Benchmarks;
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;

namespace Play;

/// <summary>Creates the saved data of a farm that has been played for weeks, using the game's own code.</summary>
internal static class GrownFarm
{
    private const int Level = 40;
    private const int Orders = 3000;
    private static readonly TimeSpan LongestStart = TimeSpan.FromSeconds(30);

    /// <summary>Returns the number of tiles that the player has bought in a saved farm.</summary>
    public static int CountTiles(string folder)
    {
        using var host = new HeadlessHost(dataFolder: folder);
        return RecordJson.Read<WorldData>(Preferences.GetText("worlddatakey")!)!.tiles.Count(static tile => tile.isBought);
    }

    /// <summary>Returns whether the player has bought the removal of advertisements in a saved farm.</summary>
    public static bool IsWithoutAds(string folder)
    {
        using var host = new HeadlessHost(dataFolder: folder);
        return RecordJson.Read<PlayerData>(Preferences.GetText("player")!)!.hasRemoveAds;
    }

    /// <param name="furnish">Places items on the empty board, or null to place items of every kind.</param>
    /// <param name="hasAds">Whether to show advertisements. Their banner can move everything down at any time.</param>
    public static void Store(string folder, Action<Pool>? furnish = null, bool hasAds = false)
    {
        using var host = new HeadlessHost(Quietly.Begin, folder);
        NewPlayer.AcceptTerms(host);
        for (var waited = 0.0; !SavedGame.HasFarm; waited += host.FrameDuration)
        {
            if (waited > LongestStart.TotalSeconds)
            {
                throw new TimeoutException("The farm does not begin.");
            }

            host.RunFrames();
        }

        Main.tutorialController!.Disable();
        Array.ForEach(ConfigUtils.config.tutorials!, static lesson => lesson.isCompleted = true);
        var player = PlayerUtils.game.player;

        // Special offers would cover the farm.
        player.hasStarterPack = player.hasBoosterPack = true;
        player.hasRemoveAds = !hasAds;
        (player.xpLevel, player.softCurrency, player.orders.lastGivenOrderId) = (Level, 50_000, Orders);

        // The next completed order reaches a new level.
        player.xpAfterCurrentLevel = PlayerUtils.xpForNextLevel() - 1;
        foreach (var product in ConfigUtils.config.products.Keys)
        {
            ProductUtils.AddRemoveProduct(product, 20);
        }

        // One tile in the upper middle of the screen is still for sale.
        var unbought = AtTheMiddle(0, 6);
        var pool = Pools.sharedInstance.game!;
        foreach (var tile in pool.GetGroup(GameMatcher.Tile).Entities.Select(static tile => tile.tile.data))
        {
            tile.isUnlocked = true;
            tile.isBought = tile.position != unbought;
        }

        (furnish ?? Furnish)(pool);
        host.Run(1);
    }

    /// <summary>Returns a grid cell by its column, counted from the middle of the board, where the camera starts.</summary>
    public static IntVector2 AtTheMiddle(int column, int row) => new((ConfigUtils.config.grid.gridSize.x / 2) + column, row);

    /// <summary>Places items of every kind on the board until it is full.</summary>
    private static void Furnish(Pool pool)
    {
        AnimalUtils.CreateAnimalEntity(pool, AtTheMiddle(-2, 1), new AnimalGridData { id = "cow", level = 2, isActive = true });
        AnimalUtils.CreateAnimalEntity(pool, AtTheMiddle(1, 1), new AnimalGridData { id = "chicken", level = 3 });
        BuildingUtils.CreateBuildingEntity(pool, AtTheMiddle(-2, 4), new BuildingGridData { id = "bakery", level = 2 });
        BuildingUtils.CreateBuildingEntity(pool, AtTheMiddle(1, 4), new BuildingGridData { id = "juicery", level = 3 });
        DecorationUtils.CreateDecorationEntity(pool, AtTheMiddle(-2, 0), DecorationUtils.CreateDecorationData("gnome"));
        var crops = ConfigUtils.config.crops.Keys.ToArray();
        for (var i = 0; GridUtils.HasEmptyTile(pool.gridEntity!); i++)
        {
            var crop = CropUtils.CreateCropData(crops[i % crops.Length], 1 + (i * 5 % 11), false);
            CropUtils.CreateCropEntity(pool, GridUtils.GetRandomEmptyTileFrom(pool.gridEntity!), crop);
        }
    }
}
