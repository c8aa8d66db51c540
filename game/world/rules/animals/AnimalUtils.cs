using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>The rules for animal pens: construction, feeding, production, merging, buying and selling.</summary>
public static partial class AnimalUtils
{
    private static Dictionary<string, AnimalPlayerData> Discoveries => PlayerUtils.game.player.animals ??= [];

    public static AnimalGridData CreateAnimalData(string id) => new() { id = id, level = 1, isUnderConstruction = true };

    public static Entity CreateAnimalEntity(Pool pool, IntVector2 position, AnimalGridData data) =>
        GridUtils.CreateItem(pool, "Animal", position, GetAnimalConfig(data.id).gridSize).AddAnimal(data);

    /// <summary>Creates a pen at a random free position, or returns null if there is not enough space.</summary>
    public static Entity? CreateAnimalEntityAtRandomPosition(Pool pool, AnimalGridData data) =>
        BoardItems.CreateAtRandomPosition(pool, GetAnimalConfig(data.id).gridSize, cell => CreateAnimalEntity(pool, cell, data));

    public static AnimalConfigData GetAnimalConfig(string id) => ConfigUtils.config.animals[id];

    /// <summary>Returns the first animal that produces the product, or null if there is none.</summary>
    public static AnimalConfigData? GetProductAnimalConfig(string productID)
    {
        foreach (var animal in ConfigUtils.config.animals.Values)
        {
            if (animal.productId == productID)
            {
                return animal;
            }
        }

        return null;
    }

    public static int GetDiscoveredLevel(string id) => Discoveries.TryGetValue(id, out var animal) ? animal.discoveredLevel : 1;

    public static void SetDiscoveredLevel(string id, int level) =>
        Discoveries[id] = new AnimalPlayerData { id = id, discoveredLevel = level };

    /// <summary>
    /// Returns the first animal that becomes available at exactly the given player level, or an empty record (with a null ID) if there is
    /// none.
    /// </summary>
    public static AnimalConfigData GetUnlockedAnimal(int level) =>
        ConfigUtils.config.animals.Values.FirstOrDefault(animal => animal.unlockLevel == level);

    public static bool IsAnimalUnlocked(string id) => PlayerUtils.game.player.xpLevel >= GetAnimalConfig(id).unlockLevel;

    /// <summary>Buys a pen. Returns false if the player does not have enough gold or space.</summary>
    public static bool BuyAnimal(string id)
    {
        var config = GetAnimalConfig(id);
        return BoardItems.BuyItem(
            id, config.gridSize, config.purchaseCost, pool => CreateAnimalEntityAtRandomPosition(pool, CreateAnimalData(id)));
    }

    /// <summary>Sells the pen that the info panel shows. Products that were not collected are lost.</summary>
    /// <param name="entity">Ignored.</param>
    public static void SellAnimal(Entity entity)
    {
        var selectedPen = UiUtils.Animal.GetCurrentAnimal();
        if (selectedPen is not { hasAnimal: true, isDestroy: false })
        {
            return;
        }

        var animal = selectedPen.animal.data;
        var reward = GetAnimalConfig(animal.id).sellReward[animal.level - 1];
        BoardItems.Sell(selectedPen, animal.id, animal.level, reward);
    }
}
