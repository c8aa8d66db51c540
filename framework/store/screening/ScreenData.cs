/*
 * Holds the result of a purchase check and turns its two stored values into one answer per
 * feature, leaving those derived answers out of the JSON.
 */
using Newtonsoft.Json;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Services.IAP;

[Flags]
public enum BlockingFeatures
{
    Allowed = 0,
    IAP = 1,
    LootBox = 2,
}

/// <summary>States whether the player is allowed to buy.</summary>
public class ScreenData : SerializableBaseObject
{
    public ScreenData()
    {
    }

    public ScreenData(bool allowed, BlockingFeatures blockingFeatures)
    {
        ScreenAllowed = allowed;
        BlockingFeatures = blockingFeatures;
    }

    [JsonProperty("allowed")]
    public bool ScreenAllowed { get; set; }

    [JsonProperty("blockingFeatures")]
    public BlockingFeatures BlockingFeatures { get; set; }

    /// <summary>
    /// Example: an allowed player with the LootBox flag gives false here and true for loot boxes.
    /// If ScreenAllowed is false, both are true, whatever the flags.
    /// </summary>
    [JsonIgnore]
    public bool IsIAPBlocked => !ScreenAllowed || BlockingFeatures.HasFlag(BlockingFeatures.IAP);

    [JsonIgnore]
    public bool IsLootBoxBlocked => !ScreenAllowed || BlockingFeatures.HasFlag(BlockingFeatures.LootBox);

    public override string ToString() => $"ScreenData(ScreenAllowed={ScreenAllowed}, BlockingFeatures={BlockingFeatures})";
}
