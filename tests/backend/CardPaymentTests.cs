using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

public sealed class CardPaymentTests
{
    private const string Payments = "https://api.quenza.example/iap/v3/";
    private const string PurchaseWithoutPayment = """{"product_id":"corn","request_id":"1","vendors":["STRIPE","FREE"]}""";
    private const string FreePurchase = """{"product_id":"corn","request_id":"1","vendor":"FREE"}""";
    private const string CardPurchase =
        """{"product_id":"corn","request_id":"1","vendor":"STRIPE","payment_source_id":"source_Meadow Bank_4242_x"}""";

    /// <summary>Repeating a request without a card returns the earlier payment, but only to the player who paid.</summary>
    [Theory]
    [InlineData(Transport.Embedded)]
    [InlineData(Transport.Http1)]
    public async Task APaymentIsChargedOnceToThePlayerWhoStartedIt(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);
        AddCorn(backend);
        var ada = backend.SignIn(7);
        var bea = backend.SignIn(8);

        Assert.Equal(400, (await Purchase(CardPurchase, ada)).Status);
        var payment = JsonNode.Parse((await backend.Send("POST", $"{Payments}transactions/initialize", PurchaseWithoutPayment, ada)).Body)!;
        var vendor = Assert.Single(payment["vendors"]!.AsArray())!;
        Assert.Equal("$2.00", (string)vendor["product_pricing"]!["total"]!);
        Assert.Equal(403, (await Purchase(CardPurchase, token: null)).Status);
        Assert.Equal(400, (await Purchase(CardPurchase, bea)).Status);
        Assert.Equal(402, (await Purchase(PurchaseWithoutPayment, ada)).Status);
        Assert.Equal(402, (await Purchase(FreePurchase, ada)).Status);

        var paid = await Purchase(CardPurchase, ada);
        Assert.Equal(200, paid.Status);
        Assert.Equal(paid.Body, (await Purchase(PurchaseWithoutPayment, ada)).Body);
        Assert.Equal(403, (await Purchase(CardPurchase, bea)).Status);
        Assert.Single(backend.State.Records<JsonNode>("card payments").All());

        Task<TestResponse> Purchase(string body, string? token) => backend.Send("POST", $"{Payments}purchases", body, token);
    }

    [Theory]
    [InlineData("en", "USD", "$2.00")]
    [InlineData("sv", "SEK", "2,00 kr")]
    [InlineData("sv", "USD", "2,00 USD")]
    [InlineData("de_AT", "EUR", "€ 2,00")]
    public async Task PricesAreFormattedForLocalesWithAndWithoutARegion(string locale, string currency, string expected)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        AddCorn(backend);
        var token = backend.SignIn(7);
        var body = $$"""{"product_ids":["corn"],"currency":"{{currency}}","locale":"{{locale}}"}""";

        var response = JsonNode.Parse((await backend.Send("POST", $"{Payments}products", body, token)).Body)!;

        // Systems use different kinds of spaces between price and currency.
        var product = Assert.Single(response["products"]!.AsArray())!;
        var price = (string)product["display_price"]!;
        Assert.Equal(expected, string.Concat(price.Select(static character => char.IsWhiteSpace(character) ? ' ' : character)));
    }

    /// <summary>Adds a product that costs 2 dollars.</summary>
    private static void AddCorn(TestBackend backend) => backend.State.Records<JsonNode>("products").Set("corn", JsonNode.Parse(
        """{"productCode":"corn","price":2,"stores":["DIRECT_PAY_ANDROID"],"storeProductIds":{"DIRECT_PAY_ANDROID":"corn"}}""")!);
}
