using System.Text.Json.Nodes;
using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Records;

/// <summary>
/// Tests the texts that are sent for enum values. Each value is in a field of the sent event, such as "family" or "kingdom".
/// </summary>
public class EnumerationTextTests : RecordTestBase
{
    [Fact]
    public void EnumValuesInAdvertisingRecordsAreSentAsTexts()
    {
        AssertSentTexts<QTrackAppsflyerDeviceTracking.EDeviceIdType>(
            static value => new QTrackAppsflyerDeviceTracking { DeviceIdType = value }, "family", "idfv idfa gpsadid aid duid");
        AssertSentTexts<QTrackAdjustDeviceTracking.EDeviceIdType>(
            static value => new QTrackAdjustDeviceTracking { DeviceIdType = value }, "family", "idfv idfa gpsadid aid duid");
        AssertSentTexts<QTrackAppsflyerInitialization.EAction>(
            static value => new QTrackAppsflyerInitialization { Action = value }, "kingdom", "initialize bypass");
        AssertSentTexts<QTrackWindowsLat.EConsentSurface>(
            static value => new QTrackWindowsLat { ConsentSurface = value }, "phylum", "in_app out_app");
        AssertSentTexts<QTrackIosAttConsentCapture.EAttAuthStatus>(
            static value => new QTrackIosAttConsentCapture { AuthorizationStatus = value },
            "kingdom",
            "notDetermined authorized denied restricted");
        AssertSentTexts<QTrackIosAttConsentUpdate.EAttAuthStatus>(
            static value => new QTrackIosAttConsentUpdate { AuthorizationStatus = value },
            "kingdom",
            "notDetermined authorized denied restricted");
        AssertSentTexts<QTrackIosAttConsentCapture.EAttSurface>(
            static value => new QTrackIosAttConsentCapture { Surface = value }, "phylum", "in_app out_app");
        AssertSentTexts<QTrackIosAttConsentUpdate.EAttSurface>(
            static value => new QTrackIosAttConsentUpdate { Surface = value }, "phylum", "in_app out_app");
        AssertSentTexts<QTrackIosAppAdCv.EIosCoarseValue>(
            static value => new QTrackIosAppAdCv { IosCoarseValue = value }, "kingdom", "none low medium high");
    }

    [Fact]
    public void EnumValuesInComplianceRecordsAreSentAsTexts()
    {
        AssertSentTexts<QTrackComplianceAgeGateSubmit.EGateType>(
            static value => new QTrackComplianceAgeGateSubmit { GateType = value }, "phylum", "hard soft");
        AssertSentTexts<QTrackComplianceAgeGateView.EGateType>(
            static value => new QTrackComplianceAgeGateView { GateType = value }, "phylum", "hard soft");
        AssertSentTexts<QTrackComplianceAgeGateSubmit.EInputType>(
            static value => new QTrackComplianceAgeGateSubmit { InputType = value }, "class", "age birthdate range binary");
        AssertSentTexts<QTrackComplianceAgeGateView.EInputType>(
            static value => new QTrackComplianceAgeGateView { InputType = value }, "class", "age birthdate range binary");
        AssertSentTexts<QTrackTermsOfService.EAction>(static value => new QTrackTermsOfService { Action = value }, "kingdom", "view accept");
    }

    [Fact]
    public void EnumValuesInDeviceRecordsAreSentAsTexts()
    {
        AssertSentTexts<QTrackDeviceController.EControllerCategory>(
            static value => new QTrackDeviceController { ControllerCategory = value },
            "attribute",
            "touch mouse keyboard controller other");
        AssertSentTexts<QTrackDeviceGpuProfile.EArchitecture>(
            static value => new QTrackDeviceGpuProfile { Architecture = value },
            "kingdom",
            "unknown cga ega vga svga mda hgc mcga a_8514 xga linear_frame_buffer pc_98");
        AssertSentTexts<QTrackDeviceGpuProfile.EVideoMemoryType>(
            static value => new QTrackDeviceGpuProfile { VideoMemoryType = value },
            "class",
            "unknown vram dram sram wram edo_ram burst_synchronous_dram pipelined_burst_sram cdram ram_3d sdram sgram");
        AssertSentTexts<QTrackDeviceRamProfile.EArchitecture>(
            static value => new QTrackDeviceRamProfile { Architecture = value },
            "kingdom",
            "ram_3d cache cdram ddr ddr2 ddr2_fb_dimm ddr3 ddr4 dram edo edram eeprom eprom fbd2 feprom flash other ram rdram "
                + "rom sdram sgram sram synchronous unknown vram");
        AssertSentTexts<QTrackDeviceStorageProfile.EInternalOrExternal>(
            static value => new QTrackDeviceStorageProfile { InternalOrExternal = value }, "kingdom", "internal external");
        AssertSentTexts<QTrackQdkRelease.EPackageLanguage>(
            static value => new QTrackQdkRelease { PackageLanguage = value }, "kingdom", "c_sharp c_plus_plus");
        AssertSentTexts<QTrackPackageVersion.ESdkType>(static value => new QTrackPackageVersion { SdkType = value }, "family", "qdk sdk_3p");
        AssertSentTexts<QTrackPerformanceBattery.EPowerSetting>(
            static value => new QTrackPerformanceBattery { PowerSetting = value },
            "string3",
            "power_saver balanced high_performance unknown");
        AssertSentTexts<QTrackPerformanceThermal.EThermalState>(
            static value => new QTrackPerformanceThermal { ThermalState = value },
            "string3",
            "Other Unknown AndroidShutdown AndroidEmergency AndroidCritical AndroidSevere AndroidModerate AndroidNone "
                + "AndroidLight iOSCritical iOSSerious iOSFair iOSNominal MacOSCritical MacOSSerious MacOSFair MacOSNominal "
                + "WindowsNonRecoverable WindowsCritical WindowsWarning WindowsSafe");
    }

