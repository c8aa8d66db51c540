using System.Text.Json.Nodes;
using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Records;

public class EnumerationTextTests : RecordTestBase
{
    [Fact]
    public void EnumValuesInAdvertisingRecordsHaveTheirTexts()
    {
        AssertTexts<QTrackAppsflyerDeviceTracking.EDeviceIdType>(
            static value => new QTrackAppsflyerDeviceTracking { DeviceIdType = value }, "family", "idfv idfa gpsadid aid duid");
        AssertTexts<QTrackAdjustDeviceTracking.EDeviceIdType>(
            static value => new QTrackAdjustDeviceTracking { DeviceIdType = value }, "family", "idfv idfa gpsadid aid duid");
        AssertTexts<QTrackAppsflyerInitialization.EAction>(
            static value => new QTrackAppsflyerInitialization { Action = value }, "kingdom", "initialize bypass");
        AssertTexts<QTrackWindowsLat.EConsentSurface>(
            static value => new QTrackWindowsLat { ConsentSurface = value }, "phylum", "in_app out_app");
        AssertTexts<QTrackIosAttConsentCapture.EAttAuthStatus>(
            static value => new QTrackIosAttConsentCapture { AuthorizationStatus = value },
            "kingdom",
            "notDetermined authorized denied restricted");
        AssertTexts<QTrackIosAttConsentUpdate.EAttAuthStatus>(
            static value => new QTrackIosAttConsentUpdate { AuthorizationStatus = value },
            "kingdom",
            "notDetermined authorized denied restricted");
        AssertTexts<QTrackIosAttConsentCapture.EAttSurface>(
            static value => new QTrackIosAttConsentCapture { Surface = value }, "phylum", "in_app out_app");
        AssertTexts<QTrackIosAttConsentUpdate.EAttSurface>(
            static value => new QTrackIosAttConsentUpdate { Surface = value }, "phylum", "in_app out_app");
        AssertTexts<QTrackIosAppAdCv.EIosCoarseValue>(
            static value => new QTrackIosAppAdCv { IosCoarseValue = value }, "kingdom", "none low medium high");
    }

    [Fact]
    public void EnumValuesInComplianceRecordsHaveTheirTexts()
    {
        AssertTexts<QTrackComplianceAgeGateSubmit.EGateType>(
            static value => new QTrackComplianceAgeGateSubmit { GateType = value }, "phylum", "hard soft");
        AssertTexts<QTrackComplianceAgeGateView.EGateType>(
            static value => new QTrackComplianceAgeGateView { GateType = value }, "phylum", "hard soft");
        AssertTexts<QTrackComplianceAgeGateSubmit.EInputType>(
            static value => new QTrackComplianceAgeGateSubmit { InputType = value }, "class", "age birthdate range binary");
        AssertTexts<QTrackComplianceAgeGateView.EInputType>(
            static value => new QTrackComplianceAgeGateView { InputType = value }, "class", "age birthdate range binary");
        AssertTexts<QTrackTermsOfService.EAction>(static value => new QTrackTermsOfService { Action = value }, "kingdom", "view accept");
    }

    [Fact]
    public void EnumValuesInDeviceRecordsHaveTheirTexts()
    {
        AssertTexts<QTrackDeviceController.EControllerCategory>(
            static value => new QTrackDeviceController { ControllerCategory = value },
            "attribute",
            "touch mouse keyboard controller other");
        AssertTexts<QTrackDeviceGpuProfile.EArchitecture>(
            static value => new QTrackDeviceGpuProfile { Architecture = value },
            "kingdom",
            "unknown cga ega vga svga mda hgc mcga a_8514 xga linear_frame_buffer pc_98");
        AssertTexts<QTrackDeviceGpuProfile.EVideoMemoryType>(
            static value => new QTrackDeviceGpuProfile { VideoMemoryType = value },
            "class",
            "unknown vram dram sram wram edo_ram burst_synchronous_dram pipelined_burst_sram cdram ram_3d sdram sgram");
        AssertTexts<QTrackDeviceRamProfile.EArchitecture>(
            static value => new QTrackDeviceRamProfile { Architecture = value },
            "kingdom",
            "ram_3d cache cdram ddr ddr2 ddr2_fb_dimm ddr3 ddr4 dram edo edram eeprom eprom fbd2 feprom flash other ram rdram "
                + "rom sdram sgram sram synchronous unknown vram");
        AssertTexts<QTrackDeviceStorageProfile.EInternalOrExternal>(
            static value => new QTrackDeviceStorageProfile { InternalOrExternal = value }, "kingdom", "internal external");
        AssertTexts<QTrackQdkRelease.EPackageLanguage>(
            static value => new QTrackQdkRelease { PackageLanguage = value }, "kingdom", "c_sharp c_plus_plus");
        AssertTexts<QTrackPackageVersion.ESdkType>(static value => new QTrackPackageVersion { SdkType = value }, "family", "qdk sdk_3p");
        AssertTexts<QTrackPerformanceBattery.EPowerSetting>(
            static value => new QTrackPerformanceBattery { PowerSetting = value },
            "string3",
            "power_saver balanced high_performance unknown");
        AssertTexts<QTrackPerformanceThermal.EThermalState>(
            static value => new QTrackPerformanceThermal { ThermalState = value },
            "string3",
            "Other Unknown AndroidShutdown AndroidEmergency AndroidCritical AndroidSevere AndroidModerate AndroidNone "
                + "AndroidLight iOSCritical iOSSerious iOSFair iOSNominal MacOSCritical MacOSSerious MacOSFair MacOSNominal "
                + "WindowsNonRecoverable WindowsCritical WindowsWarning WindowsSafe");
    }

