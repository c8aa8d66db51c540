using Feature = Vrelworks.Framework.Services.Compliance.CMPFeatures;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The region in which the consent platform stores its data.</summary>
public enum USNetworkMode
{
    World = 0,
    EU = 1,
}

/// <summary>Constants of the consent platform service: persistence keys, setting names and default settings.</summary>
public static class CMPServiceConsts
{
    public const string SdkVersion = "1.0.0";
    public const string ServiceModuleName = "CMPService";
    public const int MaxTCFStringRetryCount = 5;

    public const string PersistencyTCFStringCache = "cmp_tcf_string_cache";
    public const string PersistencyFeaturesData = "cmp_features_data";
    public const string PersistencyConsentCollected = "cmp_consent_collected";

    public static class Context
    {
        public const string Name = "CMPService";
        public const string KeyUsercentricsSettingsId = "UsercentricsSettingsId";
        public const string KeyUsercentricsRulesetId = "UsercentricsRulesetId";
        public const string KeyUsercentricsFeatureTemplateIdMap = "UsercentricsFeatureTemplateIdMap";
        public const string KeyUsercentricsAndroidStatusBarColor = "UsercentricsAndroidStatusBarColor";
    }

    /// <summary>Default settings of the consent platform, for games that do not provide their own.</summary>
    public static class Usercentrics
    {
        public const string QuenzaSettingId = "practice-settings";
        public const string? QuenzaRulesetId = null;
        public const string QuenzaAndroidStatusBarColor = "#B3401F";
        public const USNetworkMode NetworkMode = USNetworkMode.EU;

        /// <summary>The default language of the consent screens. Null means the device language.</summary>
        public const string? DefaultLanguage = null;

        /// <summary>Whether the consent banner has the studio's own style, see <see cref="ConsentBannerStyle"/>.</summary>
        public const bool UseCustomTheme = false;

        /// <summary>The URL of the logo above the text of the consent banner. Only used if the banner has the studio's own style.</summary>
        public const string QuenzaLogoUrl = "https://www.quenza.example/images/logo.png";

        public static Theme Theme { get; } = new();

        /// <summary>The consent platform's ID for each third-party service.</summary>
        public static IReadOnlyList<(Feature Feature, string TemplateId)> QuenzaFeatureTemplateIdMap { get; } =
        [
            (Feature.Usercentrics, "H1Vl5NidjWX"),
            (Feature.Firebase, "42vRvlulK96R-F"),
            (Feature.Appsflyer, "Gx9iMF__f"),
            (Feature.NexoAds, "hpb62D82I"),
            (Feature.Vungle, "jk3jF2tpw"),
            (Feature.AppLovin, "fHczTMzX8"),
            (Feature.IronSource, "9dchbL797"),
            (Feature.Chartboost, "IEbRp3saT"),
            (Feature.InMobi, "ykdq8J5a9MExGT"),
            (Feature.DigitalTurbine, "XX-JdeS24Gxyiq"),
            (Feature.Tapjoy, "B1DLe54jui-X"),
            (Feature.FacebookAudienceNetwork, "ax0Nljnj2szF_r"),
            (Feature.GoogleAds, "S1_9Vsuj-Q"),
            (Feature.InMobiPte, "Hyu6e9VjdoWQ"),
            (Feature.MobileFuse, "VPSyZyTbYPSHpF"),
            (Feature.MintegralSDK, "E6AgqirYV"),
            (Feature.HyprMX, "ROCBK21nx"),
            (Feature.Anzu, "KWDizwCvI"),
            (Feature.AudioMob, "RLFJwpZoj"),
            (Feature.Admob, "r7rvuoyDz"),
            (Feature.AmazonPublisherService, "IUyljv4X5"),
            (Feature.PangleSDK, "HWSNU_Ll1"),
            (Feature.Bidmachine, "kezxubjAS_szef"),
            (Feature.Tapresearch, "9iN6Uf5gm7WhMR"),
        ];
    }
}
