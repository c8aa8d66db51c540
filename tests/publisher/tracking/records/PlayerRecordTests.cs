/*
 * Checks the exact text of the event that each record creates. Each test passes pairs of a record
 * and its expected text to `AssertEvents` in the base class, which removes the line breaks from
 * the expected text and compares it with the name, version and data of the event. xUnit creates a
 * new instance for each test, so the base constructor sets the clock first, and records without a
 * time of their own get 9 from it. The comparison is exact, so the keys must stay in alphabetical
 * order ignoring case, and expected text may only be wrapped where no space belongs.
 */
using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Records;

/// <summary>Tests the events that are created from player and game records with all properties set.</summary>
/// <remarks>Most values are the positions of their properties: "a" or 1 for the first, "b" or 2 for the second.</remarks>
public class PlayerRecordTests : RecordTestBase
{
    /// <summary>
    /// Each value is the position of its property, so it shows which key a property is written to.
    /// `GoogleAid` is the second property and gives the kingdom "b", while `Idfa` is the first and
    /// gives "a". Enum values appear as text instead: `DeviceIdType` is fourth, but its family is
    /// "idfa" and not "d". The same key can hold different things: class is the device model "c" in
    /// the two device tracking events, but the install time in the events with `AppInstallTs`.
    /// Those events also set `ClientDeviceTs`, which replaces the 9 of the clock, and their
    /// counters include the prefix "count.".
    /// </summary>
    [Fact]
    public void EventsContainAllPropertiesOfAdvertisingRecords() => AssertEvents(
        [
            (new QTrackGoogleAid { AppLoadId = 1, GoogleAid = "b" },
                """count.google_aid 1.0.0 {"appLoadId":1,"clientDeviceTs":9,"counter":"google_aid","kingdom":"b"}"""),
            (new QTrackIdfa { Idfa = "a", AppLoadId = 2 },
                """count.idfa 1.0.0 {"appLoadId":2,"clientDeviceTs":9,"counter":"idfa","kingdom":"a"}"""),
            (new QTrackIdfv { Idfv = "a", AppLoadId = 2 },
                """count.idfv 1.0.0 {"appLoadId":2,"clientDeviceTs":9,"counter":"idfv","kingdom":"a"}"""),
            (new QTrackWindowsAid { WindowsAid = "a", WindowsReferrer = "b", AppLoadId = 3 },
                """count.windows_aid 1.0.1 {"appLoadId":3,"clientDeviceTs":9,"counter":"windows_aid","kingdom":"a","phylum":"b"}"""),
            (new QTrackIosAdnetworkAttributionRegistration
            {
                AppInstallTs = "a", ClientDeviceTs = 2, IosAdAttributionInstallCallCount = 3, IosClientId = 4,
            },
                """
                count.ios_adnetwork_attribution_registration 1.0.0 {"class":"a","clientDeviceTs":2,"clientId":4,
                "counter":"count.ios_adnetwork_attribution_registration","value":3}
                """),
            (new QTrackAppsflyerDeviceTracking
            {
                OsVersion = "a", Platform = "b", DeviceModel = "c", DeviceIdType = QTrackAppsflyerDeviceTracking.EDeviceIdType.Idfa,
                AppVersion = "e", DeviceId = "f", Afid = "g", SnId = "h", ClientDeviceTs = 9, ClientId = 10,
            },
                """
                associate.appsflyer_device_tracking 1.0.2 {"attribute":"appsflyer_device_tracking","class":"c","clientDeviceTs":9,
                "clientId":10,"family":"idfa","genus":"e","kingdom":"a","overrideSnid":"h","phylum":"b","value1":"f","value4":"g"}
                """),
            (new QTrackAdjustDeviceTracking
            {
                OsVersion = "a", Platform = "b", DeviceModel = "c", DeviceIdType = QTrackAdjustDeviceTracking.EDeviceIdType.Idfa,
                AppVersion = "e", DeviceId = "f", Adid = "g", SnId = "h", ClientDeviceTs = 9, ClientId = 10,
            },
                """
                associate.adjust_device_tracking 1.0.3 {"attribute":"adjust_device_tracking","class":"c","clientDeviceTs":9,
                "clientId":10,"family":"idfa","genus":"e","kingdom":"a","overrideSnid":"h","phylum":"b","value1":"f","value4":"g"}
                """),
            (new QTrackAppsflyerInitialization { Action = QTrackAppsflyerInitialization.EAction.Bypass, ClientId = 2, PlayerId = 3 },
                """
                count.appsflyer_initialization 1.0.0 {"clientDeviceTs":9,"clientId":2,"counter":"appsflyer_initialization",
                "kingdom":"bypass","playerId":3}
                """),
            (new QTrackWindowsLat
            {
                ConsentAuthStatus = "a", ConsentSurface = QTrackWindowsLat.EConsentSurface.OutApp, AppInstallTs = "c", ClientDeviceTs = 4,
                ClientId = 5,
            },
                """
                count.windows_lat 1.0.0 {"class":"c","clientDeviceTs":4,"clientId":5,"counter":"count.windows_lat","kingdom":"a",
                "phylum":"out_app"}
                """),
            (new QTrackIosAppAdCv
            {
                AppInstallTs = "a", IosFineValue = 2, AppLoadId = 3, ClientDeviceTs = 4, ClientId = 5,
                IosCoarseValue = QTrackIosAppAdCv.EIosCoarseValue.Low, LockWindow = "g", PlayerId = 8, PostbackMetadata = "i",
                PostbackWindow = "j",
            },
                """
                count.ios_app_ad_cv 1.0.1 {"appLoadId":3,"attribute":"j","class":"a","clientDeviceTs":4,"clientId":5,
                "counter":"count.ios_app_ad_cv","genus":"i","kingdom":"low","phylum":"g","playerId":8,"value":2}
                """),
            (new QTrackIosAttConsentCapture
            {
                AppInstallTs = "a", AuthorizationStatus = QTrackIosAttConsentCapture.EAttAuthStatus.Authorized,
                Surface = QTrackIosAttConsentCapture.EAttSurface.OutApp, ClientDeviceTs = 4, IosClientId = 5,
            },
                """
                count.ios_att_consent_capture 1.0.0 {"class":"a","clientDeviceTs":4,"clientId":5,
                "counter":"count.ios_att_consent_capture","kingdom":"authorized","phylum":"out_app"}
                """),
            (new QTrackIosAttConsentUpdate
            {
                AppInstallTs = "a", AuthorizationStatus = QTrackIosAttConsentUpdate.EAttAuthStatus.Authorized,
                Surface = QTrackIosAttConsentUpdate.EAttSurface.OutApp, ClientDeviceTs = 4, IosClientId = 5,
            },
                """
                count.ios_att_consent_update 1.0.0 {"class":"a","clientDeviceTs":4,"clientId":5,
                "counter":"count.ios_att_consent_update","kingdom":"authorized","phylum":"out_app"}
                """),
        ]);

