using Nexo;
using Outside.Shop;
using Xunit;

namespace Outside.Tests;

/// <summary>Tests the simulated app store, which takes no money and stores its purchases in a file.</summary>
public sealed class SimulatedShopTests : IDisposable
{
    private const string Catalogue = """
        { "currency": "EUR", "priceFormat": "€ {0:0.00}", "products": {
            "seeds": { "title": "Seeds", "description": "A bag of them.", "price": 0.99, "picture": "ui/coin" },
            "barn": { "title": "Barn", "description": "With a red roof.", "price": 4.99, "picture": "ui/coin" },
            "milk": { "title": "Milk", "description": "Each morning.", "price": 2, "picture": "ui/coin" } } }
        """;

    private static readonly ShopProductDefinition[] Definitions =
    [
        new("seeds", ShopProductKind.Consumable, new Dictionary<string, string>()),
        new("barn", ShopProductKind.NonConsumable, new Dictionary<string, string> { ["GooglePlay"] = "big.barn" }),
        new("milk", ShopProductKind.Subscription, new Dictionary<string, string>()),
        // The catalogue does not contain this product, so the shop must not list it.
        new("nothing", ShopProductKind.Consumable, new Dictionary<string, string>()),
    ];

    private const string BuyBarnButton = "Buy for € 4.99";
    private const string BuySeedsButton = "Buy for € 0.99";
    private const string BuyMilkButton = "Buy for € 2.00";
    private const string PurchaseFile = "practice-shop.json";

    /// <summary>The time that a panel needs to open or close.</summary>
    private const double PanelAnimationSeconds = 0.5;

    private readonly ShopRecorder _listener = new();
    private HeadlessHost _host = new();
    private SimulatedShop _shop = new(Catalogue) { ShowsFailureButtons = true };

    public SimulatedShopTests() => OpenShop();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void TheShopListsItsProductsWithPrices()
    {
        var offers = _listener.Shop!.Products.Select(static product => $"{product.Id} {product.PriceText}");
        Assert.Equal(["seeds € 0.99", "barn € 4.99", "milk € 2.00"], offers);

        // A product can have another ID in the store than in the game.
        Assert.Equal("big.barn", _listener.Shop.Products[1].StoreId);
    }

    [Theory]
    [InlineData(BuyBarnButton, "paid barn")]
    [InlineData("Cancel", "barn UserCancelled")]
    [InlineData("Empty purse", "barn PaymentDeclined")]
    [InlineData("Ask the family", "barn waits")]
    public void EachButtonOfThePurchasePanelHasItsResult(string button, string expectedEvent)
    {
        Buy("barn", button);
        Assert.Equal([expectedEvent], _listener.Events);
    }

    [Fact]
    public void ClosingTheProgramDuringAPurchaseBuysNothing()
    {
        _listener.Shop!.Buy("barn");
        _host.Run(PanelAnimationSeconds);

        // The panel stays open while the player uses another program.
        _host.PauseFor(TimeSpan.FromMinutes(1));
        _host.Run(PanelAnimationSeconds);
        Assert.NotNull(SceneObject.Find(BuyBarnButton));

        Restart();
        Assert.Empty(_shop.Purchases);
        Buy("barn", BuyBarnButton);
        Assert.Equal(["paid barn"], _listener.Events);
    }

    [Fact]
    public void PurchasesAreReportedAtEachStartUntilConfirmed()
    {
        Buy("barn", BuyBarnButton);
        Buy("seeds", BuySeedsButton);
        Restart();
        Assert.Equal(["paid barn", "paid seeds"], _listener.Events);

        _listener.Shop!.Confirm("barn");
        _listener.Shop.Confirm("seeds");
        Restart();
        Assert.Empty(_listener.Events);
    }

    [Fact]
    public void APermanentProductCanBeBoughtOnlyOnce()
    {
        Buy("barn", BuyBarnButton);
        BuyAgain();
        Assert.Equal("barn ExistingPurchasePending", _listener.Events[^1]);
        _listener.Shop!.Confirm("barn");
        BuyAgain();
        Assert.Equal("barn DuplicateTransaction", _listener.Events[^1]);

        void BuyAgain()
        {
            _listener.Shop!.Buy("barn");
            _host.RunFrames(2);
        }
    }

