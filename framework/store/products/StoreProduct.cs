namespace Vrelworks.Framework.Services.IAP;

/// <summary>A product in the store. After a purchase, it includes the transaction and the receipt.</summary>
/// <param name="LocalizedPriceString">The price as shown to the player, with the currency.</param>
public record struct StoreProduct(
    StoreProductDefinition StoreProductDefinition,
    bool Enabled,
    bool AvailableToPurchase,
    string LocalizedPriceString,
    string LocalizedTitle,
    string LocalizedDescription,
    string IsoCurrencyCode,
    decimal LocalizedPrice)
{
    /// <summary>Creates a placeholder for an unknown product.</summary>
    public StoreProduct(string productId)
        : this(new StoreProductDefinition(productId, StoreProductType.Consumable))
    {
    }

    public StoreProduct(StoreProductDefinition definition)
        : this(definition, false, false, "", "", "", "", 0)
    {
    }

    public readonly string ProductId => StoreProductDefinition.ProductId;

    /// <summary>The platform's order ID, or its transaction ID if the platform has no orders. Empty if the product was not bought.</summary>
    public string TransactionId { get; set; } = "";

    public string? OriginalTransactionId { get; set; }

    public bool IsRestore { get; set; }

    /// <summary>The platform's proof of payment. Empty if the product was not bought.</summary>
    public string Receipt { get; set; } = "";

    public readonly bool HasReceipt => !string.IsNullOrEmpty(Receipt);

    public override readonly string ToString() => $"StoreProduct({ProductId}, {LocalizedPriceString}, HasReceipt={HasReceipt})";
}
