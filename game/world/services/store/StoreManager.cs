using Nexo;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.IAP;

namespace Vrelworks.Orchado;

/// <summary>Sells products for real money, and grants them. A purchase and all of its benefits are saved in one step.</summary>
public partial class StoreManager : AbstractService, IService
{
    private const int StarterPackGold = 2500;

    [ServiceDependency(typeof(IStore))]
    private readonly IStore? _store = null;

    /// <summary>Raised after the player has received a new benefit from a purchase.</summary>
    public event EventHandler? OnStoreUpdate;

    public bool hasRemoveAds
    {
        get => Player.hasRemoveAds;
        set => SetAndSave(ref Player.hasRemoveAds, value);
    }

    public bool hasPermanentSeedBoost
    {
        get => Player.hasPermanentSeedBoost;
        set => SetAndSave(ref Player.hasPermanentSeedBoost, value);
    }

    /// <summary>The permanent harvest multiplier: 1 without a boost, otherwise 2 or 4.</summary>
    public int permanentHarvestBoostMultiplier
    {
        get => Player.permanentHarvestMultiplier;
        set => SetAndSave(ref Player.permanentHarvestMultiplier, value);
    }

    public bool hasStarterPack
    {
        get => Player.hasStarterPack;
        set => SetAndSave(ref Player.hasStarterPack, value);
    }

    public bool hasBoosterPack
    {
        get => Player.hasBoosterPack;
        set => SetAndSave(ref Player.hasBoosterPack, value);
    }

    private static PlayerData Player => PlayerUtils.game.player;

    public void Awake()
    {
    }

    public void Start() => _store!.OnPurchaseProduct += HandleOnPurchaseProduct;

    public void Destroy() => _store!.OnPurchaseProduct -= HandleOnPurchaseProduct;

    /// <summary>Starts the purchase of a product.</summary>
    /// <remarks>
    /// The started purchase is saved first. If the program is closed or the purchase needs approval, the product is therefore still granted
    /// when the store delivers it later. If the game cannot be saved, the purchase fails.
    /// </remarks>
    /// <param name="confirmCallback">
    /// Called after the payment. Must grant the product with <see cref="BuyProduct"/>, and return whether this succeeded.
    /// </param>
    /// <param name="deferredCallback">Called if the purchase needs the approval of another person.</param>
    public void Purchase(string id, Func<Product, bool> confirmCallback, Action<StoreError> failureCallback, Action deferredCallback)
    {
        Player.begunPurchases.Add(id);
        if (SavedGame.SaveToDisk())
        {
            _store!.PurchaseProductWithID(id, confirmCallback, CancelPurchase, deferredCallback);
        }
        else
        {
            CancelPurchase(StoreError.STORE_ERROR);
        }

        void CancelPurchase(StoreError error)
        {
            Player.begunPurchases.Remove(id);
            PlayerUtils.Save();
            failureCallback(error);
        }
    }

    /// <summary>Grants a product that the player has paid for, and counts the purchase.</summary>
    public void BuyProduct(string id)
    {
        Player.begunPurchases.RemoveAll(startedId => startedId == id);
        AttributionEventUtils.Metrics.NumPurchasesMade++;
        GameServices.GetOffers().DelayNewOffers();
        GrantConsumablesOfNextPurchase(id);
        GrantPermanentBenefits(id);
        PlayerUtils.Save();
        AttributionEventUtils.OnPurchase();
    }

    public void BuyStarterPack()
    {
        PlayerUtils.EarnSoftCurrency(StarterPackGold);
        OnBuyStarterPack();
    }

    public void BuyBoosterPack() => OnBuyBoosterPack();

    /// <summary>
    /// Grants products that the player has paid for but not received, because the program was closed during the purchase.
    /// </summary>
    public void FinishInterruptedPurchases()
    {
        foreach (var purchase in GameServices.GetPurchaseHandlerService().GetPurchaseItemList() ?? [])
        {
            GrantPaidProduct(purchase.ProductId);
        }
    }

    /// <summary>
    /// Called for each completed purchase, including purchases that were approved later or are being restored. Grants the product if that
    /// has not happened yet.
    /// </summary>
    public void HandleOnPurchaseProduct(Product product)
    {
        EngineConsole.Log($"On purchase {GetDisplayName(product.id)}");
        GrantPaidProduct(product.id);
        if (_store is { isRestoringPurchases: true })
        {
            // The player has requested the restored products, so no message about an approval is needed.
            GameServices.GetPurchaseHandlerService().Commit(product.id);
        }
    }

    public void RestorePurchases(Product[]? products)
    {
        foreach (var product in products ?? [])
        {
            EngineConsole.Log($"Test log >>>>{product.id}");
            GrantPermanentBenefits(product.id);
        }
    }

    private static string GetDisplayName(string id) => id switch
    {
        StoreConfig.RemoveAds => "remove ads",
        StoreConfig.PermanentSeedBoost => "permanent seed boost",
        StoreConfig.PermanentHarvestBoost => "permanent harvest boost",
        StoreConfig.PermanentHarvestBoostTier2 => "permanent harvest boost tier2",
        StoreConfig.StarterPack => "starter pack",
        StoreConfig.BoosterPack => "booster pack",
        _ => id,
    };

    private static void SetAndSave<T>(ref T field, T value)
    {
        field = value;
        PlayerUtils.Save();
    }

    /// <summary>Returns the stored purchases of a product that the player has paid for, oldest first.</summary>
    private static PurchaseInfo[] GetPaidPurchases(string id) =>
        Array.FindAll(GameServices.GetPurchaseHandlerService().GetPurchaseItemList() ?? [], purchase => purchase.ProductId == id);

    private static bool IsNotGranted(PurchaseInfo purchase) =>
        string.IsNullOrEmpty(purchase.TransactionId) || !Player.takenGifts.Contains(purchase.TransactionId);

    /// <summary>
    /// Grants the consumable benefits of a product, such as gold, for the oldest paid purchase that has not been granted yet.
    /// </summary>
    /// <remarks>If the store lists no purchases, the caller must ensure that the benefits are granted only once.</remarks>
    private void GrantConsumablesOfNextPurchase(string id)
    {
        var purchases = GetPaidPurchases(id);
        if (purchases.Length == 0)
        {
            GrantConsumables(id);
            return;
        }

        var nextPurchase = Array.Find(purchases, IsNotGranted);
        if (nextPurchase != null)
        {
            GrantConsumables(id);

            // Despite its name, this list also contains the purchases that have been granted.
            Player.takenGifts.Add(nextPurchase.TransactionId ?? "");
        }
    }

    /// <summary>
    /// Grants a product that the player has paid for. A new purchase includes all benefits, an earlier or restored purchase only the
    /// permanent ones.
    /// </summary>
    private void GrantPaidProduct(string id)
    {
        if (IsNewPurchase(id))
        {
            BuyProduct(id);
        }
        else
        {
            GrantPermanentBenefits(id);
        }
    }

    private bool IsNewPurchase(string id)
    {
        // Consumable products are never restored, so every purchase that was not granted yet is new.
        var isConsumable = _store!.config.GetProductWithID(id) is { isConsumable: true };
        if (isConsumable)
        {
            return Array.Exists(GetPaidPurchases(id), IsNotGranted);
        }

        if (Player.begunPurchases.Contains(id))
        {
            return true;
        }

        // If the player neither has the starter pack nor is restoring it, they ordered it before their data was deleted. They still get its
        // gold.
        return id == StoreConfig.StarterPack && !Player.hasStarterPack && !_store.isRestoringPurchases;
    }
}
