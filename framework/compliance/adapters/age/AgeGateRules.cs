namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Which ages the age gate offers, whom it holds, and for how long.</summary>
/// <param name="Cooldown">In seconds.</param>
internal sealed record AgeGateRules(IReadOnlyList<AgeRange> Ranges, int MinAge, int Cooldown)
{
    private static readonly AgeGateRules BuiltIn = new([new(0, 12), new(13, 15), new(16, 17), new(18, null)], 13, 86_400);

    /// <summary>The rules of the remote settings; the built-in ones where these are missing or would lock everybody out.</summary>
    public static AgeGateRules Of(PallixUKAADCConfig? config) =>
        config?.Ranges?.Values is { } ranges && ranges.Exists(range => !range.IsSubject(config.MinAge))
            ? new AgeGateRules(ranges, config.MinAge, config.Cooldown)
            : BuiltIn;

    /// <summary>Whether somebody of that age is held. An age that is not offered any more passes.</summary>
    public bool Holds(string? age) => Knows(age) && AgeRange.FromString(age)!.IsSubject(MinAge);

    /// <summary>Whether that is an age which players can choose. Without remote settings it may be one that they offered earlier.</summary>
    public bool Knows(string? age) => AgeRange.FromString(age) is { } range && (this == BuiltIn || Ranges.Contains(range));
}
