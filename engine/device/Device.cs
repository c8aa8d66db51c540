using System.Globalization;
using System.Runtime.InteropServices;

namespace Nexo;

public enum DevicePlatform
{
    Other,
    Android,
    IPhone,
}

/// <summary>Information about the player's device and language.</summary>
public static partial class Device
{
    private static readonly CultureInfo FallbackCulture = CultureInfo.GetCultureInfo("en-US");
    private static CultureInfo _systemCulture = SystemCulture.Read();

    static Device() => StaticState.OnReset(static () => Culture = SystemCulture.Read());

    /// <summary>The platform that the game assumes. Always Android, even on a desktop, because this is a mobile game.</summary>
    public static DevicePlatform Platform => DevicePlatform.Android;

    /// <summary>The simulated API level of Android.</summary>
    public static int ApiLevel => 33;

    public static string Model { get; } = $"Desktop ({RuntimeInformation.OSArchitecture})";

    /// <summary>The name and version of the operating system.</summary>
    public static string OperatingSystemDescription => RuntimeInformation.OSDescription;

    /// <summary>The family of the operating system: "Windows", "Linux", "MacOSX" or "Other".</summary>
    public static string OperatingSystemFamily { get; } = GetOperatingSystemFamily();

    /// <summary>The player's language and region, or American English if the system has none.</summary>
    public static CultureInfo Culture
    {
        get;
        set
        {
            var culture = value.Name.Length > 0 ? value : FallbackCulture;
            if (!culture.Equals(field))
            {
                field = culture;
                Font.ClearCache();
            }
        }
    } = _systemCulture.Name.Length > 0 ? _systemCulture : FallbackCulture;

    /// <summary>Whether the fonts can display the player's language. If not, the game uses English.</summary>
    public static bool CanDisplayLanguage => GameLoop.Host.Hardware.CanDisplay(Culture);

    /// <summary>Updates <see cref="Culture"/> if the player has changed the language of the system.</summary>
    public static void UpdateCulture()
    {
        CultureInfo.CurrentCulture.ClearCachedData();
        var systemCulture = SystemCulture.Read();
        if (!systemCulture.Equals(_systemCulture))
        {
            _systemCulture = systemCulture;
            Culture = systemCulture;
        }
    }

    /// <summary>The two-letter language code in lower case, such as "de".</summary>
    public static string Language => Culture.TwoLetterISOLanguageName;

    /// <summary>The English name of the language, such as "German".</summary>
    public static string LanguageName => CultureInfo.GetCultureInfo(Language).EnglishName;

    /// <summary>The two-letter country code in upper case, such as "DE", or an empty string for a language without a country.</summary>
    public static string Country => Culture.IsNeutralCulture ? "" : new RegionInfo(Culture.Name).TwoLetterISORegionName;

    /// <summary>Whether the player's language is Chinese, written with traditional characters.</summary>
    /// <remarks>Depends on the region if the culture specifies no script. In Hong Kong, players can choose either script.</remarks>
    public static bool IsTraditionalChinese
    {
        get
        {
            if (Language != "zh" || Culture.Name.Contains("Hans", StringComparison.Ordinal))
            {
                return false;
            }

            return Culture.Name.Contains("Hant", StringComparison.Ordinal) || Country is "TW" or "HK" or "MO";
        }
    }

    private static string GetOperatingSystemFamily()
    {
        if (OperatingSystem.IsWindows())
        {
            return "Windows";
        }

        if (OperatingSystem.IsMacOS())
        {
            return "MacOSX";
        }

        return OperatingSystem.IsLinux() ? "Linux" : "Other";
    }
}