    [Fact]
    public void OnlyPermanentProductsAreRestored()
    {
        Buy("barn", BuyBarnButton);
        Buy("seeds", BuySeedsButton);
        _listener.Shop!.Confirm("barn");
        _listener.Shop.Confirm("seeds");
        _listener.Events.Clear();
        _listener.Shop.Restore((isSuccessful, _) => _listener.Events.Add($"restored: {isSuccessful}"));
        _host.RunFrames(2);
        Assert.Equal(["paid barn", "restored: True"], _listener.Events);
    }

    /// <summary>The purchases need the family's approval, which the simulator gives after 90 seconds if nobody decides earlier.</summary>
    [Fact]
    public void ADeferredPurchaseIsCompletedWhenApprovedAndRemovedWhenDenied()
    {
        Buy("barn", "Ask the family");
        Buy("seeds", "Ask the family");
        Restart();
        Assert.Empty(_listener.Events);
        var barnPurchase = _shop.Purchases[0];
        var seedsPurchase = _shop.Purchases[1];
        _shop.Remove(seedsPurchase);
        _shop.Approve(barnPurchase);
        _host.RunFrames(2);
        Assert.Equal(["paid barn"], _listener.Events);
        Assert.Single(_shop.Purchases);

        // The simulated family would approve a pending purchase within 100 seconds.
        _listener.Shop!.Confirm("barn");
        _host.Run(100);
        Assert.Equal(["paid barn"], _listener.Events);
    }

    /// <summary>Developers skip days to see an offer, and may reset the clock while the purchase is waiting for approval.</summary>
    [Fact]
    public void ADeferredPurchaseIsApprovedEvenIfTheClockWasSetBack()
    {
        Buy("barn", "Ask the family");
        _host.Now -= TimeSpan.FromDays(1);
        _host.Run(100);
        Assert.Equal(["barn waits", "paid barn"], _listener.Events);
    }

    /// <summary>Each period lasts 30 days, so the third one ends after 90 days.</summary>
    [Fact]
    public void ASubscriptionRenewsUntilItIsCancelledAndThenExpires()
    {
        Buy("milk", BuyMilkButton);
        _listener.Shop!.Confirm("milk");
        _host.Now += TimeSpan.FromDays(70);
        Assert.True(MilkSubscription.IsSubscribed);
        Assert.True(MilkSubscription.IsAutoRenewing);

        _shop.Cancel(_shop.Purchases[0]);
        _host.Now += TimeSpan.FromDays(19);
        Assert.True(MilkSubscription.IsSubscribed);
        Assert.True(MilkSubscription.IsCancelled);
        Assert.False(MilkSubscription.IsAutoRenewing);

        _host.Now += TimeSpan.FromDays(2);
        Assert.False(MilkSubscription.IsSubscribed);
        Assert.True(MilkSubscription.IsExpired);

        // The player can subscribe again.
        Buy("milk", BuyMilkButton);
        Assert.True(MilkSubscription.IsSubscribed);
    }

    [Fact]
    public void AnUnreadablePurchaseFileIsRenamed()
    {
        File.WriteAllText(Path.Combine(_host.DataFolder, PurchaseFile), "{ half a purch");
        _shop = new SimulatedShop(Catalogue);
        OpenShop();
        Buy("barn", BuyBarnButton);
        Assert.Equal(["paid barn"], _listener.Events);
        Assert.Single(Directory.GetFiles(_host.DataFolder, "*.unreadable"));
    }

    /// <summary>A folder with the name of the temporary file makes writing fail, like a full disk.</summary>
    [Fact]
    public void APurchaseFailsIfItCannotBeStoredAndCanBeRepeated()
    {
        var blockingFolder = Directory.CreateDirectory(Path.Combine(_host.DataFolder, $"{PurchaseFile}.tmp"));
        Buy("barn", BuyBarnButton);
        Assert.Equal(["barn PurchasingUnavailable"], _listener.Events);
        blockingFolder.Delete();
        Buy("barn", BuyBarnButton);
        Assert.Equal(["paid barn"], _listener.Events);
    }

