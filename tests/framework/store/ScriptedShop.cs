/*
 * Simulates a shop whose reactions a test can replace through the When... properties, while Buy
 * and Confirm log to the shared list of steps. Open must come first, because it stores the
 * articles and the listener that the reporting methods use. By default, opening, payment reports
 * and restoring are posted to the main thread, so they arrive after the call that caused them.
 * Paid holds a product from its purchase until Confirm removes it.
 */
using System.Text.Json;
using Nexo;
using Outside.Shop;

namespace Framework.Tests.Store;

/// <summary>Sells at once, unless the test says otherwise, and tells what is not confirmed at each opening.</summary>
internal sealed class ScriptedShop(List<string> steps) : IShop, IOpenShop
{
    private IReadOnlyList<ShopArticle> _sold = [];
    private IShopListener? _customer;
    /// <summary>
    /// Shared by all products and raised only by TellNext: TellNext("barn") reports "barn 1",
    /// Tell("barn") repeats it, and TellNext("seeds") then reports "seeds 2".
    /// </summary>
    private int _number;

    /// <summary>What was paid and not confirmed.</summary>
    public List<string> Paid { get; } = [];

    public List<string> Owned { get; } = [];

    /// <summary>Whether the receipts name an order.</summary>
    public bool HasOrders { get; set; } = true;

    public decimal Price { get; set; } = 4.99m;

    public ShopSubscription? Subscription { get; set; }

    /// <summary>Opens the shop, or does what the test wants instead.</summary>
    public Action<Action> WhenOpened { get; set; } = MainThread.Post;

    /// <summary>What becomes of a purchase; it is paid and told when left out.</summary>
    public Action<string>? WhenBought { get; set; }

    public Action WhenConfirmed { get; set; } = static () => { };

    public IReadOnlyList<ShopProduct> Products => [.. _sold.Where(static article => article.Id != "not there").Select(article => ProductOf(article.Id))];

    public void Open(IReadOnlyList<ShopArticle> wanted, IShopListener customer)
    {
        (_sold, _customer) = (wanted, customer);
        // The listener is already set, so WhenOpened may report purchases or close the shop
        // without ever invoking its argument.
        WhenOpened(() =>
        {
            customer.OnOpened(this);
            // Tell runs over a copy, since a listener that confirms at once removes entries from
            // Paid.
            MainThread.Post(() => Array.ForEach([.. Paid], Tell));
        });
    }

    public void Close(string? message) => _customer!.OnUnavailable(ShopUnavailableReason.PurchasingUnavailable, message);

    public void Buy(string productId)
    {
        steps.Add($"pays {productId}");
        if (WhenBought != null)
        {
            // A replacement must fill Paid and report the purchase itself if the test needs that.
            WhenBought(productId);
            return;
        }

        Paid.Add(productId);
        MainThread.Post(() => TellNext(productId));
    }

    public void Confirm(string productId)
    {
        // An exception here leaves the product in Paid, so the next opening reports it again.
        WhenConfirmed();
        steps.Add($"closed {productId}");
        Paid.Remove(productId);
    }

    public void Restore(Action<bool, string?> answer) => MainThread.Post(() =>
    {
        Owned.ForEach(Tell);
        answer(true, null);
    });

    public ShopSubscription? GetSubscription(string productId) => Subscription;

    public void Defer(string productId) => _customer!.OnDeferred(ProductOf(productId));

    public void Fail(string productId, PurchaseFailureReason problem) => _customer!.OnPurchaseFailed(ProductOf(productId), problem, null);

    /// <summary>Tells of a new purchase.</summary>
    public void TellNext(string productId)
    {
        _number++;
        Tell(productId);
    }

    /// <summary>Tells of the latest purchase once more.</summary>
    public void Tell(string productId)
    {
        var transaction = $"{productId} {_number}";
        // Each level is serialized into a string inside the next, so a reader must parse three
        // times to reach orderId.
        var json = JsonSerializer.Serialize(new { orderId = HasOrders ? $"order of {transaction}" : "", purchaseToken = "the token" });
        var payload = JsonSerializer.Serialize(new { json, signature = "the signature" });
        var receipt = JsonSerializer.Serialize(new { Store = "here", TransactionID = transaction, Payload = payload });
        _customer!.OnPurchase(ProductOf(productId) with { Receipt = receipt, TransactionId = transaction });
    }

    private ShopProduct ProductOf(string id)
    {
        // First throws for an article that was not passed to Open.
        var kind = _sold.First(article => article.Id == id).Kind;
        return new ShopProduct(id, id, kind, "$ 4.99", $"The {id}", "All new", "USD", Price);
    }
}
