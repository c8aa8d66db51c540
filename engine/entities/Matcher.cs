namespace Nexo.Entities;

/// <summary>A condition for an entity's components: all of the given kinds and, optionally, at least one of some other kinds.</summary>
/// <remarks>Matchers with the same condition are equal.</remarks>
public sealed class Matcher : IEquatable<Matcher>
{
    private readonly ulong _all;
    private readonly ulong _any;

    private Matcher(ulong all, ulong any, IReadOnlyList<string>? names)
    {
        _all = all;
        _any = any;
        ComponentNames = names;
    }

    /// <summary>The names of the component kinds by index, for descriptions.</summary>
    public IReadOnlyList<string>? ComponentNames { get; set; }

    internal ulong ComponentMask => _all | _any;

    public static Matcher AllOf(params ReadOnlySpan<int> componentIndices) => new(CreateMask(componentIndices), 0, null);

    public static Matcher AllOf(params ReadOnlySpan<Matcher> matchers)
    {
        ulong all = 0, any = 0;
        IReadOnlyList<string>? names = null;
        foreach (var matcher in matchers)
        {
            all |= matcher._all;
            any |= matcher._any;
            names ??= matcher.ComponentNames;
        }

        return new Matcher(all, any, names);
    }

    /// <summary>Returns a matcher that additionally requires at least one of the given component kinds.</summary>
    public Matcher AnyOf(params ReadOnlySpan<int> componentIndices) => new(_all, _any | CreateMask(componentIndices), ComponentNames);

    public Matcher AnyOf(params ReadOnlySpan<Matcher> matchers)
    {
        var any = _any;
        foreach (var matcher in matchers)
        {
            any |= matcher.ComponentMask;
        }

        return new Matcher(_all, any, ComponentNames);
    }

    public bool Matches(Entity entity) => Matches(entity.ComponentMask);

    public bool Equals(Matcher? other) => other != null && _all == other._all && _any == other._any;

    public override bool Equals(object? obj) => Equals(obj as Matcher);

    public override int GetHashCode() => HashCode.Combine(_all, _any);

    public override string ToString() => _any == 0 ? $"AllOf({Describe(_all)})" : $"AllOf({Describe(_all)}).AnyOf({Describe(_any)})";

    internal bool Matches(ulong componentMask) => (componentMask & _all) == _all && (_any == 0 || (componentMask & _any) != 0);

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
