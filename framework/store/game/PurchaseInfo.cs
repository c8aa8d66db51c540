namespace Vrelworks.Framework.Services.IAP;

/// <summary>A paid purchase that is stored on the device until the game has granted the product.</summary>
public class PurchaseInfo
{
    public string ProductId = "";
    public StoreProductType StoreProductType;
    public string? LocalizedPriceString;
    public string? LocalizedTitle;
    public string? LocalizedDescription;
    public string? IsoCurrencyCode;
    public decimal LocalizedPrice;
    public string? TransactionId;
    public string? Receipt;

    public PurchaseInfo()
    {
    }

    public PurchaseInfo(StoreProduct product)
    {
        ProductId = product.ProductId;
        StoreProductType = product.StoreProductDefinition.StoreProductType;
        LocalizedPriceString = product.LocalizedPriceString;
        LocalizedTitle = product.LocalizedTitle;
        LocalizedDescription = product.LocalizedDescription;
        IsoCurrencyCode = product.IsoCurrencyCode;
        LocalizedPrice = product.LocalizedPrice;
        TransactionId = product.TransactionId;
        Receipt = product.Receipt;
    }
}

/// <summary>The list of stored purchases, as it is serialized.</summary>
public class PurchaseDataRoot
{
    public List<PurchaseInfo>? purchaseInfoList;
}
