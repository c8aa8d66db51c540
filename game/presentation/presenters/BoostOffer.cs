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
        Button = "YEAH",
        From = "rewardedseedfrom",
        To = "rewardedseedto",
        ProductId = StoreConfig.PermanentSeedBoost,
        ProductTitle = "Permanent Double Seed",
        ProductPicture = "iap_doubleseed",
        ProductText = "<size=38><color=#D9864AFF>PERMANENT</color></size>\nDOUBLE SEED",
        Thanks = "Every seed you buy begins a level higher!",
        Screen = "boost_seed_menu",
        WatchedReport = "rewarded_boost_seed",
        PurchaseReport = "permanent_seed_boost",
    };

    public static BoostOffer DoubleHarvest { get; } = new()
    {
        Title = "Upgrade harvest?",
        Description = "WATCH A SHORT VIDEO TO<size=54><color=#66AB44FF>\ndouble your\nharvests\n</color></size>for the next 5 minutes?",
        Button = "Watch",
        From = "rewardedharvestX1",
        To = "rewardedharvestX2",
        ProductId = StoreConfig.PermanentHarvestBoost,
        ProductTitle = "Permanent Double Harvest",
        ProductPicture = "iap_harvestX2",
        ProductText = "<size=34><color=#D9864AFF>PERMANENT</color></size>\n<size=38>DOUBLE\nHARVEST</size>",
        Thanks = "From now on each harvest counts twice!",
        Screen = "double_production_menu",
        WatchedReport = "rewarded_double_production",
        PurchaseReport = "permanent_harvest_boost",
    };

    /// <summary>The offer for players who already own the permanent double harvest.</summary>
    public static BoostOffer QuadrupleHarvest { get; } = DoubleHarvest with
    {
        Description = "WATCH A SHORT VIDEO TO<size=54><color=#3F27A4FF>\nquadruple your\nharvests\n</color></size>for the next 5 minutes?",
        From = "rewardedharvestX2",
        To = "rewardedharvestX4",
        ProductId = StoreConfig.PermanentHarvestBoostTier2,
        ProductPicture = "iap_harvestX4",
        ProductText = "<size=34><color=#3F27A4FF>PERMANENT</color></size>\n<size=38>QUADRUPLE\nHARVEST</size>",
        Thanks = "From now on each harvest counts four times!",
        Screen = "quad_production_menu",
        WatchedReport = "rewarded_quad_production",
        PurchaseReport = "permanent_harvest_boost_tier2",
    };

    public required string Title { get; init; }

    public required string Description { get; init; }

    /// <summary>The text of the button that starts the video.</summary>
    public required string Button { get; init; }

    /// <summary>The name of the sprite for the current state.</summary>
    public required string From { get; init; }

    /// <summary>The name of the sprite for the state with the boost.</summary>
    public required string To { get; init; }

    public required string ProductId { get; init; }

    /// <summary>The title of the dialog with the result of a purchase.</summary>
    public required string ProductTitle { get; init; }

    public required string ProductPicture { get; init; }

    public required string ProductText { get; init; }

    /// <summary>What the guide Hazel says after a purchase.</summary>
    public required string Thanks { get; init; }

    /// <summary>The name of the menu in analytics events.</summary>
    public required string Screen { get; init; }

    /// <summary>The analytics event for a completed video.</summary>
    public required string WatchedReport { get; init; }

    /// <summary>The analytics event for a tap on the purchase button.</summary>
    public required string PurchaseReport { get; init; }
}
