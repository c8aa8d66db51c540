namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Compares collections that may be null. Null equals only null.</summary>
public static class EnumerableExtension
{
    public static bool SequenceEqualNullSafe<T>(this IEnumerable<T>? first, IEnumerable<T>? second)
    {
        if (first == null || second == null)
        {
            return first == second;
        }

        return first.SequenceEqual(second);
    }

    /// <summary>
    /// Returns whether both collections have the same number of elements and the second contains every element of the first. Order and the
    /// number of repetitions are ignored.
    /// </summary>
    public static bool UnorderedEqualNullSafe<T>(this IReadOnlyCollection<T>? first, IReadOnlyCollection<T>? second)
    {
        if (first == null || second == null)
        {
            return first == second;
        }

        return first.Count == second.Count && first.ToHashSet().IsSubsetOf(second);
    }
}
