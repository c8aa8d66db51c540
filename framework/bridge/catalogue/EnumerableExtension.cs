namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Compares collections that may be null. Null equals only null.</summary>
public static class EnumerableExtension
{
    /// <summary>Returns whether both sequences are null or contain equal elements in the same order.</summary>
    public static bool SequenceEqualNullSafe<T>(this IEnumerable<T>? first, IEnumerable<T>? second)
    {
        if (first == null || second == null)
        {
            return first == second;
        }

        return first.SequenceEqual(second);
    }

    /// <summary>
    /// Returns whether both collections are null, or have the same number of elements and the second contains every element of the first.
    /// </summary>
    /// <remarks>Ignores the order, and how often each element occurs.</remarks>
    public static bool UnorderedEqualNullSafe<T>(this IReadOnlyCollection<T>? first, IReadOnlyCollection<T>? second)
    {
        if (first == null || second == null)
        {
            return first == second;
        }

        return first.Count == second.Count && first.ToHashSet().IsSubsetOf(second);
    }
}
