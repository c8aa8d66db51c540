using Nexo;
using Outside.Shop;
using Xunit;

namespace Outside.Tests;

/// <summary>The shop that takes no money and keeps its books.</summary>
public sealed class SimulatedShopTests : IDisposable
{
    private const string Goods = """
        { "currency": "EUR", "priceFormat": "€ {0:0.00}", "products": {
            "seeds": { "title": "Seeds", "description": "A bag of them.", "price": 0.99, "picture": "ui/coin" },
            "barn": { "title": "Barn", "description": "With a red roof.", "price": 4.99, "picture": "ui/coin" },
            "milk": { "title": "Milk", "description": "Each morning.", "price": 2, "picture": "ui/coin" } } }
        """;

    private static readonly ShopArticle[] Wanted =
    [
        new("seeds", ShopArticleKind.Consumable, new Dictionary<string, string>()),
        new("barn", ShopArticleKind.NonConsumable, new Dictionary<string, string> { ["GooglePlay"] = "big.barn" }),
        new("milk", ShopArticleKind.Subscription, new Dictionary<string, string>()),
        new("nothing", ShopArticleKind.Consumable, new Dictionary<string, string>()),
    ];

    private readonly Customer _customer = new();
    private HeadlessHost _host = new();
    private SimulatedShop _shop = new(Goods) { OffersFailures = true };

    public SimulatedShopTests() => Open();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void ItTellsWhatItHasAndForHowMuch()
    {
        Assert.Equal(["seeds € 0.99", "barn € 4.99", "milk € 2.00"], _customer.Counter!.Products.Select(static product => $"{product.Id} {product.PriceText}"));
        Assert.Equal("big.barn", _customer.Counter.Products[1].StoreId);
    }

    [Theory]
    [InlineData("Buy for € 4.99", "paid barn")]
    [InlineData("Cancel", "barn UserCancelled")]
    [InlineData("Empty purse", "barn PaymentDeclined")]
    [InlineData("Ask the family", "barn waits")]
    public void ThePanelEndsAsThePlayerWants(string answer, string expected)
    {
        Buy("barn", answer);
        Assert.Equal([expected], _customer.Heard);
    }

    [Fact]
    public void WhoeverLeavesInsteadOfAnAnswerHasPaidNothing()
    {
        _customer.Counter!.Buy("barn");
        _host.Run(0.5);
        _host.PauseFor(TimeSpan.FromMinutes(1));
        _host.Run(0.5);
        Assert.NotNull(SceneObject.Find("Buy for € 4.99"));
        Restart();
        Assert.Empty(_shop.Purchases);
        Buy("barn", "Buy for € 4.99");
        Assert.Equal(["paid barn"], _customer.Heard);
    }

    [Fact]
    public void APaymentIsToldAtEachStartUntilItIsConfirmedAndThenOnlyWhenRestored()
    {
        Buy("barn", "Buy for € 4.99");
        Buy("seeds", "Buy for € 0.99");
        Restart();
        Assert.Equal(["paid barn", "paid seeds"], _customer.Heard);
        _customer.Counter!.Buy("barn");
        _host.RunFrames(2);
        Assert.Equal("barn ExistingPurchasePending", _customer.Heard[^1]);

        _customer.Counter.Confirm("barn");
        _customer.Counter.Confirm("seeds");
        Restart();
        Assert.Empty(_customer.Heard);
        _customer.Counter.Buy("barn");
        _customer.Counter.Restore((hasWorked, _) => _customer.Heard.Add($"restored {hasWorked}"));
        _host.RunFrames(2);
        Assert.Equal(["barn DuplicateTransaction", "paid barn", "restored True"], _customer.Heard);
    }

    [Fact]
    public void ADeferredPurchaseIsPaidWhenItIsApprovedAndForgottenWhenNot()
    {
        Buy("barn", "Ask the family");
        Buy("seeds", "Ask the family");
        Restart();
        Assert.Empty(_customer.Heard);
        _shop.Remove(_shop.Purchases[1]);
        _shop.Approve(_shop.Purchases[0]);
        _host.RunFrames(2);
        Assert.Equal(["paid barn"], _customer.Heard);
        Assert.Single(_shop.Purchases);

        // By then the family would have said yes by itself.
        _customer.Counter!.Confirm("barn");
        _host.Run(100);
        Assert.Equal(["paid barn"], _customer.Heard);
    }

