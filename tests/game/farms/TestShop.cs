using Nexo;
using Outside;
using Outside.Shop;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Facebook;
using Vrelworks.Framework.Services.IAP;
using Vrelworks.Orchado;

namespace Game.Tests.Services;

/// <summary>The result of a purchase in the <see cref="TestShop"/>.</summary>
public enum PurchaseOutcome
{
    Bought,

    /// <summary>Another person must approve the purchase. The shop delivers it later or never.</summary>
    Deferred,
    Cancelled,
    AlreadyOwned,
    Failed,
}

/// <summary>A simulated shop that sells every product to every player. The test decides how purchases end.</summary>
internal sealed class TestShop : IShop, IShopConnection
{
    /// <summary>The ID of a consumable product, which the game itself does not sell.</summary>
    public const string GoldId = "gold";

    private IReadOnlyList<ShopProductDefinition> _definitions = [];
    private IShopListener? _listener;

    /// <summary>The result of all future purchases.</summary>
    public PurchaseOutcome NextOutcome { get; set; } = PurchaseOutcome.Bought;

    /// <summary>
    /// Receives an action that completes a purchase, and decides when to call it. By default, it is called on the main thread at once.
    /// </summary>
    public Action<Action> ScheduleCompletion { get; set; } = MainThread.Post;

    /// <summary>The IDs of products that the player has bought before, perhaps on another device.</summary>
    public List<string> EarlierPurchases { get; } = [];

    /// <summary>The IDs of products that are paid for but not yet confirmed by the game.</summary>
    public List<string> UnconfirmedPurchases { get; init; } = [];

    /// <summary>Called when the player has paid, before the game is notified.</summary>
    public Action OnPaid { get; set; } = static () => { };

    /// <summary>The number of purchases that were started. It is part of the order ID in receipts.</summary>
    public int PurchaseCount { get; set; }

    public IReadOnlyList<ShopProduct> Products => [.. _definitions.Select(definition => GetProduct(definition.Id))];

    /// <summary>Replaces the device's shop. Must be called before the game starts.</summary>
    public void Install()
    {
        PlatformServices.Shop = this;
        AllowAllPurchases();
    }

    /// <summary>Installs the shop and lets the game sell the consumable product as well.</summary>
    public void InstallWithConsumable()
    {
        Install();
        ServiceUtils.WhenReady<IFacebookService>(static _ => ServiceUtils.LoadMissingServices(
            (typeof(IStoreService), static () => new StoreService()),
            (typeof(IPurchaseHandlerService), static () => new PurchaseHandlerService()),
            (typeof(IStore), static () => new IAPStoreServiceAdapter(new ConsumableStoreConfig()))));
    }

    /// <summary>Replaces the service that screens players, so that every player may buy without a request to the backend.</summary>
    public static void AllowAllPurchases() => ServiceUtils.LoadDependency<IVIAPService, PermissiveScreening>();

    public void Open(IReadOnlyList<ShopProductDefinition> definitions, IShopListener listener) => MainThread.Post(() =>
    {
        _definitions = definitions;
        _listener = listener;
        listener.OnOpened(this);
        Array.ForEach([.. UnconfirmedPurchases], ReportPurchase);
    });

    public void Buy(string productId)
    {
        var outcome = NextOutcome;
        PurchaseCount++;
        if (outcome == PurchaseOutcome.Bought)
        {
            UnconfirmedPurchases.Add(productId);
            OnPaid();
        }

        ScheduleCompletion(() => ReportOutcome(productId, outcome));
    }

    public void Confirm(string productId) => UnconfirmedPurchases.Remove(productId);

    public void Restore(Action<bool, string?> onCompleted) => MainThread.Post(() =>
    {
        EarlierPurchases.ForEach(ReportPurchase);
        onCompleted(true, null);
    });

    public ShopSubscription? GetSubscription(string productId) => null;

    /// <summary>Reports a purchase as completed, even if the game no longer waits for it or has already received it.</summary>
    public void ReportPurchase(string id) => _listener!.OnPurchase(GetProduct(id) with
    {
        Receipt = $$"""{"Store":"test","Payload":"{\"json\":\"{\\\"orderId\\\":\\\"order {{PurchaseCount}} of {{id}}\\\"}\",\"signature\":\"\"}"}""",
    });

    private ShopProduct GetProduct(string id) =>
        new(id, id, _definitions.First(definition => definition.Id == id).Kind, "€ 2.49", id, "", "EUR", 2.49m);

    private void ReportOutcome(string productId, PurchaseOutcome outcome)
    {
        switch (outcome)
        {
            case PurchaseOutcome.Bought:
                ReportPurchase(productId);
                break;
            case PurchaseOutcome.Deferred:
                _listener!.OnDeferred(GetProduct(productId));
                break;
            default:
                var reason = outcome switch
                {
                    PurchaseOutcome.Cancelled => PurchaseFailureReason.UserCancelled,
                    PurchaseOutcome.AlreadyOwned => PurchaseFailureReason.DuplicateTransaction,
                    _ => PurchaseFailureReason.Unknown,
                };
                _listener!.OnPurchaseFailed(GetProduct(productId), reason, null);
                break;
        }
    }

    private sealed class ConsumableStoreConfig : StoreConfig
    {
        public override Product[] defaultProducts => [.. base.defaultProducts, new(GoldId, 6, 0.99f, "99", "USD", 1000, true)];
    }

    private sealed class PermissiveScreening : AbstractService, IVIAPService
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

        public void Screen(Action<ScreenData> onComplete, Action onFail) => onComplete(new ScreenData(true, BlockingFeatures.Allowed));

        public Task<ScreenData?> ScreenAsync() => Task.FromResult<ScreenData?>(new ScreenData(allowed: true, BlockingFeatures.Allowed));

        public void FlushPersistentData()
        {
        }
    }
}
