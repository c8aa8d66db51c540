using System.Globalization;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Logging;
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Helpers shared by the clients of the publisher's and the studio's services.</summary>
public static class Util
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(Util));

    /// <summary>Returns the names of the given backends, joined with underscores.</summary>
    public static string CreateProxyTarget(IReadOnlyCollection<string>? targets)
    {
        if (targets is not { Count: > 0 })
        {
            throw new ArgumentException("Targets data shouldn't be an empty list.", nameof(targets));
        }

        return string.Join('_', targets);
    }

    /// <summary>Returns the secret that signs requests to the studio's proxy.</summary>
    /// <param name="forceEnvironment">The environment to use instead of the current one.</param>
    public static string GetSharedSecretKey(Environment? forceEnvironment = null) =>
        (forceEnvironment ?? ApplicationInfo.Environment) is Environment.Staging or Environment.Production
            ? VQH4CommonConsts.VApi.SharedSecretProd
            : VQH4CommonConsts.VApi.SharedSecretSandbox;

    /// <summary>
    /// Returns the three-letter code of a locale's region, such as "DEU" for "de_DE", or an empty string if the locale has no region.
    /// </summary>
    public static string GetIso3Country(string? locale)
    {
        if (string.IsNullOrEmpty(locale))
        {
            return "";
        }

        // Locales are written with a hyphen or an underscore, depending on the platform.
        string[] cultureNames = [locale, locale.Replace('-', '_'), locale.Replace('_', '-'), locale.Split('-', '_')[0]];
        foreach (var cultureName in cultureNames)
        {
            try
            {
                var regionCode = FindIso3Region(cultureName);
                if (!string.IsNullOrEmpty(regionCode))
                {
                    Logger.Info($"ISO 3 Letter Region found as {regionCode} with item: {cultureName} for {locale}");
                    return regionCode;
                }

                Logger.Info($"Getting ISO 3 Letter Region from locale has been failed: {cultureName} for {locale}");
            }
            catch (ArgumentException e)
            {
                Logger.Info($"Getting ISO 3 Letter Region from locale has been failed: {cultureName} for {locale}", e);
            }
        }

        return "";
    }

    public static void DumpAllAvailableLocales()
    {
        var cultures = CultureInfo.GetCultures(CultureTypes.AllCultures)
            .Select(static culture => $"{culture.Name} - {culture.DisplayName}");
        Logger.Debug("All Available Cultures: " + string.Join(", ", cultures));
    }

    private static string? FindIso3Region(string cultureName)
    {
        var culture = CultureInfo.GetCultureInfo(cultureName, predefinedOnly: true);

        // RegionInfo would mistake a language without a region for a region: "ar" (Arabic) for "AR" (Argentina).
        return culture.IsNeutralCulture ? null : new RegionInfo(culture.Name).ThreeLetterISORegionName;
    }
}
