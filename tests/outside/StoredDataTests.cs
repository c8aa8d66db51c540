/*
 * Guards the stored formats against changes that would lose data. Most tests put a literal stored
 * text in place, let the current code read it and write it again, and expect
 * StoredJson.FindLostValues to return nothing. CheckFile does this with a file in the data folder
 * of the host and CheckRecord in memory, while settings, login and consent start from Preferences.
 * Enums have their own test, because they are stored as numbers and so depend on the order of
 * their members.
 */
using System.Text.Json;
using Nexo;
using Nexo.Tests;
using Outside.Advertising;
using Outside.Consent;
using Outside.Crashes;
using Outside.Identifiers;
using Outside.Notifications;
using Outside.Shop;
using Outside.Social;
using Xunit;

namespace Outside.Tests;

/// <summary>
/// Reads files and preferences as they are stored on the devices of players. If a test fails after a member was renamed, restore the stored
/// name, or players lose this data.
/// </summary>
public sealed class StoredDataTests : IDisposable
{
    /// <summary>
    /// xUnit creates the test class anew for each test, so each one gets its own host.
    /// </summary>
    private readonly HeadlessHost _host = new();

    /// <summary>Enums that are stored as numbers, with their values in the order of these numbers.</summary>
    public static TheoryData<Enum[]> StoredEnums => new()
    {
        { [ShopPurchaseState.Deferred, ShopPurchaseState.Unconfirmed, ShopPurchaseState.Confirmed] },
        { [ShopProductKind.Consumable, ShopProductKind.NonConsumable, ShopProductKind.Subscription] },
        {
            [
                TrackingPermissionStatus.NotDetermined, TrackingPermissionStatus.Restricted, TrackingPermissionStatus.Denied,
                TrackingPermissionStatus.Authorized,
            ]
        },
        { [ConsentPlatformOutcome.Ready, ConsentPlatformOutcome.Failed, ConsentPlatformOutcome.NoResponse] },
        {
            [
                SimulatedLoginOutcome.AskPlayer, SimulatedLoginOutcome.SignInLastPlayer, SimulatedLoginOutcome.Cancelled,
                SimulatedLoginOutcome.Failed, SimulatedLoginOutcome.NoResponse,
            ]
        },
        { [AppSetIdState.Loading, AppSetIdState.Loaded, AppSetIdState.Failed] },
        { [AdOutcome.Succeeded, AdOutcome.Failed, AdOutcome.NoResponse, AdOutcome.LowMemory] },
        { [AdViewerBehavior.Player, AdViewerBehavior.WatchesToEnd, AdViewerBehavior.ClosesImmediately] },
        { [CrashSeverity.Error, CrashSeverity.Warning, CrashSeverity.Info] },
        { [BreadcrumbKind.Manual, BreadcrumbKind.Log] },
    };

    public void Dispose() => _host.Dispose();

    /// <summary>
    /// The position in the array is the expected number: ShopPurchaseState.Confirmed stands third,
    /// so it must be 2, as in the "State":2 of the stored purchase below. Inserting a member before
    /// it would change the meaning of stored files. The cast by way of object also throws if an
    /// enum is not based on int.
    /// </summary>
    [Theory]
    [MemberData(nameof(StoredEnums))]
    public void EnumsAreStoredAsTheSameNumbers(Enum[] values) =>
        Assert.Equal(Enumerable.Range(0, values.Length), values.Select(static value => (int)(object)value));

    /// <summary>
    /// The stored purchase is a cancelled subscription in a closed shop, so the optional cancel
    /// date and the closed state are covered too.
    /// </summary>
    [Fact]
    public void PurchasesAreKept() => CheckFile(
        "practice-shop.json",
        """
        {"IsShopClosed":true,"Purchases":[{"OrderId":"PRACTICE.1234","Token":"5a0f","ProductId":"milk","Kind":2,
        "Date":"2026-03-02T09:00:00.0000000Z","CancelDate":"2026-03-03T09:00:00.0000000Z","State":2}]}
        """,
        static () =>
        {
            // The catalogue is empty, so the purchase of "milk" must survive even though the shop
            // does not offer that product.
            var shop = new SimulatedShop("{}");

            // Setting this property writes the file, even if the value stays the same.
            shop.IsClosed = shop.IsClosed;
        });

    /// <summary>
    /// Reminder 3 is due in 2099, so it stays scheduled, and it fills the optional members.
    /// Reminder 4 has only the basic ones and belongs to those already shown.
    /// </summary>
    [Fact]
    public void RemindersAreKept() => CheckFile(
        "reminders.json",
        """
        {"Scheduled":{"3":{"Title":"Orchado","Text":"The corn is ripe.","ShownAt":"2099-03-02T09:00:00.0000000Z","Id":3,"LargeIcon":"corn",
        "SmallIcon":"leaf","Group":"harvest","SortKey":"b","AutoCancel":false,"ShowsInForeground":true,"Data":"field"}},
        "Shown":{"4":{"Title":"Orchado","Text":"The cow is hungry.","ShownAt":"2026-03-02T09:00:00.0000000Z","Id":4}}}
        """,
        static () =>
        {
            // Created only after CheckFile has written the file, so that it starts from the stored
            // reminders.
            var centre = new DesktopNotificationCentre();
            centre.Initialize(NotificationPresentation.Alert, new NotificationChannel("farm", "", ""));

            // The file is written when a notification is opened.
            centre.OnOpened(new Notification("", "", default) { Id = 5 });
            centre.Dispose();
        });

