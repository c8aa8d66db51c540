using Nexo;
using Outside;
using Outside.Shop;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.IAP;
using Xunit;

namespace Framework.Tests.Store;

/// <summary>Tests how the store opens, and how it handles errors.</summary>
public sealed class StoreOpeningTests : StoreTest
{
    /// <summary>The results that callers of the store have received: whether the products are available.</summary>
    private readonly List<bool> _results = [];

    [Fact]
    public void AllCallersAreNotifiedOnceWhenTheStoreOpens()
    {
        Assert.Null(Store.GetProductWithID(Barn));
        Store.FetchProducts(static _ => throw new InvalidOperationException("An exception in one callback must not stop the others."));
        Store.FetchProducts(_results.Add);
        Store.FetchProducts(_results.Add);
        WaitForShop();
        Assert.Equal([true, true], _results);

        // Later callers are notified immediately.
        Store.FetchProducts(_results.Add);
        Assert.Equal(3, _results.Count);
        Assert.True(Store.canMakePurchase);
    }

    [Fact]
    public void AnOpenStoreKnowsItsProducts()
    {
        Store.FetchProducts(_results.Add);
        WaitForShop();
        var barn = Store.GetProductWithID(Barn)!.Value;
        Assert.Equal("$ 4.99", barn.priceText);
        Assert.Equal("4.99", barn.localPrice);
        Assert.Equal("USD", barn.currencyText);
        Assert.Equal(TypeOfBarn, barn.type);
    }

    [Fact]
    public void SubscriptionDetailsComeFromTheShop()
    {
        var week = TimeSpan.FromDays(7);
        var month = TimeSpan.FromDays(30);
        Shop.Subscription = new ShopSubscription(Barn)
        {
            IntroductoryPrice = "$ 0.99",
            IntroductoryPeriod = month,
            IntroductoryPeriods = 3,
            TrialPeriod = week,
            TrialPeriodText = "P7D",
        };
        Store.FetchProducts(_results.Add);
        WaitForShop();
        var subscription = GetService<IStoreService>().GetSubscriptionInfo(Barn);
        Assert.Equal("$ 0.99", subscription.IntroductoryPrice);
        Assert.Equal(month, subscription.IntroductoryPricePeriod);
        Assert.Equal(3, subscription.IntroductoryPriceCycles);
        Assert.Equal(week, subscription.FreeTrialPeriod);
        Assert.Equal("P7D", subscription.FreeTrialPeriodString);
    }

    /// <summary>An unexpected exception of the shop must not keep the store closed until the game ends.</summary>
    [Fact]
    public void TheStoreCanOpenAfterAFailure()
    {
        Shop.HandleOpening = static _ => throw new InvalidOperationException("The key is lost.");
        Store.FetchProducts(_results.Add);
        WaitForShop();
        Assert.Equal([false], _results);
        Assert.False(Store.isFetchingProducts);

        Shop.HandleOpening = static open => open();
        Store.FetchProducts(_results.Add);
        WaitForShop();
        Assert.Equal([false, true], _results);
    }

    [Fact]
    public void AnImmediateResponseOfTheShopIsHandled()
    {
        WaitForShop();
        Shop.HandleOpening = static open => open();
        RestartGame();
        Assert.True(Store.didFetchProducts);
    }

    /// <summary>The log also contains the steps of the start. The shop may give a reason for being unavailable.</summary>
    [Theory]
    [InlineData(null, "")]
    [InlineData("No owner.", " - No owner.")]
    public void TheLogExplainsWhyTheStoreIsClosed(string? shopMessage, string expectedExplanation)
    {
        WaitForShop();
        Logger.GlobalSettings.Level = LogLevel.Debug;
        Shop.HandleOpening = _ => Shop.ReportUnavailable(shopMessage);
        RestartGame();
        AssertLoggedOnce("Awake() started");
        AssertLoggedOnce("Awake() finished");
        AssertLoggedOnce("Initializing Store Service...");
        AssertLoggedOnce($"Adapter initialization has failed with reason: PurchasingUnavailable{expectedExplanation}");
    }

