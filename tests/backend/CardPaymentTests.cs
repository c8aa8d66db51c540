using System.Text.Json.Nodes;
using Xunit;

namespace Backend.Tests;

public sealed class CardPaymentTests
{
    private const string Payments = "https://api.quenza.example/iap/v3/";
    private const string Corn = """{"product_id":"corn","request_id":"1","vendors":["STRIPE","FREE"]}""";
    private const string Free = """{"product_id":"corn","request_id":"1","vendor":"FREE"}""";
    private const string Card = """{"product_id":"corn","request_id":"1","vendor":"STRIPE","payment_source_id":"source_Meadow Bank_4242_x"}""";

    /// <summary>Who asks again what became of his payment needs no card for that, and nobody else gets the answer.</summary>
    [Theory]
    [InlineData(Door.Embedded)]
    [InlineData(Door.Connection)]
    public async Task ARequestIsChargedOnceToWhoBeganIt(Door door)
    {
        await using var place = await Place.Open(door);
        place.World.Records<JsonNode>("products").Set("corn", JsonNode.Parse(
            """{"productCode":"corn","price":2,"stores":["DIRECT_PAY_ANDROID"],"storeProductIds":{"DIRECT_PAY_ANDROID":"corn"}}""")!);
        var (ada, bea) = (Token(7), Token(8));

        Assert.Equal(400, (await place.Ask("POST", $"{Payments}purchases", Card, ada)).Status);
        var begun = JsonNode.Parse((await place.Ask("POST", $"{Payments}transactions/initialize", Corn, ada)).Body)!;
        Assert.Equal("$2.00", (string)Assert.Single(begun["vendors"]!.AsArray())!["product_pricing"]!["total"]!);
        Assert.Equal(403, (await place.Ask("POST", $"{Payments}purchases", Card)).Status);
        Assert.Equal(400, (await place.Ask("POST", $"{Payments}purchases", Card, bea)).Status);
        Assert.Equal(402, (await place.Ask("POST", $"{Payments}purchases", Corn, ada)).Status);
        Assert.Equal(402, (await place.Ask("POST", $"{Payments}purchases", Free, ada)).Status);

        var paid = await place.Ask("POST", $"{Payments}purchases", Card, ada);
        Assert.Equal(200, paid.Status);
        Assert.Equal(paid.Body, (await place.Ask("POST", $"{Payments}purchases", Corn, ada)).Body);
        Assert.Equal(403, (await place.Ask("POST", $"{Payments}purchases", Card, bea)).Status);
        Assert.Single(place.World.Records<JsonNode>("card payments").All());

        string Token(long player) => place.World.Sessions.SignIn(player, 47, TimeSpan.FromHours(1));
    }

    [Theory]
    [InlineData("en", "USD", "$2.00")]
    [InlineData("sv", "SEK", "2,00 kr")]
    [InlineData("sv", "USD", "2,00 USD")]
    [InlineData("de_AT", "EUR", "€ 2,00")]
    public async Task PricesAreFormattedForLocalesWithAndWithoutARegion(string locale, string currency, string expected)
    {
        await using var place = await Place.Open(Door.Embedded);
        place.World.Records<JsonNode>("products").Set("corn", JsonNode.Parse(
            """{"productCode":"corn","price":2,"stores":["DIRECT_PAY_ANDROID"],"storeProductIds":{"DIRECT_PAY_ANDROID":"corn"}}""")!);
        var token = place.World.Sessions.SignIn(7, 47, TimeSpan.FromHours(1));
        var body = $$"""{"product_ids":["corn"],"currency":"{{currency}}","locale":"{{locale}}"}""";

        var response = JsonNode.Parse((await place.Ask("POST", $"{Payments}products", body, token)).Body)!;

        // Systems differ in the kind of space that they put between price and currency.
        var price = (string)Assert.Single(response["products"]!.AsArray())!["display_price"]!;
        Assert.Equal(expected, string.Concat(price.Select(static letter => char.IsWhiteSpace(letter) ? ' ' : letter)));
    }
}
