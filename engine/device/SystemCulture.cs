using System.Globalization;
using System.Runtime.InteropServices;

namespace Nexo;

/// <summary>Reads the player's language and region from the settings of the operating system.</summary>
internal static partial class SystemCulture
{
    /// <summary>Returns the current language and region. If the system has none, returns the invariant culture.</summary>
    public static CultureInfo Read()
    {
        var culture = CultureInfo.InstalledUICulture;
        if (!OperatingSystem.IsWindows())
        {
            return culture;
        }

        // On Windows, this culture only determines the format of dates and numbers. The language of the system can be a different one.
        try
        {
            var language = FindWindowsLanguage();
            return language == null ? culture : Combine(CultureInfo.GetCultureInfo(language), culture);
        }
        catch (ArgumentException)
        {
            // There is no culture with this language and region.
            return culture;
        }
    }

    /// <summary>Returns a culture with the language and script of one culture and the region of another.</summary>
    /// <exception cref="ArgumentException">There is no such culture.</exception>
    internal static CultureInfo Combine(CultureInfo language, CultureInfo region)
    {
        var neutralLanguage = RemoveRegion(language);
        if (neutralLanguage.Equals(RemoveRegion(region)))
        {
            return region;
        }

        var regionCode = new RegionInfo(region.Name).TwoLetterISORegionName;
        return CultureInfo.GetCultureInfo($"{neutralLanguage.Name}-{regionCode}");
    }

    /// <summary>Returns the culture without its region, such as "zh-Hant" for "zh-TW".</summary>
    private static CultureInfo RemoveRegion(CultureInfo culture)
    {
        while (!culture.IsNeutralCulture && culture.Name.Length > 0)
        {
            culture = culture.Parent;
        }

        return culture;
    }

    /// <summary>Returns the name of the language in which Windows is displayed, such as "de-DE", or null if it is unknown.</summary>
    private static string? FindWindowsLanguage()
    {
        const uint ReturnNames = 8;
        var names = new char[1000];
        var length = (uint)names.Length;
        if (!GetUserPreferredUILanguages(ReturnNames, out _, names, ref length))
        {
            return null;
        }

        // The preferred language is the first one. Each name ends with a null character.
        var firstName = new string(names, 0, Array.IndexOf(names, '\0'));
        return firstName.Length > 0 ? firstName : null;
    }

    [LibraryImport("kernel32.dll", StringMarshalling = StringMarshalling.Utf16)]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool GetUserPreferredUILanguages(uint flags, out uint count, [Out] char[] names, ref uint length);
}
