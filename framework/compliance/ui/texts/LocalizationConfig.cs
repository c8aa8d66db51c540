namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>One language of the compliance texts.</summary>
/// <param name="InString">Its name for people and logs.</param>
/// <param name="LanguageCode">Also the name of its file.</param>
public sealed record LocalizationInfo(LocalizationNames Name, string InString, string LanguageCode, bool IsNonLatinAlphabet);

/// <summary>All languages of the compliance texts.</summary>
public static class LocalizationConfig
{
    public static IReadOnlyList<LocalizationInfo> All { get; } =
    [
        new(LocalizationNames.EN, "English", "en", false),
        new(LocalizationNames.DE, "German", "de", false),
        new(LocalizationNames.ES, "Spanish", "es", false),
        new(LocalizationNames.FR, "French", "fr", false),
        new(LocalizationNames.IT, "Italian", "it", false),
        new(LocalizationNames.CH, "ChineseSimplified", "zh-CN", true),
        new(LocalizationNames.JP, "Japanese", "ja", true),
        new(LocalizationNames.KR, "Korean", "ko", true),
        new(LocalizationNames.RU, "Russian", "ru", true),
        new(LocalizationNames.CH_TW, "ChineseTraditional", "zh-TW", true),
    ];

    public static LocalizationInfo Get(LocalizationNames name) =>
        All.FirstOrDefault(info => info.Name == name) ?? throw new ArgumentOutOfRangeException(nameof(name), name, "There is no such language of compliance texts.");

    /// <summary>The language of exactly that code, in letters of any case.</summary>
    public static LocalizationInfo? FromLanguageCode(string? languageCode) =>
        All.FirstOrDefault(info => info.LanguageCode.Equals(languageCode, StringComparison.OrdinalIgnoreCase));
}
