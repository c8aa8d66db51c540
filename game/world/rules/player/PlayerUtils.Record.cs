using Nexo;
using Vrelworks.Framework.Core.Context;

namespace Vrelworks.Orchado;

/// <content>Loads and saves the state of the game.</content>
public static partial class PlayerUtils
{
    internal const string ContextName = "game_context";
    internal const string DataKey = "game_data";
    private const string CurrentFormatKey = "didPlayerDataMigrateToV2";
    private static readonly CachedContextObject<GameData> CachedGame = new(ContextName, DataKey, LoadGame);

    /// <summary>The saved data of the player and the farm. It is loaded on first access.</summary>
    public static GameData game => CachedGame.Value;

    /// <summary>Returns the player's saved data, or the data of a new player.</summary>
    public static PlayerData Load()
    {
        var storage = GameServices.GetDB();
        var config = ConfigUtils.config;
        var isInCurrentFormat = storage.GetBool(CurrentFormatKey, false);
        var savedPlayer = isInCurrentFormat ? SavedGame.ReadPlayer(player => UpdateRecord(player, config)) : null;
        if (savedPlayer != null)
        {
            return savedPlayer;
        }

        EngineConsole.Log("Creating default player");
        storage.SetBool(CurrentFormatKey, true, flush: true);
        return PlayerFactory.CreateDefault();
    }

    /// <summary>Saves the player's data, and the farm if it exists.</summary>
    public static void Save() => SavedGame.Save();

    /// <summary>Copies the remaining times of the active boosts to the player's record, so that they are saved.</summary>
    /// <param name="hasFarm">
    /// Whether the farm exists. If not, boosts that have not been restored yet keep their stored times.
    /// </param>
    internal static void UpdateBoostTimers(PlayerData player, bool hasFarm)
    {
        var pool = Pools.sharedInstance.game;
        if (pool == null)
        {
            return;
        }

        if (pool.hasHarvestAccelerate)
        {
            player.harvestAccelerateTimer = pool.harvestAccelerate.timer;
        }
        else if (hasFarm)
        {
            player.harvestAccelerateTimer = 0;
        }

        if (pool.hasSeedBoost)
        {
            player.seedBoostTimer = pool.seedBoost.timer;
        }
        else if (hasFarm)
        {
            player.seedBoostTimer = 0;
        }
    }

    internal static void UpdateTutorialFlags(PlayerData player)
    {
        player.tutorialData ??= [];
        foreach (var lesson in ConfigUtils.config.tutorials ?? [])
        {
            player.tutorialData[lesson.id] = lesson.isCompleted;
        }
    }

    private static GameData LoadGame()
    {
        var loaded = GameFactory.Create();
        ContextBuilder.Create().BeginContext(ContextName).PutData(DataKey, loaded);
        return loaded;
    }
}
