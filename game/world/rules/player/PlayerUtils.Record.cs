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
        var storage = GameServices.GetDB();
        if (storage.GetBool(IsCurrentFormat, false) && SavedGame.ReadPlayer() is { } player)
        {
            LeaveOutUnknown(player, ConfigUtils.config);
            return player;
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

    /// <summary>Stock and orders of products that the game no longer has would fail wherever they are shown.</summary>
    private static void LeaveOutUnknown(PlayerData player, ConfigData config)
    {
        player.crops ??= [];
        player.products ??= [];
        foreach (var id in player.products.Keys.Where(id => !config.products.ContainsKey(id)).ToArray())
        {
            EngineConsole.LogWarning($"The stored product '{id}' is not known and left out.");
            player.products.Remove(id);
        }

        player.orders?.activeOrders?.RemoveAll(order => !order.requirements.Keys.All(config.products.ContainsKey));
        if (player.dailyChallenge is { } challenge && !challenge.orders.TrueForAll(order => IsGrown(order, config)))
        {
            EngineConsole.LogWarning("The stored daily challenge asks for crops that are not known, and is drawn anew.");
            player.dailyChallenge = null;
        }
    }

    private static bool IsGrown(DailyChallengeOrder order, ConfigData config) =>
        config.crops.TryGetValue(order.type, out var crop) && order.level <= crop.maxLevel;

    private static GameData LoadGame()
    {
        var loaded = GameFactory.Create();
        ContextBuilder.Create().BeginContext(ContextName).PutData(DataKey, loaded);
        return loaded;
    }
}
