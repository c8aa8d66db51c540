using System.Globalization;
using System.Runtime.InteropServices;

namespace Nexo;

public enum DevicePlatform
{
    Other,
    Android,
    IPhone,
}

/// <summary>What is known of the machine and of its owner's language.</summary>
public static partial class Device
{
    private static readonly CultureInfo Fallback = CultureInfo.GetCultureInfo("en-US");
    private static CultureInfo _installed = CultureInfo.InstalledUICulture;

    static Device() => ProcessState.OnReset(static () => Culture = CultureInfo.InstalledUICulture);

    /// <summary>The game is a phone's game: wherever it runs, it is treated as on this platform.</summary>
    public static DevicePlatform Platform => DevicePlatform.Android;

    /// <summary>The level of the platform's interfaces.</summary>
    public static int PlatformLevel => 33;

    public static string Model { get; } = $"Desktop ({RuntimeInformation.OSArchitecture})";

    /// <summary>The name and version of the operating system.</summary>
    public static string SystemText => RuntimeInformation.OSDescription;

    /// <summary>"Windows", "Linux", "MacOSX", or "Other".</summary>
    public static string SystemFamily { get; } =
        OperatingSystem.IsWindows() ? "Windows" : OperatingSystem.IsMacOS() ? "MacOSX" : OperatingSystem.IsLinux() ? "Linux" : "Other";

    /// <summary>Language and country that the owner has chosen; English of the United States where none are known.</summary>
    public static CultureInfo Culture
    {
        get;
        set
        {
            var culture = value.Name.Length > 0 ? value : Fallback;
            if (!culture.Equals(field))
            {
                field = culture;
                Font.Forget();
            }
        }
    } = CultureInfo.InstalledUICulture.Name.Length > 0 ? CultureInfo.InstalledUICulture : Fallback;

    /// <summary>Whether there are letters for the owner's language. Where there are none, he reads English rather than a row of boxes.</summary>
    public static bool HasLetters => GameLoop.Host.Machine.CanWrite(Culture);

    /// <summary>Takes over another language that the owner has chosen since the last look.</summary>
    public static void UpdateCulture()
    {
        CultureInfo.CurrentCulture.ClearCachedData();
        if (!CultureInfo.InstalledUICulture.Equals(_installed))
        {
            Culture = _installed = CultureInfo.InstalledUICulture;
        }
    }

    /// <summary>Two lower-case letters, such as "de".</summary>
    public static string Language => Culture.TwoLetterISOLanguageName;

    /// <summary>The English name of the language, such as "German".</summary>
    public static string LanguageName => CultureInfo.GetCultureInfo(Language).EnglishName;

    /// <summary>Two upper-case letters, such as "DE"; empty for a language without a country.</summary>
    public static string Country => Culture.IsNeutralCulture ? "" : new RegionInfo(Culture.Name).TwoLetterISORegionName;
}
