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

/// <summary>Base class for tests of the store. The simulated shop, screening and analytics services record all steps in order.</summary>
public abstract class StoreTest : IDisposable
{
    protected const string Seeds = "seeds";
    protected const string Barn = "barn";
    protected const int TypeOfBarn = 2;

    protected StoreTest()
    {
        Console = new ConsoleLog();
        Shop = new FakeShop(Steps);
        LoadServices();
    }

    protected HeadlessHost Host { get; } = new();

    /// <summary>The steps of all purchases, in order.</summary>
    protected List<string> Steps { get; } = [];

    /// <summary>The revenue that was reported last, or null.</summary>
    protected (int Cents, IDictionary<string, string?> Parameters)? Revenue { get; private set; }

    /// <summary>Called to check whether the player may buy. The arguments are the callbacks for the result and for a failure.</summary>
    protected Action<Action<ScreenData>, Action> ScreenPlayer { get; set; } = static (allow, _) =>
        allow(new ScreenData(allowed: true, BlockingFeatures.Allowed));

    private protected ConsoleLog Console { get; }

    private protected FakeShop Shop { get; }

    protected static IStore Store => GetService<IStore>();

    protected static IPurchaseHandlerService PurchaseHandler => GetService<IPurchaseHandlerService>();

    public void Dispose() => Host.Dispose();

    protected static T GetService<T>() => ServiceLocator.Instance.GetService<T>();

    /// <summary>
    /// Restarts all services, as if the program had been killed. Stored data is kept, and the shop reports unconfirmed purchases.
    /// </summary>
    protected void RestartGame()
    {
        ServiceLocator.Instance.Destroy();
        Steps.Clear();
        LoadServices();
        WaitForShop();
    }

    /// <summary>Runs the few frames that the shop needs to respond.</summary>
    protected void WaitForShop() => Host.RunFrames(5);

    /// <summary>Buys a product as a game does: grants it first and then commits the purchase.</summary>
    protected void Buy(string productId)
    {
        Store.PurchaseProductWithID(
            productId,
            purchasedProduct =>
            {
                Steps.Add($"granted {purchasedProduct.id}, {PurchaseHandler.GetPurchaseItemList()?.Length} uncommitted");
                return PurchaseHandler.Commit(purchasedProduct.id);
            },
            error => Steps.Add($"{error}"),
            () => Steps.Add("deferred"));
        WaitForShop();
    }

    private void LoadServices()
    {
        PlatformServices.Shop = Shop;
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IAnalyticsService), () => new RecordingAnalytics(this)),
            (typeof(IVIAPService), () => new FakeScreeningService(this)),
            (typeof(IStoreService), static () => new StoreService()),
            (typeof(IPurchaseHandlerService), static () => new PurchaseHandlerService()),
            (typeof(IStore), static () => new IAPStoreServiceAdapter(new ProductConfig())));
        Store.OnPurchaseProduct += product => Steps.Add($"delivered {product.id}");
    }

    private sealed class ProductConfig : Config
    {
        public override Product[] defaultProducts { get; } =
        [
            new(Seeds, type: 1, defaultPrice: 0.99f, "0.99", "USD", reward: 5, isConsumable: true),
            new(Barn, TypeOfBarn, defaultPrice: 4.99f, "4.99", "USD", reward: 0, isConsumable: false),
            new(FakeShop.UnavailableProduct, type: 3, defaultPrice: 1, "1", "USD", reward: 0, isConsumable: false),
        ];
    }

    private sealed class RecordingAnalytics(StoreTest test) : FakeAnalytics
    {
        public override void TrackEvent(string name, IDictionary<string, string?>? payload = null) =>
            test.Steps.Add($"{name} {payload?["type"]}");

        public override void TrackRevenue(int amount, IDictionary<string, string?>? parameters, SKUGemMapping? mapping = null)
        {
            test.Revenue = (amount, parameters!);
            test.Steps.Add($"revenue {amount}");
        }
    }

    private sealed class FakeScreeningService(StoreTest test) : AbstractService, IVIAPService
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

        public void Screen(Action<ScreenData> onComplete, Action onFail) => test.ScreenPlayer(onComplete, onFail);

        public Task<ScreenData?> ScreenAsync() => Task.FromResult<ScreenData?>(null);

        public void FlushPersistentData()
        {
        }
    }
}
