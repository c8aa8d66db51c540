using Backend;
using Nexo;
using Outside.Shop;
using Quenza.Nexo.IAP;
using Xunit;

namespace Framework.Tests.Store.Cards;

/// <summary>How the card store opens, changes its player, and makes room for another one.</summary>
public sealed class CardStoreTests : CardTest
{
    private static readonly StoreArticle[] Wanted = [new("corn", Corn, default), new("hay", "hay", default)];

    [Theory]
    [InlineData(null, null, null, "closed: Token cannot be null.")]
    [InlineData("abc", App, null, "closed: AppId and NetworkId cannot be null with this token type.")]
    [InlineData("abc", App, 1, "closed: Could not retrieve Stripe publishable key. Cannot purchase.")]
    [InlineData("JWT", null, null, "open")]
    public void ItOpensForWhomTheServerKnows(string? token, string? app, int? network, string report)
    {
        Open(Settings().SetToken(token == "JWT" ? Token : token).SetAppId(app).SetNetworkId(network).SetMaxRetries(0).Build());
        Host.Run(1);
        Assert.Equal([report], Heard);
    }

    /// <summary>Tokens of other networks do not say to which app they belong.</summary>
    [Fact]
    public void SomebodyOfAnotherNetworkPaysAsWell()
    {
        var token = Await(Ask("https://people.example/FB/1001/tokens", """{"permissions":["email"]}"""));
        Open(Settings().SetToken(token).SetAppId(App).SetNetworkId(1).Build());
        Buy("corn", "Pay $4.99");
        Assert.Equal(["paid corn"], Heard);
    }

    [Fact]
    public void AnotherPlayerTakesOverOnlyWhenTheServerKnowsHim()
    {
        Open();
        var store = Shop.GetExtension<IStripeStoreExtension>();
        var german = Settings().SetLocale("de_DE").SetCurrency("EUR").Build();
        Assert.False(Await(store.ReInitialize(Settings().SetToken(null).Build())));
        Assert.False(Await(store.ReInitialize(Settings().SetToken("JWT.of.some.body").SetCurrency("EUR").Build())));
        Assert.Equal("$4.99", Assert.Single(Await(store.FetchProducts(Wanted))).PriceText);

        Assert.True(Await(store.ReInitialize(german)));
        Assert.Equal("4,99 €", Assert.Single(Await(store.FetchProducts(Wanted))).PriceText);

        World.Faults.Add(new Fault(FaultKind.Broken) { Address = "/iap" });
        Assert.Empty(Await(store.FetchProducts(Wanted)));
    }

    /// <summary>A store that has gone leaves the callbacks to the next one, and takes only its own away.</summary>
    [Fact]
    public void TheLatestStoreHearsThePlugIn()
    {
        Open();
        var first = Shop;
        Open();
        first.Dispose();
        Buy("corn", "Pay $4.99");
        Assert.Equal(["paid corn"], Heard);
    }

    /// <summary>Value by value, as older games do it.</summary>
    [Fact]
    public void EachSettingReachesTheStoreAlsoByItself()
    {
#pragma warning disable CS0618
        var lines = new List<string>();
        var configuration = new StripeStoreConfiguration();
        configuration.SetToken(Token);
        configuration.SetCurrency("EUR");
        configuration.SetLocale("fr_FR");
        configuration.SetClientId(9);
        configuration.SetLogAction(lines.Add);
#pragma warning restore CS0618
        using var store = new StripeStore(configuration);
        store.Initialize(new Deaf());
        Assert.Equal("4,99 €", Assert.Single(Await(store.FetchProducts(Wanted))).PriceText);
        Assert.Equal(["StripeStore::Initialize", "StripeStore::FetchProducts: len = 2"], lines);
    }

    private static async Task<string> Ask(string address, string body)
    {
        using var answer = await WebGateway.Client.PostAsync(address, new StringContent(body));
        return (string)System.Text.Json.Nodes.JsonNode.Parse(await answer.Content.ReadAsStringAsync())!["token"]!;
    }

    private sealed class Deaf : IStoreCallback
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
