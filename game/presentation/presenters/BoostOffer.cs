namespace Vrelworks.Orchado;

/// <summary>
/// The content of the menu that offers a boost: five minutes of the boost for watching a video, or the permanent boost for real money.
/// </summary>
internal sealed record BoostOffer
{
    public static BoostOffer Seed { get; } = new()
    {
        Title = "Upgrade all seeds?",
        Description = "WATCH A SHORT VIDEO TO UPGRADE ALL FUTURE SEEDS TO  <color=#FD7A28FF>level 2</color> FOR <color=#FD7A28FF> 5 minutes</color> ?",
        ButtonText = "YEAH",
        UnboostedSprite = "rewardedseedfrom",
        BoostedSprite = "rewardedseedto",
        ProductId = StoreConfig.PermanentSeedBoost,
        ProductTitle = "Permanent Double Seed",
        ProductSprite = "iap_doubleseed",
        ProductText = "<size=38><color=#D9864AFF>PERMANENT</color></size>\nDOUBLE SEED",
        GuideMessage = "Every seed you buy begins a level higher!",
        MenuName = "boost_seed_menu",
        VideoEventName = "rewarded_boost_seed",
        PurchaseEventName = "permanent_seed_boost",
    };

    public static BoostOffer DoubleHarvest { get; } = new()
    {
        Title = "Upgrade harvest?",
        Description = "WATCH A SHORT VIDEO TO<size=54><color=#66AB44FF>\ndouble your\nharvests\n</color></size>for the next 5 minutes?",
        ButtonText = "Watch",
        UnboostedSprite = "rewardedharvestX1",
        BoostedSprite = "rewardedharvestX2",
        ProductId = StoreConfig.PermanentHarvestBoost,
        ProductTitle = "Permanent Double Harvest",
        ProductSprite = "iap_harvestX2",
        ProductText = "<size=34><color=#D9864AFF>PERMANENT</color></size>\n<size=38>DOUBLE\nHARVEST</size>",
        GuideMessage = "From now on each harvest counts twice!",
        MenuName = "double_production_menu",
        VideoEventName = "rewarded_double_production",
        PurchaseEventName = "permanent_harvest_boost",
    };

    /// <summary>The offer for players who already own the permanent double harvest.</summary>
    public static BoostOffer QuadrupleHarvest { get; } = DoubleHarvest with
    {
        Description = "WATCH A SHORT VIDEO TO<size=54><color=#3F27A4FF>\nquadruple your\nharvests\n</color></size>for the next 5 minutes?",
        UnboostedSprite = "rewardedharvestX2",
        BoostedSprite = "rewardedharvestX4",
        ProductId = StoreConfig.PermanentHarvestBoostTier2,
        ProductSprite = "iap_harvestX4",
        ProductText = "<size=34><color=#3F27A4FF>PERMANENT</color></size>\n<size=38>QUADRUPLE\nHARVEST</size>",
        GuideMessage = "From now on each harvest counts four times!",
        MenuName = "quad_production_menu",
        VideoEventName = "rewarded_quad_production",
        PurchaseEventName = "permanent_harvest_boost_tier2",
    };

    public required string Title { get; init; }

    public required string Description { get; init; }

    /// <summary>The text of the button that starts the video.</summary>
    public required string ButtonText { get; init; }

    /// <summary>The name of the sprite that shows the seeds or the harvest without the boost.</summary>
    public required string UnboostedSprite { get; init; }

    /// <summary>The name of the sprite that shows the boosted seeds or the boosted harvest.</summary>
    public required string BoostedSprite { get; init; }

    public required string ProductId { get; init; }

    /// <summary>The title of the dialog that shows the result of a purchase.</summary>
    public required string ProductTitle { get; init; }

    public required string ProductSprite { get; init; }

    public required string ProductText { get; init; }

    /// <summary>The message that the guide Hazel says after a purchase.</summary>
    public required string GuideMessage { get; init; }

    /// <summary>The name of the menu in analytics events.</summary>
    public required string MenuName { get; init; }

    /// <summary>The name of the analytics event for a completed video.</summary>
    public required string VideoEventName { get; init; }

    /// <summary>The name of the analytics event for a tap on the purchase button.</summary>
    public required string PurchaseEventName { get; init; }
}
