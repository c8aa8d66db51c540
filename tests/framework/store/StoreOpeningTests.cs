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
    private readonly List<bool> _results = [];

    [Fact]
    public void AllCallersAreNotifiedOnceWhenTheStoreOpens()
    {
        Assert.Null(Store.GetProductWithID(Barn));
        Store.FetchProducts(static _ => throw new InvalidOperationException("This one cannot wait."));
        Store.FetchProducts(_results.Add);
        Store.FetchProducts(_results.Add);
        Host.RunFrames(5);
        Assert.Equal([true, true], _results);
        Store.FetchProducts(_results.Add);
        Assert.Equal(3, _results.Count);

        var barn = Store.GetProductWithID(Barn)!.Value;
        Assert.Equal("$ 4.99", barn.priceText);
        Assert.Equal("4.99", barn.localPrice);
        Assert.Equal("USD", barn.currencyText);
        Assert.Equal(2, barn.type);
        Assert.True(Store.canMakePurchase);
    }

    [Fact]
    public void SubscriptionDetailsComeFromTheShop()
    {
        var week = TimeSpan.FromDays(7);
        var month = TimeSpan.FromDays(30);
        Shop.Subscription = new ShopSubscription(Barn)
        {
            IntroductoryPrice = "$ 0.99", IntroductoryPeriod = month, IntroductoryPeriods = 3, TrialPeriod = week, TrialPeriodText = "P7D",
        };
        Store.FetchProducts(_results.Add);
        Host.RunFrames(5);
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
        Host.RunFrames(5);
        Assert.Equal([false], _results);
        Assert.False(Store.isFetchingProducts);

        Shop.HandleOpening = static open => open();
        Store.FetchProducts(_results.Add);
        Host.RunFrames(5);
        Assert.Equal([false, true], _results);
    }

    [Fact]
    public void AnImmediateResponseOfTheShopIsHandled()
    {
        Host.RunFrames(5);
        Shop.HandleOpening = static open => open();
        RestartGame();
        Assert.True(Store.didFetchProducts);
    }

    /// <summary>Only the log shows why a store is closed.</summary>
    [Theory]
    [InlineData(null, "")]
    [InlineData("No owner.", " - No owner.")]
    public void TheLogExplainsWhyTheStoreIsClosed(string? message, string reason)
    {
        Host.RunFrames(5);
        Logger.GlobalSettings.Level = LogLevel.Debug;
        Shop.HandleOpening = _ => Shop.ReportUnavailable(message);
        RestartGame();
        Shop.ReportFailure(Barn, PurchaseFailureReason.PaymentDeclined);
        Assert.False(PurchaseHandler.Commit(Barn));
        Shop.ReportLatestPurchase(Seeds);
        Assert.False(PurchaseHandler.Commit(Barn));
        string[] expected =
        [
            "Awake() started", "Awake() finished", "Initializing Store Service...",
            $"Adapter initialization has failed with reason: PurchasingUnavailable{reason}",
            "Purchase for product barn has failed, reason: PaymentDeclined",
            "Commit: Committing following product id barn",
        ];
        Assert.Equal(
            expected, expected.Where(line => Console.Lines.Count(written => written.EndsWith($" {line}", StringComparison.Ordinal)) == 1));
    }

    [Fact]
    public void OnlineServicesAreRetriedWithoutBlockingTheShop()
    {
        Host.RunFrames(5);
        ContextBuilder.Create().BeginContext("NexoGamingService").PutData("NexoGamingServiceRetryUntilSuccess", true).PutData(
            "NexoGamingServiceEnvironmentOverride", "staging");
        var services = new UnreachableServices();
        PlatformServices.OnlineServices = services;
        RestartGame();
        Assert.True(Store.didFetchProducts);

        GetService<INexoGamingService>().OnInitializationFailed += static (_, _) => throw new InvalidOperationException(
            "The phone is off.");
        Host.Run(20);
        Assert.Equal(
            ["production", "production", "production", "production", "production"],
            services.Starts.Select(static start => start.Environment));
        var delays = services.Starts.Zip(services.Starts.Skip(1), static (first, next) => (next.Time - first.Time).TotalSeconds);
        Assert.Equal([2, 3, 4.5, 6.75], delays.Select(static delay => Math.Round(delay * 4) / 4));
    }

    [Theory]
    [InlineData("", null, null, null)]
    [InlineData("no receipt", null, null, null)]
    [InlineData("""{"Payload":"nothing"}""", "", "", "")]
    [InlineData("""{"json":"{\"orderId\":\"7\",\"purchaseToken\":\"t\"}","signature":"s"}""", "t", "s", "7")]
    [InlineData("""{"Store":"here","Payload":"{\"signature\":\"s\"}"}""", "", "s", "")]
    public void IncompleteReceiptsAreReadPartially(string text, string? token, string? signature, string? order)
    {
        var adapter = new NexoStoreAdapter();
        var receipt = adapter.GetReceiptDictionary(new StoreProduct(Barn) { Receipt = text });
        Assert.Equal(token, receipt.TryGetValue("receipt", out var given) ? given : null);
        Assert.Equal(signature, receipt.TryGetValue("signature", out var sign) ? sign : null);
        Assert.Equal(order, adapter.ParseReceiptObject(text) is { } parsed ? parsed.androidReceipt?.jsonObject?.orderId ?? "" : null);
    }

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
