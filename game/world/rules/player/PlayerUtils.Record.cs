using Nexo;
using Vrelworks.Framework.Core.Context;

namespace Vrelworks.Orchado;

public static partial class PlayerUtils
{
    internal const string ContextName = "game_context";
    internal const string DataKey = "game_data";
    private const string IsCurrentFormat = "didPlayerDataMigrateToV2";
    private static readonly ContextObject<GameData> Game = new(ContextName, DataKey, LoadGame);

    /// <summary>The state of the game; loaded when it is first read, and the same object from then on.</summary>
    public static GameData game => Game.Value;

    /// <summary>The stored player, or a new one.</summary>
    public static PlayerData Load()
    {
        var (storage, config) = (GameServices.GetDB(), ConfigUtils.config);
        if (storage.GetBool(IsCurrentFormat, false) && SavedGame.ReadPlayer(player => Fit(player, config)) is { } stored)
        {
            return stored;
        }

        EngineConsole.Log("Creating default player");
        storage.SetBool(IsCurrentFormat, true, true);
        return PlayerFactory.CreateDefault();
    }

    /// <summary>Saves the game: the player, and the farm with them.</summary>
    public static void Save() => SavedGame.Save();

    /// <param name="hasFarm">Before the farm stands, boosts that do not run yet keep the time that was stored.</param>
    internal static void UpdateBoostTimers(PlayerData player, bool hasFarm)
    {
        if (Pools.sharedInstance.game is { } pool)
        {
            var (harvest, seeds) = hasFarm ? (0, 0) : (player.harvestAccelerateTimer, player.seedBoostTimer);
            player.harvestAccelerateTimer = pool.hasHarvestAccelerate ? pool.harvestAccelerate.timer : harvest;
            player.seedBoostTimer = pool.hasSeedBoost ? pool.seedBoost.timer : seeds;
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
