/*
 * Maps one product of the catalogue's JSON to properties, compares products by value and copies
 * them into derived types. Equals compares the plain values first, then uses ArePricesEqual for
 * the price, UnorderedEqualNullSafe for tags and categories, and IsDictEqualTo for the two
 * dictionaries. GetHashCode combines three values that Equals compares exactly, so equal products
 * share a hash code. Changing one of these three while a product is in a hash set, or is a
 * dictionary key, makes it impossible to find there.
 */
using Newtonsoft.Json;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>A product that the stores sell, with its contents.</summary>
/// <remarks>Two products are equal even if they are sold in different <see cref="Stores"/>.</remarks>
public class VIAPProduct : SerializableBaseObject, IEquatable<VIAPProduct>
{
    [JsonProperty("amount")]
    public virtual int Amount { get; set; }

    [JsonProperty("productName")]
    public virtual string? ProductName { get; set; }

    [JsonProperty("productCode")]
    public virtual string? ProductCode { get; set; }

    [JsonProperty("description")]
    public virtual string? Description { get; set; }

    [JsonProperty("price")]
    public virtual float Price { get; set; }

    /// <summary>
    /// The JSON key differs from the property's name, so only this attribute connects the two.
    /// </summary>
    [JsonProperty("productType")]
    public virtual string? StoreType { get; set; }

    [JsonProperty("stores")]
    public virtual string[]? Stores { get; set; }

    /// <summary>The product's ID for each store.</summary>
    [JsonProperty("storeProductIds")]
    public virtual Dictionary<string, string>? StoreProductIds { get; set; }

    /// <summary>The items in a bundle, with their amounts.</summary>
    [JsonProperty("adjustments")]
    public virtual Dictionary<string, int>? Adjustments { get; set; }

    [JsonProperty("tags")]
    public virtual string[]? Tags { get; set; }

    [JsonProperty("iconPrefab")]
    public virtual string? IconPrefab { get; set; }

    [JsonProperty("particlePrefab")]
    public virtual string? ParticlePrefab { get; set; }

    /// <summary>The key for storing purchases of this product.</summary>
    [JsonProperty("saveId")]
    public virtual string? SaveId { get; set; }

    [JsonProperty("categories")]
    public virtual string[]? Categories { get; set; }

    [JsonProperty("clientProductId")]
    public virtual string? ClientProductId { get; set; }

    [JsonProperty("isCurrencyPack")]
    public virtual bool IsCurrencyPack { get; set; }

    [JsonProperty("subscriptionDays")]
    public virtual int SubscriptionDays { get; set; }

    [JsonProperty("limitToOne")]
    public virtual bool LimitToOne { get; set; }

    /// <summary>
    /// Stays an empty string if the JSON lacks the key, unlike the other texts, which stay null.
    /// </summary>
    [JsonProperty("valueStampText")]
    public virtual string ValueStampText { get; set; } = "";

    [JsonProperty("debugAnalyticsStoreItemName")]
    public virtual string? DebugAnalyticsStoreItemName { get; set; }

    /// <summary>Returns whether both dictionaries are null or contain the same entries.</summary>
    public static bool IsDictEqualTo<T>(Dictionary<string, T>? first, Dictionary<string, T>? second)
    {
        // With at least one side null, the reference comparison is true only if both are, so null
        // differs from an empty dictionary.
        if (first == null || second == null)
        {
            return first == second;
        }

        // Keys are unique, so equal counts and a match for each entry of the first dictionary
        // prove equality. Without the count, {a: 1} would equal {a: 1, b: 2}.
        return first.Count == second.Count
            && first.All(entry => second.TryGetValue(entry.Key, out var value) && EqualityComparer<T>.Default.Equals(entry.Value, value));
    }

    /// <summary>
    /// A new property must be added here and in Duplicate, or products that differ only in it count
    /// as equal.
    /// </summary>
    public virtual bool Equals(VIAPProduct? other) =>
        other != null
        && Amount == other.Amount
        && ProductName == other.ProductName
        && ProductCode == other.ProductCode
        && Description == other.Description
        && StoreType == other.StoreType
        && IconPrefab == other.IconPrefab
        && ParticlePrefab == other.ParticlePrefab
        && SaveId == other.SaveId
        && ClientProductId == other.ClientProductId
        && IsCurrencyPack == other.IsCurrencyPack
        && SubscriptionDays == other.SubscriptionDays
        && LimitToOne == other.LimitToOne
        && ValueStampText == other.ValueStampText
        && DebugAnalyticsStoreItemName == other.DebugAnalyticsStoreItemName
        && ArePricesEqual(Price, other.Price)
        && Tags.UnorderedEqualNullSafe(other.Tags)
        && Categories.UnorderedEqualNullSafe(other.Categories)
        && IsDictEqualTo(Adjustments, other.Adjustments)
        && IsDictEqualTo(StoreProductIds, other.StoreProductIds);

    /// <summary>
    /// The cast gives null for an object of another type, and the typed overload returns false for
    /// null.
    /// </summary>
    public override bool Equals(object? obj) => Equals(obj as VIAPProduct);

    /// <summary>
    /// Price must stay out of the hash, because two prices within the tolerance are equal but would
    /// hash differently.
    /// </summary>
    public override int GetHashCode() => HashCode.Combine(ProductCode, ClientProductId, Amount);

    /// <summary>
    /// Returns a copy of this product as another product type. The copy shares the lists and dictionaries of the original.
    /// </summary>
    public T Duplicate<T>()
        where T : VIAPProduct, new() => new()
        {
            // A property missing from this list would keep its default in the copy, as do
            // properties that T itself adds.
            Amount = Amount,
            ProductName = ProductName,
            ProductCode = ProductCode,
            Description = Description,
            Price = Price,
            StoreType = StoreType,
            Stores = Stores,
            StoreProductIds = StoreProductIds,
            Adjustments = Adjustments,
            Tags = Tags,
            IconPrefab = IconPrefab,
            ParticlePrefab = ParticlePrefab,
            SaveId = SaveId,
            Categories = Categories,
            ClientProductId = ClientProductId,
            IsCurrencyPack = IsCurrencyPack,
            SubscriptionDays = SubscriptionDays,
            LimitToOne = LimitToOne,
            ValueStampText = ValueStampText,
            DebugAnalyticsStoreItemName = DebugAnalyticsStoreItemName,
        };

    /// <summary>Returns whether two prices are equal, allowing for the rounding error of a conversion to text and back.</summary>
    private static bool ArePricesEqual(float first, float second)
    {
        var largest = MathF.Max(MathF.Abs(first), MathF.Abs(second));
        // The tolerance grows with the price: for 9.99 it is about 0.00001, so 9.99 and 10.00
        // differ, while a deviation in the last digit of the float is accepted. The lower bound
        // matters for two prices of 0, where the relative part is 0 and the strict comparison
        // below would fail.
        var tolerance = MathF.Max(largest * 1e-6f, float.Epsilon * 8);
        return MathF.Abs(first - second) < tolerance;
    }
}
