/*
 * Guards the text formats of saved data: a change to a type, a key or an enum number that would
 * make existing saves unreadable fails here. Records pass through a read and a write, and
 * StoredJson.FindLostValues compares the result with the stored text. Enums are compared with
 * their numbers or names. The two purchase stores are tested through a real PersistencyService
 * instead: the old text is saved first, the product "milk" is added by the code of the game, and
 * the text under the same key is checked again.
 */
using Nexo;
using Nexo.Tests;
using Quenza.Nexo.IAP;
using Vrelworks.Framework.Services.Analytics.Events;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Compliance.UI;
using Vrelworks.Framework.Services.Facebook;
using Vrelworks.Framework.Services.IAP;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.Qdk.Pallix;
using Vrelworks.Framework.Services.Swiftmote;
using Xunit;

namespace Framework.Tests.Storage;

/// <summary>
/// Reads records as they are stored on the devices of players. If a test fails after a member was renamed, restore the stored name, or
/// players lose this data.
/// </summary>
public sealed class StoredDataTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of this class for each test case, so each case, including each
    /// row of the theories, starts with its own host. The tests never use the field directly; the
    /// host only has to exist while they run.
    /// </summary>
    private readonly HeadlessHost _host = new();

    /// <summary>
    /// Stored records with a value for every member, each with a function that deserialises the record and serialises it again.
    /// </summary>
    public static TheoryData<string, Func<string, string>> StoredRecords => new()
    {
        // Purchases
        {
            """[{"ProductId":"corn","RequestId":"r1","TransactionId":"t1","Begun":"2026-03-02T09:00:00.0000000Z"}]""",
            Rewrite<List<UnfinishedPurchase>>
        },
        {
            """
            {"purchaseInfoList":[{"ProductId":"corn","StoreProductType":1,"LocalizedPriceString":"$ 0.99","LocalizedTitle":"Corn",
            "LocalizedDescription":"A bag of it.","IsoCurrencyCode":"USD","LocalizedPrice":0.99,"TransactionId":"t1","Receipt":"r"}]}
            """,
            Rewrite<PurchaseDataRoot>
        },
        { """{"allowed":true,"blockingFeatures":2}""", Rewrite<ScreenData> },

        // Sign-in
        { """{"tokenString":"5a0f","createdAt":{"originalUtcValue":"2026-03-02T09:00:00.0000000Z"}}""", Rewrite<QJwtToken> },
        { """{"tokenString":"5a0f","createdAt":{"originalUtcValue":"2026-03-02T09:00:00.0000000Z"}}""", Rewrite<VJwtToken> },

        // Consent and attribution
        {
            """
            {"featureAvailability":[{"feature":2,"status":true,"isEssential":true,"value":"42vR","name":"Firebase","isNotEmpty":true}]}
            """,
            Rewrite<FeatureAvailabilityData>
        },
        { """{"CountryCode":"FR","Region":"IDF","IsNotEmpty":true}""", Rewrite<LocationData> },
        { """{"fit":1772442000,"systemVersion":2}""", Rewrite<KRVNAppAttributionData> },
        {
            """{"skanStarted":true,"skanTS":1772442000,"crrSkanConversionValue":3,"id":"skan","ts":1772442001,"status":1}""",
            Rewrite<KRVNAppleSKANAppAttributionProviderData>
        },

        // Moderation and experiments
        {
            """{"expireTimestamp":1772442000,"incidentTag":"i1","isInformed":true,"reasonId":"chat","state":"WARNED"}""",
            Rewrite<UserStateData>
        },
        { """[{"GroupId":"g1","IncidentTag":"i1"}]""", Rewrite<List<ReportGroupInformed>> },
        {
            """
            {"Assignments":{"prices":{"Experiment":"prices","Variant":"low","Variables":{"corn":"2"},"Payload":"p","IsSuccessful":true,
            "ErrorValue":3,"ErrorInfo":{"Error":3,"Message":"late","InnerError":{"Error":4,"Message":"offline"}}}},"IsSuccessful":true}
            """,
            Rewrite<PallixAssignments>
        },

        // Events that have not been sent
        {
            """{"t":1772442000,"u":"1000000007","a":"farm","e":"e","s":{"id":"s1"},"d":{"name":"harvest"},"p":{"level":7}}""",
            static storedText => Event.FromJson(storedText)!.ToJson()
        },
    };

    /// <summary>Enums that are stored as numbers, with their values in the order of these numbers.</summary>
    public static TheoryData<Enum[]> StoredEnums => new()
    {
        { [ConsentStatus.NoResponse, ConsentStatus.Accept, ConsentStatus.Deny] },
        { [ConsentDetail.None, ConsentDetail.AcceptedAll, ConsentDetail.DeniedAll, ConsentDetail.PartiallyAccepted] },
        { [FacebookLoginType.Undetermined, FacebookLoginType.StandardLogin, FacebookLoginType.LimitedLogin] },
        { [StoreProductType.Consumable, StoreProductType.NonConsumable, StoreProductType.Subscription] },
        { [BlockingFeatures.Allowed, BlockingFeatures.IAP, BlockingFeatures.LootBox] },
        { [KRVNAttributionStatus.NotAttributed, KRVNAttributionStatus.Attributed] },
    };

    /// <summary>
    /// xUnit calls this after each case, even a failed one, so no host outlives its case.
    /// </summary>
    public void Dispose() => _host.Dispose();

    /// <summary>
    /// A value whose name the type no longer recognises is dropped on reading, so it is missing
    /// from the rewritten text and is reported as lost. A new member that is to be stored needs a
    /// value in the sample text, or this test does not cover it.
    /// </summary>
    [Theory]
    [MemberData(nameof(StoredRecords))]
    public void AStoredRecordKeepsAllItsValues(string storedText, Func<string, string> rewrite) =>
        Assert.Empty(StoredJson.FindLostValues(storedText, rewrite(storedText)));

    /// <summary>
    /// The position in the row is the expected number: LootBox is third in its row, so it must be
    /// 2, as in the ScreenData sample above. Inserting a member before it would shift it to 3 and
    /// fail. A member appended to the enum is not checked until it is added to the row. The cast
    /// through object unboxes the value, which works only for enums based on int.
    /// </summary>
    [Theory]
    [MemberData(nameof(StoredEnums))]
    public void EnumsAreStoredAsTheSameNumbers(Enum[] values) =>
        Assert.Equal(Enumerable.Range(0, values.Length), values.Select(static value => (int)(object)value));

    /// <summary>Languages are stored by name, so renaming one would lose the player's setting.</summary>
    [Fact]
    public void LanguagesKeepTheirNames() =>
        Assert.Equal("EN DE ES FR IT CH JP KR RU CH_TW", string.Join(' ', Enum.GetNames<LocalizationNames>()));

    /// <summary>
    /// The sample has an entry in each of the three collections, so adding an attempt must keep
    /// open and closed purchases as well as begun ones.
    /// </summary>
    [Fact]
    public void TheProgressOfPurchasesIsKept() => CheckStoredText(
        "store_purchase_journal",
        """{"Begun":["corn"],"Open":{"t1":true},"Closed":["t0"]}""",
        static storage => new PurchaseJournal(storage).AddPurchaseAttempt("milk"));

    /// <summary>
    /// The key and the member names are literals on purpose: if the game saved under another key,
    /// "milk" would not appear in the text under this one.
    /// </summary>
    [Fact]
    public void PurchasesThatWaitForApprovalAreKept() => CheckStoredText(
        "deferred_storeproduct_key",
        """[{"ProductId":"corn","UtcDateTime":"2026-03-02T09:00:00Z"}]""",
        static storage => StoreUtils.SavePersistDeferredProductId(storage, "milk"));

    /// <summary>
    /// Reading and writing use the same type, so only what T can both read and write survives.
    /// </summary>
    private static string Rewrite<T>(string storedText) => RecordJson.Write(RecordJson.Read<T>(storedText));

    /// <summary>Checks that no stored value is lost when the product "milk" is added.</summary>
    private static void CheckStoredText(string key, string storedText, Action<IPersistencyService> addMilk)
    {
        var storage = new PersistencyService([new PlayerPrefsAdapter()]);
        // The old text must be in place before addMilk runs, so that the code of the game finds it
        // as it would after an update.
        storage.SetString(key, storedText, flush: true);
        addMilk(storage);
        var changedText = storage.GetString(key, null)!;
        // Without this check, an action that saved nothing, or saved under another key, would
        // leave the text unchanged and pass the next one.
        Assert.Contains("milk", changedText, StringComparison.Ordinal);
        // Additions such as "milk" are accepted here, but overwriting the old entries instead of
        // extending them fails.
        Assert.Empty(StoredJson.FindLostValues(storedText, changedText));
    }
}