    [Fact]
    public void ASubscriptionRenewsItselfUntilItIsCancelledAndThenRunsOut()
    {
        Buy("milk", "Buy for € 2.00");
        _customer.Counter!.Confirm("milk");
        _host.Now += TimeSpan.FromDays(70);
        Assert.Equal((true, true), (Milk.IsSubscribed, Milk.IsAutoRenewing));
        _shop.Cancel(_shop.Purchases[0]);
        _host.Now += TimeSpan.FromDays(19);
        Assert.Equal((true, true, false), (Milk.IsSubscribed, Milk.IsCancelled, Milk.IsAutoRenewing));
        _host.Now += TimeSpan.FromDays(2);
        Assert.Equal((false, true), (Milk.IsSubscribed, Milk.IsExpired));
        Buy("milk", "Buy for € 2.00");
        Assert.True(Milk.IsSubscribed);
    }

    [Fact]
    public void BooksThatCannotBeReadArePutAside()
    {
        File.WriteAllText(Path.Combine(_host.DataFolder, "practice-shop.json"), "{ half a purch");
        _shop = new SimulatedShop(Goods);
        Open();
        Buy("barn", "Buy for € 4.99");
        Assert.Equal(["paid barn"], _customer.Heard);
        Assert.Single(Directory.GetFiles(_host.DataFolder, "*.unreadable"));
    }

    /// <summary>A folder in the place of the file stands for a disk that is full.</summary>
    [Fact]
    public void WhatCannotBeWrittenDownIsNotSoldAndCanBeBoughtLater()
    {
        var books = Directory.CreateDirectory(Path.Combine(_host.DataFolder, "practice-shop.json.tmp"));
        Buy("barn", "Buy for € 4.99");
        Assert.Equal(["barn PurchasingUnavailable"], _customer.Heard);
        books.Delete();
        Buy("barn", "Buy for € 4.99");
        Assert.Equal(["paid barn"], _customer.Heard);
    }

    [Fact]
    public void BooksThatAnotherProgramKeepsToItselfCostNothing()
    {
        Buy("barn", "Buy for € 4.99");
        LockedFile.Wait = static _ => { };
        using (new FileStream(Path.Combine(_host.DataFolder, "practice-shop.json"), FileMode.Open, FileAccess.Read, FileShare.None))
        {
            _shop = new SimulatedShop(Goods);
            Open();
            Assert.Equal(["PurchasingUnavailable"], _customer.Heard);
        }

        _shop = new SimulatedShop(Goods);
        Open();
        Assert.Equal(["paid barn"], _customer.Heard);
    }

    [Fact]
    public void AClosedShopSaysSo()
    {
        _shop.IsClosed = true;
        Restart();
        Assert.Equal(["PurchasingUnavailable"], _customer.Heard);
    }

    private ShopSubscription Milk => _customer.Counter!.GetSubscription("milk")!;

    private void Open()
    {
        _customer.Heard.Clear();
        _shop.Open(Wanted, _customer);
        _host.RunFrames(3);
    }

    /// <summary>The books are all that a new process finds.</summary>
    private void Restart()
    {
        var books = Path.Combine(_host.DataFolder, "practice-shop.json");
        var kept = File.Exists(books) ? File.ReadAllBytes(books) : null;
        var now = _host.Now;
        _host.Dispose();
        _host = new HeadlessHost { Now = now };
        if (kept != null)
        {
            File.WriteAllBytes(Path.Combine(_host.DataFolder, "practice-shop.json"), kept);
        }

        _shop = new SimulatedShop(Goods) { OffersFailures = true };
        Open();
    }

    private void Buy(string product, string answer)
    {
        _customer.Heard.Clear();
        _customer.Counter!.Buy(product);
        _host.Run(0.5);
        _host.Tap(SceneObject.Find(answer)!);
        _host.Run(0.5);
    }

    private sealed class Customer : IShopListener
    {
        public List<string> Heard { get; } = [];

        public IOpenShop? Counter { get; private set; }

        public void OnOpened(IOpenShop counter) => Counter = counter;

        public void OnUnavailable(ShopUnavailableReason reason, string? message) => Heard.Add($"{reason}");

        public PurchaseProcessing OnPurchase(ShopProduct product)
        {
            Heard.Add($"paid {product.Id}");
            return PurchaseProcessing.Pending;
        }

        public void OnPurchaseFailed(ShopProduct product, PurchaseFailureReason reason, string? message) => Heard.Add($"{product.Id} {reason}");

        public void OnDeferred(ShopProduct product) => Heard.Add($"{product.Id} waits");

        public void OnPromotedPurchase(ShopProduct product) => Heard.Add($"{product.Id} wanted");
    }
}
