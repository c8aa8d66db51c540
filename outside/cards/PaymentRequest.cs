using System.Text.Json.Nodes;

namespace Outside.Cards;

/// <summary>A program's request to the payment plug-in, read from JSON.</summary>
internal sealed class PaymentRequest(JsonNode json)
{
    public const string Card = "STRIPE";
    public const string Wallet = "GOOGLE_WALLET_STRIPE";
    public const string Free = "FREE";

    public string? ProductId => GetText(json["product"], "id");

    public string? RequestId => GetText(json["request"], "id");

    public string Name => GetText(json["product"], "name") ?? "";

    public string Description => GetText(json["product"], "description") ?? "";

    public string Email => GetText(json["user"], "email") ?? "";

    public string Total => GetText(Pricing, "total") ?? "";

    /// <summary>The tax that the price includes, as formatted text, or null if there is none.</summary>
    public string? Tax => (double?)Pricing?["tax_amount"] > 0 ? GetText(Pricing, "tax") : null;

    public bool IsFree => Vendors.All(static vendor => vendor == Free);

    public bool AcceptsWallets => Vendors.Contains(Wallet);

    /// <summary>The player's cards that are saved on the server.</summary>
    public IEnumerable<PaymentCard> SavedCards => (json["user"]?["savedCards"] as JsonArray ?? []).Select(static card =>
        PaymentCard.CreateSaved(GetText(card, "brand") ?? "", GetText(card, "cardNumber") ?? "", GetText(card, "id") ?? ""));

    /// <summary>The URL to which the plug-in sends payments that it completes itself.</summary>
    public string Url => GetText(json["http"], "url") ?? "";

    public JsonNode? Headers => json["http"]?["headers"];

    public JsonNode? Body => json["http"]?["body"];

    private IEnumerable<string?> Vendors => (json["vendors"] as JsonArray ?? []).Select(static vendor => GetText(vendor, "name"));

    private JsonNode? Pricing => (json["vendors"] as JsonArray)?.FirstOrDefault()?["product_pricing"];

    private static string? GetText(JsonNode? node, string name) => (string?)node?[name];
}