    [Fact]
    public void EnumValuesInGameRecordsAreSentAsTexts()
    {
        AssertSentTexts<QTrackGameEconomy.ECurrencyFlow>(
            static value => new QTrackGameEconomy { CurrencyFlow = value }, "currencyFlow", "paid free mixed");
        AssertSentTexts<QTrackGameEconomyXplay.ECurrencyFlow>(
            static value => new QTrackGameEconomyXplay { CurrencyFlow = value }, "currencyFlow", "paid free mixed");
        AssertSentTexts<QTrackGameEconomyXplay.ESubdivision>(
            static value => new QTrackGameEconomyXplay { Subdivision = value },
            "subdivision",
            "unknown nintendo mobile xbox playstation steam windows_store");
        AssertSentTexts<QTrackGameLocale.EPhylum>(
            static value => new QTrackGameLocale { Phylum = value }, "phylum", "game_ui_lang gameboard_lang");
        AssertSentTexts<QTrackGamePerformance.EFpsCategory>(
            static value => new QTrackGamePerformance { FpsCategory = value }, "kingdom", "average p50 p90 p95 p99 p100");
        AssertSentTexts<QTrackGamePerformance.EGamePhase>(
            static value => new QTrackGamePerformance { GamePhase = value },
            "class",
            "InGame InMainMenu InLevelSelection InLoading InDialog InCoreLoop InAppStartLoading InAppResumeLoading InStoreDialog "
                + "InChatDialog InTradeDialog InLeagueDialog InLeaderboardDialog InMatchmakingDialog InEndOfGameDialog InPvPLoop");
        AssertSentTexts<QTrackPaymentIap.EPaymentProvider>(
            static value => new QTrackPaymentIap { PaymentProvider = value },
            "provider",
            "AMAZON amazon ANDROID android APPLE APPLE_ITUNES apple_itunes apple_itunes_sandbox APPLE_MAC CODASHOP DIRECT_PAY "
                + "FACEBOOK facebook FB_CREDITS fb_credits GAME_CARD google_iab GOOGLE_IAB GOOGLE_PLAY google_play ios ipad iphone "
                + "ITUNES itunes KINDLE kindle MICROSOFT MICROSOFT_STORE NINTENDO NINTENDO_ESHOP PAYMENTECH PAYMENTECH_INTL PAYPAL_EXO "
                + "SIMULATOR stripe STRIPE WebGL QUENZA_STORE APPLE_PAY_STRIPE");
        AssertSentTexts<QTrackPaymentIap.ECurrencyPurchased>(
            static value => new QTrackPaymentIap { CurrencyPurchased = value },
            "currency1",
            "coins gems cash credits tickets energy lives boosters starter_pack season_pass subscription item_bundle "
                + "mixed_bundle");
    }

