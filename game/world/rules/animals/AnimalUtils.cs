using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>The rules of animal pens: building, feeding, producing, merging, buying and selling.</summary>
public static partial class AnimalUtils
{
    private static Dictionary<string, AnimalPlayerData> Discoveries => PlayerUtils.game.player.animals ??= [];

    public static AnimalGridData CreateAnimalData(string id) => new() { id = id, level = 1, isUnderConstruction = true };

    public static Entity CreateAnimalEntity(Pool pool, IntVector2 position, AnimalGridData data) =>
        GridUtils.CreateItem(pool, "Animal", position, GetAnimalConfig(data.id).gridSize).AddAnimal(data);

    /// <summary>The new pen, or none when no place is free.</summary>
    public static Entity? CreateAnimalEntityAtRandomPosition(Pool pool, AnimalGridData data) =>
        BoardItems.CreateAnywhere(pool, GetAnimalConfig(data.id).gridSize, cell => CreateAnimalEntity(pool, cell, data));

    public static AnimalConfigData GetAnimalConfig(string id) => ConfigUtils.config.animals[id];

    /// <summary>The first animal that gives a product.</summary>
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

    /// <summary>The first animal that the shop offers from a player's level on; its id is none when there is none.</summary>
    public static AnimalConfigData GetUnlockedAnimal(int level) =>
        ConfigUtils.config.animals.Values.FirstOrDefault(animal => animal.unlockLevel == level);

    public static bool IsAnimalUnlocked(string id) => PlayerUtils.game.player.xpLevel >= GetAnimalConfig(id).unlockLevel;

    /// <summary>Buys a pen; false when the gold or the room for it is missing.</summary>
    public static bool BuyAnimal(string id) => BoardItems.Buy(
        id, GetAnimalConfig(id).gridSize, GetAnimalConfig(id).purchaseCost, pool => CreateAnimalEntityAtRandomPosition(pool, CreateAnimalData(id)));

    /// <summary>Sells the pen that is selected in the info panel; what it still holds is lost.</summary>
    public static void SellAnimal(Entity e)
    {
        if (UiUtils.Animal.GetCurrentAnimal() is { hasAnimal: true, isDestroy: false } pen)
        {
            var animal = pen.animal.data;
            BoardItems.Sell(pen, animal.id, animal.level, GetAnimalConfig(animal.id).sellReward[animal.level - 1]);
        }
    }
}
