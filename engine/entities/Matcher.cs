namespace Nexo.Entities;

/// <summary>A condition for an entity's components: all of the given kinds and, optionally, at least one of some other kinds.</summary>
/// <remarks>Matchers with the same condition are equal.</remarks>
public sealed class Matcher : IEquatable<Matcher>
{
    private readonly ulong _allMask;
    private readonly ulong _anyMask;

    private Matcher(ulong allMask, ulong anyMask, IReadOnlyList<string>? componentNames)
    {
        _allMask = allMask;
        _anyMask = anyMask;
        ComponentNames = componentNames;
    }

    /// <summary>The names of the component kinds by index, which <see cref="ToString"/> uses.</summary>
    public IReadOnlyList<string>? ComponentNames { get; set; }

    internal ulong ComponentMask => _allMask | _anyMask;

    public static Matcher AllOf(params ReadOnlySpan<int> componentIndices) => new(CreateMask(componentIndices), 0, null);

    /// <summary>Returns a matcher that combines the conditions of all given matchers.</summary>
    /// <remarks>Their <c>AnyOf</c> lists are merged into a single list, of which an entity needs only one component kind.</remarks>
    public static Matcher AllOf(params ReadOnlySpan<Matcher> matchers)
    {
        ulong allMask = 0, anyMask = 0;
        IReadOnlyList<string>? componentNames = null;
        foreach (var matcher in matchers)
        {
            allMask |= matcher._allMask;
            anyMask |= matcher._anyMask;
            componentNames ??= matcher.ComponentNames;
        }

        return new Matcher(allMask, anyMask, componentNames);
    }

    /// <summary>Returns a matcher that additionally requires at least one of the given component kinds.</summary>
    /// <remarks>If this matcher already has an <c>AnyOf</c> list, one component kind of either list is enough.</remarks>
    public Matcher AnyOf(params ReadOnlySpan<int> componentIndices) =>
        new(_allMask, _anyMask | CreateMask(componentIndices), ComponentNames);

    public Matcher AnyOf(params ReadOnlySpan<Matcher> matchers)
    {
        var anyMask = _anyMask;
        foreach (var matcher in matchers)
        {
            anyMask |= matcher.ComponentMask;
        }

        return new Matcher(_allMask, anyMask, ComponentNames);
    }

    public bool Matches(Entity entity) => Matches(entity.ComponentMask);

    public bool Equals(Matcher? other) => other != null && _allMask == other._allMask && _anyMask == other._anyMask;

    public override bool Equals(object? obj) => Equals(obj as Matcher);

    public override int GetHashCode() => HashCode.Combine(_allMask, _anyMask);

    public override string ToString() =>
        _anyMask == 0 ? $"AllOf({Describe(_allMask)})" : $"AllOf({Describe(_allMask)}).AnyOf({Describe(_anyMask)})";

    internal bool Matches(ulong componentMask) =>
        (componentMask & _allMask) == _allMask && (_anyMask == 0 || (componentMask & _anyMask) != 0);

    private static ulong CreateMask(ReadOnlySpan<int> componentIndices)
    {
        ulong mask = 0;
        foreach (var index in componentIndices)
        {
            mask |= 1ul << index;
        }

        return mask;
    }

    private string Describe(ulong mask)
    {
        var indices = Enumerable.Range(0, 64).Where(index => (mask & (1ul << index)) != 0);
        return string.Join(", ", indices.Select(GetComponentName));
    }

    private string GetComponentName(int componentIndex) =>
        ComponentNames != null && componentIndex < ComponentNames.Count ? ComponentNames[componentIndex] : $"{componentIndex}";
}
