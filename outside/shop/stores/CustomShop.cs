using System.Text.Json;
using Nexo;

namespace Outside.Shop;

/// <summary>Lets a program use its own <see cref="ICustomStore"/> in the same way as the phone's shop.</summary>
public sealed class CustomShop : IShop, IShopConnection, IStoreCallback, IDisposable
{
    private readonly StoreModule _module;
    private readonly ICustomStore _store;
    private readonly List<CustomStoreProduct> _startedPurchases = [];

    /// <summary>The purchases that have been paid but not confirmed, oldest first. A product can occur several times.</summary>
    private readonly List<(CustomStoreProduct Product, string TransactionId)> _unconfirmedPurchases = [];
    private CustomStoreProduct[] _storeProducts = [];
    private IShopListener? _listener;
    private bool _isOpen;

    public CustomShop(StoreModule module)
    {
        _module = module;
        module.Configure();
        _store = module.Store ?? throw new ArgumentException("The module has not registered a store.", nameof(module));
    }

    public IReadOnlyList<ShopProduct> Products { get; private set; } = [];

    /// <summary>Returns a configuration object of the store. The program must set the object's values before it opens the shop.</summary>
    public T GetConfiguration<T>()
        where T : IStoreConfiguration => _module.GetService<T>();

    public T GetExtension<T>()
        where T : IStoreExtension => _module.GetService<T>();

    public void Open(IReadOnlyList<ShopProductDefinition> definitions, IShopListener listener)
    {
        _listener = listener;
        _isOpen = false;
        _storeProducts =
        [
            .. definitions.Select(definition => new CustomStoreProduct(
                definition.Id, definition.StoreIds.GetValueOrDefault(_module.Name, definition.Id), definition.Kind)),
        ];
        _store.Initialize(this);
        _store.RetrieveProducts(_storeProducts);
    }

    public void Buy(string productId)
    {
        var storeProduct = GetStoreProduct(productId);
        if (Products.All(product => product.Id != productId))
        {
            NotifyListener(listener =>
                listener.OnPurchaseFailed(CreateProduct(storeProduct), PurchaseFailureReason.ProductUnavailable, message: null));
        }
        else if (_startedPurchases.Contains(storeProduct) || _unconfirmedPurchases.Exists(purchase => purchase.Product == storeProduct))
        {
            NotifyListener(listener =>
                listener.OnPurchaseFailed(CreateProduct(storeProduct), PurchaseFailureReason.ExistingPurchasePending, message: null));
        }
        else
        {
            _startedPurchases.Add(storeProduct);
            _store.Purchase(storeProduct, developerPayload: "");
        }
    }

    public void Confirm(string productId)
    {
        var storeProduct = GetStoreProduct(productId);
        var index = _unconfirmedPurchases.FindIndex(purchase => purchase.Product == storeProduct);
        if (index < 0)
        {
            return;
        }

        var transactionId = _unconfirmedPurchases[index].TransactionId;
        _unconfirmedPurchases.RemoveAt(index);
        _store.FinishTransaction(storeProduct, transactionId);
    }

    public void Restore(Action<bool, string?> onFinished) =>
        MainThread.Post(() => onFinished(false, $"The store '{_module.Name}' cannot restore purchases."));

    public ShopSubscription? GetSubscription(string productId) => null;

    /// <summary>Closes the shop and disposes its store. Results that have not been reported to the program yet are discarded.</summary>
    public void Dispose()
    {
        _listener = null;
        (_store as IDisposable)?.Dispose();
    }

    void IStoreCallback.OnSetupFailed(ShopUnavailableReason reason, string? message) => ReportUnavailable(reason, message);

