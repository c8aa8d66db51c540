/*
 * Tests card payments through the HTTP interface of a test backend. Each test starts its own
 * backend and writes a product directly to its state, and then sends requests with the tokens of
 * signed-in players. A payment has two steps: StartPayment initializes it, and Purchase completes
 * it with a payment method. The request bodies share one request ID, by which the backend
 * recognizes a repeated purchase.
 */
using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

public sealed class CardPaymentTests
{
    private const string PaymentUrl = "https://api.quenza.example/iap/v3/";
    /// <summary>
    /// Serves both to start a payment and, in a purchase, as a request that does not select any of
    /// the listed payment methods.
    /// </summary>
    private const string PurchaseWithoutPaymentMethod = """{"product_id":"corn","request_id":"1","vendors":["STRIPE","FREE"]}""";
    private const string PurchaseAsFreeProduct = """{"product_id":"corn","request_id":"1","vendor":"FREE"}""";
    private const string PurchaseWithCard =
        """{"product_id":"corn","request_id":"1","vendor":"STRIPE","payment_source_id":"source_Meadow Bank_4242_x"}""";

    [Fact]
    public async Task StartingAPaymentReturnsThePriceAndTheUsablePaymentMethod()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        AddCornForTwoDollars(backend);

        var payment = (await StartPayment(backend, backend.SignIn(7))).Json;

        // The request also names the payment method for free products, which cannot be used for the corn.
        var paymentMethod = Assert.Single(payment["vendors"]!.AsArray())!;
        Assert.Equal("STRIPE", (string?)paymentMethod["name"]);
        // The request contains neither a currency nor a locale, so this is also the default format
        // of the price 2.
        Assert.Equal("$2.00", (string?)paymentMethod["product_pricing"]!["total"]);
    }

    /// <summary>
    /// The order of the requests matters. The same purchase fails with 400 before Ada starts the
    /// payment and succeeds at the end, so the rejected attempts in between must not use up the
    /// payment that she started.
    /// </summary>
    [Theory]
    [InlineData(Transport.Embedded)]
    [InlineData(Transport.Http1)]
    public async Task OnlyThePlayerWhoStartedAPaymentCanPayWithAValidPaymentMethod(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);
        AddCornForTwoDollars(backend);
        var adaToken = backend.SignIn(7);
        var beaToken = backend.SignIn(8);
        const int notStarted = 400;
        const int notSignedIn = 403;
        const int noPaymentMethod = 402;

        Assert.Equal(notStarted, (await Purchase(backend, PurchaseWithCard, adaToken)).Status);
        await StartPayment(backend, adaToken);
        Assert.Equal(notSignedIn, (await Purchase(backend, PurchaseWithCard, token: null)).Status);
        // Bea is signed in, but the payment that Ada started does not count for her, so she gets
        // the same status as if nobody had started one.
        Assert.Equal(notStarted, (await Purchase(backend, PurchaseWithCard, beaToken)).Status);
        Assert.Equal(noPaymentMethod, (await Purchase(backend, PurchaseWithoutPaymentMethod, adaToken)).Status);
        Assert.Equal(noPaymentMethod, (await Purchase(backend, PurchaseAsFreeProduct, adaToken)).Status);
        Assert.Equal(200, (await Purchase(backend, PurchaseWithCard, adaToken)).Status);
    }

    /// <summary>A client that has not received the response repeats its request without the card.</summary>
    [Theory]
    [InlineData(Transport.Embedded)]
    [InlineData(Transport.Http1)]
    public async Task ARepeatedPurchaseReturnsTheEarlierPaymentToTheSamePlayerOnly(Transport transport)
    {
        await using var backend = await TestBackend.Start(transport);
        AddCornForTwoDollars(backend);
        var adaToken = backend.SignIn(7);
        var beaToken = backend.SignIn(8);
        await StartPayment(backend, adaToken);
        var payment = await Purchase(backend, PurchaseWithCard, adaToken);

        // Before the payment, this body is rejected with 402. Now it succeeds, because the request
        // ID belongs to a completed purchase of the same player.
        var repeatedPayment = await Purchase(backend, PurchaseWithoutPaymentMethod, adaToken);
        Assert.Equal(payment.Body, repeatedPayment.Body);
        Assert.Equal(403, (await Purchase(backend, PurchaseWithCard, beaToken)).Status);
        // The repetition must return the stored payment instead of adding a second one.
        Assert.Single(backend.State.Records<JsonNode>("card payments").All());
    }

    /// <summary>
    /// The amount is 2 in each case, as the currency changes only the notation and does not convert
    /// the price. Swedish uses "kr" for its own currency but the code for dollars, and Austrian
    /// German puts the symbol first.
    /// </summary>
    [Theory]
    [InlineData("en", "USD", "$2.00")]
    [InlineData("sv", "SEK", "2,00 kr")]
    [InlineData("sv", "USD", "2,00 USD")]
    [InlineData("de_AT", "EUR", "€ 2,00")]
    public async Task PricesAreFormattedForLocalesWithAndWithoutARegion(string locale, string currency, string expectedPrice)
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        AddCornForTwoDollars(backend);
        var token = backend.SignIn(7);
        var body = $$"""{"product_ids":["corn"],"currency":"{{currency}}","locale":"{{locale}}"}""";

        var response = await backend.Send("POST", $"{PaymentUrl}products", body, token);

        // Operating systems use different kinds of spaces between price and currency.
        var product = Assert.Single(response.Json["products"]!.AsArray())!;
        var price = (string)product["display_price"]!;
        // For example, a no-break space (U+00A0) becomes an ordinary one, so the expected prices
        // can be written with plain spaces.
        var priceWithPlainSpaces = string.Concat(price.Select(static character => char.IsWhiteSpace(character) ? ' ' : character));
        Assert.Equal(expectedPrice, priceWithPlainSpaces);
    }

    private static Task<TestResponse> StartPayment(TestBackend backend, string token) =>
        backend.Send("POST", $"{PaymentUrl}transactions/initialize", PurchaseWithoutPaymentMethod, token);

    private static Task<TestResponse> Purchase(TestBackend backend, string purchase, string? token) =>
        backend.Send("POST", $"{PaymentUrl}purchases", purchase, token);

    /// <summary>
    /// The key of the record equals its product code, which is also the product ID in the requests.
    /// </summary>
    private static void AddCornForTwoDollars(TestBackend backend) => backend.State.Records<JsonNode>("products").Set("corn", JsonNode.Parse(
        """{"productCode":"corn","price":2,"stores":["DIRECT_PAY_ANDROID"],"storeProductIds":{"DIRECT_PAY_ANDROID":"corn"}}""")!);
}
