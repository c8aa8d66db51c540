using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Manages the player's gold, experience and level.</summary>
public static partial class PlayerUtils
{
    public static void EarnSoftCurrency(int amount)
    {
        // Limits the result to the highest number. An overflow would turn the player's gold into debt.
        game.player.softCurrency = int.CreateSaturating((long)game.player.softCurrency + amount);
        SessionUtils.IncreaseGoldEarned(amount);
        UiUtils.Player.UpdateGold();
    }

    /// <summary>Subtracts gold. The caller must have checked that the player has enough.</summary>
    public static void SpendSoftCurrency(int amount)
    {
        game.player.softCurrency -= amount;
        SessionUtils.IncreaseGoldSpent(amount);
        UiUtils.Player.UpdateGold();
    }

    /// <summary>Adds experience, and raises the player's level as many times as the experience allows.</summary>
    public static void AddXp(ulong amount)
    {
        var player = game.player;
        SessionUtils.IncraseXpEarned((int)amount);
        player.xpAfterCurrentLevel += amount;

        // The level in a saved game can be 0.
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

    /// <summary>Returns the total experience that the player must gain during the current level to complete it.</summary>
    public static ulong xpForNextLevel()
    {
        var xpByLevel = ConfigUtils.config.orders.xpForNextLevel;
        var index = Math.Min(game.player.xpLevel, xpByLevel.Length - 1);
        return (ulong)MathF.Round(xpByLevel[index]);
    }

    public static void LevelUp()
    {
        // The player may reach several levels at once, so the bonus of the previous level may not have been paid yet.
        GrantDueLevelUpBonus();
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

    /// <summary>Returns the gold that the player gets as a bonus for reaching the current level.</summary>
    public static int CalculateLevelUpBonusForLevel()
    {
        float level = game.player.xpLevel;
        var factor = (level * 0.38690478f * level) + (level * -0.9f) + 1.8392857f;
        return CropUtils.GetCropConfig("tomato").purchaseCost[0] * (int)MathF.Round(factor);
    }

    /// <summary>Grants the bonus for the current level, and returns its amount.</summary>
    public static int GrantLevelUpBonus()
    {
        var bonus = CalculateLevelUpBonusForLevel();
        game.player.isLevelBonusDue = false;
        EarnSoftCurrency(bonus);
        return bonus;
    }

    /// <summary>
    /// Grants the bonus for the current level if the level-up menu has not granted it, because the player closed the game or reached the
    /// next level first.
    /// </summary>
    public static void GrantDueLevelUpBonus()
    {
        if (game.player.isLevelBonusDue)
        {
            GrantLevelUpBonus();
        }
    }

    /// <summary>Returns the IDs of the crops that the player can buy.</summary>
    public static string[] getUnlockedItemTypes() => [.. ConfigUtils.config.crops.Keys.Where(CropUtils.IsCropInStock)];

    /// <summary>Returns the ID of the newest crop that the player has unlocked.</summary>
    public static string getLastUnlockedItemType()
    {
        var lastId = "tomato";
        var highestLevel = 1;
        foreach (var id in getUnlockedItemTypes())
        {
            var unlockLevel = CropUtils.GetCropConfig(id).stockLevel[0];
            if (unlockLevel > highestLevel)
            {
                lastId = id;
                highestLevel = unlockLevel;
            }
        }

        return lastId;
    }

    /// <summary>
    /// Sets the harvest multiplier of players who bought the permanent harvest boost in an older version, which did not store the
    /// multiplier.
    /// </summary>
    public static void MigratePermanentHarvestBoost()
    {
        var player = game.player;
        if (player.hasPermanentHarvestBoost && player.permanentHarvestMultiplier == 1)
        {
            player.permanentHarvestMultiplier = 2;
            UiUtils.UpdateContext();
        }
    }
}
