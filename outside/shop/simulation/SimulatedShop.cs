using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Nexo;

namespace Outside.Shop;

/// <summary>The steps of a purchase at which the shop's ledger changes.</summary>
public enum ShopStep
{
    /// <summary>The player has paid, but the program has not been notified.</summary>
    Paid,

    /// <summary>The program has confirmed the purchase, but the ledger has not been updated.</summary>
    Closing,
    Closed,
}

/// <summary>Simulates a shop that takes no money. Purchases are stored in a ledger, so they survive restarts and can be restored.</summary>
/// <param name="catalogue">The products in JSON, or null for the products of the game.</param>
public sealed partial class SimulatedShop(string? catalogue = null) : IShop, IShopCounter
{
    /// <summary>The name under which the shop appears in receipts and product IDs.</summary>
    internal const string Store = "GooglePlay";

    private static readonly TimeSpan FamilyTime = TimeSpan.FromSeconds(90);
    private static readonly TimeSpan Period = TimeSpan.FromDays(30);
    private readonly Dictionary<string, ShopProduct> _products = [];
    private IShopCustomer? _customer;

    /// <summary>Raised at each step of a purchase.</summary>
    public event Action<ShopStep>? Reached;

    public IReadOnlyList<ShopProduct> Products => [.. _products.Values];

    private ShopCatalogue Catalogue => field ??= ReadCatalogue();

    private ShopLedger Ledger => field ??= ShopLedger.Open(Path.Combine(Application.DataFolder, "practice-shop.json"));

    private ShopCatalogue ReadCatalogue()
    {
        var text = catalogue ?? Resources.Text("Data/shop");
        return ShopCatalogue.Read(text ?? throw new FileNotFoundException("The data file 'shop' is missing."));
    }

    public void Open(IReadOnlyList<ShopArticle> wanted, IShopCustomer customer) => MainThread.Post(() =>
    {
        if (Ledger.IsShopClosed)
        {
            customer.OnClosed(ShopClosure.PurchasingUnavailable, "The simulated shop is closed.");
            return;
        }

        foreach (var article in wanted)
        {
            if (Catalogue.Find(article) is { } product)
            {
                _products[article.Id] = product;
            }
            else
            {
                EngineConsole.LogWarning($"'{article.Id}' is not on sale, because the simulated shop does not have it.");
            }
        }

        if (_products.Count == 0)
        {
            customer.OnClosed(ShopClosure.NoProductsAvailable, "The simulated shop has none of the requested products.");
            return;
        }

        _customer = customer;
        customer.OnOpened(this);
        MainThread.Post(() => Tell(static purchase => purchase.State == ShopPurchaseState.Open));
        foreach (var deferred in Ledger.Purchases.FindAll(static purchase => purchase.State == ShopPurchaseState.Deferred))
        {
            AwaitFamily(deferred);
        }
    });

    public void Buy(string productId)
    {
        if (!_products.TryGetValue(productId, out var product))
        {
            throw new ArgumentException($"The simulated shop does not sell '{productId}'.", nameof(productId));
        }

        if (Find(productId) is { } existing)
        {
            var problem = existing.State == ShopPurchaseState.Closed
            ? PurchaseProblem.DuplicateTransaction
            : PurchaseProblem.ExistingPurchasePending;
            MainThread.Post(() => Fail(product, problem));
            return;
        }

        BuyPanel.Open(product, Catalogue.Products[productId].Picture, OffersTrouble, answer => Pay(product, answer));
    }

    public void Confirm(string productId)
    {
        if (Find(productId) is not { State: ShopPurchaseState.Open } purchase)
        {
            return;
        }

        Reached?.Invoke(ShopStep.Closing);
        Close(purchase);
        Reached?.Invoke(ShopStep.Closed);
    }

    public void Restore(Action<bool, string?> answer) => MainThread.Post(() =>
    {
        if (!Reachability.IsOnline)
        {
            answer(false, "The simulated shop cannot be reached without a network connection.");
            return;
        }

        Tell(purchase => purchase.Kind != ShopArticleKind.Consumable && IsOwned(purchase));
        answer(true, null);
    });

    public ShopSubscription? GetSubscription(string productId)
    {
        var purchase = Ledger.Purchases.FindLast(purchase =>
            purchase.ProductId == productId && purchase.Kind == ShopArticleKind.Subscription && purchase.State != ShopPurchaseState.Deferred);
        return purchase == null ? null : new ShopSubscription(productId)
        {
            IsSubscribed = IsOwned(purchase),
            IsExpired = !IsOwned(purchase),
            IsCancelled = purchase.CancelDate != null,
            IsFreeTrial = false,
            IsAutoRenewing = purchase.CancelDate == null,
            IsIntroductoryPrice = false,
            PurchaseDate = purchase.Date,
            ExpireDate = EndOf(purchase),
            CancelDate = purchase.CancelDate ?? default,
            Period = Period,
            Details = JsonSerializer.Serialize(_products[productId]),
        };
    }

