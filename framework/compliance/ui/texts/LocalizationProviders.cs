/*
 * Binds each language to its text file and alphabet flag. Constructing one of these classes reads
 * the file at once through the base class, so LocalizationConfig creates them only on request.
 */
namespace Vrelworks.Framework.Services.Compliance.UI;

public sealed class ENLocalization() : LocalizationProviderAbstract(LocalizationNames.EN, "en", isNonLatinAlphabet: false);

public sealed class DELocalization() : LocalizationProviderAbstract(LocalizationNames.DE, "de", isNonLatinAlphabet: false);

public sealed class ESLocalization() : LocalizationProviderAbstract(LocalizationNames.ES, "es", isNonLatinAlphabet: false);

public sealed class FRLocalization() : LocalizationProviderAbstract(LocalizationNames.FR, "fr", isNonLatinAlphabet: false);

public sealed class ITLocalization() : LocalizationProviderAbstract(LocalizationNames.IT, "it", isNonLatinAlphabet: false);

/// <summary>
/// The code passed here selects the file, in this case texts/compliance/zh-CN. LocalizationConfig
/// repeats the code for lookups, so a change has to be made in both places.
/// </summary>
public sealed class CHLocalization() : LocalizationProviderAbstract(LocalizationNames.CH, "zh-CN", isNonLatinAlphabet: true);

public sealed class JPLocalization() : LocalizationProviderAbstract(LocalizationNames.JP, "ja", isNonLatinAlphabet: true);

public sealed class KRLocalization() : LocalizationProviderAbstract(LocalizationNames.KR, "ko", isNonLatinAlphabet: true);

public sealed class RULocalization() : LocalizationProviderAbstract(LocalizationNames.RU, "ru", isNonLatinAlphabet: true);

public sealed class CHTWLocalization() : LocalizationProviderAbstract(LocalizationNames.CH_TW, "zh-TW", isNonLatinAlphabet: true);
