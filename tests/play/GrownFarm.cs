using Benchmarks;
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;

namespace Play;

/// <summary>A farm that somebody has played for weeks, stored as the game itself stores it.</summary>
internal static class GrownFarm
{
    private const int Level = 40;
    private const int Orders = 3000;
    private static readonly TimeSpan LongestStart = TimeSpan.FromSeconds(30);

    /// <summary>How many tiles the stored player has bought.</summary>
    public static int CountTiles(string folder)
    {
        using var host = new HeadlessHost(dataFolder: folder);
        return RecordJson.Read<WorldData>(Preferences.GetText("worlddatakey")!)!.tiles.Count(static tile => tile.isBought);
    }

    /// <summary>Whether the stored player has paid for a game without advertisements.</summary>
    public static bool IsWithoutAds(string folder)
    {
        using var host = new HeadlessHost(dataFolder: folder);
        return RecordJson.Read<PlayerData>(Preferences.GetText("player")!)!.hasRemoveAds;
    }

    /// <param name="furnish">Puts something on the empty board; something of every kind when left out.</param>
    /// <param name="hasAds">Whether advertisements come, whose banner moves everything down when it likes.</param>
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

        // Offers would cover the farm.
        player.hasStarterPack = player.hasBoosterPack = true;
        player.hasRemoveAds = !hasAds;
        (player.xpLevel, player.softCurrency, player.orders.lastGivenOrderId) = (Level, 50_000, Orders);

        // The next order brings a new level.
        player.xpAfterCurrentLevel = PlayerUtils.xpForNextLevel() - 1;
        foreach (var product in ConfigUtils.config.products.Keys)
        {
            ProductUtils.AddRemoveProduct(product, 20);
        }

        // In the upper middle of the screen one tile is still for sale.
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

    /// <summary>A cell by its column from the middle of the board, where the view begins.</summary>
    public static IntVector2 AtTheMiddle(int column, int row) => new((ConfigUtils.config.grid.gridSize.x / 2) + column, row);

    /// <summary>Puts something of every kind on the board, as far as there is room.</summary>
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
