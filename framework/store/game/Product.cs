using System.Diagnostics.CodeAnalysis;
using System.Globalization;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Something that the game sells for real money.</summary>
[SuppressMessage("Design", "CA1036:Override methods on comparable types", Justification = "Products of the same price are not equal.")]
public struct Product : IComparable
{
    public int type;
    public string id;
    public int reward;

    /// <summary>The price as a number in the player's currency.</summary>
    public string localPrice;
    public float defaultPrice;

    /// <summary>The price as the player reads it, with its currency.</summary>
    public string priceText;
    public string currencyText;
    public bool isConsumable;

    /// <summary>As the game itself describes it.</summary>
    public Product(string id, int type, float defaultPrice, string localPrice, string currencyText, int reward, bool isConsumable)
    {
        (this.id, this.type, this.reward, this.isConsumable) = (id, type, reward, isConsumable);
        (this.defaultPrice, this.localPrice, this.currencyText) = (defaultPrice, localPrice, currencyText);
        priceText = defaultPrice.ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>As the store sells it.</summary>
    public Product(StoreProduct storeProduct, Product defaultProduct)
    {
        this = defaultProduct;
        id = storeProduct.ProductId;
        priceText = storeProduct.LocalizedPriceString;
        currencyText = storeProduct.IsoCurrencyCode;
        localPrice = storeProduct.LocalizedPrice.ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>The cheaper one comes first, as far as the texts are mere numbers.</summary>
    public readonly int CompareTo(object? obj) => obj switch
    {
        null => 1,
        Product other => PriceOf(this).CompareTo(PriceOf(other)),
        _ => throw new ArgumentException("IComparable: Object is not a Product"),
    };

    public override readonly string ToString() => $"[Product] {id}, price text: {priceText}";

    internal static Product? Find(Product[]? products, Predicate<Product> isMeant)
    {
        var place = Array.FindIndex(products ?? [], isMeant);
        return place < 0 ? null : products![place];
    }

    private static float PriceOf(Product product) =>
        float.TryParse(product.priceText, NumberStyles.Float | NumberStyles.AllowThousands, CultureInfo.InvariantCulture, out var price) ? price : 0;
}
