namespace Vrelworks.Framework.Services.IAP;

/// <summary>A product as the store has it, and as it was bought.</summary>
/// <param name="LocalizedPriceString">With its currency, as the player reads it.</param>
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
    /// <summary>The product of an id that no store knows.</summary>
    public StoreProduct(string productId)
        : this(new StoreProductDefinition(productId, StoreProductType.Consumable))
    {
    }

    public StoreProduct(StoreProductDefinition definition)
        : this(definition, false, false, "", "", "", "", 0)
    {
    }

    public readonly string ProductId => StoreProductDefinition.ProductId;

    /// <summary>The platform's order, or its transaction where it has no orders; empty for what was not bought.</summary>
    public string TransactionId { get; set; } = "";

    public string? OriginalTransactionId { get; set; }

    public bool IsRestore { get; set; }

    /// <summary>The platform's own proof of the payment; empty for what was not bought.</summary>
    public string Receipt { get; set; } = "";

    public readonly bool HasReceipt => !string.IsNullOrEmpty(Receipt);

    public override readonly string ToString() => $"StoreProduct({ProductId}, {LocalizedPriceString}, HasReceipt={HasReceipt})";
}
