namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Arguments of texts that are known to whoever asks for a text.</summary>
public static class LocalizationDefaultArguments
{
    public const string CompanyName = "CompanyName";
    public const string AppName = "AppName";
    public const string PlayerId = "PlayerId";
}

/// <summary>The names of what stands for {0}, {1} and {2} in a text. Texts of other keys are never formatted.</summary>
public static class LocalizationKeyConfig
{
    private const string Phase2StartDate = "Phase2StartDate";

    private static readonly Dictionary<string, string[]> Names = new(StringComparer.Ordinal)
    {
        [LocalizationKeys.Consent_Body] = [LocalizationDefaultArguments.CompanyName],
        [LocalizationKeys.AgeGate_HardAgeGate_Body] = [LocalizationDefaultArguments.AppName],
        [LocalizationKeys.AgeGate_HardAgeGate_UpdateCounter] = ["Hours", "Minutes", "Seconds"],
        [LocalizationKeys.AgeGate_HardAgeGate_DeleteAccountAndInfo] = [LocalizationDefaultArguments.PlayerId],
        [LocalizationKeys.Sunset_Phase1_Header] = [LocalizationDefaultArguments.AppName],
        [LocalizationKeys.Sunset_Phase1_Body] = [LocalizationDefaultArguments.AppName, Phase2StartDate],
        [LocalizationKeys.Sunset_Phase2_Header] = [LocalizationDefaultArguments.AppName],
        [LocalizationKeys.Sunset_Phase2_Body] = [LocalizationDefaultArguments.AppName, Phase2StartDate],
        [LocalizationKeys.VPPA_Consent_Body] = [LocalizationDefaultArguments.AppName],
    };

    public static IReadOnlyList<string> ArgumentsOf(string key) => Names.GetValueOrDefault(key, []);
}
