using System.Text.Json;
using Nexo;
using Outside.Shop;

namespace Framework.Tests.Store;

/// <summary>
/// A shop that completes purchases immediately, unless a test replaces this behaviour. It reports unconfirmed purchases each time it opens.
/// </summary>
internal sealed class FakeShop(List<string> steps) : IShop, IShopConnection
{
    /// <summary>The ID of a product that the game requests, but the shop does not sell.</summary>
    public const string UnavailableProduct = "not there";

    private IReadOnlyList<ShopProductDefinition> _definitions = [];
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

    /// <summary>Called when the game confirms a purchase. An exception prevents the confirmation.</summary>
    public Action HandleConfirmation { get; set; } = static () => { };

    public IReadOnlyList<ShopProduct> Products =>
        [.. _definitions.Where(static definition => definition.Id != UnavailableProduct).Select(definition => GetProduct(definition.Id))];

    public void Open(IReadOnlyList<ShopProductDefinition> definitions, IShopListener listener)
    {
        _definitions = definitions;
        _listener = listener;
        HandleOpening(() =>
        {
            listener.OnOpened(this);

            // Copy the list, because the game may confirm the purchases immediately.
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

    public void Restore(Action<bool, string?> onFinished) => MainThread.Post(() =>
    {
        OwnedProducts.ForEach(ReportLatestPurchase);
        onFinished(true, null);
    });

    public ShopSubscription? GetSubscription(string productId) => Subscription;

    public void ReportDeferral(string productId) => _listener!.OnDeferred(GetProduct(productId));

    public void ReportFailure(string productId, PurchaseFailureReason reason) =>
        _listener!.OnPurchaseFailed(GetProduct(productId), reason, message: null);

    /// <summary>Reports a new purchase with a new transaction ID.</summary>
    public void ReportNewPurchase(string productId)
    {
        _transactionNumber++;
        ReportLatestPurchase(productId);
    }

    /// <summary>Reports the latest purchase again, with the same transaction ID.</summary>
    public void ReportLatestPurchase(string productId)
    {
        // A receipt contains a payload, which in turn contains the signed order. All of them are JSON texts.
        var transactionId = $"{productId} {_transactionNumber}";
        var orderId = HasOrderIds ? $"order of {transactionId}" : "";
        var order = JsonSerializer.Serialize(new { orderId, purchaseToken = "the token" });
        var payload = JsonSerializer.Serialize(new { json = order, signature = "the signature" });
        var receipt = JsonSerializer.Serialize(new { Store = "here", TransactionID = transactionId, Payload = payload });
        _listener!.OnPurchase(GetProduct(productId) with { Receipt = receipt, TransactionId = transactionId });
    }

    private ShopProduct GetProduct(string id)
    {
        var kind = _definitions.First(definition => definition.Id == id).Kind;
        return new ShopProduct(id, id, kind, "$ 4.99", $"The {id}", "All new", "USD", Price);
    }
}
