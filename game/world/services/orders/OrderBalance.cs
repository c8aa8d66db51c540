namespace Vrelworks.Orchado;

/// <summary>The value of a curve's segment at an order number.</summary>
public delegate int RequirementCalculationFunc(string itemType, int orderNum, int startIndex, int startValue);

/// <summary>Turns the player's progress into the numbers of an order.</summary>
public static partial class OrderBalance
{
    public static int GetRequirementItemAmount(string itemType) => 1;

    public static int GetRequirementsForCraftComponent(string itemType) => 1;

    public static RequirementCalculationFunc GetRequirementFuncForOrder(int orderNum) => GetRequirementExpo;

    public static int GetRequirementExpo(string itemType, int orderNum, int startIndex, int startValue) => startValue;

    public static int GetRequirementLog(string itemType, int orderNum, int startIndex, int startValue) => startValue;

    public static int GetRequirementLinear(string itemType, int orderNum, int startIndex, int startValue) => startValue;

    public static float GetSupplementalSineWaveForOrder(int orderNum, string resourceType) => 0;

    public static int GetRewardGold(string itemType, int itemCount) => 0;

    public static ulong GetRewardXp() => 0;

    /// <summary>Time to the next order while that many are open.</summary>
    public static TimeSpan GetCooldownForActiveOrdersCount(int count) => TimeSpan.FromSeconds(10);

    public static void CheckAndApplyABTest()
    {
    }
}
