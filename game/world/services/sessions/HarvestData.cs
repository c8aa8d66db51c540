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

    private int _otherAmount;

    /// <summary>The counter of a crop's fruit; all crops that are not reported share one.</summary>
    public ref int AmountOf(string id)
    {
        switch (id)
        {
            case "tomato": return ref tomatoAmount;
            case "wheat": return ref wheatAmount;
            case "eggplant": return ref eggplantAmount;
            case "cucumber": return ref cucumberAmount;
            case "pepper": return ref pepperAmount;
            case "pumpkin": return ref pumpkinAmount;
            case "grape": return ref grapeAmount;
            case "carrot": return ref carrotAmount;
            case "blueberry": return ref blueberryAmount;
            case "cabbage": return ref cabbageAmaount;
            case "corn": return ref cornAmount;
            case "potato": return ref potatoAmount;
            case "strawberry": return ref strawberryAmount;
            case "watermelon": return ref watermelonAmount;
            default: return ref _otherAmount;
        }
    }
}
