/*
 * Defines which texts take arguments and what each placeholder is called. Localization looks a key
 * up here when it creates a LocalizationTextBuilder, which uses the position of a name as the
 * number of its placeholder. A key that is not listed has no arguments, so its text is returned as
 * it is.
 */
using System.Diagnostics.CodeAnalysis;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>The names of the arguments that replace the placeholders {0}, {1} and {2} in a text.</summary>
public sealed class LocalizationKeyArgumentInfo
{
    public LocalizationKeyArgumentInfo(string localizationKey, params string[] requiredArgumentNames)
    {
        if (string.IsNullOrEmpty(localizationKey))
        {
            throw new ArgumentNullException(nameof(localizationKey));
        }

        // The pattern rejects both null and an empty array. A text without arguments is left out
        // of the table instead of being listed with no names.
        if (requiredArgumentNames is not { Length: > 0 } || requiredArgumentNames.Any(string.IsNullOrEmpty))
        {
            throw new ArgumentException(
                "Either Required Argument Names provider as null, empty array or one of the names equals to null or empty string.");
        }

        LocalizationKey = localizationKey;
        RequiredArgumentNames = requiredArgumentNames;
    }

    public string LocalizationKey { get; }

    public IReadOnlyList<string> RequiredArgumentNames { get; }
}

/// <summary>Lists all texts with arguments. Other texts are never formatted.</summary>
public static class LocalizationKeyConfig
{
    /// <summary>
    /// Has no automatic value, so the caller must supply it.
    /// </summary>
    private const string Phase2StartDate = "Phase2StartDate";

    /// <summary>
    /// The order of the names must match the placeholders in the files of all languages. For
    /// AgeGate_HardAgeGate_UpdateCounter, {0} is Hours, {1} is Minutes and {2} is Seconds.
    /// </summary>
    private static readonly LocalizationKeyArgumentInfo[] ArgumentInfos =
    [
        new(LocalizationKeys.Consent_Body, LocalizationDefaultArguments.CompanyName),
        new(LocalizationKeys.AgeGate_HardAgeGate_Body, LocalizationDefaultArguments.AppName),
        new(LocalizationKeys.AgeGate_HardAgeGate_UpdateCounter, "Hours", "Minutes", "Seconds"),
        new(LocalizationKeys.AgeGate_HardAgeGate_DeleteAccountAndInfo, LocalizationDefaultArguments.PlayerId),
        new(LocalizationKeys.Sunset_Phase1_Header, LocalizationDefaultArguments.AppName),
        new(LocalizationKeys.Sunset_Phase1_Body, LocalizationDefaultArguments.AppName, Phase2StartDate),
        new(LocalizationKeys.Sunset_Phase2_Header, LocalizationDefaultArguments.AppName),
        new(LocalizationKeys.Sunset_Phase2_Body, LocalizationDefaultArguments.AppName, Phase2StartDate),
        new(LocalizationKeys.VPPA_Consent_Body, LocalizationDefaultArguments.AppName),
    ];

    public static bool TryGetArgumentInfo(string key, [NotNullWhen(true)] out LocalizationKeyArgumentInfo? info)
    {
        // Array.Find returns null for an unlisted key.
        info = Array.Find(ArgumentInfos, info => info.LocalizationKey == key);
        return info != null;
    }
}
