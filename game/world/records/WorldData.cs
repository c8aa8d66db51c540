namespace Vrelworks.Orchado;

/// <summary>The saved farm: all tiles and items, and when it was saved.</summary>
public class WorldData
{
    public List<TileData> tiles = null!;
    public List<CropGridData> crops = null!;
    public List<UnidentifiedCropData> unidentifiedCrops = null!;
    public List<BuildingGridData> buildings = null!;
    public List<DecorationGridData> decorations = null!;
    public List<AnimalGridData> animals = null!;
    public DateTime savedTime;
}

public class TileData
{
    public IntVector2 position;
    public int price;

    /// <summary>Whether the player can buy the tile.</summary>
    public bool isUnlocked;
    public bool isBought;
    public bool isSelected;
}

public class CropGridData
{
    public string id = null!;

    /// <summary>The level of the plant. Level 1 is a seed.</summary>
    public int level;

    /// <summary>The progress towards the next fruit or, for a seed, towards sprouting, in seconds.</summary>
    public float timer;
    public int fruitAmount;
    public IntVector2 gridPosition;

    /// <summary>Whether the seed grows directly into a plant of level 3, instead of level 2.</summary>
    public bool hasSeedBoost;
}

/// <summary>A plant that the player does not recognise yet. Merging two of the highest level creates the seed of a random crop.</summary>
public class UnidentifiedCropData
{
    public string id = null!;
    public int level;
    public IntVector2 gridPosition;
}

public class BuildingGridData
{
    public string id = null!;
    public int level;
    public IntVector2 gridPosition;

    /// <summary>The recipe that the building is producing, or null if it is idle.</summary>
    public RecipeData? activeRecipe;

    /// <summary>The recipe of the finished products that the player has not collected yet, or null if there are none.</summary>
    public RecipeData? readyRecipe;
    public int readyAmount;

    /// <summary>The number of units that the building has yet to produce.</summary>
    public int activeAmount;

    /// <summary>The progress of the construction, or of the unit that is being produced, in seconds.</summary>
    public float timer;
    public bool isUnderConstruction;
}

public class DecorationGridData
{
    public string id = null!;
    public IntVector2 gridPosition;
}

public class AnimalGridData
{
    public string id = null!;
    public int level;
    public IntVector2 gridPosition;
    public int productAmount;

    /// <summary>Whether the animals have been fed and are producing.</summary>
    public bool isActive;

    /// <summary>The progress towards the next product, in seconds.</summary>
    public float productTimer;

    /// <summary>The time since the start of the construction, or since the last feeding, in seconds.</summary>
    public float generalTimer;
    public bool isUnderConstruction;
}

/// <summary>A recipe of a building: its ingredients, its products, and the time in seconds to produce one unit.</summary>
public class RecipeData
{
    public int id;
    public string[] inputId = null!;
    public string[] outputId = null!;
    public int[] inputAmount = null!;
    public int[] outputAmount = null!;
    public int requiredTime;

    public override string ToString() => $"input={inputId[0]}, output={outputId[0]}";
}
