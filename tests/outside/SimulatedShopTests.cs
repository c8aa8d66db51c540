using Nexo;
using Outside.Shop;
using Xunit;

namespace Outside.Tests;

/// <summary>Tests the simulated app store, which takes no money and stores its purchases in a file.</summary>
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
        var offers = _customer.Counter!.Products.Select(static product => $"{product.Id} {product.PriceText}");
        Assert.Equal(["seeds € 0.99", "barn € 4.99", "milk € 2.00"], offers);
        Assert.Equal("big.barn", _customer.Counter.Products[1].StoreId);
    }

    [Theory]
    [InlineData("Buy for € 4.99", "paid barn")]
    [InlineData("Cancel", "barn UserCancelled")]
    [InlineData("Empty purse", "barn PaymentDeclined")]
    [InlineData("Ask the family", "barn waits")]
    public void ThePanelEndsAsThePlayerWants(string button, string expected)
    {
        Buy("barn", button);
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
        _customer.Counter.Restore((isSuccessful, _) => _customer.Heard.Add($"restored {isSuccessful}"));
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

        // The simulated family would approve a pending purchase within this time.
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
        Assert.True(Milk.IsSubscribed);
        Assert.True(Milk.IsAutoRenewing);

        _shop.Cancel(_shop.Purchases[0]);
        _host.Now += TimeSpan.FromDays(19);
        Assert.True(Milk.IsSubscribed);
        Assert.True(Milk.IsCancelled);
        Assert.False(Milk.IsAutoRenewing);

        _host.Now += TimeSpan.FromDays(2);
        Assert.False(Milk.IsSubscribed);
        Assert.True(Milk.IsExpired);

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

    /// <summary>A folder with the name of the temporary file makes writing fail, like a full disk.</summary>
    [Fact]
    public void WhatCannotBeWrittenDownIsNotSoldAndCanBeBoughtLater()
    {
        var obstacle = Directory.CreateDirectory(Path.Combine(_host.DataFolder, "practice-shop.json.tmp"));
        Buy("barn", "Buy for € 4.99");
        Assert.Equal(["barn PurchasingUnavailable"], _customer.Heard);
        obstacle.Delete();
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

    /// <summary>Simulates a restart of the program, after which only the stored purchases are left.</summary>
    private void Restart()
    {
        var file = Path.Combine(_host.DataFolder, "practice-shop.json");
        var purchases = File.Exists(file) ? File.ReadAllBytes(file) : null;
        var now = _host.Now;
        _host.Dispose();
        _host = new HeadlessHost { Now = now };
        if (purchases != null)
        {
            File.WriteAllBytes(Path.Combine(_host.DataFolder, "practice-shop.json"), purchases);
        }

        _shop = new SimulatedShop(Goods) { OffersFailures = true };
        Open();
    }

    /// <summary>Starts a purchase and taps a button of the purchase panel.</summary>
    private void Buy(string product, string button)
    {
        _customer.Heard.Clear();
        _customer.Counter!.Buy(product);
        _host.Run(0.5);
        _host.Tap(SceneObject.Find(button)!);
        _host.Run(0.5);
    }

    /// <summary>Records the events of the shop.</summary>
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

        public void OnPurchaseFailed(ShopProduct product, PurchaseFailureReason reason, string? message) =>
            Heard.Add($"{product.Id} {reason}");

        public void OnDeferred(ShopProduct product) => Heard.Add($"{product.Id} waits");

        public void OnPromotedPurchase(ShopProduct product) => Heard.Add($"{product.Id} wanted");
    }
}
