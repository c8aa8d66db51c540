using Framework.Tests.Analytics;
using Nexo;
using Outside;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.IAP;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Store;

/// <summary>A game's store over a shop, a screening and reports that all write down what happens, in its order.</summary>
public abstract class StoreTest : IDisposable
{
    protected const string Seeds = "seeds";
    protected const string Barn = "barn";

    protected StoreTest()
    {
        Console = new ConsoleLines();
        Shop = new ScriptedShop(Steps);
        Begin();
    }

    protected HeadlessHost Host { get; } = new();

    protected List<string> Steps { get; } = [];

    protected (int Cents, IDictionary<string, string?> Parameters)? Revenue { get; private set; }

    /// <summary>Answers the question whether the player may buy.</summary>
    protected Action<Action<ScreenData>, Action> Screening { get; set; } = static (allow, _) => allow(new ScreenData(true, BlockingFeatures.Allowed));

    private protected ConsoleLines Console { get; }

    private protected ScriptedShop Shop { get; }

    protected static IStore Store => Service<IStore>();

    protected static IPurchaseHandlerService Handler => Service<IPurchaseHandlerService>();

    public void Dispose() => Host.Dispose();

    protected static T Service<T>() => ServiceLocator.Instance.GetService<T>();

    /// <summary>As after the death of the process: what is stored stays, and the shop tells what is not confirmed.</summary>
    protected void Restart()
    {
        ServiceLocator.Instance.Destroy();
        Steps.Clear();
        Begin();
        Host.RunFrames(5);
    }

    /// <summary>Buys as a game does: it grants, then commits.</summary>
    protected void Buy(string product)
    {
        Store.PurchaseProductWithID(
            product,
            bought =>
            {
                Steps.Add($"granted {bought.id}, {Handler.GetPurchaseItemList()?.Length} kept");
                return Handler.Commit(bought.id);
            },
            error => Steps.Add($"{error}"),
            () => Steps.Add("waits"));
        Host.RunFrames(5);
    }

    private void Begin()
    {
        PlatformServices.Shop = Shop;
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IAnalyticsService), () => new Reports(this)),
            (typeof(IVIAPService), () => new Screener(this)),
            (typeof(IStoreService), static () => new StoreService()),
            (typeof(IPurchaseHandlerService), static () => new PurchaseHandlerService()),
            (typeof(IStore), static () => new IAPStoreServiceAdapter(new Goods())));
        Store.OnPurchaseProduct += product => Steps.Add($"told {product.id}");
    }

    private sealed class Goods : Config
    {
        public override Product[] defaultProducts { get; } =
        [
            new(Seeds, 1, 0.99f, "0.99", "USD", 5, true),
            new(Barn, 2, 4.99f, "4.99", "USD", 0, false),
            new("not there", 3, 1, "1", "USD", 0, false),
        ];
    }

    private sealed class Reports(StoreTest test) : QuietAnalytics
    {
        public override void TrackEvent(string name, IDictionary<string, string?>? payload = null) => test.Steps.Add($"{name} {payload?["type"]}");

        public override void TrackRevenue(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping = null)
        {
            test.Revenue = (amount, parameters!);
            test.Steps.Add($"revenue {amount}");
        }
    }

    private sealed class Screener(StoreTest test) : AbstractService, IVIAPService
    {
        public void Awake()
        {
        }

        public void Start()
        {
        }

        public void Destroy()
        {
        }

        public void Screen(Action<ScreenData> onComplete, Action onFail) => test.Screening(onComplete, onFail);

        public Task<ScreenData?> ScreenAsync() => Task.FromResult<ScreenData?>(null);

        public void FlushPersistentData()
        {
        }
    }
}
