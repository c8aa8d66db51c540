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
    /// Compares collections regardless of their order. Returns true if both are null, or if they have the same number of elements and the
    /// second contains every element of the first. How often an element occurs is not compared.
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
