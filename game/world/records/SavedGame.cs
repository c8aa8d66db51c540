using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// The player and the farm on their way to storage and back. Both are written in one step: a crash never parts a bought building
/// from its price.
/// </summary>
public static partial class SavedGame
{
    internal const string PlayerKey = "player";
    private const string WorldKey = "worlddatakey";
    private static bool _isClosed;

    static SavedGame() => ProcessState.OnReset(static () =>
    {
        _isClosed = HasFarm = false;
        LeftAt = null;
    });

    /// <summary>Whether the farm stands. While it does not, as during its construction, only the player is saved.</summary>
    public static bool HasFarm { get; set; }

    /// <summary>When the player left the running farm. It stands still since then, however often it is saved, and grows when he is back.</summary>
    public static DateTime? LeftAt { get; set; }

    /// <summary>Ends all saving until the program ends, because the player's data was deleted and must not come back.</summary>
    public static void Close() => _isClosed = true;

    /// <summary>Stores the game as it is now. When that fails, the reason is logged and the stored game stays as it was.</summary>
    public static void Save() => Save(HasFarm);

    /// <param name="hasFarm">Whether the farm is saved with the player.</param>
    internal static void Save(bool hasFarm)
    {
        try
        {
            var game = PlayerUtils.game;
            if (hasFarm)
            {
                game.world = WorldUtils.CreateRecord();
            }

            PlayerUtils.UpdateBoostTimers(game.player, hasFarm);
            PlayerUtils.UpdateTutorialFlags(game.player);
            if (!_isClosed)
            {
                Write(RecordJson.Write(game.player), hasFarm ? RecordJson.Write(game.world) : null);
            }
        }
        catch (Exception e)
        {
            EngineConsole.LogError($"The game could not be saved: {e}");
        }
    }

    /// <summary>Saves, and waits until the disk has the game; false when it refuses, or when nothing is saved any more.</summary>
    public static bool SaveToDisk()
    {
        Save();
        return !_isClosed && Preferences.Save();
    }

    /// <summary>Counts the starts of the game, returns among them.</summary>
    public static void IncreaseGameIndex()
    {
        if (!_isClosed)
        {
            var storage = GameServices.GetDB();
            storage.SetInt("game_index", storage.GetInt("game_index", 0) + 1, true);
        }
    }

    // The last write brings everything before it to the disk.
    private static void Write(string player, string? world)
    {
        var storage = GameServices.GetDB();
        storage.SetString(PlayerKey, player, world == null);
        if (world != null)
        {
            storage.SetString(WorldKey, world, true);
        }
    }
}
