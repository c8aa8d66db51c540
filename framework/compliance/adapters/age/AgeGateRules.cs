using AgeRange = Vrelworks.Framework.Services.Compliance.PallixUKAADCConfig.AgeRange;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Which ages the age gate offers, whom it holds, and for how long.</summary>
internal static class AgeGateRules
{
    private static readonly BuiltInConfig BuiltIn = new();

    /// <summary>The remote settings; the built-in ones where these are missing or would lock everybody out.</summary>
    public static PallixUKAADCConfig Of(PallixUKAADCConfig? config) =>
        config?.Ranges?.Values.Exists(range => !range.IsSubject(config.MinAge)) == true ? config : BuiltIn;

    /// <summary>Whether somebody of that age is held. An age that is not offered any more passes.</summary>
    public static bool Holds(this PallixUKAADCConfig rules, string? age) => rules.Knows(age) && AgeRange.FromString(age)!.IsSubject(rules.MinAge);

    /// <summary>Whether that is an age which players can choose. Without remote settings it may be one that they offered earlier.</summary>
    public static bool Knows(this PallixUKAADCConfig rules, string? age) =>
        AgeRange.FromString(age) is { } range && (rules == BuiltIn || rules.Ranges!.Values.Contains(range));

    private sealed class BuiltInConfig : PallixUKAADCConfig
    {
        public override int MinAge => 13;

        public override int Cooldown => 86_400;

        public override AgeRanges Ranges { get; } = new() { Values = { new(0, 12), new(13, 15), new(16, 17), new(18, null) } };
    }
}
