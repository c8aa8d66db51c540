using Nexo;
using Outside;
using Outside.Shop;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.IAP;

public class StoreService : AbstractService, IStoreService
{
    private readonly IShop _shop = Surroundings.Shop;

    public event Action<IReadOnlyList<ShopOffer>?>? OnInitialized;

    public event Action<string>? OnPurchaseComplete;

    public event Action<string, StoreError>? OnPurchaseFailed;

    public event Action<string>? OnPurchaseDeferred;

    public event Action<bool>? OnRestored;

    public bool IsInitialized { get; private set; }

    public void Awake() => _shop.Delivered += Complete;

    public void Start()
    {
    }

    public void Destroy() => _shop.Delivered -= Complete;

    public void Initialize(IReadOnlyList<string> productIds) => _shop.Open(productIds, offers =>
    {
        IsInitialized = offers != null;
        OnInitialized?.Invoke(offers);
    });

    public void Purchase(string productId) => _shop.Buy(productId, answer =>
    {
        switch (answer)
        {
            case ShopAnswer.Bought:
                Complete(productId);
                break;
            case ShopAnswer.Waiting:
                OnPurchaseDeferred?.Invoke(productId);
                break;
            default:
                OnPurchaseFailed?.Invoke(productId, ErrorOf(answer));
                break;
        }
    });

    public void RestorePurchases() => _shop.Restore(hasWorked => OnRestored?.Invoke(hasWorked));

    private static StoreError ErrorOf(ShopAnswer answer) => answer switch
    {
        ShopAnswer.Cancelled => StoreError.PURCHASE_CANCELLED,
        ShopAnswer.AlreadyOwned => StoreError.ALREADY_OWNED,
        _ => StoreError.STORE_ERROR,
    };

    /// <summary>The shop forgets what is confirmed, so first the disk must have all that the listeners stored.</summary>
    private void Complete(string productId)
    {
        OnPurchaseComplete?.Invoke(productId);
        if (Preferences.Save())
        {
            _shop.Confirm(productId);
        }
    }
}
