using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Nexo;

namespace Outside.Shop;

/// <summary>The moments of a purchase at which the shop's books change.</summary>
public enum ShopStep
{
    /// <summary>The player has paid, and the program does not know it yet.</summary>
    Paid,

    /// <summary>The program has confirmed the purchase, and the books do not say so yet.</summary>
    Closing,
    Closed,
}

/// <summary>A shop that takes no money. It keeps its books like a real one, so that everything can be bought, lost and restored.</summary>
/// <param name="catalogue">What it sells, in JSON; that of the game when left out.</param>
public sealed partial class SimulatedShop(string? catalogue = null) : IShop, IShopCounter
{
    /// <summary>As which store it presents itself.</summary>
    internal const string Store = "GooglePlay";

    private static readonly TimeSpan FamilyTime = TimeSpan.FromSeconds(90);
    private static readonly TimeSpan Period = TimeSpan.FromDays(30);
    private readonly Dictionary<string, ShopProduct> _products = [];
    private IShopCustomer? _customer;

    /// <summary>Hears how far a purchase has come.</summary>
    public event Action<ShopStep>? Reached;

    public IReadOnlyList<ShopProduct> Products => [.. _products.Values];

    private ShopCatalogue Catalogue => field ??= ShopCatalogue.Read(catalogue ?? Resources.ReadText("Data/shop") ?? throw new FileNotFoundException("The data file 'shop' is missing."));

    private ShopLedger Ledger => field ??= ShopLedger.Open(Path.Combine(Application.DataFolder, "practice-shop.json"));

    public void Open(IReadOnlyList<ShopArticle> wanted, IShopCustomer customer) => MainThread.Post(() =>
    {
        if (Ledger.IsShopClosed)
        {
            customer.OnClosed(ShopClosure.PurchasingUnavailable, "The practice shop is closed.");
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
                EngineConsole.LogWarning($"The practice shop does not have '{article.Id}', so it is not on sale.");
            }
        }

        if (_products.Count == 0)
        {
            customer.OnClosed(ShopClosure.NoProductsAvailable, "The practice shop has nothing of what is wanted.");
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
            throw new ArgumentException($"The practice shop does not sell '{productId}'.", nameof(productId));
        }

        if (Find(productId) is { } present)
        {
            var problem = present.State == ShopPurchaseState.Closed ? PurchaseProblem.DuplicateTransaction : PurchaseProblem.ExistingPurchasePending;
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
            answer(false, "The practice shop cannot be reached without a network.");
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

    /// <summary>A subscription renews itself until it is cancelled, and then runs out.</summary>
    private static DateTime EndOf(ShopPurchase subscription)
    {
        var periods = Math.Floor(((subscription.CancelDate ?? Clock.UtcNow) - subscription.Date) / Period) + 1;
        return subscription.Date + (periods * Period);
    }

    private static bool IsOwned(ShopPurchase purchase) =>
        purchase.State != ShopPurchaseState.Deferred && (purchase.CancelDate == null || EndOf(purchase) > Clock.UtcNow);

    /// <summary>What keeps the player from buying a thing again: it is his, or is just becoming so.</summary>
    private ShopPurchase? Find(string productId) => Ledger.Purchases.Find(purchase =>
        purchase.ProductId == productId && (purchase.State != ShopPurchaseState.Closed || IsOwned(purchase)));

    /// <summary>The books say that it is paid before anybody hears of it.</summary>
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

    /// <summary>The practice family thinks about it for a while and then says yes, unless somebody has answered for it.</summary>
    private void AwaitFamily(ShopPurchase deferred) => Tweens.CallAfter((float)FamilyTime.TotalSeconds, () =>
    {
        // A game that ends brings this forward.
        if (deferred.State == ShopPurchaseState.Deferred && Clock.UtcNow - deferred.Date > FamilyTime / 2 && Ledger.Purchases.Contains(deferred))
        {
            Approve(deferred);
        }
    });

    private void Fail(ShopProduct product, PurchaseProblem problem) => _customer!.OnPurchaseFailed(product, problem, "The practice shop says so.");

    /// <summary>Tells the program of purchases, each as if it were paid now.</summary>
    private void Tell(Predicate<ShopPurchase> isMeant)
    {
        foreach (var purchase in Ledger.Purchases.FindAll(isMeant))
        {
            if (_products.TryGetValue(purchase.ProductId, out var product)
                && _customer!.OnPurchase(product with { Receipt = ReceiptOf(purchase), TransactionId = purchase.OrderId }) == PurchaseProcessing.Complete)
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

    /// <summary>A text in a text in a text, as the store of a phone gives it.</summary>
    private static string ReceiptOf(ShopPurchase purchase)
    {
        var json = JsonSerializer.Serialize(new { orderId = purchase.OrderId, productId = purchase.ProductId, purchaseToken = purchase.Token });
        var signature = Convert.ToBase64String(SHA256.HashData(Encoding.UTF8.GetBytes(json)));
        return JsonSerializer.Serialize(new { Store, TransactionID = purchase.OrderId, Payload = JsonSerializer.Serialize(new { json, signature }) });
    }
}
