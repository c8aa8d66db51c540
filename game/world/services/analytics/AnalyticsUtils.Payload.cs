using Nexo;
using Vrelworks.Framework.Services.Analytics;

namespace Vrelworks.Orchado;

/// <content>Adds the state of the game to every event. Counts buildings and pens on the farm as it was last saved.</content>
public static partial class AnalyticsUtils
{
    private const int TileCountPerBuilding = 4;

    /// <summary>Adds values such as the player's gold and level to all future analytics events. Further calls have no effect.</summary>
    public static void IniitalizeConstantEvents()
    {
        var config = VA.Config;
        var storage = GameServices.GetDB();

        if (!config.PayloadAdditions.ContainsKey("fps"))
        {
            config
                .AddToPayload("fps", static () => $"{1 / Time.UnscaledDeltaTime}")
                .AddToPayload("gold", static () => $"{PlayerUtils.game.player.softCurrency}")
                .AddToPayload("xp_level", static () => $"{PlayerUtils.game.player.xpLevel}")
                .AddToPayload("xp", static () => $"{PlayerUtils.game.player.xpAfterCurrentLevel}")
                .AddToPayload("capacity", getCapacityRatio)
                // Despite its name, this value contains ticks, not milliseconds.
                .AddToPayload("ms_timestamp", static () => $"{Clock.UtcNow.Ticks}")
                .AddToPayload("board_size", static () => $"{SessionUtils.GetBoardSize()}");
        }

        var isInExperiment = !string.IsNullOrEmpty(storage.GetString("data_ab", ""));
        if (isInExperiment && !config.PayloadAdditions.ContainsKey("test_key"))
        {
            config
                .AddToPayload("test_key", () => storage.GetString("abtestkey", "")!)
                .AddToPayload("variant_key", () => storage.GetString("abtestvariantkey", "")!);
        }
    }

    /// <summary>
    /// Returns the number of buildings of a kind. A merged building counts as all the level 1 buildings that it was made from.
    /// </summary>
    public static int getNumberOfBuildings(string id) =>
        PlayerUtils.game.world?.buildings.Where(item => item.id == id).Sum(static item => CountMergedItems(item.level)) ?? 0;

    /// <summary>Returns the number of pens of a kind. A merged pen counts as all the level 1 pens that it was made from.</summary>
    public static int getNumberOfAnimalPens(string id) =>
        PlayerUtils.game.world?.animals.Where(pen => pen.id == id).Sum(static pen => CountMergedItems(pen.level)) ?? 0;

    /// <summary>
    /// Returns the fraction of the player's tiles that is occupied, as a string for analytics events. Before the first session, returns the
    /// number of occupied tiles instead.
    /// </summary>
    public static string getCapacityRatio()
    {
        var world = PlayerUtils.game.world;
        if (world == null)
        {
            return "0";
        }

        var decorationTileCount = 0;
        foreach (var decoration in world.decorations)
        {
            var size = ConfigUtils.config.decoration[decoration.id].gridSize;
            decorationTileCount += size.x * size.y;
        }

        var buildingTileCount = TileCountPerBuilding * (world.buildings.Count + world.animals.Count);
        var occupiedTileCount = world.crops.Count + buildingTileCount + decorationTileCount;
        return $"{(float)occupiedTileCount / SessionUtils.GetBoardSize()}";
    }

    /// <summary>Returns the number of level 1 items that were merged into an item of the given level.</summary>
    private static int CountMergedItems(int level) => 1 << (level - 1);
}
