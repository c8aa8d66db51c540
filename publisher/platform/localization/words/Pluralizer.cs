namespace Quenza.Content.QLocalization;

/// <summary>Determines which plural form a language uses for a count.</summary>
public abstract class Pluralizer
{
    protected const decimal MAX_LONG_AS_DECIMAL = long.MaxValue;

    private const int LastDigitsDivisor = 10_000;

    public Plural ForDecimal(decimal count)
    {
        if (count % 1 != 0)
        {
            return ForFractional(count);
        }

        return count is > MAX_LONG_AS_DECIMAL or < long.MinValue ? ForOverflowIntegral(count) : ForIntegral((long)count);
    }

    public abstract Plural ForIntegral(long count);

    /// <summary>Returns the plural form for an integer outside the range of <see cref="long"/>. Only its last digits matter.</summary>
    public virtual Plural ForOverflowIntegral(decimal original) => ForIntegral((long)(original % LastDigitsDivisor));

    public virtual Plural ForFractional(decimal count) => Plural.Plural;

    /// <summary>Returns the absolute value of a count.</summary>
    protected static ulong GetMagnitude(long count) => count < 0 ? 0 - (ulong)count : (ulong)count;
}
