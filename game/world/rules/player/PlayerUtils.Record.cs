using Nexo;
using Vrelworks.Framework.Core.Context;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Orchado;

public static partial class PlayerUtils
{
    internal const string ContextName = "game_context";
    internal const string DataKey = "game_data";
    private const string IsCurrentFormat = "didPlayerDataMigrateToV2";
    private static GameData? _game;

    static PlayerUtils() => ProcessState.OnReset(static () => _game = null);

    /// <summary>The state of the game; loaded when it is first read, and the same object from then on.</summary>
    public static GameData game => _game ??= Settings.GetInstance().GetData(ContextName, DataKey) as GameData ?? LoadGame();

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

    internal static void UpdateBoostTimers(PlayerData player)
    {
        var pool = Pools.sharedInstance.game!;
        player.harvestAccelerateTimer = pool.hasHarvestAccelerate ? pool.harvestAccelerate.timer : 0;
        player.seedBoostTimer = pool.hasSeedBoost ? pool.seedBoost.timer : 0;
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
