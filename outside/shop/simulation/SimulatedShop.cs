using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Nexo;

namespace Outside.Shop;

/// <summary>The steps of a purchase at which the shop's ledger changes.</summary>
public enum ShopPurchaseStep
{
    /// <summary>The player has paid, but the program has not been notified.</summary>
    Paid,

    /// <summary>The program has confirmed the purchase, but the confirmation has not been stored in the ledger yet.</summary>
    Confirming,
    Confirmed,
}

/// <summary>
/// Simulates the phone's shop without real payments. Purchases are stored in a ledger, so they survive restarts and can be restored.
/// </summary>
/// <param name="catalogue">The products in JSON, or null for the products of the game.</param>
public sealed partial class SimulatedShop(string? catalogue = null) : IShop, IShopConnection
{
    /// <summary>
    /// The simulated shop's name in receipts, and the key of its product IDs in <see cref="ShopProductDefinition.StoreIds"/>.
    /// </summary>
    internal const string Store = "GooglePlay";

    private static readonly TimeSpan ApprovalDelay = TimeSpan.FromSeconds(90);
    private static readonly TimeSpan SubscriptionPeriod = TimeSpan.FromDays(30);
    private readonly Dictionary<string, ShopProduct> _products = [];
    private IShopListener? _listener;

    /// <summary>Raised at each step of a purchase.</summary>
    public event Action<ShopPurchaseStep>? StepReached;

    public IReadOnlyList<ShopProduct> Products => [.. _products.Values];

    private ShopCatalogue Catalogue => field ??= ReadCatalogue();

    private ShopLedger Ledger => field ??= ShopLedger.Load(Path.Combine(Application.DataFolder, "practice-shop.json"));

    private ShopCatalogue ReadCatalogue()
    {
        var text = catalogue ?? Resources.ReadText("Data/shop");
        return ShopCatalogue.Read(text ?? throw new FileNotFoundException("The data file 'shop' is missing."));
    }

    public void Open(IReadOnlyList<ShopProductDefinition> definitions, IShopListener listener) => MainThread.Post(() =>
    {
        if (Ledger.IsShopClosed)
        {
            listener.OnUnavailable(ShopUnavailableReason.PurchasingUnavailable, "The simulated shop is closed.");
            return;
        }

        foreach (var definition in definitions)
        {
            if (Catalogue.Find(definition) is { } product)
            {
                _products[definition.Id] = product;
            }
            else
            {
                EngineConsole.LogWarning($"'{definition.Id}' is not on sale, because the simulated shop does not have it.");
            }
        }

        if (_products.Count == 0)
        {
            listener.OnUnavailable(ShopUnavailableReason.NoProductsAvailable, "The simulated shop has none of the requested products.");
            return;
        }

        _listener = listener;
        listener.OnOpened(this);
        MainThread.Post(() => ReportPurchases(static purchase => purchase.State == ShopPurchaseState.Unconfirmed));
        foreach (var deferred in Ledger.Purchases.FindAll(static purchase => purchase.State == ShopPurchaseState.Deferred))
        {
            ApproveLater(deferred);
        }
    });

    public void Buy(string productId)
    {
        if (!_products.TryGetValue(productId, out var product))
        {
            throw new ArgumentException($"The simulated shop does not sell '{productId}'.", nameof(productId));
        }

        if (FindBlockingPurchase(productId) is { } existing)
        {
            var reason = existing.State == ShopPurchaseState.Confirmed
                ? PurchaseFailureReason.DuplicateTransaction
                : PurchaseFailureReason.ExistingPurchasePending;
            MainThread.Post(() => ReportFailure(product, reason));
            return;
        }

        PurchasePanel.Open(product, Catalogue.Products[productId].Picture, ShowsFailureButtons, choice => ProcessChoice(product, choice));
    }

    public void Confirm(string productId)
    {
        if (FindBlockingPurchase(productId) is not { State: ShopPurchaseState.Unconfirmed } purchase)
        {
            return;
        }

        StepReached?.Invoke(ShopPurchaseStep.Confirming);
        MarkConfirmed(purchase);
        StepReached?.Invoke(ShopPurchaseStep.Confirmed);
    }

    public void Restore(Action<bool, string?> onFinished) => MainThread.Post(() =>
    {
        if (!Reachability.IsOnline)
        {
            onFinished(false, "The simulated shop cannot be reached without a network connection.");
            return;
        }

        ReportPurchases(purchase => purchase.Kind != ShopProductKind.Consumable && IsOwned(purchase));
        onFinished(true, null);
    });

    public ShopSubscription? GetSubscription(string productId)
    {
        var purchase = Ledger.Purchases.FindLast(purchase =>
            purchase.ProductId == productId
            && purchase.Kind == ShopProductKind.Subscription
            && purchase.State != ShopPurchaseState.Deferred);
        return purchase == null ? null : new ShopSubscription(productId)
        {
            IsSubscribed = IsOwned(purchase),
            IsExpired = !IsOwned(purchase),
            IsCancelled = purchase.CancelDate != null,
            IsFreeTrial = false,
            IsAutoRenewing = purchase.CancelDate == null,
            IsIntroductoryPrice = false,
            PurchaseDate = purchase.Date,
            ExpireDate = GetSubscriptionEnd(purchase),
            CancelDate = purchase.CancelDate ?? default,
            Period = SubscriptionPeriod,
            Details = JsonSerializer.Serialize(_products[productId]),
        };
    }

