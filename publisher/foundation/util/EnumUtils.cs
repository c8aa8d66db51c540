using System.Numerics;

namespace Quenza.Core.Util;

/// <summary>Splits values of flags enumerations into their members.</summary>
public static class EnumUtils
{
    /// <summary>Returns the members that are contained in a value, in ascending order.</summary>
    /// <param name="includeUnions">Whether to include members that combine several bits.</param>
    public static IEnumerable<Enum> GetFlags(Enum value, bool includeZero, bool includeUnions)
    {
        var bits = ConvertInvariant.ToUInt64(value);
        foreach (var member in includeUnions ? Enum.GetValues(value.GetType()).Cast<Enum>() : GetFlagsIndividual(value))
        {
            var memberBits = ConvertInvariant.ToUInt64(member);
            if ((memberBits != 0 || includeZero) && (memberBits & ~bits) == 0)
            {
                yield return member;
            }
        }
    }

    private static IEnumerable<Enum> GetFlagsIndividual(Enum value) =>
        Enum.GetValues(value.GetType()).Cast<Enum>().Where(static member => BitOperations.PopCount(ConvertInvariant.ToUInt64(member)) <= 1);
}
