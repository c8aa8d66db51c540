using Newtonsoft.Json;

namespace Vrelworks.Framework.Services.IAP.Standalone;

/// <summary>A country or territory, with its currency and language.</summary>
/// <param name="DefaultLocale">The language and country, for example "de_AT".</param>
[method: JsonConstructor]
public readonly record struct CountryInfo(string? Name, string? CurrencyCode, string? CountryCode, string? DefaultLocale)
{
    public bool IsValid() =>
        !string.IsNullOrEmpty(CurrencyCode) && !string.IsNullOrEmpty(CountryCode) && !string.IsNullOrEmpty(DefaultLocale);

    public override string ToString() =>
        $"CountryInfo(Name={Name}, CurrencyCode={CurrencyCode}, CountryCode={CountryCode}, DefaultLocale={DefaultLocale})";
}
