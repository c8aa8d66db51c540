using System.Diagnostics.CodeAnalysis;

namespace Vrelworks.Framework.Services.QWebStore;

public static class QWebStoreServiceConsts
{
    /// <summary>
    /// The currency in which the web store sells to a country, by three letters, in alphabetical order. It need not be the country's own.
    /// </summary>
    public static IReadOnlyDictionary<string, string> CountryCurrencyCodeMap { get; } = Sort(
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

    private static SortedDictionary<string, string> Sort(params ReadOnlySpan<(string Currency, string Countries)> sellings)
    {
        var map = new SortedDictionary<string, string>(StringComparer.Ordinal);
        foreach (var (currency, countries) in sellings)
        {
            foreach (var country in countries.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries))
            {
                map.Add(country, currency);
            }
        }

        return map;
    }

    [SuppressMessage("Naming", "CA1724:Type names should not match namespaces", Justification = "Named as the settings that it is about.")]
    public static class Context
    {
        public const string Name = "ctx/qwebstoreservice";

        /// <summary>From which hosts links are taken: an array of texts.</summary>
        public const string KeyHosts = "Host";

        /// <summary>The id that ends the paths of links to the game.</summary>
        public const string KeyQuenzaAppId = "QuenzaAppId";

        /// <summary>Whether links wait without a word until the game asks for them.</summary>
        public const string KeyDoNotInvokeDeepLinkReceivedEventUntilPublicServiceApiCall =
            "DoNotInvokeDeepLinkReceivedEventUntilPublicServiceApiCall";

        /// <summary>What else of a link's query goes on to the web store: a list of names.</summary>
        public const string KeyWhiteListedUrlRedirectParameters = "WhiteListedUrlRedirectParameters";

        /// <summary>Where the web store is, for visits that begin in the game.</summary>
        public const string KeyDirectAuthLink = "DirectAuthLink";
    }

    /// <summary>How the paths of links to the game begin.</summary>
    public static class WebStorePrefix
    {
        public const string StoreOpen = "/store-open/";
        public const string ReturnStore = "/store-return/";
    }
}
