/*
 * Holds the JSON shape of a product's contents as nested value types, which SKUGemMappingBuilder
 * fills from its own state and its nested builders. The primary constructor parameters only
 * initialise the properties, and the attributes fix the JSON names, so a property can be renamed
 * without changing the output. Assigning a mapping copies its values, but the copies share the
 * same item arrays.
 */
using Newtonsoft.Json;

namespace Vrelworks.Framework.Services.Analytics;

/// <summary>The contents of a purchased product, as reported in revenue events.</summary>
public struct SKUGemMapping(
    string? productId,
    int amount,
    SKUGemMappingItem[]? items,
    SKUGemMappingOffer? offer,
    SKUGemMappingEvent? @event,
    SKUGemMappingSeasonPass? seasonPass)
{
    [JsonProperty("product_id")]
    public string? ProductId { get; set; } = productId;

    /// <summary>The amount of the product's main item, for example its gems.</summary>
    [JsonProperty("amount")]
    public int Amount { get; set; } = amount;

    /// <summary>
    /// Null if the product has no separate items. Without a null-handling setting here, the
    /// serializer's own settings decide whether a null is written, unlike the optional sections
    /// below.
    /// </summary>
    [JsonProperty("items")]
    public SKUGemMappingItem[]? Items { get; set; } = items;

    /// <summary>
    /// Left out of the JSON when null, so a product without an offer has no "offer" key at all.
    /// </summary>
    [JsonProperty("offer", NullValueHandling = NullValueHandling.Ignore)]
    public SKUGemMappingOffer? Offer { get; set; } = offer;

    [JsonProperty("event", NullValueHandling = NullValueHandling.Ignore)]
    public SKUGemMappingEvent? Event { get; set; } = @event;

    [JsonProperty("season_pass", NullValueHandling = NullValueHandling.Ignore)]
    public SKUGemMappingSeasonPass? SeasonPass { get; set; } = seasonPass;
}

public struct SKUGemMappingItem(string? itemId, string? type, int amount)
{
    public SKUGemMappingItem(string? type, int amount)
        : this(null, type, amount)
    {
    }

    /// <summary>
    /// Omitted when null, as for items created with only a type and an amount.
    /// </summary>
    [JsonProperty("item_id", NullValueHandling = NullValueHandling.Ignore)]
    public string? ItemId { get; set; } = itemId;

    [JsonProperty("type")]
    public string? Type { get; set; } = type;

    [JsonProperty("amount")]
    public int Amount { get; set; } = amount;
}

public struct SKUGemMappingOffer(string? currency, string? type, SKUGemMappingItem[]? items)
{
    [JsonProperty("currency")]
    public string? Currency { get; set; } = currency;

    [JsonProperty("type")]
    public string? Type { get; set; } = type;

    [JsonProperty("items")]
    public SKUGemMappingItem[]? Items { get; set; } = items;
}

public struct SKUGemMappingEvent(SKUGemMappingItem[]? items)
{
    [JsonProperty("items")]
    public SKUGemMappingItem[]? Items { get; set; } = items;
}

public struct SKUGemMappingSeasonPass(SKUGemMappingItem[]? items)
{
    [JsonProperty("items")]
    public SKUGemMappingItem[]? Items { get; set; } = items;
}
