/*
 * Carries the data of one shop offer from an experiment result to the game. QuenzaCRMOfferService
 * creates instances with the internal constructor, which maps the publisher's variables to
 * properties, and delivers them in OfferRequestSuccessEventArgs. Both the mapping and the copy
 * constructor list the properties by hand, so a new property must be added to each of them or it
 * silently keeps its default value.
 */
using Vrelworks.Framework.Services.QuenzaPallix;

namespace Vrelworks.Framework.Services.CRM;

/// <summary>A shop offer for players in a certain experiment variant.</summary>
public class CRMOffer
{
    /// <summary>
    /// Must be declared because the other constructors suppress the implicit one. It leaves the
    /// strings null, the numbers zero and Duration at TimeSpan.Zero.
    /// </summary>
    public CRMOffer()
    {
    }

    /// <summary>
    /// Makes an independent copy: the properties are strings or value types, so later changes to
    /// one offer do not show in the other. Throws if the argument is null.
    /// </summary>
    public CRMOffer(CRMOffer other)
    {
        ExperimentId = other.ExperimentId;
        Id = other.Id;
        OfferType = other.OfferType;
        BundleId = other.BundleId;
        Name = other.Name;
        IsOneTime = other.IsOneTime;
        Duration = other.Duration;
        OfferedItems = other.OfferedItems;
        Price = other.Price;
        Savings = other.Savings;
        Description = other.Description;
        ImageLink = other.ImageLink;
        IconImageLink = other.IconImageLink;
        BackgroundLayerImageLink = other.BackgroundLayerImageLink;
        Currency = other.Currency;
        Data = other.Data;
        PricePayload = other.PricePayload;
    }

    internal CRMOffer(string? experiment, PallixAssignmentsVariables variables)
    {
        // The experiment's name belongs to the assignment result, not to its variables, and is
        // therefore passed separately.
        ExperimentId = experiment;
        Id = variables.id;
        OfferType = variables.offer_type;
        BundleId = variables.bundle_id;
        Name = variables.name;
        IsOneTime = variables.is_one_time;
        // The publisher gives the duration in seconds, so 3600 becomes one hour.
        Duration = TimeSpan.FromSeconds(variables.duration);
        // Taken over as the raw string, without parsing or checking the items.
        OfferedItems = variables.items;
        Price = variables.price;
        Savings = variables.savings;
        Description = variables.description;
        ImageLink = variables.image_link;
        IconImageLink = variables.icon_image_link;
        BackgroundLayerImageLink = variables.background_layer_image_link;
        Currency = variables.currency;
        Data = variables.data;
        PricePayload = variables.pricePayload;
    }

    public string? ExperimentId { get; set; }

    public string? Id { get; set; }

    public string? OfferType { get; set; }

    public string? BundleId { get; set; }

    public string? Name { get; set; }

    public bool IsOneTime { get; set; }

    public TimeSpan Duration { get; set; }

    public string? OfferedItems { get; set; }

    public int Price { get; set; }

    public float Savings { get; set; }

    public string? Description { get; set; }

    public string? ImageLink { get; set; }

    public string? BackgroundLayerImageLink { get; set; }

    public string? IconImageLink { get; set; }

    public string? Currency { get; set; }

    public string? Data { get; set; }

    public string? PricePayload { get; set; }
}
