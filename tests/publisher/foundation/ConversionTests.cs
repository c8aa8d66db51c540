/*
 * Checks that conversions between text, numbers, dates and booleans give the same results whatever
 * culture is current. xUnit creates a new instance for every theory case, so the constructor
 * switches to German formats before the case and Dispose switches back after it. The table holds
 * delegates instead of finished values, because its entries are built before that instance exists
 * and would otherwise be converted under another culture.
 */
using System.Globalization;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Foundation;

public sealed class ConversionTests : IDisposable
{
    /// <summary>
    /// Field initializers run before the constructor body, so this captures the culture before it
    /// is replaced.
    /// </summary>
    private readonly CultureInfo _originalCulture = CultureInfo.CurrentCulture;

    /// <summary>Uses German number and date formats, in which "1,5" is a fraction and "1.000" is a thousand.</summary>
    public ConversionTests() => CultureInfo.CurrentCulture = CultureUtil.GetCultureInfo("de-DE");

    /// <summary>Each entry has a conversion and the expected value, or the type of the expected exception.</summary>
    public static TheoryData<Func<object?>, object?> Conversions => new()
    {
        { () => ConvertInvariant.ToInt32(2.5), 2 },
        { () => ConvertInvariant.ToInt32(-3.5), -4 },
        { () => ConvertInvariant.ToInt32(2147483647.6), typeof(OverflowException) },
        { () => ConvertInvariant.ToInt64(" 42 "), 42L },
        { () => ConvertInvariant.ToInt64("42.0"), typeof(FormatException) },
        { () => ConvertInvariant.ToSByte((string?)null), (sbyte)0 },
        { () => ConvertInvariant.ToDouble("1,000.5"), 1000.5 },
        { () => ConvertInvariant.ToDouble((object)"1e999"), typeof(OverflowException) },
        { () => ConvertInvariant.ToSingle("-Infinity"), float.NegativeInfinity },
        { () => ConvertInvariant.ToSingle(double.NegativeInfinity), float.NegativeInfinity },
        { () => ConvertInvariant.ToSingle(1e39), typeof(OverflowException) },
        { () => ConvertInvariant.ToDecimal("1e3"), typeof(FormatException) },
        { () => ConvertInvariant.ToBoolean(" TRUE "), true },
        { () => ConvertInvariant.ToBoolean("yes"), typeof(FormatException) },
        { () => ConvertInvariant.ToChar(65), 'A' },
        { () => ConvertInvariant.ToChar(true), typeof(InvalidCastException) },
        { () => ConvertInvariant.ToDateTime("03/02/2026 09:00:00"), new DateTime(2026, 3, 2, 9, 0, 0) },
        { () => ConvertInvariant.ToString((object)0.1f), "0.1" },
        { () => ConvertInvariant.ToString(1e15), "1E+15" },
        { () => ConvertInvariant.ToString(1.50m), "1.50" },
        { () => ConvertInvariant.ToString(new DateTime(2026, 3, 2, 9, 0, 0)), "03/02/2026 09:00:00" },
        { () => ConvertInvariant.ToString((object?)null), "" },
        { () => StringUtil.ToStringInvariant(1234.5, "N2"), "1,234.50" },
        { () => StringUtil.ParseInt("12a", 7), 7 },
        { () => StringUtil.ParseBool("TRUE", defaultValue: false), true },
        { () => StringUtil.ParseFloat("(1.5)", 0), -1.5f },
        { () => StringUtil.ParseFloat("1e99", 2), 2f },
        { () => StringUtil.TryParseInvariant("1e3", out double number) ? number : null, 1000.0 },
        { () => StringUtil.TryParseInvariant("1e999", out double number) ? number : null, null },
        { () => StringUtil.TryParseInvariant("1,000", out int number) ? number : null, null },
        { () => StringUtil.TryParseInvariant("256", out byte number) ? number : null, null },
        { () => CultureUtil.GetCultureInfo("xx-nowhere"), typeof(CultureNotFoundException) },
    };

    /// <summary>
    /// Halves are rounded to the even neighbor: 2.5 gives 2 and -3.5 gives -4. 2147483647.6 would
    /// round to one more than the largest int, so it overflows.
    /// </summary>
    [Theory]
    [MemberData(nameof(Conversions))]
    public void ConversionsDoNotDependOnTheCulture(Func<object?> convert, object? expectedResult)
    {
        // A Type in the second column means that the conversion must throw. A null is not a Type,
        // so it goes to the else branch as an ordinary expected value, for example for "256" as a
        // byte, whose maximum is 255.
        if (expectedResult is Type exceptionType)
        {
            // The exception must have exactly this type; a derived one fails the case.
            Assert.Throws(exceptionType, convert);
        }
        else
        {
            Assert.Equal(expectedResult, convert());
        }
    }

    /// <summary>
    /// xUnit also calls this after a failed case, so German formats do not leak into later tests on
    /// the same thread.
    /// </summary>
    public void Dispose() => CultureInfo.CurrentCulture = _originalCulture;
}