    /// <summary>
    /// None of these records sets a time, so clientDeviceTs is 9 from the clock. The kingdoms
    /// "submit" and "view" come from the type of the record, as no property supplies them, whereas
    /// the error record takes its kingdom from `Action`. `ComplianceSuccess_0` becomes the number
    /// 0, which shows that a zero is written and not left out. The view record has no such
    /// property, so its later values are one lower than those of the submit record: `AppLoadId` is
    /// 4 instead of 5. The counter of the terms of service is "TOS" and cannot be derived from the
    /// event name.
    /// </summary>
    [Fact]
    public void EventsContainAllPropertiesOfComplianceRecords() => AssertEvents(
        [
            (new QTrackComplianceAgeGateProfile
            {
                MinDob = "a", MaxDob = "b", ComplianceSuccess = QTrackComplianceAgeGateProfile.EComplianceSuccess.ComplianceSuccess_0,
                AppLoadId = 4, ClientId = 5, PlayerId = 6,
            },
                """
                count.compliance_age_gate_profile 1.0.0 {"appLoadId":4,"class":"b","clientDeviceTs":9,"clientId":5,
                "counter":"compliance_age_gate_profile","phylum":"a","playerId":6,"value":0}
                """),
            (new QTrackComplianceAgeGateSubmit
            {
                GateType = QTrackComplianceAgeGateSubmit.EGateType.Soft, InputType = QTrackComplianceAgeGateSubmit.EInputType.Birthdate,
                PallixVariant = "c", ComplianceSuccess = QTrackComplianceAgeGateSubmit.EComplianceSuccess.ComplianceSuccess_0,
                AppLoadId = 5, ClientId = 6, PlayerId = 7,
            },
                """
                count.compliance_age_gate_submit 1.0.0 {"appLoadId":5,"class":"birthdate","clientDeviceTs":9,"clientId":6,
                "counter":"compliance_age_gate_submit","family":"c","kingdom":"submit","phylum":"soft","playerId":7,"value":0}
                """),
            (new QTrackComplianceAgeGateView
            {
                GateType = QTrackComplianceAgeGateView.EGateType.Soft, InputType = QTrackComplianceAgeGateView.EInputType.Birthdate,
                PallixVariant = "c", AppLoadId = 4, ClientId = 5, PlayerId = 6,
            },
                """
                count.compliance_age_gate_view 1.0.0 {"appLoadId":4,"class":"birthdate","clientDeviceTs":9,"clientId":5,
                "counter":"compliance_age_gate_view","family":"c","kingdom":"view","phylum":"soft","playerId":6}
                """),
            (new QTrackComplianceAgeGateError { Action = "a", ClientId = 2, PlayerId = 3 },
                """
                count.compliance_age_gate_error 1.0.0 {"clientDeviceTs":9,"clientId":2,"counter":"compliance_age_gate_error",
                "kingdom":"a","playerId":3}
                """),
            (new QTrackTermsOfService { Action = QTrackTermsOfService.EAction.Accept, PlayerId = 2 },
                """count.terms_of_service 1.0.0 {"clientDeviceTs":9,"counter":"TOS","kingdom":"accept","playerId":2}"""),
        ]);