    /// <summary>
    /// Returns the end of a subscription's current period. If the player has cancelled the subscription, returns the end of its last
    /// period.
    /// </summary>
    private static DateTime GetSubscriptionEnd(ShopPurchase subscription)
    {
        var periods = Math.Floor(((subscription.CancelDate ?? Clock.UtcNow) - subscription.Date) / SubscriptionPeriod) + 1;
        return subscription.Date + (periods * SubscriptionPeriod);
    }

    private static bool IsOwned(ShopPurchase purchase) =>
        purchase.State != ShopPurchaseState.Deferred && (purchase.CancelDate == null || GetSubscriptionEnd(purchase) > Clock.UtcNow);

    /// <summary>
    /// Returns the purchase that prevents the player from buying a product again, because they own the product or the purchase is not
    /// complete yet. Returns null if there is none.
    /// </summary>
    private ShopPurchase? FindBlockingPurchase(string productId) => Ledger.Purchases.Find(purchase =>
        purchase.ProductId == productId && (purchase.State != ShopPurchaseState.Confirmed || IsOwned(purchase)));

    /// <summary>Processes the player's choice and returns the action to run after the panel has closed.</summary>
    /// <remarks>A purchase is stored in the ledger before the program is notified.</remarks>
    private Action ProcessChoice(ShopProduct product, PurchaseChoice choice)
    {
        if (choice is PurchaseChoice.Cancel or PurchaseChoice.Decline)
        {
            var reason = choice == PurchaseChoice.Cancel ? PurchaseFailureReason.UserCancelled : PurchaseFailureReason.PaymentDeclined;
            return () => ReportFailure(product, reason);
        }

        var purchase = new ShopPurchase
        {
            OrderId = $"PRACTICE.{RandomNumberGenerator.GetString("0123456789", 16)}",
            Token = RandomNumberGenerator.GetHexString(40, lowercase: true),
            ProductId = product.Id,
            Kind = product.Kind,
            Date = Clock.UtcNow,
            State = choice == PurchaseChoice.AskForApproval ? ShopPurchaseState.Deferred : ShopPurchaseState.Unconfirmed,
        };
        Ledger.Purchases.Add(purchase);
        if (!Ledger.Save())
        {
            Ledger.Purchases.Remove(purchase);
            return () => ReportFailure(product, PurchaseFailureReason.PurchasingUnavailable);
        }

        if (choice == PurchaseChoice.AskForApproval)
        {
            return () =>
            {
                _listener!.OnDeferred(product);
                ApproveLater(purchase);
            };
        }

        StepReached?.Invoke(ShopPurchaseStep.Paid);
        return () => ReportPurchases(paid => paid == purchase);
    }

    /// <summary>Approves a deferred purchase after a delay, unless a developer approves or removes it in the meantime.</summary>
    private void ApproveLater(ShopPurchase purchase) => Tweens.CallAfter((float)ApprovalDelay.TotalSeconds, () =>
    {
        // When the game ends, pending calls run early. They must not approve a purchase that was made only a moment ago. If the clock has
        // been set back since the purchase, the time difference is negative.
        var hasWaited = (Clock.UtcNow - purchase.Date).Duration() > ApprovalDelay / 2;
        var isPending = purchase.State == ShopPurchaseState.Deferred && Ledger.Purchases.Contains(purchase);
        if (hasWaited && isPending)
        {
            Approve(purchase);
        }
    });

    private void ReportFailure(ShopProduct product, PurchaseFailureReason reason) =>
        _listener!.OnPurchaseFailed(product, reason, "The simulated shop has not completed the purchase.");

    /// <summary>Reports all matching purchases to the program, as if the player had just made them.</summary>
    private void ReportPurchases(Predicate<ShopPurchase> predicate)
    {
        foreach (var purchase in Ledger.Purchases.FindAll(predicate))
        {
            if (!_products.TryGetValue(purchase.ProductId, out var product))
            {
                continue;
            }

            var paidProduct = product with { Receipt = CreateReceipt(purchase), TransactionId = purchase.OrderId };
            if (_listener!.OnPurchase(paidProduct) == PurchaseProcessingResult.Complete)
            {
                MarkConfirmed(purchase);
            }
        }
    }

    private void MarkConfirmed(ShopPurchase purchase)
    {
        purchase.State = ShopPurchaseState.Confirmed;
        if (purchase.Kind == ShopProductKind.Consumable)
        {
            Ledger.Purchases.Remove(purchase);
        }

        Ledger.Save();
    }

    /// <summary>Returns a receipt in the format of mobile app stores: JSON that contains further JSON as strings.</summary>
    private static string CreateReceipt(ShopPurchase purchase)
    {
        var order = new { orderId = purchase.OrderId, productId = purchase.ProductId, purchaseToken = purchase.Token };
        var json = JsonSerializer.Serialize(order);
        var signature = Convert.ToBase64String(SHA256.HashData(Encoding.UTF8.GetBytes(json)));
        var payload = JsonSerializer.Serialize(new { json, signature });
        return JsonSerializer.Serialize(new { Store, TransactionID = purchase.OrderId, Payload = payload });
    }
}
