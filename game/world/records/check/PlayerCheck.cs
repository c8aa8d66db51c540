using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Checks the initial data of a new player.</summary>
internal static class PlayerCheck
{
    public static void Run(ConfigData config, DataErrorList errors)
    {
        var player = ReadPlayer(errors);
        if (player != null)
        {
            CheckPlayer(errors.ForEntry("player"), player, config);
        }
    }

    /// <summary>Returns the initial data of a new player, or adds an error and returns null if the file is missing.</summary>
    public static PlayerData? ReadPlayer(DataErrorList errors)
    {
        var exists = Resources.ReadText("Data/player") != null;
        errors.ForEntry("player").Expect(exists, "the file is missing");
        return exists ? ConfigFactory.Read<PlayerData>("Data/player") : null;
    }

    private static void CheckPlayer(DataEntryCheck entry, PlayerData player, ConfigData config)
    {
        entry.Expect(player.xpLevel == 1, $"xpLevel is {player.xpLevel}, but must be 1");
        entry.Expect(player.buildings != null, "buildings is missing");

        var hasNoBoosts = player is { permanentHarvestMultiplier: 1, permanentTimeBoost: 1 };
        entry.Expect(hasNoBoosts, "permanentHarvestMultiplier and permanentTimeBoost must be 1 or omitted");

        var seedCost = config.crops.GetValueOrDefault("tomato").purchaseCost?.FirstOrDefault() ?? 0;
        entry.Expect(player.softCurrency >= seedCost, $"softCurrency is {player.softCurrency}, but a tomato seed costs {seedCost}");
    }
}
