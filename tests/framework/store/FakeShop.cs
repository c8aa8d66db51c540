using System.Text.Json;
using Nexo;
using Outside.Shop;

namespace Framework.Tests.Store;

/// <summary>
/// A shop that completes purchases immediately, unless a test replaces this behaviour. It reports unconfirmed purchases each time it opens.
/// </summary>
internal sealed class FakeShop(List<string> steps) : IShop, IOpenShop
{
    private IReadOnlyList<ShopArticle> _articles = [];
    private IShopListener? _listener;
    private int _transactionNumber;

    /// <summary>The IDs of products that are paid but not confirmed.</summary>
    public List<string> UnconfirmedProducts { get; } = [];

    public List<string> OwnedProducts { get; } = [];

    /// <summary>Whether receipts contain an order ID.</summary>
    public bool HasOrderIds { get; set; } = true;

    public decimal Price { get; set; } = 4.99m;

    public ShopSubscription? Subscription { get; set; }

    /// <summary>Called when the game opens the shop. Invoke the argument once the shop is open.</summary>
    public Action<Action> HandleOpening { get; set; } = MainThread.Post;

    /// <summary>Called with the product ID of each purchase. If null, the purchase is paid and reported.</summary>
    public Action<string>? HandlePurchase { get; set; }

    public Action HandleConfirmation { get; set; } = static () => { };

    public IReadOnlyList<ShopProduct> Products =>
        [.. _articles.Where(static article => article.Id != "not there").Select(article => GetProduct(article.Id))];

    public void Open(IReadOnlyList<ShopArticle> wanted, IShopListener customer)
    {
        _articles = wanted;
        _listener = customer;
        HandleOpening(() =>
        {
            customer.OnOpened(this);
            MainThread.Post(() => Array.ForEach([.. UnconfirmedProducts], ReportLatestPurchase));
        });
    }

    public void ReportUnavailable(string? message) => _listener!.OnUnavailable(ShopUnavailableReason.PurchasingUnavailable, message);

    public void Buy(string productId)
    {
        steps.Add($"bought {productId}");
        if (HandlePurchase != null)
        {
            HandlePurchase(productId);
            return;
        }

        UnconfirmedProducts.Add(productId);
        MainThread.Post(() => ReportNewPurchase(productId));
    }

    public void Confirm(string productId)
    {
        HandleConfirmation();
        steps.Add($"confirmed {productId}");
        UnconfirmedProducts.Remove(productId);
    }

    public void Restore(Action<bool, string?> answer) => MainThread.Post(() =>
    {
        OwnedProducts.ForEach(ReportLatestPurchase);
        answer(true, null);
    });

    public ShopSubscription? GetSubscription(string productId) => Subscription;

    public void ReportDeferral(string productId) => _listener!.OnDeferred(GetProduct(productId));

    public void ReportFailure(string productId, PurchaseFailureReason problem) =>
        _listener!.OnPurchaseFailed(GetProduct(productId), problem, message: null);

    /// <summary>Reports a new purchase with a new transaction ID.</summary>
    public void ReportNewPurchase(string productId)
    {
        _transactionNumber++;
        ReportLatestPurchase(productId);
    }

    /// <summary>Reports the latest purchase again, with the same transaction ID.</summary>
    public void ReportLatestPurchase(string productId)
    {
        var transaction = $"{productId} {_transactionNumber}";
        var json = JsonSerializer.Serialize(new { orderId = HasOrderIds ? $"order of {transaction}" : "", purchaseToken = "the token" });
        var payload = JsonSerializer.Serialize(new { json, signature = "the signature" });
        var receipt = JsonSerializer.Serialize(new { Store = "here", TransactionID = transaction, Payload = payload });
        _listener!.OnPurchase(GetProduct(productId) with { Receipt = receipt, TransactionId = transaction });
    }

    private ShopProduct GetProduct(string id)
    {
        var kind = _articles.First(article => article.Id == id).Kind;
        return new ShopProduct(id, id, kind, "$ 4.99", $"The {id}", "All new", "USD", Price);
    }
}
