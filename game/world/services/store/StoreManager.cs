using Nexo;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.IAP;

namespace Vrelworks.Orchado;

/// <summary>Gives the player what was paid for. Each purchase is saved in one step, with all that belongs to it.</summary>
public partial class StoreManager : AbstractService, IService
{
    private const int StarterPackGold = 2500;

    [ServiceDependency(typeof(IStore))]
    private readonly IStore? _store = null;

    /// <summary>Raised after each grant that has changed something.</summary>
    public event EventHandler? OnStoreUpdate;

    public bool hasRemoveAds
    {
        get => Player.hasRemoveAds;
        set => Change(ref Player.hasRemoveAds, value);
    }

    public bool hasPermanentSeedBoost
    {
        get => Player.hasPermanentSeedBoost;
        set => Change(ref Player.hasPermanentSeedBoost, value);
    }

    /// <summary>1 until a boost is bought, then 2 or 4.</summary>
    public int permanentHarvestBoostMultiplier
    {
        get => Player.permanentHarvestMultiplier;
        set => Change(ref Player.permanentHarvestMultiplier, value);
    }

    public bool hasStarterPack
    {
        get => Player.hasStarterPack;
        set => Change(ref Player.hasStarterPack, value);
    }

    public bool hasBoosterPack
    {
        get => Player.hasBoosterPack;
        set => Change(ref Player.hasBoosterPack, value);
    }

    private static PlayerData Player => PlayerUtils.game.player;

    public void Awake()
    {
    }

    public void Start() => _store!.OnPurchaseProduct += HandleOnPurchaseProduct;

    public void Destroy() => _store!.OnPurchaseProduct -= HandleOnPurchaseProduct;

    /// <summary>
    /// Lets the player pay. A purchase that is begun is remembered: should the program die before its end, or somebody have to approve
    /// first, it is granted whenever the store delivers it. While nothing can be saved, nothing is sold.
    /// </summary>
    /// <param name="confirmCallback">Grants what was bought with <see cref="BuyProduct"/>.</param>
    public void Purchase(string id, Func<Product, bool> confirmCallback, Action<StoreError> failureCallback, Action deferredCallback)
    {
        Player.begunPurchases.Add(id);
        if (SavedGame.SaveToDisk())
        {
            _store!.PurchaseProductWithID(id, confirmCallback, Forget, deferredCallback);
        }
        else
        {
            Forget(StoreError.STORE_ERROR);
        }

        void Forget(StoreError error)
        {
            Player.begunPurchases.Remove(id);
            PlayerUtils.Save();
            failureCallback(error);
        }
    }

    /// <summary>Grants a purchase that the player has made, and counts it.</summary>
    public void BuyProduct(string id)
    {
        Player.begunPurchases.RemoveAll(begun => begun == id);
        AttributionEventUtils.Metrics.NumPurchasesMade++;
        GameServices.GetOffers().NotePurchase();
        TakeNextOrder(id);
        Grant(id);
        PlayerUtils.Save();
        AttributionEventUtils.OnPurchase();
    }

    public void BuyStarterPack()
    {
        PlayerUtils.EarnSoftCurrency(StarterPackGold);
        OnBuyStarterPack();
    }

    public void BuyBoosterPack() => OnBuyBoosterPack();

    /// <summary>Grants what was paid when the program died in the middle of a purchase.</summary>
    public void FinishInterruptedPurchases()
    {
        foreach (var purchase in GameServices.GetPurchaseHandlerService().GetPurchaseItemList() ?? [])
        {
            Take(purchase.ProductId);
        }
    }

    /// <summary>Grants what the store reports as paid, however that came about.</summary>
    public void HandleOnPurchaseProduct(Product product)
    {
        EngineConsole.Log($"On purchase {NameOf(product.id)}");
        Take(product.id);
        if (_store is { isRestoringPurchases: true })
        {
            // The player has asked for it, so there is no approval to tell of.
            GameServices.GetPurchaseHandlerService().Commit(product.id);
        }
    }

    public void RestorePurchases(Product[]? products)
    {
        foreach (var product in products ?? [])
        {
            EngineConsole.Log($"Test log >>>>{product.id}");
            Grant(product.id);
        }
    }

    private static string NameOf(string id) => id switch
    {
        StoreConfig.RemoveAds => "remove ads",
        StoreConfig.PermanentSeedBoost => "permanent seed boost",
        StoreConfig.PermanentHarvestBoost => "permanent harvest boost",
        StoreConfig.PermanentHarvestBoostTier2 => "permanent harvest boost tier2",
        StoreConfig.StarterPack => "starter pack",
        StoreConfig.BoosterPack => "booster pack",
        _ => id,
    };

    private static void Change<T>(ref T field, T value)
    {
        field = value;
        PlayerUtils.Save();
    }

    /// <summary>The paid orders of a product that have not left the list, the oldest first.</summary>
    private static PurchaseInfo[] OrdersOf(string id) =>
        Array.FindAll(GameServices.GetPurchaseHandlerService().GetPurchaseItemList() ?? [], order => order.ProductId == id);

    private static bool IsNew(PurchaseInfo order) => string.IsNullOrEmpty(order.TransactionId) || !Player.takenGifts.Contains(order.TransactionId);

    /// <summary>Brings what comes once for each order. Where none is written down, whoever sells the product answers for it.</summary>
    private void TakeNextOrder(string id)
    {
        var orders = OrdersOf(id);
        if (orders.Length == 0)
        {
            GrantOnce(id);
        }
        else if (Array.Find(orders, IsNew) is { } next)
        {
            GrantOnce(id);
            Player.takenGifts.Add(next.TransactionId ?? "");
        }
    }

    /// <summary>
    /// What the player went to pay for is bought now; everything else was granted already, or is restored. What is used up is never restored,
    /// so each new order of it is bought. A new starter pack that he did not ask back was asked for before his data were deleted, and still
    /// brings its gold.
    /// </summary>
    private void Take(string id)
    {
        var isForgottenPack = id == StoreConfig.StarterPack && !Player.hasStarterPack && _store is not { isRestoringPurchases: true };
        var isBought = _store!.config.GetProductWithID(id) is { isConsumable: true }
            ? Array.Exists(OrdersOf(id), IsNew)
            : isForgottenPack || Player.begunPurchases.Contains(id);
        if (isBought)
        {
            BuyProduct(id);
        }
        else
        {
            Grant(id);
        }
    }
}
