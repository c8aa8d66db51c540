using System.Diagnostics.CodeAnalysis;
using System.Globalization;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>A product that the game sells for real money.</summary>
[SuppressMessage("Design", "CA1036:Override methods on comparable types", Justification = "Products of the same price are not equal.")]
public struct Product : IComparable
{
    public int type;
    public string id;
    public int reward;

    /// <summary>The price in the player's currency, as a plain number without a currency symbol.</summary>
    public string localPrice;
    public float defaultPrice;

    /// <summary>The price as shown to the player. Contains the currency only if the price comes from the store.</summary>
    public string priceText;
    public string currencyText;
    public bool isConsumable;

    /// <summary>Creates a product with the values that the game defines.</summary>
    public Product(string id, int type, float defaultPrice, string localPrice, string currencyText, int reward, bool isConsumable)
    {
        this.id = id;
        this.type = type;
        this.reward = reward;
        this.isConsumable = isConsumable;
        this.defaultPrice = defaultPrice;
        this.localPrice = localPrice;
        this.currencyText = currencyText;
        priceText = defaultPrice.ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>Creates a copy of the default product with the ID, price and currency that the store provides.</summary>
    public Product(StoreProduct storeProduct, Product defaultProduct)
    {
        this = defaultProduct;
        id = storeProduct.ProductId;
        priceText = storeProduct.LocalizedPriceString;
        currencyText = storeProduct.IsoCurrencyCode;
        localPrice = storeProduct.LocalizedPrice.ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>Compares the prices. A price text that is not a plain number counts as 0.</summary>
    public readonly int CompareTo(object? obj) => obj switch
    {
        null => 1,
        Product other => ParsePrice(this).CompareTo(ParsePrice(other)),
        _ => throw new ArgumentException("IComparable: Object is not a Product"),
    };

    public override readonly string ToString() => $"[Product] {id}, price text: {priceText}";

    internal static Product? FindFirst(Product[]? products, Predicate<Product> predicate)
    {
        var index = Array.FindIndex(products ?? [], predicate);
        return index < 0 ? null : products![index];
    }

    private static float ParsePrice(Product product)
    {
        const NumberStyles PriceStyle = NumberStyles.Float | NumberStyles.AllowThousands;
        return float.TryParse(product.priceText, PriceStyle, CultureInfo.InvariantCulture, out var price) ? price : 0;
    }
}