    [Fact]
    public void EnumValuesInPlayerRecordsAreSentAsTexts()
    {
        AssertSentTexts<QTrackFriendList.EChannel>(
            static value => new QTrackFriendList { Channel = value }, "channel", "graph game_client game_backend");
        AssertSentTexts<QTrackFriendList.EGroup>(static value => new QTrackFriendList { Group = value }, "overrideKingdom", "invite bond");
        AssertSentTexts<QTrackFriendList.EAction>(
            static value => new QTrackFriendList { Action = value }, "overrideFamily", "created accepted viewed deleted");
        AssertSentTexts<QTrackGifts.ERelationshipType>(
            static value => new QTrackGifts { RelationshipType = value }, "kingdom", "friend guild ally none");
        AssertSentTexts<QTrackMessagingNotificationLocal.ESourceChannel>(
            static value => new QTrackMessagingNotificationLocal { SourceChannel = value },
            "channel",
            "pn email a2u sms facebook twitter feed");
        AssertSentTexts<QTrackMessagingNotificationScheduled.ESourceChannel>(
            static value => new QTrackMessagingNotificationScheduled { SourceChannel = value },
            "channel",
            "pn email a2u sms facebook twitter feed");
        AssertSentTexts<QTrackMessagingNotificationLocal.EAction>(
            static value => new QTrackMessagingNotificationLocal { Action = value },
            "status",
            "sent failed received opened clicked canceled scheduled");
        AssertSentTexts<QTrackMessagingNotificationScheduled.EAction>(
            static value => new QTrackMessagingNotificationScheduled { Action = value },
            "status",
            "sent failed received opened clicked scheduled");
        AssertSentTexts<QTrackPlayerDemographics.EGender>(
            static value => new QTrackPlayerDemographics { Gender = value }, "gender", "other male female");
    }

    [Fact]
    public void EnumValuesInGuildRecordsAreSentAsTexts()
    {
        AssertSentTexts<QTrackGuildsCreateGuild.EGuildInviteStatus>(
            static value => new QTrackGuildsCreateGuild { GuildInviteStatus = value }, "genus", "open closed secret");
        AssertSentTexts<QTrackGuildsComplianceDeleteGuild.EGuildInviteStatus>(
            static value => new QTrackGuildsComplianceDeleteGuild { GuildInviteStatus = value }, "genus", "open closed secret");
        AssertSentTexts<QTrackGuildsUpdateGuildCurrency.ERollUpStatus>(
            static value => new QTrackGuildsUpdateGuildCurrency { RollUpStatus = value }, "class", "nonroll_up rollup");
        AssertSentTexts<QTrackGuildsUpdatePlayerCurrency.ERollUpStatus>(
            static value => new QTrackGuildsUpdatePlayerCurrency { RollUpStatus = value }, "class", "nonroll_up roll_up");
        AssertSentTexts<QTrackGuildsUpdatePlayerguildCurrency.ERollUpStatus>(
            static value => new QTrackGuildsUpdatePlayerguildCurrency { RollUpStatus = value }, "class", "nonroll_up roll_up");
    }

    [Theory]
    [InlineData("authorized", QTrackIosAttConsentCapture.EAttAuthStatus.Authorized)]
    [InlineData("denied", QTrackIosAttConsentCapture.EAttAuthStatus.Denied)]
    [InlineData("notDetermined", QTrackIosAttConsentCapture.EAttAuthStatus.NotDetermined)]
    [InlineData("restricted", QTrackIosAttConsentCapture.EAttAuthStatus.Restricted)]
    [InlineData("Denied", QTrackIosAttConsentCapture.EAttAuthStatus.NotDetermined)]
    public void IosTrackingPermissionsAreParsedWithExactCase(string text, QTrackIosAttConsentCapture.EAttAuthStatus expectedStatus) =>
        Assert.Equal(expectedStatus, QTrackIosAppTrackingTransparencyEvent.ConsentCaptureAuthStatus(text));

    [Fact]
    public void IosConsentSurfacesAreParsed()
    {
        Assert.Equal(
            QTrackIosAttConsentUpdate.EAttSurface.OutApp, QTrackIosAppTrackingTransparencyEvent.ConsentUpdateSurface("out_app"));
        Assert.Equal(QTrackIosAttConsentCapture.EAttSurface.InApp, QTrackIosAppTrackingTransparencyEvent.ConsentCaptureSurface(null));
    }

    /// <summary>
    /// Asserts that the event of a record contains the expected text for each member of an enum, in the order of the members.
    /// </summary>
    /// <param name="key">The key of the text in the event.</param>
    /// <param name="expectedTexts">The texts, separated by spaces.</param>
    private static void AssertSentTexts<T>(Func<T, QTrackEvent> createRecord, string key, string expectedTexts)
        where T : struct, Enum
    {
        string[] actualTexts = [.. Enum.GetValues<T>().Select(GetText)];
        Assert.Equal(expectedTexts.Split(' '), actualTexts);

        // Undefined values have the text of the first member.
        var undefinedValue = (T)Enum.ToObject(typeof(T), 99);
        Assert.Equal(actualTexts[0], GetText(undefinedValue));

        string GetText(T value) => JsonNode.Parse($"{{{createRecord(value).ToTrackEvent()!.SerializeData()}}}")![key]!.GetValue<string>();
    }
}