    /// <summary>
    /// The numbers stand for CrashSeverity.Warning and BreadcrumbKind.Log, as listed in
    /// StoredEnums.
    /// </summary>
    [Fact]
    public void CrashReportsCanBeRead() => CheckRecord<CrashReport>("""
        {"Time":"2026-03-02T09:00:00.0000000+00:00","ErrorClass":"IOException","Message":"The disk is full.",
        "StackTrace":"at Farm.Save()","Severity":1,"IsUnhandled":true,"Context":"farm","UserId":"1000000007",
        "Program":"Orchado 1.0.0","ReleaseStage":"production","Runtime":[".NET 10"],"Metadata":{"farm":{"level":"7"}},
        "Breadcrumbs":[{"Time":"2026-03-02T08:59:00.0000000+00:00","Kind":1,"Message":"Saving","Metadata":{"file":"farm"}}]}
        """);

    /// <summary>
    /// These names begin with a small letter, unlike those of the other records, and the rewards
    /// are stored as a bare list.
    /// </summary>
    [Fact]
    public void EarnedRewardsAreKept() => CheckRecord<List<AdReward>>("""
        [{"impressionId":"i1","slotName":"MOBILE_REWARD","surfaceName":"harvest","providerPayload":"p","providerPayloadSignature":"ps",
        "rewardClaim":"c","rewardClaimSignature":"cs"}]
        """);

    [Fact]
    public void TheSimulatedAdvertisementsKeepTheirSettings()
    {
        const string storedSettings = """
            {"Start":1,"Load":2,"LoadSeconds":2.5,"Show":3,"Viewer":1,"CreditError":"expired","HasInGameAds":true,"Next":"Bakery"}
            """;
        // Stored before the test first asks for the settings, which must then come from this text.
        Preferences.SetText("practice_ads", storedSettings);
        Assert.Empty(StoredJson.FindLostValues(storedSettings, RecordJson.Write(PlatformServices.Ads.Settings)));
    }

    [Fact]
    public void ThePlayerStaysSignedInToTheSocialNetwork()
    {
        // The expiry dates lie far in the future, so that the login still counts as valid when it
        // is restored.
        const string storedLogin = """
            {"Profile":{"UserId":"1001","Name":"Ada B. Farmer","FirstName":"Ada","MiddleName":"B.","LastName":"Farmer",
            "Email":"ada@people.example","ImageUrl":"https://people.example/1001"},
            "Token":{"Text":"5a0f","Expires":"2099-05-01T09:00:00Z","Permissions":["email"],"UserId":"1001",
            "LastRefresh":"2026-03-02T09:00:00Z"},
            "Proof":{"Text":"77ab","Nonce":"7","Expires":"2099-05-01T09:00:00Z"}}
            """;
        Preferences.SetText("practice_network_login", storedLogin);
        // Created after the login was stored. Init gets an empty callback, so the frames below
        // give it time to finish before the state is checked.
        var network = new SimulatedNetwork();
        network.Init(new SocialNetworkSettings("5120347", ""), static () => { });
        _host.RunFrames();

        Assert.True(network.IsLoggedIn);
        // The network exposes the login in three properties. They are put together under the names
        // of the stored text, so that both can be compared.
        var session = new Dictionary<string, object?>
        {
            ["Profile"] = network.CurrentProfile,
            ["Token"] = network.CurrentAccessToken,
            ["Proof"] = network.CurrentIdentityToken,
        };
        Assert.Empty(StoredJson.FindLostValues(storedLogin, JsonSerializer.Serialize(session)));
    }

    [Fact]
    public void TheConsentOfThePlayerIsKept()
    {
        const string storedConsent =
            """{"ControllerId":"5a0f","Decisions":{"42vRvlulK96R-F":true,"Gx9iMF__f":false},"TCString":"CQgd"}""";
        Preferences.SetText("consent_platform", storedConsent);
        ConsentReadyStatus? status = null;
        TCFData? consentData = null;
        // The ID equals the stored ControllerId. Assert.Fail is the error callback, so a failed
        // restore ends the test with its message.
        PlatformServices.ConsentPlatform.RestoreUserSession("5a0f", restoredStatus => status = restoredStatus, Assert.Fail);
        PlatformServices.ConsentPlatform.GetTCFData(data => consentData = data);
        // Both callbacks must have run by the end of these frames, because the checks below use
        // the status and the data without testing for null.
        _host.RunFrames();

        // The stored decisions are enough, so the player must not be asked again.
        Assert.False(status!.ShouldCollectConsent);
        // Two companies must remain: the essential one and the one whose stored decision is true.
        // The one stored as false must be missing.
        var allowedCompanies = status.Consents.Where(static consent => consent.Status);

        // The first company is essential, so it is allowed without a stored decision.
        Assert.Equal(["Usercentrics", "Firebase"], allowedCompanies.Select(static consent => consent.DataProcessor));
        Assert.Equal("CQgd", consentData!.TCString);
    }

    /// <summary>Checks that a stored record still has all its values after it was read and written again.</summary>
    private static void CheckRecord<T>(string storedJson) =>
        Assert.Empty(StoredJson.FindLostValues(storedJson, RecordJson.Write(RecordJson.Read<T>(storedJson))));

    /// <summary>Checks that a file still has all its values after it was read and written again.</summary>
    private void CheckFile(string fileName, string storedText, Action readAndWrite)
    {
        var file = Path.Combine(_host.DataFolder, fileName);
        File.WriteAllText(file, storedText);
        // The action has to create its object itself, since one created earlier could have read
        // the folder before the file was there.
        readAndWrite();
        var writtenText = File.ReadAllText(file);

        // The stored text contains line breaks, so an equal text would mean that the file was not written again.
        Assert.NotEqual(storedText, writtenText);
        // Compares the values and not the text, so the layout of the written file may differ.
        Assert.Empty(StoredJson.FindLostValues(storedText, writtenText));
    }
}
