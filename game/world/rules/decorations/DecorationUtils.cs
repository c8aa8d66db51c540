using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>The rules for decorations: buying, selling and unlocking.</summary>
public static class DecorationUtils
{
    private const string GoldenTomatoId = "golden_tomato";

    public static DecorationConfigData GetDecorationConfig(string id) => ConfigUtils.config.decoration[id];

    public static DecorationGridData CreateDecorationData(string id) => new() { id = id };

    public static Entity CreateDecorationEntity(Pool pool, IntVector2 position, DecorationGridData data) =>
        GridUtils.CreateItem(pool, "Decoration", position, GetDecorationConfig(data.id).gridSize).AddDecoration(data);

    /// <summary>Creates a decoration at a random free position, or returns null if there is not enough space.</summary>
    public static Entity? CreateDecorationEntityAtRandomPosition(Pool pool, DecorationGridData data) =>
        BoardItems.CreateAtRandomPosition(pool, GetDecorationConfig(data.id).gridSize, cell => CreateDecorationEntity(pool, cell, data));

    /// <summary>Buys a decoration. Returns false if the player does not have enough gold or space.</summary>
    public static bool BuyDecoration(string id)
    {
        var config = GetDecorationConfig(id);
        var isBought = BoardItems.BuyItem(
            id, config.gridSize, config.purchaseCost, pool => CreateDecorationEntityAtRandomPosition(pool, CreateDecorationData(id)));
        if (isBought && id == GoldenTomatoId)
        {
            AnimationUtils.Celebrate();
        }

        return isBought;
    }

    /// <summary>Sells the decoration that is selected in the info panel, and ignores the parameter.</summary>
    /// <param name="entity">Ignored.</param>
    public static void SellDecoration(Entity entity)
    {
        var selectedDecoration = UiUtils.Decoration.GetCurrentDecoration();
        if (selectedDecoration is not { hasDecoration: true, isDestroy: false })
        {
            return;
        }

        var id = selectedDecoration.decoration.data.id;
        BoardItems.Sell(selectedDecoration, id, level: 1, GetDecorationConfig(id).sellPrice);
    }

    public static bool IsDecorationUnlocked(string id) => PlayerUtils.game.player.xpLevel >= GetDecorationConfig(id).unlockLevel;

    /// <summary>
    /// Returns the first decoration that becomes available at exactly the given player level, or an empty record (with a null ID) if there
    /// is none.
    /// </summary>
    public static DecorationConfigData GetUnlockedBuilding(int level) =>
        ConfigUtils.config.decoration.Values.FirstOrDefault(decoration => decoration.unlockLevel == level);

    public static void UpdateDecorationLocks()
    {
        if (UiUtils.Shop.GetCurrentTab() == "decoration")
        {
            UiUtils.Shop.UpdateShopList("decoration");
        }
    }
}
