using System.Globalization;
using Nexo;
using Outside;
using Outside.Phone;

namespace Quenza.Content.QLocalization;

/// <summary>The languages that the owner of the device prefers.</summary>
public static class DeviceLocale
{
    private const string Fallback = "en_US";

    /// <summary>Such as "en_US".</summary>
    public static string GetDeviceLocaleCode()
    {
        var code = Normal(PlatformServices.Java.GetClass("java/util/Locale").CallStatic<JavaObject>("getDefault")!.Call<string>("toString")!);
        var region = code.IndexOf('_', StringComparison.Ordinal) + 1;
        return region == 0 ? code : code[..region] + code[region..].ToUpperInvariant();
    }

    /// <summary>The code of the registered language that fits the device best.</summary>
    public static string GetBestDeviceLocale(IEnumerable<Locale> registeredLocales, bool cultureAgnostic) =>
        GetBestLocaleCode(GetPreferredLocaleCodes(), registeredLocales, cultureAgnostic);

    /// <summary>The exact language of a region if there is one, else the first of the same language, else the first of all.</summary>
    /// <param name="preferredLocaleCodes">In small letters, the dearest first.</param>
    /// <param name="cultureAgnostic">Any region of a preferred language will do.</param>
    public static string GetBestLocaleCode(
        IEnumerable<string> preferredLocaleCodes, IEnumerable<Locale> registeredLocales, bool cultureAgnostic)
    {
        string[] registered = [.. registeredLocales.Select(static locale => locale.Code)];
        string? fallback = null;
        foreach (var preferred in preferredLocaleCodes)
        {
            foreach (var code in registered)
            {
                var small = code.ToLowerInvariant();
                var isSameLanguage = GetLanguage(code) == GetLanguage(preferred);
                if (small == preferred || (cultureAgnostic && isSameLanguage))
                {
                    return code;
                }

                fallback ??= isSameLanguage ? code : null;
            }
        }

        return fallback ?? registered.FirstOrDefault(Fallback);
    }

    internal static IReadOnlyList<string> GetPreferredLocaleCodes()
    {
        var list = PlatformServices.Java.GetClass("android.os.LocaleList").CallStatic<JavaObject>("getDefault")!;
        var codes = new string[list.Call<int>("size")];
        for (var i = 0; i < codes.Length; i++)
        {
            codes[i] = Normal(list.Call<JavaObject>("get", i)!.Call<string>("toString")!);
        }

        return codes;
    }

    internal static string GetLanguage(string localeCode) => localeCode.Split('_')[0].ToLowerInvariant();

    /// <summary>The first culture of the engine's language, such as "en-US".</summary>
    internal static string GetCultureIdByLanguage()
    {
        if (string.IsNullOrWhiteSpace(Device.LanguageName))
        {
            EngineConsole.LogError("Language not found!");
            return Fallback;
        }

        return CultureInfo.GetCultures(CultureTypes.SpecificCultures)
            .First(static culture => culture.EnglishName.Contains(Device.LanguageName, StringComparison.Ordinal)).Name;
    }

    private static string Normal(string code) => code.Replace('-', '_').ToLowerInvariant();
}
