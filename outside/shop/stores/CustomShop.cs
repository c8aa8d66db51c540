using System.Text.Json;
using Nexo;

namespace Outside.Shop;

/// <summary>A shop for a store that the program provides itself. It has the same interface as the phone's shop.</summary>
public sealed class CustomShop : IShop, IShopCounter, IStoreCallback, IDisposable
{
    private readonly StoreModule _module;
    private readonly ICustomStore _store;
    private readonly List<StoreArticle> _underWay = [];

    /// <summary>The purchases that have been paid but not confirmed, oldest first. An article can occur several times.</summary>
    private readonly List<(StoreArticle Article, string TransactionId)> _paid = [];
    private StoreArticle[] _articles = [];
    private IShopCustomer? _customer;
    private bool _isOpen;

    public CustomShop(StoreModule module)
    {
        _module = module;
        module.Configure();
        _store = module.Store ?? throw new ArgumentException("The module has not registered a store.", nameof(module));
    }

    public IReadOnlyList<ShopProduct> Products { get; private set; } = [];

    /// <summary>Returns a configuration object of the store. It must be set up before the shop is opened.</summary>
    public T GetConfiguration<T>()
        where T : IStoreConfiguration => _module.Find<T>();

    public T GetExtension<T>()
        where T : IStoreExtension => _module.Find<T>();

    public void Open(IReadOnlyList<ShopArticle> wanted, IShopCustomer customer)
    {
        _customer = customer;
        _isOpen = false;
        _articles =
        [
            .. wanted.Select(article => new StoreArticle(
                article.Id, article.StoreIds.GetValueOrDefault(_module.Name, article.Id), article.Kind)),
        ];
        _store.Initialize(this);
        _store.RetrieveProducts(_articles);
    }

    public void Buy(string productId)
    {
        var article = Find(productId);
        if (Products.All(product => product.Id != productId))
        {
            Tell(customer => customer.OnPurchaseFailed(Describe(article), PurchaseProblem.ProductUnavailable, null));
        }
        else if (_underWay.Contains(article) || _paid.Exists(paid => paid.Article == article))
        {
            Tell(customer => customer.OnPurchaseFailed(Describe(article), PurchaseProblem.ExistingPurchasePending, null));
        }
        else
        {
            _underWay.Add(article);
            _store.Purchase(article, "");
        }
    }

    public void Confirm(string productId)
    {
        var article = Find(productId);
        var index = _paid.FindIndex(paid => paid.Article == article);
        if (index < 0)
        {
            return;
        }

        var transactionId = _paid[index].TransactionId;
        _paid.RemoveAt(index);
        _store.FinishTransaction(article, transactionId);
    }

    public void Restore(Action<bool, string?> answer) =>
        MainThread.Post(() => answer(false, $"The store '{_module.Name}' cannot restore purchases."));

    public ShopSubscription? GetSubscription(string productId) => null;

    /// <summary>Closes the shop and its store.</summary>
    public void Dispose()
    {
        _customer = null;
        (_store as IDisposable)?.Dispose();
    }

    void IStoreCallback.OnSetupFailed(ShopClosure reason, string? message) => Close(reason, message);

    void IStoreCallback.OnProductsRetrieved(IReadOnlyList<StoreOffer> offers)
    {
        Products = [.. _articles.Select(article => Describe(article, offers)).OfType<ShopProduct>()];
        if (Products.Count == 0)
        {
            Close(ShopClosure.NoProductsAvailable, $"The store '{_module.Name}' has none of the requested products.");
        }
        else if (!_isOpen)
        {
            _isOpen = true;
            Tell(customer => customer.OnOpened(this));
        }
    }

    void IStoreCallback.OnPurchaseSucceeded(string? storeId, string receipt, string transactionId)
    {
        if (_articles.FirstOrDefault(article => article.StoreId == storeId) is not { } article)
        {
            // The purchase stays paid. The store reports it again when the program sells the article.
            EngineConsole.LogWarning($"The store '{_module.Name}' reports a purchase of '{storeId}', which the program does not sell.");
            return;
        }

        _underWay.Remove(article);
        if (!_paid.Contains((article, transactionId)))
        {
            _paid.Add((article, transactionId));
        }

        var fullReceipt = JsonSerializer.Serialize(new { Store = _module.Name, TransactionID = transactionId, Payload = receipt });
        Tell(customer =>
        {
            var paidProduct = Describe(article) with { Receipt = fullReceipt, TransactionId = transactionId };
            if (customer.OnPurchase(paidProduct) == PurchaseProcessing.Complete)
            {
                Confirm(article.Id);
            }
        });
    }

    void IStoreCallback.OnPurchaseFailed(string? storeId, PurchaseProblem reason, string? message)
    {
        // If the store does not name the article, the message refers to the oldest purchase in progress.
        var article = _articles.FirstOrDefault(article => article.StoreId == storeId) ?? _underWay.FirstOrDefault();
        if (article != null && _underWay.Remove(article))
        {
            Tell(customer => customer.OnPurchaseFailed(Describe(article), reason, message));
        }
    }

    private static ShopProduct? Describe(StoreArticle article, IReadOnlyList<StoreOffer> offers)
    {
        var offer = offers.FirstOrDefault(offer => offer.StoreId == article.StoreId);
        return offer == null ? null : new ShopProduct(
            article.Id, article.StoreId, article.Kind, offer.PriceText, offer.Title, offer.Description, offer.Currency, offer.Price);
    }

    /// <summary>Returns the product as it is sold, or with only its IDs if it is no longer sold.</summary>
    private ShopProduct Describe(StoreArticle article) =>
        Products.FirstOrDefault(product => product.Id == article.Id)
        ?? new ShopProduct(article.Id, article.StoreId, article.Kind, "", "", "", "", 0) { IsAvailable = false };

    private StoreArticle Find(string productId) => _articles.FirstOrDefault(article => article.Id == productId)
        ?? throw new ArgumentException($"The store '{_module.Name}' does not sell '{productId}'.", nameof(productId));

    private void Close(ShopClosure reason, string? message)
    {
        var customer = _customer;
        if (!_isOpen && customer != null)
        {
            _customer = null;
            MainThread.Post(() => customer.OnClosed(reason, message));
        }
    }

    /// <summary>Calls the program in a later frame, so never inside one of its own calls.</summary>
    private void Tell(Action<IShopCustomer> tell) => MainThread.Post(() =>
    {
        if (_customer != null)
        {
            tell(_customer);
        }
    });
}
