namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>The language, currency and country for a player's purchases.</summary>
public class LocalizationInfo(string locale, string iso3CurrencyCode, string iso3CountryCode)
{
    public string Locale => locale;

    public string Iso3Currency => iso3CurrencyCode;

    public string Iso3CountryCode => iso3CountryCode;
}
