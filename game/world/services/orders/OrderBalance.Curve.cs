using Nexo;

namespace Vrelworks.Orchado;

/// <content>The curve of amounts over the order number: it rises steeply, flattens, and goes on evenly in waves.</content>
public static partial class OrderBalance
{
    private const float Degree = 0.017453292f;

    private static readonly Segment[] Standard =
    [
        new(1, 20, GetRequirementExpo),
        new(21, 63, GetRequirementLog),
        new(64, 1000, GetRequirementLinear),
    ];

    private static readonly Segment[] EarlyProgression =
    [
        new(1, 10, GetRequirementExpo),
        new(11, 63, GetRequirementLog),
        new(64, 1000, GetRequirementLinear),
    ];

    private static Segment[] _functionThresholds = Standard;

    static OrderBalance() => ProcessState.OnReset(static () => _functionThresholds = Standard);

    /// <summary>The curve's function at an order number; the last one goes on for ever.</summary>
    public static RequirementCalculationFunc GetRequirementFuncForOrder(int orderNum) =>
        _functionThresholds[FindSegment(orderNum)].Function;

    public static int GetRequirementExpo(string itemType, int orderNum, int startIndex, int startValue) =>
        Round(Config.expoA + startValue + MathF.Pow(Config.expoB, orderNum - startIndex) - Config.expoM);

    public static int GetRequirementLog(string itemType, int orderNum, int startIndex, int startValue) =>
        Round((Config.logA * MathF.Log(orderNum - startIndex)) + Config.logB + startValue);

    public static int GetRequirementLinear(string itemType, int orderNum, int startIndex, int startValue) => Round(
        (Config.linM * (orderNum - startIndex)) + startValue + Config.linB + GetSupplementalSineWaveForOrder(orderNum, itemType));

    /// <summary>Lets the wishes for each product rise and fall in a rhythm of its own.</summary>
    public static float GetSupplementalSineWaveForOrder(int orderNum, string resourceType)
    {
        // The period's coefficient is the height of the wave, the amplitude's its speed.
        var product = ProductUtils.GetProductConfig(resourceType);
        return product.periodCoefficient * MathF.Sin(orderNum * Degree * product.amplitudeCoefficient);
    }

    /// <summary>Players who once were chosen for an easier beginning keep it.</summary>
    public static void CheckAndApplyABTest()
    {
        if (IsVariant())
        {
            _functionThresholds = EarlyProgression;
        }
    }

    private static bool IsVariant() => GameServices.GetDB().GetString("abtestvariantkey", "") == "early_game_progression";

    /// <summary>Each segment begins at the value that those before it reach at their ends.</summary>
    internal static int GetCurveValue(string itemType, int orderNum, out int startIndex)
    {
        var target = FindSegment(orderNum);
        var startValue = 0;
        startIndex = 0;
        for (var i = 0; i < target; i++)
        {
            var segment = _functionThresholds[i];
            startValue += segment.Function(itemType, segment.Last - startIndex, 0, 0);
            startIndex = segment.Last;
        }

        return _functionThresholds[target].Function(itemType, orderNum, startIndex, startValue);
    }

    private static int FindSegment(int orderNum)
    {
        if (_functionThresholds.Length == 0)
        {
            EngineConsole.LogError("[OrderBalance] No order functions have been defined. Crashing.");
            throw new KeyNotFoundException($"No keys found that matches order number: {orderNum}");
        }

        var index = Array.FindLastIndex(_functionThresholds, segment => segment.First <= orderNum);
        if (index < 0)
        {
            // No error for the player's log: what grows on the farm already may be asked for before its time.
            EngineConsole.LogWarning(
                $"[OrderBalance] ERROR: Cannot match order number {orderNum} to a function in our curve! Defaulting to first function.");
        }

        return Math.Max(0, index);
    }

    /// <summary>To the nearest whole number, halves to the even one.</summary>
    private static int Round(float value) => (int)Math.Round((double)value);

    /// <summary>A part of the curve, from its first to its last order number.</summary>
    private sealed record Segment(int First, int Last, RequirementCalculationFunc Function);
}
