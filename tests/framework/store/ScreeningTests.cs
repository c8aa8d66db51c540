/*
 * Checks how VIAPService decides whether a player may buy, by running it against the embedded
 * backend with a fake player ID and recorded analytics. SetScreeningResult prepares the backend's
 * answer, and ScreenPlayer performs one screening and waits for its ScreenData, which is null when
 * no result can be had. StartScreening does the same without waiting, so a test can act while the
 * request is under way. Faults at "/iap/screen" stand for a failing server, and ChangeQid
 * announces another player, which makes an earlier result unusable.
 */
using Framework.Tests.Analytics;
using Framework.Tests.Bridge;
using Backend;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Adapter;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.IAP;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.User;
using Xunit;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Store;

/// <summary>Tests whether a player may make purchases, using the embedded backend.</summary>
public sealed class ScreeningTests : BackendTest
{
    private readonly RecordingAnalytics _analytics = new();
    private readonly FakeQidService _qidService = new();

    /// <summary>
    /// Unknown features such as "SHOES" are ignored. The status for analytics shows only whether the player is blocked entirely.
    /// </summary>
    [Theory]
    [InlineData("allowed", "", false, false, "enabled")]
    [InlineData("allowed", "IAP", true, false, "enabled")]
    [InlineData("allowed", "LOOTBOX,SHOES", false, true, "enabled")]
    [InlineData("blocked", "", true, true, "blocked")]
    public void TheScreeningResultListsBlockedFeatures(
        string result, string blockedFeatures, bool isPurchaseBlocked, bool isLootBoxBlocked, string expectedStatus)
    {
        // RemoveEmptyEntries turns "" into an empty array; a plain split would yield one feature
        // with an empty name.
        SetScreeningResult(result, blockedFeatures.Split(',', StringSplitOptions.RemoveEmptyEntries));
        var screenData = ScreenPlayer()!;
        Assert.Equal(isPurchaseBlocked, screenData.IsIAPBlocked);
        Assert.Equal(isLootBoxBlocked, screenData.IsLootBoxBlocked);
        Assert.Equal([expectedStatus], _analytics.ReportedStatuses);
    }

    [Fact]
    public void TheLastResultIsUsedOfflineForTheSamePlayer()
    {
        const string screenDataWithBlockedLootBoxes = """{"allowed":true,"blockingFeatures":2}""";
        // The result is stored directly instead of being fetched, so no status event precedes the
        // check for an empty list below.
        GetService<IPersistencyService>().SetString("IAPServiceScreenData", screenDataWithBlockedLootBoxes, flush: true);
        AddFault(FaultKind.Refusing, "/iap/screen");
        Assert.False(ScreenPlayer()!.IsIAPBlocked);
        Assert.True(ScreenPlayer()!.IsLootBoxBlocked);

        // Only results from the server are reported to analytics.
        Assert.Empty(_analytics.ReportedStatuses);

        // The request is still refused here, so null shows that the stored result was given up
        // with the player.
        _qidService.ChangeQid();
        Assert.Null(ScreenPlayer());
    }

    [Fact]
    public void AServerErrorAffectsOnlyOneRequest()
    {
        SetScreeningResult("allowed", []);
        const string errorBody = """{"status":"error"}""";
        // The fault answers one request with status 200 and an error in the body, so success
        // cannot be judged by the status alone. Nothing is stored yet, hence the null; the second
        // request reaches the backend.
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = "/iap/screen", Status = 200, Body = errorBody, Times = 1 });
        Assert.Null(ScreenPlayer());
        Assert.False(ScreenPlayer()!.IsIAPBlocked);
    }

    [Fact]
    public void ALateResultIsNotStoredForTheNextPlayer()
    {
        SetScreeningResult("allowed", []);
        var heldRequests = HoldRequests("/iap/screen");
        var screening = StartScreening();
        // The request must be under way before the player changes, otherwise the screening would
        // not span the change.
        WaitFor(() => heldRequests.IsAnySent);
        _qidService.ChangeQid();
        heldRequests.Release();
        // The caller that started the screening still receives its result, although the player has
        // changed meanwhile.
        Assert.False(WaitFor(screening)!.IsIAPBlocked);

        // With the server refusing, only a stored result could answer, so null proves that the
        // late one was not kept.
        AddFault(FaultKind.Refusing, "/iap/screen");
        Assert.Null(ScreenPlayer());
    }

    private ScreenData? ScreenPlayer() => WaitFor(StartScreening());

    private Task<ScreenData?> StartScreening()
    {
        // The fakes are registered before the service that depends on them is loaded. Repeated
        // screenings in a test pass the same two instances, so statuses accumulate in one list.
        ServiceUtils.LoadMissingServices((typeof(IAnalyticsService), () => _analytics), (typeof(IQidService), () => _qidService));
        return ServiceUtils.LoadDependency<IVIAPService, VIAPService>().ScreenAsync();
    }

    /// <summary>
    /// The record is filed under the ID from IUserService, not under the fake player ID 7.
    /// </summary>
    private void SetScreeningResult(string result, string[] blockedFeatures) =>
        Backend.Records<object>("screenings").Set(
            GetService<IUserService>().GetUserId(),
            new { Result = result, Blocked = blockedFeatures });

    /// <summary>Provides the player ID 7, until the test changes it.</summary>
    private sealed class FakeQidService : AbstractService, IQidService
    {
        public event EventHandler<QidChangedEventArgs>? OnChanged;

        public void ChangeQid()
        {
            // The getters below keep returning "7", so the change shows only in this event and the
            // flushed cache.
            OnChanged?.Invoke(this, new QidChangedEventArgs("7", "8"));

            // The real service does the same, because cached responses belong to the previous player.
            URApiAdapter.Shared.FlushInMemoryCache();
        }

        public void SetQdkService(IQdkService qdkService)
        {
        }

        public void SetQIdentityService(IQIdentityService qIdentityService)
        {
        }

        public void Initialize()
        {
        }

        public void Get(Action<string>? success, Action? error) => success?.Invoke("7");

        public Task<string?> GetAsync() => Task.FromResult<string?>("7");

        public string? GetPersistedQid() => "7";

        public void Awake()
        {
        }

        public void Start()
        {
        }

        public void Destroy()
        {
        }
    }

    private sealed class RecordingAnalytics : FakeAnalytics
    {
        public List<string?> ReportedStatuses { get; } = [];

        public override void TrackEvent(string name, IDictionary<string, string?>? payload = null)
        {
            if (name == "ofac_iap_status")
            {
                // An event without a payload or a "type" entry throws here instead of being
                // skipped.
                ReportedStatuses.Add(payload!["type"]);
            }
        }
    }
}
