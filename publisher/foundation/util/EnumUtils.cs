using System.Numerics;

namespace Quenza.Core.Util;

/// <summary>Splits the values of flags enumerations into their members.</summary>
public static class EnumUtils
{
    /// <summary>Returns the members of a flags enum that are set in a value, in ascending order.</summary>
    /// <param name="includeUnions">Whether to include members that combine several bits.</param>
    public static IEnumerable<Enum> GetFlags(Enum value, bool includeZero, bool includeUnions)
    {
        var bits = ConvertInvariant.ToUInt64(value);
        var members = includeUnions ? Enum.GetValues(value.GetType()).Cast<Enum>() : GetFlagsIndividual(value);
        foreach (var member in members)
        {
            var memberBits = ConvertInvariant.ToUInt64(member);
            var isContained = (memberBits & ~bits) == 0;
            if (isContained && (memberBits != 0 || includeZero))
            {
                yield return member;
            }
        }
    }

    private static IEnumerable<Enum> GetFlagsIndividual(Enum value) =>
        Enum.GetValues(value.GetType()).Cast<Enum>().Where(static member => BitOperations.PopCount(ConvertInvariant.ToUInt64(member)) <= 1);
}
