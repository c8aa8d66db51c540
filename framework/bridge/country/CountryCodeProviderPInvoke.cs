using Outside;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Calls the studio's plug-in for locales and their currencies. Results are null if the plug-in is missing or fails.</summary>
internal static class CountryCodeProviderPInvoke
{
    private const string PluginClassName = "com.vrelworks.plugin.StoreCurrencyCodePlugin";
    private static readonly Logger Logger = Logger.Factory.Create(typeof(CountryCodeProviderPInvoke));

    public static string? GetCurrencyCodeFromLocale() => CallPlugin("Getting currency code", "getCurrencyCodeStringFromLocale");

    public static string? FindLocaleByCurrencyCode(string currencyCode) =>
        CallPlugin("Getting locale from currency code", "findLocaleByCurrencyCode", currencyCode);

    /// <summary>Calls a static method of the plug-in and returns its result, or null if the call fails.</summary>
    /// <param name="operation">The beginning of the log message for a failed call.</param>
    private static string? CallPlugin(string operation, string methodName, params ReadOnlySpan<object?> arguments)
    {
        try
        {
            return PlatformServices.Java.GetClass(PluginClassName).CallStatic<string>(methodName, arguments);
        }
        catch (Exception e)
        {
            Logger.Error($"{operation} has failed with an exception: {e.Message} (Locale: {ApplicationInfo.CurrentLocale})", e);
            return null;
        }
    }
}
