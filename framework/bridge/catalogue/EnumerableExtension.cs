namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Compares lists of which either may be missing; a missing one equals only another missing one.</summary>
public static class EnumerableExtension
{
    public static bool SequenceEqualNullSafe<T>(this IEnumerable<T>? first, IEnumerable<T>? second) =>
        first == null || second == null ? first == second : first.SequenceEqual(second);

    /// <summary>Whether they are equally long and the second has each element of the first, however often.</summary>
    public static bool UnorderedEqualNullSafe<T>(this IReadOnlyCollection<T>? first, IReadOnlyCollection<T>? second) =>
        first == null || second == null ? first == second : first.Count == second.Count && first.ToHashSet().IsSubsetOf(second);
}
