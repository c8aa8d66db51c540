namespace Vrelworks.Orchado;

/// <summary>The amount of fruit of each crop that the player has harvested since picking up the harvester.</summary>
public class HarvestData
{
    public int tomatoAmount;
    public int wheatAmount;
    public int eggplantAmount;
    public int cucumberAmount;
    public int pepperAmount;
    public int pumpkinAmount;
    public int grapeAmount;
    public int carrotAmount;
    public int blueberryAmount;
    public int cabbageAmaount;
    public int cornAmount;
    public int potatoAmount;
    public int strawberryAmount;
    public int watermelonAmount;

    /// <summary>The sum of the fill levels of all harvested crops. A crop with as much fruit as it can bear counts as 1.</summary>
    public float ripeness;
    public int plantCount;

    /// <summary>Returns a reference to the field that counts the harvested fruit of one kind of crop.</summary>
    internal delegate ref int CropCounter(HarvestData harvest);

    /// <summary>Maps the ID of each crop to the field that counts its fruit. Analytics events contain the crops in this order.</summary>
    internal static OrderedDictionary<string, CropCounter> CropCounters { get; } = new()
    {
        ["tomato"] = static harvest => ref harvest.tomatoAmount,
        ["wheat"] = static harvest => ref harvest.wheatAmount,
        ["eggplant"] = static harvest => ref harvest.eggplantAmount,
        ["cucumber"] = static harvest => ref harvest.cucumberAmount,
        ["pepper"] = static harvest => ref harvest.pepperAmount,
        ["pumpkin"] = static harvest => ref harvest.pumpkinAmount,
        ["grape"] = static harvest => ref harvest.grapeAmount,
        ["carrot"] = static harvest => ref harvest.carrotAmount,
        ["blueberry"] = static harvest => ref harvest.blueberryAmount,
        ["cabbage"] = static harvest => ref harvest.cabbageAmaount,
        ["corn"] = static harvest => ref harvest.cornAmount,
        ["potato"] = static harvest => ref harvest.potatoAmount,
        ["strawberry"] = static harvest => ref harvest.strawberryAmount,
        ["watermelon"] = static harvest => ref harvest.watermelonAmount,
    };
}
