using Backend;
using Nexo;
using Outside.Shop;
using Quenza.Nexo.IAP;
using Xunit;

namespace Framework.Tests.Store.Cards;

/// <summary>Tests how the card store opens, switches to another player and is replaced by another store.</summary>
public sealed class CardStoreTests : CardTest
{
    /// <summary>The products that the game requests. The server sells only the corn.</summary>
    private static readonly CustomStoreProduct[] Products = [new("corn", CornProductId, default), new("hay", "hay", default)];

    /// <summary>
    /// Tokens that begin with "JWT" contain the IDs of the app and the network. The server does not know the token "abc".
    /// </summary>
    [Theory]
    [InlineData(null, null, null, "closed: Token cannot be null.")]
    [InlineData("abc", AppId, null, "closed: AppId and NetworkId cannot be null with this token type.")]
    [InlineData("abc", AppId, 1, "closed: Could not retrieve Stripe publishable key. Cannot purchase.")]
    [InlineData("JWT", null, null, "open")]
    public void TheStoreOpensOnlyWithValidCredentials(string? tokenType, string? appId, int? networkId, string expectedEvent)
    {
        var token = tokenType == "JWT" ? Token : tokenType;
        OpenShop(CreateSettings().SetToken(token).SetAppId(appId).SetNetworkId(networkId).SetMaxRetries(0).Build());
        Host.Run(1);
        Assert.Equal([expectedEvent], ShopEvents);
    }

    /// <summary>Tokens of other networks do not contain the app ID, but their players must still be able to pay.</summary>
    [Fact]
    public void APlayerOfAnotherNetworkCanPay()
    {
        const int facebookNetwork = 1;
        var token = WaitFor(RequestToken("https://people.example/FB/1001/tokens", """{"permissions":["email"]}"""));
        OpenShop(CreateSettings().SetToken(token).SetAppId(AppId).SetNetworkId(facebookNetwork).Build());
        Buy("corn", "Pay $4.99");
        Assert.Equal(["paid corn"], ShopEvents);
    }

    [Fact]
    public void SwitchingThePlayerNeedsAValidToken()
    {
        const string invalidToken = "JWT.of.some.body";
        OpenShop();
        var store = Shop.GetExtension<IStripeStoreExtension>();
        Assert.False(WaitFor(store.ReInitialize(CreateSettings().SetToken(null).Build())));
        Assert.False(WaitFor(store.ReInitialize(CreateSettings().SetToken(invalidToken).SetCurrency("EUR").Build())));

        // The earlier player and their currency are still in use.
        Assert.Equal("$4.99", Assert.Single(WaitFor(store.FetchProducts(Products))).PriceText);

        var germanSettings = CreateSettings().SetLocale("de_DE").SetCurrency("EUR").Build();
        Assert.True(WaitFor(store.ReInitialize(germanSettings)));
        Assert.Equal("4,99 €", Assert.Single(WaitFor(store.FetchProducts(Products))).PriceText);
    }

    [Fact]
    public void AnUnreadableResponseContainsNoProducts()
    {
        OpenShop();
        Backend.Faults.Add(new Fault(FaultKind.Broken) { Address = "/iap" });
        Assert.Empty(WaitFor(Shop.GetExtension<IStripeStoreExtension>().FetchProducts(Products)));
    }

    /// <summary>When a store is disposed, it removes only its own callbacks and not those of a newer store.</summary>
    [Fact]
    public void TheLatestStoreReceivesTheCallbacks()
    {
        OpenShop();
        var earlierShop = Shop;
        OpenShop();
        earlierShop.Dispose();
        Buy("corn", "Pay $4.99");
        Assert.Equal(["paid corn"], ShopEvents);
    }

    /// <summary>Older games set each value separately.</summary>
    [Fact]
    public void SettingsCanBeSetIndividually()
    {
#pragma warning disable CS0618 // Tests obsolete methods, which must still work.
        var logLines = new List<string>();
        var configuration = new StripeStoreConfiguration();
        configuration.SetToken(Token);
        configuration.SetCurrency("EUR");
        configuration.SetLocale("fr_FR");
        configuration.SetClientId(9);
        configuration.SetLogAction(logLines.Add);
#pragma warning restore CS0618
        using var store = new StripeStore(configuration);
        store.Initialize(new EmptyStoreCallback());
        Assert.Equal("4,99 €", Assert.Single(WaitFor(store.FetchProducts(Products))).PriceText);
        Assert.Equal(["StripeStore::Initialize", "StripeStore::FetchProducts: len = 2"], logLines);
    }

    private static async Task<string> RequestToken(string url, string body)
    {
        using var response = await SharedHttp.Client.PostAsync(url, new StringContent(body));
        return (string)System.Text.Json.Nodes.JsonNode.Parse(await response.Content.ReadAsStringAsync())!["token"]!;
    }

    private sealed class EmptyStoreCallback : IStoreCallback
    {
        public IReadOnlyList<ShopProduct> Products => [];

        public void OnSetupFailed(ShopUnavailableReason reason, string? message)
        {
        }

        public void OnProductsRetrieved(IReadOnlyList<StoreOffer> offers)
        {
        }

        public void OnPurchaseSucceeded(string? storeId, string receipt, string transactionId)
        {
        }

        public void OnPurchaseFailed(string? storeId, PurchaseFailureReason reason, string? message)
        {
        }
    }
}
