using Nexo;

namespace Vrelworks.Orchado;

/// <content>
/// Calculates the amounts in orders by order number: first they rise exponentially, then logarithmically, then linearly in waves.
/// </content>
public static partial class OrderBalance
{
    private const float RadiansPerDegree = 0.017453292f;

    private static readonly Segment[] StandardCurve =
    [
        new(1, 20, GetRequirementExpo),
        new(21, 63, GetRequirementLog),
        new(64, 1000, GetRequirementLinear),
    ];

    private static readonly Segment[] ProgressionTestCurve =
    [
        new(1, 10, GetRequirementExpo),
        new(11, 63, GetRequirementLog),
        new(64, 1000, GetRequirementLinear),
    ];

    private static Segment[] _functionThresholds = StandardCurve;

    static OrderBalance() => StaticState.OnReset(static () => _functionThresholds = StandardCurve);

    /// <summary>Returns the function that calculates how much of a product the order with the given number requires.</summary>
    /// <remarks>Each function applies to a range of order numbers. Orders after the last range use the last function.</remarks>
    public static RequirementCalculationFunc GetRequirementFuncForOrder(int orderNum) =>
        _functionThresholds[FindSegmentIndex(orderNum)].Function;

    public static int GetRequirementExpo(string itemType, int orderNum, int startIndex, int startValue) =>
        Round(Config.expoA + startValue + MathF.Pow(Config.expoB, orderNum - startIndex) - Config.expoM);

    public static int GetRequirementLog(string itemType, int orderNum, int startIndex, int startValue) =>
        Round((Config.logA * MathF.Log(orderNum - startIndex)) + Config.logB + startValue);

    public static int GetRequirementLinear(string itemType, int orderNum, int startIndex, int startValue)
    {
        var wave = GetSupplementalSineWaveForOrder(orderNum, itemType);
        return Round((Config.linM * (orderNum - startIndex)) + startValue + Config.linB + wave);
    }

    /// <summary>
    /// Returns the value of a sine wave, which is added to the ordered amount so that it varies from order to order. Each product has its
    /// own wavelength.
    /// </summary>
    public static float GetSupplementalSineWaveForOrder(int orderNum, string resourceType)
    {
        // Despite their names, the period coefficient is the amplitude of the wave, and the amplitude coefficient is its frequency.
        var product = ProductUtils.GetProductConfig(resourceType);
        return product.periodCoefficient * MathF.Sin(orderNum * RadiansPerDegree * product.amplitudeCoefficient);
    }

    /// <summary>If the player was selected for this in an A/B test, changes how quickly the amounts in orders rise.</summary>
    public static void CheckAndApplyABTest()
    {
        if (IsInProgressionTest())
        {
            _functionThresholds = ProgressionTestCurve;
        }
    }

    private static bool IsInProgressionTest() => GameServices.GetDB().GetString("abtestvariantkey", "") == "early_game_progression";

    /// <summary>
    /// Returns the amount of a product in the order with the given number, before it is multiplied by the product's own factor.
    /// </summary>
    /// <remarks>The amounts follow a curve of several segments. Each segment starts at the final value of the previous one.</remarks>
    /// <param name="startIndex">The last order number of the previous segment, or 0 for the first segment.</param>
    internal static int GetCurveValue(string itemType, int orderNum, out int startIndex)
    {
        var segmentIndex = FindSegmentIndex(orderNum);
        var startValue = 0;
        startIndex = 0;
        for (var i = 0; i < segmentIndex; i++)
        {
            var previousSegment = _functionThresholds[i];
            startValue += previousSegment.Function(itemType, previousSegment.Last - startIndex, startIndex: 0, startValue: 0);
            startIndex = previousSegment.Last;
        }

        return _functionThresholds[segmentIndex].Function(itemType, orderNum, startIndex, startValue);
    }

    private static int FindSegmentIndex(int orderNum)
    {
        if (_functionThresholds.Length == 0)
        {
            EngineConsole.LogError("[OrderBalance] No order functions have been defined. Crashing.");
            throw new KeyNotFoundException($"No keys found that matches order number: {orderNum}");
        }

        var index = Array.FindLastIndex(_functionThresholds, segment => segment.First <= orderNum);
        if (index < 0)
        {
            // Not an error. The number is below 1 if the player already grows a product that orders should not contain yet.
            EngineConsole.LogWarning(
                $"[OrderBalance] ERROR: Cannot match order number {orderNum} to a function in our curve! Defaulting to first function.");
        }

        return Math.Max(0, index);
    }

    /// <summary>Rounds to the nearest integer. Rounds halves to the nearest even integer.</summary>
    private static int Round(float value) => (int)Math.Round((double)value);

    /// <summary>A segment of the curve that determines the amounts in orders. Applies to the order numbers from First to Last.</summary>
    private sealed record Segment(int First, int Last, RequirementCalculationFunc Function);
}