    /// <summary>
    /// Some values are not positions because they test a conversion. The channel
    /// "app_menu_external" joins `SourceAppId`, `SurfaceLocation` and `SourceLocation` with
    /// underscores, so the count starts at `Age` with 1. The birth date is one minute before
    /// midnight, so rounding up or adding hours would give 1990-05-18 instead of the expected
    /// 1990-05-17. `IsActive` is false to show that false is written too. Gifts are the exception
    /// for the clock: their clientDeviceTs is 9000, in milliseconds, while the other events here
    /// use seconds. The single `Recipient` must still become a list, [5].
    /// </summary>
    [Fact]
    public void EventsContainAllPropertiesOfPlayerRecords() => AssertEvents(
        [
            (new QTrackPlayerActive { IsActive = false, SNUid = "b", AppLoadId = 3, ClientDeviceTs = 4 },
                """visit.player_active 1.0.0 {"appLoadId":3,"clientDeviceTs":4,"isActive":false,"SNUid":"b"}"""),
            (new QTrackPlayerAuth { Channel = "a", ClientDeviceTs = 2, ClientId = 3, PlayerId = 4 },
                """install.player_auth 1.0.0 {"channel":"a","clientDeviceTs":2,"clientId":3,"playerId":4}"""),
            (new QTrackPlayerDemographics
            {
                SourceAppId = "app", SurfaceLocation = "menu", SourceLocation = QTrackPlayerDemographics.ESourceLocation.External,
                BirthDate = new DateTime(1990, 5, 17, 23, 59, 0), Age = 1, City = "b", Country = "c", Email = "d", FirstName = "e",
                Gender = QTrackPlayerDemographics.EGender.Male, IP = "g", LastName = "h", Phone = "i", PlayerId = 10, State = "k",
                ZipCode = "l",
            },
                """
                demographic.player_demographics 1.0.0 {"age":1,"birthDate":"1990-05-17","channel":"app_menu_external","city":"b",
                "clientDeviceTs":9,"country":"c","email":"d","firstName":"e","gender":"male","ip":"g","lastName":"h","phone":"i",
                "playerId":10,"state":"k","zip":"l"}
                """),
            (new QTrackFriendList
            {
                Channel = QTrackFriendList.EChannel.GameClient, Group = QTrackFriendList.EGroup.Bond,
                Action = QTrackFriendList.EAction.Accepted, Sender = 4, Recipient = [5],
            },
                """
                message.friend_list 1.0.1 {"channel":"game_client","clientDeviceTs":9,"fromPlayerId":4,
                "overrideFamily":"accepted","overrideKingdom":"bond","targetPlayerIds":[5]}
                """),
            (new QTrackGifts { Amount = "a", Gift = "b", RelationshipType = QTrackGifts.ERelationshipType.Guild },
                """social.gifts 1.0.1 {"action":"gift","amount":"a","clientDeviceTs":9000,"kingdom":"guild","phylum":"b"}"""),
            (new QTrackMessagingNotificationLocal
            {
                Action = QTrackMessagingNotificationLocal.EAction.Failed, FromPlayerId = 2,
                SourceChannel = QTrackMessagingNotificationLocal.ESourceChannel.Email,
            },
                """message.messaging_notification_local 1.0.0 {"channel":"email","clientDeviceTs":9,"fromPlayerId":2,"status":"failed"}"""),
            (new QTrackMessagingNotificationScheduled
            {
                Action = QTrackMessagingNotificationScheduled.EAction.Failed, CampaignIdAndName = "b", FromPlayerId = 3, InstanceId = "d",
                SourceChannel = QTrackMessagingNotificationScheduled.ESourceChannel.Email, TemplateIdAndName = "f",
            },
                """
                message.messaging_notification_scheduled 1.0.0 {"channel":"email","clientDeviceTs":9,"fromPlayerId":3,
                "overrideClass":"b","overrideFamily":"f","overrideGenus":"d","status":"failed"}
                """),
        ]);

