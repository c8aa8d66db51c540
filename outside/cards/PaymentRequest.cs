using System.Text.Json.Nodes;

namespace Outside.Cards;

/// <summary>A program's request to the payment plug-in, read from JSON.</summary>
internal sealed class PaymentRequest(JsonNode request)
{
    public const string Card = "STRIPE";
    public const string Wallet = "GOOGLE_WALLET_STRIPE";
    public const string Free = "FREE";

    public string? ProductId => Text(request["product"], "id");

    public string? RequestId => Text(request["request"], "id");

    public string Name => Text(request["product"], "name") ?? "";

    public string Description => Text(request["product"], "description") ?? "";

    public string Email => Text(request["user"], "email") ?? "";

    public string Total => Text(Pricing, "total") ?? "";

    /// <summary>The tax as text, or null if none is charged.</summary>
    public string? Tax => (double?)Pricing?["tax_amount"] > 0 ? Text(Pricing, "tax") : null;

    public bool IsFree => Vendors.All(static vendor => vendor == Free);

    public bool TakesWallets => Vendors.Contains(Wallet);

    /// <summary>The player's cards that are saved on the server.</summary>
    public IEnumerable<PaymentCard> Cards => (request["user"]?["savedCards"] as JsonArray ?? []).Select(static card => PaymentCard.Kept(
        Text(card, "brand") ?? "", Text(card, "cardNumber") ?? "", Text(card, "id") ?? ""));

    /// <summary>The URL to which the plug-in sends payments that it completes itself.</summary>
    public string Address => Text(request["http"], "url") ?? "";

    public JsonNode? Headers => request["http"]?["headers"];

    public JsonNode? Body => request["http"]?["body"];

    private IEnumerable<string?> Vendors => (request["vendors"] as JsonArray ?? []).Select(static vendor => Text(vendor, "name"));

    private JsonNode? Pricing => (request["vendors"] as JsonArray)?.FirstOrDefault()?["product_pricing"];

    private static string? Text(JsonNode? record, string name) => (string?)record?[name];
}