    /// <summary>Returns when a subscription ends. It is renewed automatically until it is cancelled, and then ends with its current period.</summary>
    private static DateTime EndOf(ShopPurchase subscription)
    {
        var periods = Math.Floor(((subscription.CancelDate ?? Clock.UtcNow) - subscription.Date) / Period) + 1;
        return subscription.Date + (periods * Period);
    }

    private static bool IsOwned(ShopPurchase purchase) =>
        purchase.State != ShopPurchaseState.Deferred && (purchase.CancelDate == null || EndOf(purchase) > Clock.UtcNow);

    /// <summary>Returns the purchase that prevents the player from buying a product again, because they own it or because it is not complete.</summary>
    private ShopPurchase? Find(string productId) => Ledger.Purchases.Find(purchase =>
        purchase.ProductId == productId && (purchase.State != ShopPurchaseState.Closed || IsOwned(purchase)));

    /// <summary>Processes the player's choice and returns the action to run after the panel has closed.</summary>
    /// <remarks>A purchase is stored in the ledger before the program is notified.</remarks>
    private Action Pay(ShopProduct product, BuyAnswer answer)
    {
        if (answer is BuyAnswer.Cancel or BuyAnswer.Decline)
        {
            return () => Fail(product, answer == BuyAnswer.Cancel ? PurchaseProblem.UserCancelled : PurchaseProblem.PaymentDeclined);
        }

        var purchase = new ShopPurchase
        {
            OrderId = $"PRACTICE.{RandomNumberGenerator.GetString("0123456789", 16)}",
            Token = RandomNumberGenerator.GetHexString(40, lowercase: true),
            ProductId = product.Id,
            Kind = product.Kind,
            Date = Clock.UtcNow,
            State = answer == BuyAnswer.Defer ? ShopPurchaseState.Deferred : ShopPurchaseState.Open,
        };
        Ledger.Purchases.Add(purchase);
        if (!Ledger.Save())
        {
            Ledger.Purchases.Remove(purchase);
            return () => Fail(product, PurchaseProblem.PurchasingUnavailable);
        }

        if (answer == BuyAnswer.Defer)
        {
            return () =>
            {
                _customer!.OnDeferred(product);
                AwaitFamily(purchase);
            };
        }

        Reached?.Invoke(ShopStep.Paid);
        return () => Tell(paid => paid == purchase);
    }

    /// <summary>Approves a deferred purchase after a delay, unless a developer has approved or removed it before.</summary>
    private void AwaitFamily(ShopPurchase deferred) => Tweens.Call((float)FamilyTime.TotalSeconds, () =>
    {
        // When the game ends, pending calls run early. They must not approve a purchase that was made only a moment ago.
        var hasWaited = Clock.UtcNow - deferred.Date > FamilyTime / 2;
        var isPending = deferred.State == ShopPurchaseState.Deferred && Ledger.Purchases.Contains(deferred);
        if (hasWaited && isPending)
        {
            Approve(deferred);
        }
    });

    private void Fail(ShopProduct product, PurchaseProblem problem) =>
        _customer!.OnPurchaseFailed(product, problem, "The simulated shop has not completed the purchase.");

    /// <summary>Reports the matching purchases to the program, as if they had just been paid.</summary>
    private void Tell(Predicate<ShopPurchase> isMeant)
    {
        foreach (var purchase in Ledger.Purchases.FindAll(isMeant))
        {
            if (!_products.TryGetValue(purchase.ProductId, out var product))
            {
                continue;
            }

            var paidProduct = product with { Receipt = ReceiptOf(purchase), TransactionId = purchase.OrderId };
            if (_customer!.OnPurchase(paidProduct) == PurchaseProcessing.Complete)
            {
                Close(purchase);
            }
        }
    }

    private void Close(ShopPurchase purchase)
    {
        purchase.State = ShopPurchaseState.Closed;
        if (purchase.Kind == ShopArticleKind.Consumable)
        {
            Ledger.Purchases.Remove(purchase);
        }

        Ledger.Save();
    }

    /// <summary>Returns a receipt in the format of a phone's store, in which JSON texts are nested in JSON texts.</summary>
    private static string ReceiptOf(ShopPurchase purchase)
    {
        var json = JsonSerializer.Serialize(new { orderId = purchase.OrderId, productId = purchase.ProductId, purchaseToken = purchase.Token });
        var signature = Convert.ToBase64String(SHA256.HashData(Encoding.UTF8.GetBytes(json)));
        var payload = JsonSerializer.Serialize(new { json, signature });
        return JsonSerializer.Serialize(new { Store, TransactionID = purchase.OrderId, Payload = payload });
    }
}
