using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>The rules of animal pens: building, feeding, producing, merging, buying and selling.</summary>
public static partial class AnimalUtils
{
    public static AnimalGridData CreateAnimalData(string id) => new() { id = id, level = 1, isUnderConstruction = true };

    public static Entity CreateAnimalEntity(Pool pool, IntVector2 position, AnimalGridData data) => pool.CreateEntity().AddAnimal(data);

    /// <summary>The new pen, or none when no place is free.</summary>
    public static Entity? CreateAnimalEntityAtRandomPosition(Pool pool, AnimalGridData data) => null;

    public static AnimalConfigData GetAnimalConfig(string id) => default;

    /// <summary>The animal that gives a product.</summary>
    public static AnimalConfigData? GetProductAnimalConfig(string productID) => null;

    public static bool IsMergeable(AnimalGridData i1, AnimalGridData i2) => false;

    public static void UpgradeAnimal(Entity e)
    {
    }

    public static void CollectProducts(Entity e)
    {
    }

    public static void AddTimeForAnimals(Entity e, float timeDiff)
    {
    }

    /// <summary>Buys a pen; false when the gold or the room for it is missing.</summary>
    public static bool BuyAnimal(string id) => false;

    /// <summary>Sells the pen that is selected in the info panel.</summary>
    public static void SellAnimal(Entity e)
    {
    }

    /// <summary>Feeds the pen that is selected in the info panel.</summary>
    public static void FeedAnimal()
    {
    }

    public static void AccelerateAnimal(Entity e)
    {
    }

    public static int GetDiscoveredLevel(string id) => 1;

    public static void SetDiscoveredLevel(string id, int level)
    {
    }

    /// <summary>The first animal that the shop offers from a player's level on; its id is none when there is none.</summary>
    public static AnimalConfigData GetUnlockedAnimal(int level) => default;

    public static bool IsAnimalUnlocked(string id) => false;
}
