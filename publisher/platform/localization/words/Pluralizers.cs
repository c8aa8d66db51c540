/*
 * Holds one shared, stateless rule object for each language. Callers normally enter through
 * Pluralizer.ForDecimal, which sends whole numbers to ForIntegral and other counts to
 * ForFractional. The rules look at the absolute value, so -1 gets the same form as 1. A rule
 * without its own ForFractional inherits the plural for fractions.
 */
namespace Quenza.Content.QLocalization;

/// <summary>The plural rules of each language. Languages without their own rule use the English one.</summary>
public static class Pluralizers
{
    public static readonly Pluralizer En = new EN();
    public static readonly Pluralizer Fr = new FR();
    public static readonly Pluralizer Ar = new AR();
    public static readonly Pluralizer Pl = new PL();
    public static readonly Pluralizer Ru = new RU();

    /// <summary>Returns whether a count ends in 2 to 4, but not in 12 to 14.</summary>
    private static bool IsFew(ulong count) => (count % 10) is >= 2 and <= 4 && (count % 100) is not (>= 12 and <= 14);

    private sealed class EN : Pluralizer
    {
        public override Plural ForIntegral(long count) => GetMagnitude(count) == 1 ? Plural.Singular : Plural.Plural;
    }

    private sealed class FR : Pluralizer
    {
        /// <summary>
        /// Zero is singular here, unlike in the English rule.
        /// </summary>
        public override Plural ForIntegral(long count) => GetMagnitude(count) <= 1 ? Plural.Singular : Plural.Plural;

        /// <summary>
        /// Together with ForIntegral, this makes 1.5 singular, but 2 and 2.5 plural.
        /// </summary>
        public override Plural ForFractional(decimal count) => Math.Abs(count) > 2 ? Plural.Plural : Plural.Singular;
    }

    private sealed class AR : Pluralizer
    {
        /// <summary>
        /// Only exactly 2 gives Two. Other counts depend on their last two digits: 103 leaves 3 and
        /// is plural, while 11, 100 and 102 are singular.
        /// </summary>
        public override Plural ForIntegral(long count) => GetMagnitude(count) == 2 ? Plural.Two : ForLastDigits(GetMagnitude(count) % 100);

        /// <summary>
        /// The fraction is kept, so 10.5 lies outside 3 to 10 and is singular.
        /// </summary>
        public override Plural ForFractional(decimal count) => ForLastDigits(Math.Abs(count) % 100);

        private static Plural ForLastDigits(decimal digits) => digits is >= 3 and <= 10 ? Plural.Plural : Plural.Singular;
    }

    private sealed class PL : Pluralizer
    {
        public override Plural ForIntegral(long count)
        {
            // The whole number must be 1 for the singular: 21 is plural and 22 is few.
            var magnitude = GetMagnitude(count);
            if (magnitude == 1)
            {
                return Plural.Singular;
            }

            return IsFew(magnitude) ? Plural.Few : Plural.Plural;
        }
    }

    private sealed class RU : Pluralizer
    {
        public override Plural ForIntegral(long count)
        {
            var magnitude = GetMagnitude(count);
            // Unlike in the Polish rule, the last digits decide: 21 and 101 are singular, but 11
            // and 111 are plural.
            var endsInOne = magnitude % 10 == 1 && magnitude % 100 != 11;
            if (endsInOne)
            {
                return Plural.Singular;
            }

            return IsFew(magnitude) ? Plural.Few : Plural.Plural;
        }
    }
}