    [Fact]
    public void FailedAndCommittedPurchasesAreLogged()
    {
        WaitForShop();
        Logger.GlobalSettings.Level = LogLevel.Debug;
        Shop.ReportFailure(Barn, PurchaseFailureReason.PaymentDeclined);
        AssertLoggedOnce("Purchase for product barn has failed, reason: PaymentDeclined");

        // Nothing can be committed before the first purchase, so only the second attempt is logged.
        Assert.False(PurchaseHandler.Commit(Barn));
        Shop.ReportLatestPurchase(Seeds);
        Assert.False(PurchaseHandler.Commit(Barn));
        AssertLoggedOnce("Commit: Committing following product id barn");
    }

    [Fact]
    public void OnlineServicesAreRetriedWithoutBlockingTheShop()
    {
        var onlineServices = RestartWithUnreachableServices();
        Assert.True(Store.didFetchProducts);

        // An exception in a listener must not prevent the next attempt.
        GetService<INexoGamingService>().OnInitializationFailed +=
            static (_, _) => throw new InvalidOperationException("A broken listener.");

        // There are five attempts in this time.
        Host.Run(20);

        // The first delay is two seconds, and each further one is 1.5 times as long as the previous one. The measured delays are rounded to
        // quarters of a second.
        var delays = onlineServices.Starts.Zip(
            onlineServices.Starts.Skip(1), static (first, next) => (next.Time - first.Time).TotalSeconds);
        Assert.Equal([2, 3, 4.5, 6.75], delays.Select(static delay => Math.Round(delay * 4) / 4));
    }

    [Fact]
    public void AnUnknownEnvironmentOfTheOnlineServicesIsIgnored()
    {
        var onlineServices = RestartWithUnreachableServices(environment: "staging");

        // There are five attempts in this time.
        Host.Run(20);
        Assert.Equal(
            ["production", "production", "production", "production", "production"],
            onlineServices.Starts.Select(static start => start.Environment));
    }

    /// <summary>The expected values are null if the receipt cannot be read at all, and empty if only a value is missing.</summary>
    [Theory]
    [InlineData("", null, null, null)]
    [InlineData("no receipt", null, null, null)]
    [InlineData("""{"Payload":"nothing"}""", "", "", "")]
    [InlineData("""{"json":"{\"orderId\":\"7\",\"purchaseToken\":\"t\"}","signature":"s"}""", "t", "s", "7")]
    [InlineData("""{"Store":"here","Payload":"{\"signature\":\"s\"}"}""", "", "s", "")]
    public void IncompleteReceiptsAreReadPartially(
        string receipt, string? expectedToken, string? expectedSignature, string? expectedOrderId)
    {
        var adapter = new NexoStoreAdapter();
        var values = adapter.GetReceiptDictionary(new StoreProduct(Barn) { Receipt = receipt });
        Assert.Equal(expectedToken, values.TryGetValue("receipt", out var token) ? token : null);
        Assert.Equal(expectedSignature, values.TryGetValue("signature", out var signature) ? signature : null);

        var receiptObject = adapter.ParseReceiptObject(receipt);
        Assert.Equal(expectedOrderId, receiptObject == null ? null : receiptObject.androidReceipt?.jsonObject?.orderId ?? "");
    }

    /// <summary>Restarts the game with online services that cannot be reached. The game tries to start them again and again.</summary>
    /// <param name="environment">The environment that the game's settings request, or null for the default one.</param>
    private UnreachableServices RestartWithUnreachableServices(string? environment = null)
    {
        WaitForShop();
        var settings = ContextBuilder.Create().BeginContext("NexoGamingService").PutData("NexoGamingServiceRetryUntilSuccess", true);
        if (environment != null)
        {
            settings.PutData("NexoGamingServiceEnvironmentOverride", environment);
        }

        var onlineServices = new UnreachableServices();
        PlatformServices.OnlineServices = onlineServices;
        RestartGame();
        return onlineServices;
    }

    private void AssertLoggedOnce(string message) =>
        Assert.Single(Console.Lines, line => line.EndsWith($" {message}", StringComparison.Ordinal));

    /// <summary>Records each attempt to start the online services, which always fails.</summary>
    private sealed class UnreachableServices : IOnlineServices
    {
        public List<(DateTime Time, string Environment)> Starts { get; } = [];

        public OnlineServicesState State => OnlineServicesState.Uninitialized;

        public Task Start(string environment)
        {
            Starts.Add((Clock.UtcNow, environment));
            return Task.FromException(new IOException("They are away."));
        }
    }
}
