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
public enum ShopAnswer
{
    Bought,

    /// <summary>Somebody else has to approve the purchase. The shop delivers it later or never.</summary>
    Waiting,
    Cancelled,
    AlreadyOwned,
    Failed,
}

/// <summary>A simulated shop that has every article. The test decides how purchases end, and no player is blocked.</summary>
internal sealed class TestShop : IShop, IOpenShop
{
    /// <summary>The ID of a consumable product, which the game itself does not sell.</summary>
    public const string Gold = "gold";

    private IReadOnlyList<ShopArticle> _sold = [];
    private IShopListener? _customer;

    /// <summary>The result of the next purchases.</summary>
    public ShopAnswer Answer { get; set; } = ShopAnswer.Bought;

    /// <summary>Receives an action that completes a purchase, and decides when to call it. By default, it is called on the main thread at once.</summary>
    public Action<Action> WhenAnswered { get; set; } = MainThread.Post;

    /// <summary>The IDs of products that the player has bought before, perhaps on another device.</summary>
    public List<string> Owned { get; } = [];

    /// <summary>The IDs of products that are paid for but not yet confirmed by the game.</summary>
    public List<string> Paid { get; init; } = [];

    /// <summary>Called when the player has paid, before the game is notified.</summary>
    public Action OnPaid { get; set; } = static () => { };

    /// <summary>The number of purchases that were started. It is part of the order ID in receipts.</summary>
    public int Orders { get; set; }

    public IReadOnlyList<ShopProduct> Products => [.. _sold.Select(article => ProductOf(article.Id))];

    /// <summary>Replaces the device's shop. Must be called before the game starts.</summary>
    public void Install()
    {
        PlatformServices.Shop = this;
        LetEverybodyBuy();
    }

    /// <summary>Installs the shop and lets the game sell the consumable product, too.</summary>
    public void InstallWithGold()
    {
        Install();
        ServiceUtils.WhenReady<IFacebookService>(static _ => ServiceUtils.LoadMissingServices(
            (typeof(IStoreService), static () => new StoreService()),
            (typeof(IPurchaseHandlerService), static () => new PurchaseHandlerService()),
            (typeof(IStore), static () => new IAPStoreServiceAdapter(new Goods()))));
    }

    /// <summary>Replaces the service that screens players, so that everybody may buy without a request to the backend.</summary>
    public static void LetEverybodyBuy() => ServiceUtils.LoadDependency<IVIAPService, NoScreening>();

    public void Open(IReadOnlyList<ShopArticle> wanted, IShopListener customer) => MainThread.Post(() =>
    {
        (_sold, _customer) = (wanted, customer);
        customer.OnOpened(this);
        Array.ForEach([.. Paid], Deliver);
    });

    public void Buy(string productId)
    {
        var given = Answer;
        Orders++;
        if (given == ShopAnswer.Bought)
        {
            Paid.Add(productId);
            OnPaid();
        }

        WhenAnswered(() => End(productId, given));
    }

    public void Confirm(string productId) => Paid.Remove(productId);

    public void Restore(Action<bool, string?> answer) => MainThread.Post(() =>
    {
        Owned.ForEach(Deliver);
        answer(true, null);
    });

    public ShopSubscription? GetSubscription(string productId) => null;

    /// <summary>Reports a purchase as completed, even if the game no longer waits for it or has already received it.</summary>
    public void Deliver(string id) => _customer!.OnPurchase(ProductOf(id) with
    {
        Receipt = $$"""{"Store":"test","Payload":"{\"json\":\"{\\\"orderId\\\":\\\"order {{Orders}} of {{id}}\\\"}\",\"signature\":\"\"}"}""",
    });

    private ShopProduct ProductOf(string id) => new(id, id, _sold.First(article => article.Id == id).Kind, "€ 2.49", id, "", "EUR", 2.49m);

    private void End(string productId, ShopAnswer answer)
    {
        switch (answer)
        {
            case ShopAnswer.Bought:
                Deliver(productId);
                break;
            case ShopAnswer.Waiting:
                _customer!.OnDeferred(ProductOf(productId));
                break;
            default:
                var problem = answer switch
                {
                    ShopAnswer.Cancelled => PurchaseFailureReason.UserCancelled,
                    ShopAnswer.AlreadyOwned => PurchaseFailureReason.DuplicateTransaction,
                    _ => PurchaseFailureReason.Unknown,
                };
                _customer!.OnPurchaseFailed(ProductOf(productId), problem, null);
                break;
        }
    }

    private sealed class Goods : StoreConfig
    {
        public override Product[] defaultProducts => [.. base.defaultProducts, new(Gold, 6, 0.99f, "99", "USD", 1000, true)];
    }

    private sealed class NoScreening : AbstractService, IVIAPService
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

        public Task<ScreenData?> ScreenAsync() => Task.FromResult<ScreenData?>(new ScreenData(true, BlockingFeatures.Allowed));

        public void FlushPersistentData()
        {
        }
    }
}
