/*
 * Maps each language to its English name, its language code and a function that loads its texts.
 * LocalizationFactory and AsString look entries up by enum name through Get, while notifiers find
 * them by language code. The table is fixed, and a lookup returns the first entry that matches.
 */
using System.Diagnostics.CodeAnalysis;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>One language of the compliance texts.</summary>
/// <param name="InString">The English name of the language.</param>
/// <param name="ProviderInstanceCreator">Loads the texts in this language.</param>
public sealed record LocalizationInfo(
    LocalizationNames Name, string InString, string LanguageCode, Func<ILocalizationProvider> ProviderInstanceCreator);

/// <summary>The languages in which compliance texts are available.</summary>
public static class LocalizationConfig
{
    /// <summary>
    /// A new member of LocalizationNames needs an entry here, or Get throws for it and TrySwitch
    /// returns false. The functions delay reading a text file until its language is selected, and
    /// each call creates a new provider.
    /// </summary>
    public static IReadOnlyList<LocalizationInfo> All { get; } =
    [
        new(LocalizationNames.EN, "English", "en", static () => new ENLocalization()),
        new(LocalizationNames.DE, "German", "de", static () => new DELocalization()),
        new(LocalizationNames.ES, "Spanish", "es", static () => new ESLocalization()),
        new(LocalizationNames.FR, "French", "fr", static () => new FRLocalization()),
        new(LocalizationNames.IT, "Italian", "it", static () => new ITLocalization()),
        new(LocalizationNames.CH, "ChineseSimplified", "zh-CN", static () => new CHLocalization()),
        new(LocalizationNames.JP, "Japanese", "ja", static () => new JPLocalization()),
        new(LocalizationNames.KR, "Korean", "ko", static () => new KRLocalization()),
        new(LocalizationNames.RU, "Russian", "ru", static () => new RULocalization()),
        new(LocalizationNames.CH_TW, "ChineseTraditional", "zh-TW", static () => new CHTWLocalization()),
    ];

    public static bool TryGet(LocalizationNames name, [NotNullWhen(true)] out LocalizationInfo? info)
    {
        info = All.FirstOrDefault(info => info.Name == name);
        return info != null;
    }

    public static LocalizationInfo Get(LocalizationNames name)
    {
        // An enum member without an entry is treated as a programming error, so this throws where
        // TryGet returns false.
        if (!TryGet(name, out var info))
        {
            throw new MissingMemberException(
                nameof(LocalizationNamesExtension),
                $"'{name}' Localization Name requires to define each properties in here. Please contact with Infra team.");
        }

        return info;
    }

    /// <summary>Finds the language with exactly this code, ignoring case.</summary>
    public static bool TryGetFromLanguageCode(string? languageCode, [NotNullWhen(true)] out LocalizationInfo? info)
    {
        // The whole code must match: "DE" and "ZH-cn" are found, but "de-DE" is not, and neither
        // is "zh". A null code equals no entry and gives false.
        info = All.FirstOrDefault(info => info.LanguageCode.Equals(languageCode, StringComparison.OrdinalIgnoreCase));
        return info != null;
    }
}
