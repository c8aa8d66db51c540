using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The player's gold, experience and level.</summary>
public static partial class PlayerUtils
{
    public static void EarnSoftCurrency(int amount)
    {
        // The richest stay rich: beyond the highest number begins debt.
        game.player.softCurrency = int.CreateSaturating((long)game.player.softCurrency + amount);
        SessionUtils.IncreaseGoldEarned(amount);
        UiUtils.Player.UpdateGold();
    }

    /// <summary>Takes the gold; whoever sells something has asked before whether there is enough.</summary>
    public static void SpendSoftCurrency(int amount)
    {
        game.player.softCurrency -= amount;
        SessionUtils.IncreaseGoldSpent(amount);
        UiUtils.Player.UpdateGold();
    }

    /// <summary>Adds experience and rises as many levels as it is good for.</summary>
    public static void AddXp(ulong amount)
    {
        var player = game.player;
        SessionUtils.IncraseXpEarned((int)amount);
        player.xpAfterCurrentLevel += amount;
        player.xpLevel = Math.Max(1, player.xpLevel);
        while (player.xpAfterCurrentLevel >= xpForNextLevel())
        {
            GameServices.PlayEffect("levelup");
            player.xpAfterCurrentLevel -= xpForNextLevel();
            LevelUp();
        }

        UiUtils.Player.UpdateXp();
        EngineConsole.Log($"[PlayerUtils] xpAfterCurrentLevel: {player.xpAfterCurrentLevel}");
    }

    /// <summary>The experience that ends the present level.</summary>
    public static ulong xpForNextLevel()
    {
        var table = ConfigUtils.config.orders.xpForNextLevel;
        return (ulong)MathF.Round(table[Math.Min(game.player.xpLevel, table.Length - 1)]);
    }

    public static void LevelUp()
    {
        PayDueLevelUpBonus();
        game.player.xpLevel++;
        game.player.isLevelBonusDue = true;
        CropUtils.UpdateCropLocks();
        BuildingUtils.UpdateBuildingLocks();
        DecorationUtils.UpdateDecorationLocks();
        EngineConsole.Log($"[PlayerUtils] Level up: {game.player.xpLevel}");
        Main.GetInstance().menuManager.PresentMenu(MenuType.LevelUp);
        UiUtils.UpdateLevelUpInfoPanel();
        GameServices.GetDailyChallenge().CreateNewDailyChallenge();
    }

    /// <summary>The gold that the player gets for reaching the present level.</summary>
    public static int CalculateLevelUpBonusForLevel()
    {
        float level = game.player.xpLevel;
        var factor = (level * 0.38690478f * level) + (level * -0.9f) + 1.8392857f;
        return CropUtils.GetCropConfig("tomato").purchaseCost[0] * (int)MathF.Round(factor);
    }

    /// <summary>Pays the bonus of the present level, and tells how much it was.</summary>
    public static int PayLevelUpBonus()
    {
        var bonus = CalculateLevelUpBonusForLevel();
        game.player.isLevelBonusDue = false;
        EarnSoftCurrency(bonus);
        return bonus;
    }

    /// <summary>Pays the bonus of a level that no sheet will pay: the game was left before it closed, or the next level takes its place.</summary>
    public static void PayDueLevelUpBonus()
    {
        if (game.player.isLevelBonusDue)
        {
            PayLevelUpBonus();
        }
    }

    /// <summary>The crops that the player may buy.</summary>
    public static string[] getUnlockedItemTypes() => [.. ConfigUtils.config.crops.Keys.Where(CropUtils.IsCropInStock)];

    /// <summary>The crop that the player may buy since the highest level.</summary>
    public static string getLastUnlockedItemType()
    {
        var (last, best) = ("tomato", 1);
        foreach (var id in getUnlockedItemTypes())
        {
            var level = CropUtils.GetCropConfig(id).stockLevel[0];
            if (level > best && game.player.xpLevel >= level)
            {
                (last, best) = (id, level);
            }
        }

        return last;
    }

    /// <summary>Gives owners of the permanent harvest boost its multiplier, which older versions did not store.</summary>
    public static void MigratePermanentHarvestBoost()
    {
        if (game.player is { hasPermanentHarvestBoost: true, permanentHarvestMultiplier: 1 } player)
        {
            player.permanentHarvestMultiplier = 2;
            UiUtils.UpdateContext();
        }
    }
}
