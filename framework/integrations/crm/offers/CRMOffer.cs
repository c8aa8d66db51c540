using Vrelworks.Framework.Services.QuenzaPallix;

namespace Vrelworks.Framework.Services.CRM;

/// <summary>A shop offer for players with a certain variant of an experiment.</summary>
public class CRMOffer
{
    public CRMOffer()
    {
    }

    public CRMOffer(CRMOffer other)
    {
        (ExperimentId, Id, OfferType, BundleId, Name) = (other.ExperimentId, other.Id, other.OfferType, other.BundleId, other.Name);
        (IsOneTime, Duration, OfferedItems, Price, Savings) = (other.IsOneTime, other.Duration, other.OfferedItems, other.Price, other.Savings);
        (Description, ImageLink, IconImageLink) = (other.Description, other.ImageLink, other.IconImageLink);
        (BackgroundLayerImageLink, Currency, Data, PricePayload) = (other.BackgroundLayerImageLink, other.Currency, other.Data, other.PricePayload);
    }

    internal CRMOffer(string? experiment, PallixAssignmentsVariables variables)
    {
        (ExperimentId, Id, OfferType, BundleId, Name) = (experiment, variables.id, variables.offer_type, variables.bundle_id, variables.name);
        (IsOneTime, Duration) = (variables.is_one_time, TimeSpan.FromSeconds(variables.duration));
        (OfferedItems, Price, Savings) = (variables.items, variables.price, variables.savings);
        (Description, ImageLink, IconImageLink) = (variables.description, variables.image_link, variables.icon_image_link);
        BackgroundLayerImageLink = variables.background_layer_image_link;
        (Currency, Data, PricePayload) = (variables.currency, variables.data, variables.pricePayload);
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
