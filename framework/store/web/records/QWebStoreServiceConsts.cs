using System.Diagnostics.CodeAnalysis;

namespace Vrelworks.Framework.Services.QWebStore;

public static class QWebStoreServiceConsts
{
    /// <summary>
    /// The currency in which the web store sells to each country, keyed by three-letter country code. It may differ from the country's own
    /// currency.
    /// </summary>
    /// <remarks>The countries are in alphabetical order.</remarks>
    public static IReadOnlyDictionary<string, string> CountryCurrencyCodeMap { get; } = CreateCurrencyMap(
        ("USD", """
            AFG AGO AIA ALB ARG ARM ATG AZE BEN BFA BHR BHS BLR BLZ BMU BOL BRB BRN BTN BWA CIV CMR COD COG CPV CRI CYM DMA DOM DZA ECU
            FJI FSM GAB GEO GHA GMB GNB GRD GTM GUY HND IRQ ISL JAM JOR KEN KGZ KHM KNA KWT LAO LBN LBR LBY LCA LKA MAC MAR MDA MDG MDV
            MKD MLI MMR MNG MOZ MRT MSR MUS MWI NAM NER NIC NPL NRU OMN PAN PLW PNG PRY RWA SEN SLB SLE SLV STP SUR SWZ SYC TCA TCD TJK
            TKM TON TTO TUN UGA UKR URY USA UZB VCT VEN VGB VUT YEM ZMB ZWE
            """),
        ("EUR", "AUT BEL BIH CYP DEU ESP EST FIN FRA GRC IRL ITA LTU LUX LVA MLT MNE NLD PRT SRB SVK SVN XKS"),
        ("AED", "ARE"), ("AUD", "AUS"), ("BGN", "BGR"), ("BRL", "BRA"), ("CAD", "CAN"), ("CHF", "CHE"), ("CLP", "CHL"),
        ("CNY", "CHN"), ("COP", "COL"), ("CZK", "CZE"), ("DKK", "DNK"), ("EGP", "EGY"), ("GBP", "GBR"), ("HKD", "HKG"),
        ("HRK", "HRV"), ("HUF", "HUN"), ("IDR", "IDN"), ("INR", "IND"), ("ILS", "ISR"), ("JPY", "JPN"), ("KZT", "KAZ"),
        ("KRW", "KOR"), ("MXN", "MEX"), ("MYR", "MYS"), ("NGN", "NGA"), ("NOK", "NOR"), ("NZD", "NZL"), ("PKR", "PAK"),
        ("PEN", "PER"), ("PHP", "PHL"), ("PLN", "POL"), ("QAR", "QAT"), ("RON", "ROU"), ("RUB", "RUS"), ("SAR", "SAU"),
        ("SGD", "SGP"), ("SEK", "SWE"), ("THB", "THA"), ("TRY", "TUR"), ("TWD", "TWN"), ("TZS", "TZA"), ("VND", "VNM"),
        ("ZAR", "ZAF"));

    private static SortedDictionary<string, string> CreateCurrencyMap(params ReadOnlySpan<(string Currency, string Countries)> countriesByCurrency)
    {
        var currencyByCountry = new SortedDictionary<string, string>(StringComparer.Ordinal);
        foreach (var (currency, countries) in countriesByCurrency)
        {
            // Without a separator, the text is split at whitespace.
            foreach (var country in countries.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries))
            {
                currencyByCountry.Add(country, currency);
            }
        }

        return currencyByCountry;
    }

    [SuppressMessage("Naming", "CA1724:Type names should not match namespaces", Justification = "The class is named after the settings.")]
    public static class Context
    {
        public const string Name = "ctx/qwebstoreservice";

        /// <summary>The key of the setting that lists the hosts whose deep links are accepted, as an array of strings.</summary>
        public const string KeyHosts = "Host";

        /// <summary>The key of the setting with the app ID. The paths of deep links end with this ID.</summary>
        public const string KeyQuenzaAppId = "QuenzaAppId";

        /// <summary>The key of the setting that delays the event for received deep links until the game calls the service.</summary>
        public const string KeyDoNotInvokeDeepLinkReceivedEventUntilPublicServiceApiCall =
            "DoNotInvokeDeepLinkReceivedEventUntilPublicServiceApiCall";

        /// <summary>The key of the setting that names additional query parameters to pass on to the web store.</summary>
        public const string KeyWhiteListedUrlRedirectParameters = "WhiteListedUrlRedirectParameters";

        /// <summary>The key of the setting with the URL at which the game opens the web store.</summary>
        public const string KeyDirectAuthLink = "DirectAuthLink";
    }

    /// <summary>The path prefixes of deep links to the game.</summary>
    public static class WebStorePrefix
    {
        public const string StoreOpen = "/store-open/";
        public const string ReturnStore = "/store-return/";
    }
}
