/*
 * Carries reports from the ad engine to listeners: the start-up result, analytics calls, and
 * displayed ads with their revenue. The FromQADE methods turn the engine's detail objects into
 * payload classes, so a listener can read an impression without using the engine's own types. A
 * null detail object becomes a null payload, and TrackImpressionEventArgs accepts null for either
 * part. The payloads take their values once, at conversion, and have no setters.
 */
using System.Globalization;
using Quenza.Ads;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>Reports whether the ad engine has started.</summary>
public class SdkInitializedEventArgs(bool success) : EventArgs
{
    public bool Success => success;
}

/// <summary>An analytics event that the ad engine asks the game to send.</summary>
public class TrackCallEventArgs(
    string? counter, string? kingdom, string? phylum, string? clazz, string? family, string? genus, string? value, string? milestone) : EventArgs
{
    public string? Counter => counter;

    public string? Kingdom => kingdom;

    public string? Phylum => phylum;

    public string? Clazz => clazz;

    public string? Family => family;

    public string? Genus => genus;

    public string? Value => value;

    public string? Milestone => milestone;
}

/// <summary>An ad that was displayed, with its revenue.</summary>
public class TrackImpressionEventArgs(AdImpressionPayload? impression, AdRevenuePayload? revenue) : EventArgs
{
    public AdImpressionPayload? Impression => impression;

    public AdRevenuePayload? Revenue => revenue;
}

/// <summary>Describes a displayed ad.</summary>
public class AdImpressionPayload
{
    private AdImpressionPayload(AdImpressionDetails details)
    {
        ImpressionId = details.impressionId;
        SlotName = details.slotName;
        SlotType = details.slotType;
        CreativeType = details.creativeType;
        LineItemId = details.lineItemId;
        CreativeId = details.creativeId;
        ProviderId = details.providerId;
        Network = details.network;
        // Stays in the text form that the engine supplies, so a reader that needs a date has to
        // parse it.
        AttemptDate = details.attemptDate;
        AdGroupId = details.adGroupId;
    }

    public string? ImpressionId { get; }

    public string? SlotName { get; }

    public string? SlotType { get; }

    public string? CreativeType { get; }

    public string? LineItemId { get; }

    public string? CreativeId { get; }

    public string? ProviderId { get; }

    public string? Network { get; }

    public string? AttemptDate { get; }

    public string? AdGroupId { get; }

    /// <summary>
    /// The constructor is private, so instances come from here and the constructor can read details
    /// without a null check of its own.
    /// </summary>
    public static AdImpressionPayload? FromQADE(AdImpressionDetails? details) => details == null ? null : new AdImpressionPayload(details);

    /// <summary>
    /// A null value prints as nothing, so a missing network gives "Network=, ". A new property has
    /// to be added here as well as in the constructor.
    /// </summary>
    public override string ToString() =>
        $"AdImpressionPayload(ImpressionId={ImpressionId}, SlotName={SlotName}, SlotType={SlotType}, CreativeType={CreativeType}, LineItemId={LineItemId}, "
        + $"CreativeId={CreativeId}, ProviderId={ProviderId}, Network={Network}, AttemptDate={AttemptDate}, AdGroupId={AdGroupId})";
}

/// <summary>The revenue of a displayed ad.</summary>
public class AdRevenuePayload(double revenue, string? currencyType)
{
    public double Revenue => revenue;

    public string? CurrencyType => currencyType;

    public static AdRevenuePayload? FromQADE(AdRevenueDetails? details) =>
        details == null ? null : new AdRevenuePayload(details.revenue, details.currencyType);

    /// <summary>
    /// The invariant culture fixes the decimal separator: 0.0125 is written with a point even where
    /// the local format would give 0,0125.
    /// </summary>
    public override string ToString() =>
        string.Create(CultureInfo.InvariantCulture, $"AdRevenuePayload(Revenue={Revenue}, CurrencyType={CurrencyType})");
}
