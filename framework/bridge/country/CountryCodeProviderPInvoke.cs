using Outside;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Calls the studio's plug-in that knows the currencies of locales. A plug-in that is missing or fails has no answer.</summary>
internal static class CountryCodeProviderPInvoke
{
    private const string PluginClassName = "com.vrelworks.plugin.StoreCurrencyCodePlugin";
    private static readonly Logger Logger = Logger.Factory.Create(typeof(CountryCodeProviderPInvoke));

    public static string? GetCurrencyCodeFromLocale() => Ask("Getting currency code", "getCurrencyCodeStringFromLocale");

    public static string? FindLocaleByCurrencyCode(string currencyCode) => Ask("Getting locale from currency code", "findLocaleByCurrencyCode", currencyCode);

    private static string? Ask(string purpose, string method, params ReadOnlySpan<object?> arguments)
    {
        try
        {
            return PlatformServices.Java.GetClass(PluginClassName).CallStatic<string>(method, arguments);
        }
        catch (Exception e)
        {
            Logger.Error($"{purpose} has failed with an exception: {e.Message} (Locale: {ApplicationInfo.CurrentLocale})", e);
            return null;
        }
    }
}