    void IStoreCallback.OnProductsRetrieved(IReadOnlyList<StoreOffer> offers)
    {
        Products = [.. _storeProducts.Select(storeProduct => CreateProduct(storeProduct, offers)).OfType<ShopProduct>()];
        if (Products.Count == 0)
        {
            ReportUnavailable(ShopUnavailableReason.NoProductsAvailable, $"The store '{_module.Name}' has none of the requested products.");
        }
        else if (!_isOpen)
        {
            _isOpen = true;
            NotifyListener(listener => listener.OnOpened(this));
        }
    }

    void IStoreCallback.OnPurchaseSucceeded(string? storeId, string receipt, string transactionId)
    {
        if (_storeProducts.FirstOrDefault(storeProduct => storeProduct.StoreId == storeId) is not { } storeProduct)
        {
            // The purchase stays paid. The store reports it again when the program sells the product.
            EngineConsole.LogWarning($"The store '{_module.Name}' reports a purchase of '{storeId}', which the program does not sell.");
            return;
        }

        _startedPurchases.Remove(storeProduct);

        // A store may report the same purchase several times.
        if (!_unconfirmedPurchases.Contains((storeProduct, transactionId)))
        {
            _unconfirmedPurchases.Add((storeProduct, transactionId));
        }

        var fullReceipt = JsonSerializer.Serialize(new { Store = _module.Name, TransactionID = transactionId, Payload = receipt });
        NotifyListener(listener =>
        {
            var paidProduct = CreateProduct(storeProduct) with { Receipt = fullReceipt, TransactionId = transactionId };
            if (listener.OnPurchase(paidProduct) == PurchaseProcessingResult.Complete)
            {
                Confirm(storeProduct.Id);
            }
        });
    }

    void IStoreCallback.OnPurchaseFailed(string? storeId, PurchaseFailureReason reason, string? message)
    {
        // If the store does not name the product, the message refers to the oldest purchase in progress.
        var storeProduct = _storeProducts.FirstOrDefault(storeProduct => storeProduct.StoreId == storeId)
            ?? _startedPurchases.FirstOrDefault();
        if (storeProduct != null && _startedPurchases.Remove(storeProduct))
        {
            NotifyListener(listener => listener.OnPurchaseFailed(CreateProduct(storeProduct), reason, message));
        }
    }

    private static ShopProduct? CreateProduct(CustomStoreProduct storeProduct, IReadOnlyList<StoreOffer> offers)
    {
        var offer = offers.FirstOrDefault(offer => offer.StoreId == storeProduct.StoreId);
        return offer == null ? null : new ShopProduct(
            storeProduct.Id,
            storeProduct.StoreId,
            storeProduct.Kind,
            offer.PriceText,
            offer.Title,
            offer.Description,
            offer.Currency,
            offer.Price);
    }

    /// <summary>
    /// Returns a product with the price and texts that the store has sent. If the store does not sell the product, the price is 0 and the
    /// texts are empty.
    /// </summary>
    private ShopProduct CreateProduct(CustomStoreProduct storeProduct) =>
        Products.FirstOrDefault(product => product.Id == storeProduct.Id)
        ?? new ShopProduct(storeProduct.Id, storeProduct.StoreId, storeProduct.Kind, "", "", "", "", 0) { IsAvailable = false };

    private CustomStoreProduct GetStoreProduct(string productId) =>
        _storeProducts.FirstOrDefault(storeProduct => storeProduct.Id == productId)
        ?? throw new ArgumentException($"The store '{_module.Name}' does not sell '{productId}'.", nameof(productId));

    private void ReportUnavailable(ShopUnavailableReason reason, string? message)
    {
        var listener = _listener;
        if (!_isOpen && listener != null)
        {
            _listener = null;
            MainThread.Post(() => listener.OnUnavailable(reason, message));
        }
    }

    /// <summary>
    /// Calls the program's listener in a later frame, so that the listener never runs inside the program's own call to the shop.
    /// </summary>
    private void NotifyListener(Action<IShopListener> notify) => MainThread.Post(() =>
    {
        if (_listener != null)
        {
            notify(_listener);
        }
    });
}
