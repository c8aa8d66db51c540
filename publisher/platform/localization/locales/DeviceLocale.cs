using System.Globalization;
using Nexo;
using Outside;
using Outside.Phone;

namespace Quenza.Content.QLocalization;

/// <summary>Determines the languages preferred by the device's owner.</summary>
public static class DeviceLocale
{
    private const string Fallback = "en_US";

    /// <summary>Returns the code of the device's locale, such as "en_US".</summary>
    public static string GetDeviceLocaleCode()
    {
        var locale = PlatformServices.Java.GetClass("java/util/Locale").CallStatic<JavaObject>("getDefault")!;
        var code = Normalize(locale.Call<string>("toString")!);
        var regionStart = code.IndexOf('_', StringComparison.Ordinal) + 1;
        return regionStart == 0 ? code : code[..regionStart] + code[regionStart..].ToUpperInvariant();
    }

    /// <summary>Returns the code of the registered locale that best matches the device's preferences.</summary>
    public static string GetBestDeviceLocale(IEnumerable<Locale> registeredLocales, bool cultureAgnostic) =>
        GetBestLocaleCode(GetPreferredLocaleCodes(), registeredLocales, cultureAgnostic);

    /// <summary>
    /// Returns the first registered locale with a preferred language and region. If there is none, returns the first one with a preferred
    /// language, or else the first registered locale.
    /// </summary>
    /// <param name="preferredLocaleCodes">Codes in lower case, in descending order of preference.</param>
    /// <param name="cultureAgnostic">Whether any region of a preferred language is accepted.</param>
    public static string GetBestLocaleCode(
        IEnumerable<string> preferredLocaleCodes, IEnumerable<Locale> registeredLocales, bool cultureAgnostic)
    {
        string[] registeredCodes = [.. registeredLocales.Select(static locale => locale.Code)];
        string? firstCodeInPreferredLanguage = null;
        foreach (var preferredCode in preferredLocaleCodes)
        {
            foreach (var code in registeredCodes)
            {
                var lowerCaseCode = code.ToLowerInvariant();
                var isSameLanguage = GetLanguage(code) == GetLanguage(preferredCode);
                if (lowerCaseCode == preferredCode || (cultureAgnostic && isSameLanguage))
                {
                    return code;
                }

                if (isSameLanguage)
                {
                    firstCodeInPreferredLanguage ??= code;
                }
            }
        }

        return firstCodeInPreferredLanguage ?? registeredCodes.FirstOrDefault(Fallback);
    }

    /// <summary>Returns the device's preferred locales in descending order, as lower-case codes such as "en_gb".</summary>
    internal static IReadOnlyList<string> GetPreferredLocaleCodes()
    {
        var localeList = PlatformServices.Java.GetClass("android.os.LocaleList").CallStatic<JavaObject>("getDefault")!;
        var codes = new string[localeList.Call<int>("size")];
        for (var i = 0; i < codes.Length; i++)
        {
            codes[i] = Normalize(localeList.Call<JavaObject>("get", i)!.Call<string>("toString")!);
        }

        return codes;
    }

    internal static string GetLanguage(string localeCode) => localeCode.Split('_')[0].ToLowerInvariant();

    /// <summary>Returns the name of the first culture that uses the system language, such as "en-US".</summary>
    internal static string GetCultureIdByLanguage()
    {
        if (string.IsNullOrWhiteSpace(Device.LanguageName))
        {
            EngineConsole.LogError("Language not found!");
            return Fallback;
        }

        var culture = CultureInfo.GetCultures(CultureTypes.SpecificCultures)
            .First(static culture => culture.EnglishName.Contains(Device.LanguageName, StringComparison.Ordinal));
        return culture.Name;
    }

    private static string Normalize(string code) => code.Replace('-', '_').ToLowerInvariant();
}
