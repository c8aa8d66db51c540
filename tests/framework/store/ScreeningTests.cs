using Framework.Tests.Analytics;
using Framework.Tests.Bridge;
using Backend;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.IAP;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.User;
using Xunit;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Store;

/// <summary>Whether a player may buy, before the embedded backend.</summary>
public sealed class ScreeningTests : BridgeTest
{
    private readonly Reports _reports = new();
    private readonly KnownPlayer _player = new();

    [Theory]
    [InlineData("allowed", "", false, false, "enabled")]
    [InlineData("allowed", "IAP", true, false, "enabled")]
    [InlineData("allowed", "LOOTBOX,SHOES", false, true, "enabled")]
    [InlineData("blocked", "", true, true, "blocked")]
    public void TheVerdictSaysWhatIsBlocked(string result, string features, bool isPurchaseBlocked, bool isLootBoxBlocked, string report)
    {
        Judge(result, features.Split(',', StringSplitOptions.RemoveEmptyEntries));
        var verdict = Screen()!;
        Assert.Equal((isPurchaseBlocked, isLootBoxBlocked), (verdict.IsIAPBlocked, verdict.IsLootBoxBlocked));
        Assert.Equal([report], _reports.Types);
    }

    [Fact]
    public void TheLastVerdictCountsWhileNobodyAnswersButNotForAnotherPlayer()
    {
        Service<IPersistencyService>().SetString("IAPServiceScreenData", """{"allowed":true,"blockingFeatures":2}""", true);
        Fail(FaultKind.Refusing, "/iap/screen");
        Assert.Equal((false, true), (Screen()!.IsIAPBlocked, Screen()!.IsLootBoxBlocked));
        Assert.Empty(_reports.Types);

        _player.Change();
        Assert.Null(Screen());
    }

    [Fact]
    public void ASlipOfTheServerIsOverWithTheNextAnswer()
    {
        Judge("allowed", []);
        World.Faults.Add(new Fault(FaultKind.Refusing) { Address = "/iap/screen", Status = 200, Body = """{"status":"error"}""", Times = 1 });
        Assert.Null(Screen());
        Assert.False(Screen()!.IsIAPBlocked);
    }

    private ScreenData? Screen()
    {
        ServiceUtils.LoadMissingServices((typeof(IAnalyticsService), () => _reports), (typeof(IQidService), () => _player));
        return Await(ServiceUtils.LoadDependency<IVIAPService, VIAPService>().ScreenAsync());
    }

    private void Judge(string result, string[] blocked) =>
        World.Records<object>("screenings").Set(Service<IUserService>().GetUserId(), new { Result = result, Blocked = blocked });

    private sealed class KnownPlayer : AbstractService, IQidService
    {
        public event EventHandler<QidChangedEventArgs>? OnChanged;

        public void Change() => OnChanged?.Invoke(this, new QidChangedEventArgs("7", "8"));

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

    private sealed class Reports : QuietAnalytics
    {
        public List<string?> Types { get; } = [];

        public override void TrackEvent(string name, IDictionary<string, string?>? payload = null)
        {
            if (name == "ofac_iap_status")
            {
                Types.Add(payload!["type"]);
            }
        }
    }
}