    [Fact]
    public void EnumValuesInGameRecordsHaveTheirTexts()
    {
        AssertTexts<QTrackGameEconomy.ECurrencyFlow>(
            static value => new QTrackGameEconomy { CurrencyFlow = value }, "currencyFlow", "paid free mixed");
        AssertTexts<QTrackGameEconomyXplay.ECurrencyFlow>(
            static value => new QTrackGameEconomyXplay { CurrencyFlow = value }, "currencyFlow", "paid free mixed");
        AssertTexts<QTrackGameEconomyXplay.ESubdivision>(
            static value => new QTrackGameEconomyXplay { Subdivision = value },
            "subdivision",
            "unknown nintendo mobile xbox playstation steam windows_store");
        AssertTexts<QTrackGameLocale.EPhylum>(
            static value => new QTrackGameLocale { Phylum = value }, "phylum", "game_ui_lang gameboard_lang");
        AssertTexts<QTrackGamePerformance.EFpsCategory>(
            static value => new QTrackGamePerformance { FpsCategory = value }, "kingdom", "average p50 p90 p95 p99 p100");
        AssertTexts<QTrackGamePerformance.EGamePhase>(
            static value => new QTrackGamePerformance { GamePhase = value },
            "class",
            "InGame InMainMenu InLevelSelection InLoading InDialog InCoreLoop InAppStartLoading InAppResumeLoading InStoreDialog "
                + "InChatDialog InTradeDialog InLeagueDialog InLeaderboardDialog InMatchmakingDialog InEndOfGameDialog InPvPLoop");
        AssertTexts<QTrackPaymentIap.EPaymentProvider>(
            static value => new QTrackPaymentIap { PaymentProvider = value },
            "provider",
            "AMAZON amazon ANDROID android APPLE APPLE_ITUNES apple_itunes apple_itunes_sandbox APPLE_MAC CODASHOP DIRECT_PAY "
                + "FACEBOOK facebook FB_CREDITS fb_credits GAME_CARD google_iab GOOGLE_IAB GOOGLE_PLAY google_play ios ipad iphone "
                + "ITUNES itunes KINDLE kindle MICROSOFT MICROSOFT_STORE NINTENDO NINTENDO_ESHOP PAYMENTECH PAYMENTECH_INTL PAYPAL_EXO "
                + "SIMULATOR stripe STRIPE WebGL QUENZA_STORE APPLE_PAY_STRIPE");
        AssertTexts<QTrackPaymentIap.ECurrencyPurchased>(
            static value => new QTrackPaymentIap { CurrencyPurchased = value },
            "currency1",
            "coins gems cash credits tickets energy lives boosters starter_pack season_pass subscription item_bundle "
                + "mixed_bundle");
    }

    [Fact]
    public void EnumValuesInPlayerRecordsHaveTheirTexts()
    {
        AssertTexts<QTrackFriendList.EChannel>(
            static value => new QTrackFriendList { Channel = value }, "channel", "graph game_client game_backend");
        AssertTexts<QTrackFriendList.EGroup>(static value => new QTrackFriendList { Group = value }, "overrideKingdom", "invite bond");
        AssertTexts<QTrackFriendList.EAction>(
            static value => new QTrackFriendList { Action = value }, "overrideFamily", "created accepted viewed deleted");
        AssertTexts<QTrackGifts.ERelationshipType>(
            static value => new QTrackGifts { RelationshipType = value }, "kingdom", "friend guild ally none");
        AssertTexts<QTrackMessagingNotificationLocal.ESourceChannel>(
            static value => new QTrackMessagingNotificationLocal { SourceChannel = value },
            "channel",
            "pn email a2u sms facebook twitter feed");
        AssertTexts<QTrackMessagingNotificationScheduled.ESourceChannel>(
            static value => new QTrackMessagingNotificationScheduled { SourceChannel = value },
            "channel",
            "pn email a2u sms facebook twitter feed");
        AssertTexts<QTrackMessagingNotificationLocal.EAction>(
            static value => new QTrackMessagingNotificationLocal { Action = value },
            "status",
            "sent failed received opened clicked canceled scheduled");
        AssertTexts<QTrackMessagingNotificationScheduled.EAction>(
            static value => new QTrackMessagingNotificationScheduled { Action = value },
            "status",
            "sent failed received opened clicked scheduled");
        AssertTexts<QTrackPlayerDemographics.EGender>(
            static value => new QTrackPlayerDemographics { Gender = value }, "gender", "other male female");
    }

    [Fact]
    public void EnumValuesInGuildRecordsHaveTheirTexts()
    {
        AssertTexts<QTrackGuildsCreateGuild.EGuildInviteStatus>(
            static value => new QTrackGuildsCreateGuild { GuildInviteStatus = value }, "genus", "open closed secret");
        AssertTexts<QTrackGuildsComplianceDeleteGuild.EGuildInviteStatus>(
            static value => new QTrackGuildsComplianceDeleteGuild { GuildInviteStatus = value }, "genus", "open closed secret");
        AssertTexts<QTrackGuildsUpdateGuildCurrency.ERollUpStatus>(
            static value => new QTrackGuildsUpdateGuildCurrency { RollUpStatus = value }, "class", "nonroll_up rollup");
        AssertTexts<QTrackGuildsUpdatePlayerCurrency.ERollUpStatus>(
            static value => new QTrackGuildsUpdatePlayerCurrency { RollUpStatus = value }, "class", "nonroll_up roll_up");
        AssertTexts<QTrackGuildsUpdatePlayerguildCurrency.ERollUpStatus>(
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
    private static void AssertTexts<T>(Func<T, QTrackEvent> createRecord, string key, string expectedTexts)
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
