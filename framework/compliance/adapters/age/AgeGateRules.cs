using AgeRange = Vrelworks.Framework.Services.Compliance.PallixUKAADCConfig.AgeRange;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Determines which age ranges the age gate offers, and in which of them players are too young to play.</summary>
internal static class AgeGateRules
{
    private static readonly BuiltInConfig BuiltInConfiguration = new();

    /// <summary>
    /// Returns the remote configuration, or the built-in one if the remote one is missing or would lock out every player.
    /// </summary>
    public static PallixUKAADCConfig GetValidConfig(PallixUKAADCConfig? config)
    {
        var canAnyonePlay = config?.Ranges?.Values.Exists(range => !range.IsSubject(config.MinAge)) == true;
        return canAnyonePlay ? config! : BuiltInConfiguration;
    }

    /// <summary>
    /// Returns whether players in this age range are too young to play. Returns false for a range that is no longer offered.
    /// </summary>
    public static bool IsTooYoung(this PallixUKAADCConfig config, string? ageOption) =>
        config.IsValidAgeOption(ageOption) && AgeRange.FromString(ageOption)!.IsSubject(config.MinAge);

    /// <summary>
    /// Returns whether the text is an age range that players can choose. The built-in configuration accepts every range, because an earlier
    /// remote configuration may have offered it.
    /// </summary>
    public static bool IsValidAgeOption(this PallixUKAADCConfig config, string? ageOption)
    {
        var range = AgeRange.FromString(ageOption);
        if (range == null)
        {
            return false;
        }

        return config == BuiltInConfiguration || config.Ranges!.Values.Contains(range);
    }

    private sealed class BuiltInConfig : PallixUKAADCConfig
    {
        public override int MinAge => 13;

        public override int Cooldown => 86_400;

        public override AgeRanges Ranges { get; } = new() { Values = { new(0, 12), new(13, 15), new(16, 17), new(18, null) } };
    }
}
