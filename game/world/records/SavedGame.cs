using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Saves and loads the player's data and the farm. Both are written in one step, so that after a crash a bought building and its payment
/// are either both saved or both missing.
/// </summary>
public static partial class SavedGame
{
    internal const string PlayerKey = "player";
    private const string WorldKey = "worlddatakey";
    private static bool _isSavingDisabled;

    static SavedGame() => StaticState.OnReset(static () =>
    {
        _isSavingDisabled = false;
        HasFarm = false;
        PausedAt = null;
    });

    /// <summary>Whether the farm has been created. Until then, only the player's data is saved.</summary>
    public static bool HasFarm { get; set; }

    /// <summary>
    /// The time when the player left the game, or null while they are playing. It is saved with the farm, so that the farm can catch up
    /// when the player returns.
    /// </summary>
    public static DateTime? PausedAt { get; set; }

    /// <summary>
    /// Prevents all further saving until the program ends, because the player's data has been deleted and must not be written again.
    /// </summary>
    public static void DisableSaving() => _isSavingDisabled = true;

    /// <summary>Saves the current state of the game. If that fails, logs the error and keeps the previously saved game.</summary>
    public static void Save() => Save(HasFarm);

    /// <summary>Saves the current state of the game, unless saving is disabled.</summary>
    /// <param name="hasFarm">Whether to save the farm as well as the player's data.</param>
    internal static void Save(bool hasFarm)
    {
        try
        {
            var game = PlayerUtils.game;
            if (hasFarm)
            {
                game.world = WorldUtils.CreateRecord();
            }

            // These steps also update the records in memory, with which the current game continues even if saving is disabled.
            PlayerUtils.UpdateBoostTimers(game.player, hasFarm);
            PlayerUtils.UpdateTutorialFlags(game.player);
            if (_isSavingDisabled)
            {
                return;
            }

            var playerJson = RecordJson.Write(game.player);
            var worldJson = hasFarm ? RecordJson.Write(game.world) : null;
            WriteRecords(playerJson, worldJson);
        }
        catch (Exception e)
        {
            EngineConsole.LogError($"The game could not be saved: {e}");
        }
    }

    /// <summary>Saves the game and waits until it is written to disk. Returns false if that fails or if saving is disabled.</summary>
    public static bool SaveToDisk()
    {
        Save();
        return !_isSavingDisabled && Preferences.Save();
    }

    /// <summary>Increments the stored number of times that the player has started the game or returned to it.</summary>
    public static void IncreaseGameIndex()
    {
        if (_isSavingDisabled)
        {
            return;
        }

        var storage = GameServices.GetDB();
        var gameIndex = storage.GetInt("game_index", 0);
        storage.SetInt("game_index", gameIndex + 1, flush: true);
    }

    // The last write flushes all earlier writes to disk.
    private static void WriteRecords(string playerJson, string? worldJson)
    {
        var storage = GameServices.GetDB();
        if (worldJson == null)
        {
            storage.SetString(PlayerKey, playerJson, flush: true);
            return;
        }

        storage.SetString(PlayerKey, playerJson, flush: false);
        storage.SetString(WorldKey, worldJson, flush: true);
    }
}
