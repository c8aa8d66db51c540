/*
 * Keeps the fixed strings of advertising in one place, grouped by use: slot groups, keys of the
 * settings, environments, an error text and analytics labels. It holds no state. The strings are
 * compared or stored by value, so a changed key no longer finds settings written under the old
 * one.
 */
namespace Vrelworks.Framework.Services.Advertising;

/// <summary>Names used in the advertising settings, for ad networks and in analytics events.</summary>
public static class AdsConsts
{
    /// <summary>
    /// The member names match the group names GAM and AppLovin in AdSlotGroup.
    /// </summary>
    public enum Mediator
    {
        GAM = 0,
        AppLovin = 1,
    }

    public static class AdSlotGroup
    {
        /// <summary>The group of slots that are declared without a group.</summary>
        public const string Default = "Default";
        public const string Quenza = "Quenza";
        public const string GAM = "GAM";
        public const string AppLovin = "AppLovin";

        /// <summary>
        /// Each read builds a new array, so a caller that changes it affects nobody else. Default
        /// and Quenza are not among the mediators.
        /// </summary>
        public static string[] Mediators => [GAM, AppLovin];
    }

    public static class Context
    {
        /// <summary>
        /// AdvertisingService.Awake looks for the context under this name, while the builder in
        /// AdsContext creates it under a constant of its own; the two must stay equal.
        /// </summary>
        public const string Name = "AdsContext";
        public const string KeyConfigEagerReloadExpiredAd = "configEagerReloadExpiredAd";
        public const string KeyConfigContinueLoadingInterstitial = "configContinueLoadingInterstitial";
        public const string KeyConfigDefaultBannerPosition = "configDefaultBannerPosition";
        public const string KeyConfigDefaultMediator = "configDefaultMediator";
        public const string KeyConfigAutomatedInAppPurchaseTrackingEnabled = "configAutomatedInAppPurchaseTrackingEnabled";
        public const string KeyQADEAppId = "QADEAppId";
        /// <summary>
        /// AdsContext has its own constant with this text for writing and reading the slots, so
        /// both must change together.
        /// </summary>
        public const string KeyAdSlots = "adSlots";
        public const string KeyTestAdSlots = "testAdSlots";
        /// <summary>
        /// The stored key differs from the constant's name; only the text counts.
        /// </summary>
        public const string KeyAdSlotPickBehavior = "adSlotsSelectBehaviors";
        /// <summary>
        /// AdsContext.Builder writes this key and the AppLovin key below as literals, so the
        /// spelling must match there too.
        /// </summary>
        public const string KeyAdmobAppIdentifier = "admobappidentifier";
        public const string KeyApplovinSdkKey = "applovinsdkkey";
        public const string KeyVungleAppID = "vungleappid";
        public const string KeyHeliumAppId = "heliumappid";
        public const string KeyHeliumAppSignature = "heliumappsignature";
    }

    public static class Environment
    {
        public const string Staging = "Staging";
        public const string Production = "Production";

        public static string[] Values => [Staging, Production];
    }

    public static class ErrorString
    {
        public const string ContextValidationError = "ATTENTION: ADVERTISING SERVICE CANNOT WORK DUE TO ERROR MESSAGE(S) ABOVE!";
    }

    public static class Analytics
    {
        /// <summary>
        /// These labels differ from the AdType names, for example BANNER for BannerAd, so the
        /// enum's own text cannot replace them.
        /// </summary>
        public const string InfoBanner = "BANNER";
        public const string InfoInterstitial = "INTERSTITIAL";
        public const string InfoRewardedAd = "REWARDED_VID";
        public const string InfoPrestitial = "PRESTITIAL";
        public const string InfoCustomContent = "CUSTOM_CONTENT";
    }
}
