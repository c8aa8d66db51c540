using System.Text.Json.Nodes;
using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Records;

public class EnumerationTextTests : RecordTestBase
{
    [Fact]
    public void EachMemberHasItsTextAndUndefinedValuesHaveTheFirstText()
    {
        (string Texts, string Expected)[] cases =
        [
            (GetTexts<QTrackAppsflyerDeviceTracking.EDeviceIdType>(value => new QTrackAppsflyerDeviceTracking { DeviceIdType = value }, "family"),
                "idfv idfa gpsadid aid duid"),
            (GetTexts<QTrackAdjustDeviceTracking.EDeviceIdType>(value => new QTrackAdjustDeviceTracking { DeviceIdType = value }, "family"),
                "idfv idfa gpsadid aid duid"),
            (GetTexts<QTrackAppsflyerInitialization.EAction>(value => new QTrackAppsflyerInitialization { Action = value }, "kingdom"),
                "initialize bypass"),
            (GetTexts<QTrackComplianceAgeGateSubmit.EGateType>(value => new QTrackComplianceAgeGateSubmit { GateType = value }, "phylum"),
                "hard soft"),
            (GetTexts<QTrackComplianceAgeGateView.EGateType>(value => new QTrackComplianceAgeGateView { GateType = value }, "phylum"),
                "hard soft"),
            (GetTexts<QTrackComplianceAgeGateSubmit.EInputType>(value => new QTrackComplianceAgeGateSubmit { InputType = value }, "class"),
                "age birthdate range binary"),
            (GetTexts<QTrackComplianceAgeGateView.EInputType>(value => new QTrackComplianceAgeGateView { InputType = value }, "class"),
                "age birthdate range binary"),
            (GetTexts<QTrackDeviceController.EControllerCategory>(value => new QTrackDeviceController { ControllerCategory = value }, "attribute"),
                "touch mouse keyboard controller other"),
            (GetTexts<QTrackDeviceGpuProfile.EArchitecture>(value => new QTrackDeviceGpuProfile { Architecture = value }, "kingdom"),
                "unknown cga ega vga svga mda hgc mcga a_8514 xga linear_frame_buffer pc_98"),
            (GetTexts<QTrackDeviceGpuProfile.EVideoMemoryType>(value => new QTrackDeviceGpuProfile { VideoMemoryType = value }, "class"),
                "unknown vram dram sram wram edo_ram burst_synchronous_dram pipelined_burst_sram cdram ram_3d sdram sgram"),
            (GetTexts<QTrackDeviceRamProfile.EArchitecture>(value => new QTrackDeviceRamProfile { Architecture = value }, "kingdom"),
                "ram_3d cache cdram ddr ddr2 ddr2_fb_dimm ddr3 ddr4 dram edo edram eeprom eprom fbd2 feprom flash other ram rdram rom "
                + "sdram sgram sram synchronous unknown vram"),
            (GetTexts<QTrackDeviceStorageProfile.EInternalOrExternal>(value => new QTrackDeviceStorageProfile { InternalOrExternal = value }, "kingdom"),
                "internal external"),
            (GetTexts<QTrackFriendList.EChannel>(value => new QTrackFriendList { Channel = value }, "channel"),
                "graph game_client game_backend"),
            (GetTexts<QTrackFriendList.EGroup>(value => new QTrackFriendList { Group = value }, "overrideKingdom"), "invite bond"),
            (GetTexts<QTrackFriendList.EAction>(value => new QTrackFriendList { Action = value }, "overrideFamily"),
                "created accepted viewed deleted"),
            (GetTexts<QTrackTermsOfService.EAction>(value => new QTrackTermsOfService { Action = value }, "kingdom"), "view accept"),
            (GetTexts<QTrackWindowsLat.EConsentSurface>(value => new QTrackWindowsLat { ConsentSurface = value }, "phylum"),
                "in_app out_app"),
            (GetTexts<QTrackQdkRelease.EPackageLanguage>(value => new QTrackQdkRelease { PackageLanguage = value }, "kingdom"),
                "c_sharp c_plus_plus"),
            (GetTexts<QTrackGameEconomy.ECurrencyFlow>(value => new QTrackGameEconomy { CurrencyFlow = value }, "currencyFlow"),
                "paid free mixed"),
            (GetTexts<QTrackGameEconomyXplay.ECurrencyFlow>(value => new QTrackGameEconomyXplay { CurrencyFlow = value }, "currencyFlow"),
                "paid free mixed"),
            (GetTexts<QTrackGameEconomyXplay.ESubdivision>(value => new QTrackGameEconomyXplay { Subdivision = value }, "subdivision"),
                "unknown nintendo mobile xbox playstation steam windows_store"),
            (GetTexts<QTrackGameLocale.EPhylum>(value => new QTrackGameLocale { Phylum = value }, "phylum"), "game_ui_lang gameboard_lang"),
            (GetTexts<QTrackGamePerformance.EFpsCategory>(value => new QTrackGamePerformance { FpsCategory = value }, "kingdom"),
                "average p50 p90 p95 p99 p100"),
            (GetTexts<QTrackGamePerformance.EGamePhase>(value => new QTrackGamePerformance { GamePhase = value }, "class"),
                "InGame InMainMenu InLevelSelection InLoading InDialog InCoreLoop InAppStartLoading InAppResumeLoading InStoreDialog "
                + "InChatDialog InTradeDialog InLeagueDialog InLeaderboardDialog InMatchmakingDialog InEndOfGameDialog InPvPLoop"),
            (GetTexts<QTrackGifts.ERelationshipType>(value => new QTrackGifts { RelationshipType = value }, "kingdom"),
                "friend guild ally none"),
            (GetTexts<QTrackIosAttConsentCapture.EAttAuthStatus>(value => new QTrackIosAttConsentCapture { AuthorizationStatus = value }, "kingdom"),
                "notDetermined authorized denied restricted"),
            (GetTexts<QTrackIosAttConsentUpdate.EAttAuthStatus>(value => new QTrackIosAttConsentUpdate { AuthorizationStatus = value }, "kingdom"),
                "notDetermined authorized denied restricted"),
            (GetTexts<QTrackIosAttConsentCapture.EAttSurface>(value => new QTrackIosAttConsentCapture { Surface = value }, "phylum"),
                "in_app out_app"),
            (GetTexts<QTrackIosAttConsentUpdate.EAttSurface>(value => new QTrackIosAttConsentUpdate { Surface = value }, "phylum"),
                "in_app out_app"),
            (GetTexts<QTrackMessagingNotificationLocal.ESourceChannel>(value => new QTrackMessagingNotificationLocal { SourceChannel = value }, "channel"),
                "pn email a2u sms facebook twitter feed"),
            (GetTexts<QTrackMessagingNotificationScheduled.ESourceChannel>(value => new QTrackMessagingNotificationScheduled { SourceChannel = value }, "channel"),
                "pn email a2u sms facebook twitter feed"),
            (GetTexts<QTrackMessagingNotificationLocal.EAction>(value => new QTrackMessagingNotificationLocal { Action = value }, "status"),
                "sent failed received opened clicked canceled scheduled"),
            (GetTexts<QTrackMessagingNotificationScheduled.EAction>(value => new QTrackMessagingNotificationScheduled { Action = value }, "status"),
                "sent failed received opened clicked scheduled"),
            (GetTexts<QTrackPackageVersion.ESdkType>(value => new QTrackPackageVersion { SdkType = value }, "family"), "qdk sdk_3p"),
            (GetTexts<QTrackPaymentIap.EPaymentProvider>(value => new QTrackPaymentIap { PaymentProvider = value }, "provider"),
                "AMAZON amazon ANDROID android APPLE APPLE_ITUNES apple_itunes apple_itunes_sandbox APPLE_MAC CODASHOP DIRECT_PAY "
                + "FACEBOOK facebook FB_CREDITS fb_credits GAME_CARD google_iab GOOGLE_IAB GOOGLE_PLAY google_play ios ipad iphone "
                + "ITUNES itunes KINDLE kindle MICROSOFT MICROSOFT_STORE NINTENDO NINTENDO_ESHOP PAYMENTECH PAYMENTECH_INTL "
                + "PAYPAL_EXO SIMULATOR stripe STRIPE WebGL QUENZA_STORE APPLE_PAY_STRIPE"),
            (GetTexts<QTrackGuildsCreateGuild.EGuildInviteStatus>(value => new QTrackGuildsCreateGuild { GuildInviteStatus = value }, "genus"),
                "open closed secret"),
            (GetTexts<QTrackGuildsComplianceDeleteGuild.EGuildInviteStatus>(value => new QTrackGuildsComplianceDeleteGuild { GuildInviteStatus = value }, "genus"),
                "open closed secret"),
            (GetTexts<QTrackGuildsUpdateGuildCurrency.ERollUpStatus>(value => new QTrackGuildsUpdateGuildCurrency { RollUpStatus = value }, "class"),
                "nonroll_up rollup"),
            (GetTexts<QTrackGuildsUpdatePlayerCurrency.ERollUpStatus>(value => new QTrackGuildsUpdatePlayerCurrency { RollUpStatus = value }, "class"),
                "nonroll_up roll_up"),
            (GetTexts<QTrackGuildsUpdatePlayerguildCurrency.ERollUpStatus>(value => new QTrackGuildsUpdatePlayerguildCurrency { RollUpStatus = value }, "class"),
                "nonroll_up roll_up"),
            (GetTexts<QTrackPerformanceBattery.EPowerSetting>(value => new QTrackPerformanceBattery { PowerSetting = value }, "string3"),
                "power_saver balanced high_performance unknown"),
            (GetTexts<QTrackPlayerDemographics.EGender>(value => new QTrackPlayerDemographics { Gender = value }, "gender"),
                "other male female"),
            (GetTexts<QTrackPerformanceThermal.EThermalState>(value => new QTrackPerformanceThermal { ThermalState = value }, "string3"),
                "Other Unknown AndroidShutdown AndroidEmergency AndroidCritical AndroidSevere AndroidModerate AndroidNone "
                + "AndroidLight iOSCritical iOSSerious iOSFair iOSNominal MacOSCritical MacOSSerious MacOSFair MacOSNominal "
                + "WindowsNonRecoverable WindowsCritical WindowsWarning WindowsSafe"),
            (GetTexts<QTrackIosAppAdCv.EIosCoarseValue>(value => new QTrackIosAppAdCv { IosCoarseValue = value }, "kingdom"),
                "none low medium high"),
            (GetTexts<QTrackPaymentIap.ECurrencyPurchased>(value => new QTrackPaymentIap { CurrencyPurchased = value }, "currency1"),
                "coins gems cash credits tickets energy lives boosters starter_pack season_pass subscription item_bundle mixed_bundle"),
        ];
        Assert.Equal(cases.Select(c => $"{c.Expected} {c.Expected.Split(' ')[0]}"), cases.Select(c => c.Texts));
    }

