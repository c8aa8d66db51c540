/*
 * Describes a product as a value, so assignment and "with" make copies and a changed copy leaves
 * its source array untouched.
 */
using System.Globalization;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Something that is sold for real money.</summary>
public struct Product(string id, int type, float defaultPrice, string localPrice, string currencyText, int reward, bool isConsumable)
{
    public int type = type;
    public string id = id;
    public int reward = reward;

    /// <summary>The price as the player reads it, with its currency.</summary>
    public string localPrice = localPrice;
    public float defaultPrice = defaultPrice;
    /// <summary>
    /// Set only by the constructor: 4.99 becomes "4.99", without a currency.
    /// </summary>
    public string priceText = defaultPrice.ToString(CultureInfo.InvariantCulture);
    public string currencyText = currencyText;
    public bool isConsumable = isConsumable;

    public override readonly string ToString() => $"[Product] {id}, price text: {priceText}";

    internal static Product? Find(Product[]? products, string id)
    {
        // A null array is searched as an empty one and gives -1. Of several equal IDs, the first
        // wins.
        var place = Array.FindIndex(products ?? [], product => product.id == id);
        return place < 0 ? null : products![place];
    }
}
