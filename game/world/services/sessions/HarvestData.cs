namespace Vrelworks.Orchado;

/// <summary>What one stroke of the harvester has collected.</summary>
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

    /// <summary>How full the crops were, added up; 1 is a full one.</summary>
    public float ripeness;
    public int plantCount;

    /// <summary>The counter of a crop's fruit.</summary>
    internal delegate ref int Counter(HarvestData harvest);

    /// <summary>The crops whose harvest and growth are reported, in this order.</summary>
    internal static OrderedDictionary<string, Counter> Crops { get; } = new()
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