    [Fact]
    public void IosTrackingPermissionsAreParsed()
    {
        string[] statuses = ["authorized", "denied", "notDetermined", "restricted", "Denied"];
        Assert.Equal(
            ["Authorized", "Denied", "NotDetermined", "Restricted", "NotDetermined"],
            statuses.Select(text => QTrackIosAppTrackingTransparencyEvent.ConsentCaptureAuthStatus(text).ToString()));
        Assert.Equal(
            QTrackIosAttConsentUpdate.EAttSurface.OutApp, QTrackIosAppTrackingTransparencyEvent.ConsentUpdateSurface("out_app"));
        Assert.Equal(QTrackIosAttConsentCapture.EAttSurface.InApp, QTrackIosAppTrackingTransparencyEvent.ConsentCaptureSurface(null));
    }

    /// <summary>Returns the text that the event contains for each enum member in order, and finally for an undefined value.</summary>
    private static string GetTexts<T>(Func<T, QTrackEvent> create, string key)
        where T : struct, Enum
    {
        T[] values = [.. Enum.GetValues<T>(), (T)Enum.ToObject(typeof(T), 99)];
        return string.Join(' ', values.Select(value => JsonNode.Parse($"{{{create(value).ToTrackEvent()!.SerializeData()}}}")![key]));
    }
}