    /// <summary>The shop stays closed while another program has locked the file.</summary>
    [Fact]
    public void ALockedPurchaseFileLosesNoPurchases()
    {
        Buy("barn", BuyBarnButton);

        // Do not wait between the attempts to open the file.
        LockedFile.Wait = static _ => { };
        using (new FileStream(Path.Combine(_host.DataFolder, PurchaseFile), FileMode.Open, FileAccess.Read, FileShare.None))
        {
            _shop = new SimulatedShop(Catalogue);
            OpenShop();
            Assert.Equal(["PurchasingUnavailable"], _listener.Events);
        }

        _shop = new SimulatedShop(Catalogue);
        OpenShop();
        Assert.Equal(["paid barn"], _listener.Events);
    }

    /// <summary>If the game was once started by another user, such as root, the file may belong to that user.</summary>
    [Fact]
    public void APurchaseFileThatTheUserMayNotReadIsKept()
    {
        const string UnreadableFile = "/proc/sys/net/ipv4/route/flush";
        Assert.SkipUnless(File.Exists(UnreadableFile), "Only Linux has files that not even root can read.");
        var purchaseFile = Path.Combine(_host.DataFolder, PurchaseFile);
        File.CreateSymbolicLink(purchaseFile, UnreadableFile);
        _shop = new SimulatedShop(Catalogue);
        OpenShop();
        Assert.Equal(["PurchasingUnavailable"], _listener.Events);
        Assert.True(File.Exists(purchaseFile));
    }

    [Fact]
    public void AClosedShopReportsThatItIsUnavailable()
    {
        _shop.IsClosed = true;
        Restart();
        Assert.Equal(["PurchasingUnavailable"], _listener.Events);
    }

    private ShopSubscription MilkSubscription => _listener.Shop!.GetSubscription("milk")!;

    private void OpenShop()
    {
        _listener.Events.Clear();
        _shop.Open(Definitions, _listener);
        _host.RunFrames(3);
    }

    /// <summary>Simulates a restart of the program, after which only the stored purchases are left.</summary>
    private void Restart()
    {
        var purchaseFile = Path.Combine(_host.DataFolder, PurchaseFile);
        var purchases = File.Exists(purchaseFile) ? File.ReadAllBytes(purchaseFile) : null;
        var now = _host.Now;
        _host.Dispose();
        _host = new HeadlessHost { Now = now };
        if (purchases != null)
        {
            File.WriteAllBytes(Path.Combine(_host.DataFolder, PurchaseFile), purchases);
        }

        _shop = new SimulatedShop(Catalogue) { ShowsFailureButtons = true };
        OpenShop();
    }

    /// <summary>Starts a purchase and taps a button of the purchase panel.</summary>
    private void Buy(string productId, string button)
    {
        _listener.Events.Clear();
        _listener.Shop!.Buy(productId);
        _host.Run(PanelAnimationSeconds);
        _host.Tap(SceneObject.Find(button)!);
        _host.Run(PanelAnimationSeconds);
    }

    /// <summary>Records the events of the shop.</summary>
    private sealed class ShopRecorder : IShopListener
    {
        public List<string> Events { get; } = [];

        public IShopConnection? Shop { get; private set; }

        public void OnOpened(IShopConnection shop) => Shop = shop;

        public void OnUnavailable(ShopUnavailableReason reason, string? message) => Events.Add($"{reason}");

        public PurchaseProcessingResult OnPurchase(ShopProduct product)
        {
            Events.Add($"paid {product.Id}");
            return PurchaseProcessingResult.Pending;
        }

        public void OnPurchaseFailed(ShopProduct product, PurchaseFailureReason reason, string? message) =>
            Events.Add($"{product.Id} {reason}");

        public void OnDeferred(ShopProduct product) => Events.Add($"{product.Id} waits");

        public void OnPromotedPurchase(ShopProduct product) => Events.Add($"{product.Id} wanted");
    }
}
