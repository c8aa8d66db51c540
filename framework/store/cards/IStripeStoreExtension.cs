using Outside.Shop;
using static Quenza.Nexo.IAP.IStripeStoreConfiguration;

namespace Quenza.Nexo.IAP;

/// <summary>The functions that only the store for card payments provides.</summary>
public interface IStripeStoreExtension : IStoreExtension
{
    /// <summary>
    /// Replaces the configuration, for example when the player or the country changes. Returns false and keeps the current configuration if
    /// the new one does not work.
    /// </summary>
    /// <remarks>
    /// Cancels pending requests. A payment that is cancelled in this way is sent again if the token or the player ID stays the same.
    /// Otherwise, it is reported as failed, and checked again at a later start.
    /// </remarks>
    Task<bool> ReInitialize(StripeConfigurationParams stripeConfigurationParams);

    /// <summary>Returns the current offers for the given products. Products that are not for sale are omitted.</summary>
    Task<IReadOnlyList<StoreOffer>> FetchProducts(IReadOnlyList<CustomStoreProduct> products);
}