    /// <summary>
    /// The balances show why distinct numbers matter, as their keys say little. The paid starting
    /// and ending balances, 3 and 2, become amount3 and amount4, while the total ones, 5 and 4,
    /// become the texts "5" and "4" in currency3 and currency4. `Family` and `Genus` are numbers
    /// that are written as text as well. The cross-play record uses the same keys, but its balances
    /// come from the subdivision properties, and its subdivision is an enum instead of free text.
    /// In the payment, the fractions must be kept, and the order is swapped: `AmountPurchased`
    /// (2.5) is amount1 and `ActualUsdAmount` (1.5) is amount2.
    /// </summary>
    [Fact]
    public void EventsContainAllPropertiesOfGameRecords() => AssertEvents(
        [
            (new QTrackGameEconomy
            {
                Action = "a", AggregatePaidEndingBalance = 2, AggregatePaidStartingBalance = 3, AggregateTotalEndingBalance = 4,
                AggregateTotalStartingBalance = 5, Amount = 6, Currency = "g", CurrencyFlow = QTrackGameEconomy.ECurrencyFlow.Free,
                PaidAmountIfMixedSpend = 9, Family = 10, GameCurrencyCategory = "k", Genus = 12, SourceId = "m", SourceType = "n",
                Subdivision = "o",
            },
                """
                economy.game_economy 1.0.2 {"amount1":6,"amount2":9,"amount3":3,"amount4":2,"class":"m","clientDeviceTs":9,
                "currency1":"g","currency2":"k","currency3":"5","currency4":"4","currencyFlow":"free","family":"10","genus":"12",
                "kingdom":"a","phylum":"n","subdivision":"o"}
                """),
            (new QTrackGameEconomyXplay
            {
                Action = "a", Amount = 2, Currency = "c", CurrencyFlow = QTrackGameEconomyXplay.ECurrencyFlow.Free,
                PaidAmountIfMixedSpend = 5, SubdivisionPaidEndingBalance = 6, SubdivisionPaidStartingBalance = 7,
                SubdivisionTotalEndingBalance = 8, SubdivisionTotalStartingBalance = 9, Family = 10, GameCurrencyCategory = "k", Genus = 12,
                SourceId = "m", SourceType = "n", Subdivision = QTrackGameEconomyXplay.ESubdivision.Nintendo,
            },
                """
                economy.game_economy_xplay 1.0.0 {"amount1":2,"amount2":5,"amount3":7,"amount4":6,"class":"m","clientDeviceTs":9,
                "currency1":"c","currency2":"k","currency3":"9","currency4":"8","currencyFlow":"free","family":"10","genus":"12",
                "kingdom":"a","phylum":"n","subdivision":"nintendo"}
                """),
            (new QTrackGameLocale { Kingdom = "a", Phylum = QTrackGameLocale.EPhylum.GameboardLang },
                """count.game_locale 1.0.0 {"clientDeviceTs":9,"counter":"locale","kingdom":"a","phylum":"gameboard_lang"}"""),
            (new QTrackPaymentIap
            {
                ActualUsdAmount = 1.5, AmountPurchased = 2.5, CurrencyPurchased = QTrackPaymentIap.ECurrencyPurchased.Gems, IapName = "d",
                PackagePrice = "e", PaymentProvider = QTrackPaymentIap.EPaymentProvider.Amazon, PaymentsReceiptId = 7,
                ProviderTransactionId = "h", ServiceTs = 9, SnId = "j", Status = "k", ClientId = 12, LocalCurrency = "m",
                PaymentAmountLocal = 14.5, PlayerId = 15, TransactionType = "p",
            },
                """
                payment.payment_iap 1.0.4 {"amount1":2.5,"amount2":1.5,"clientDeviceTs":9,"clientId":12,"currency1":"gems",
                "kingdom":"d","local_amount":14.5,"local_currency_code":"m","overrideSnid":"j","phylum":"e","playerId":15,
                "provider":"amazon","receiptId":7,"service_ts":9,"status":"k","transactionType":"p","transId":"h"}
                """),
        ]);
}
