using Outside.Shop;
using static Quenza.Nexo.IAP.IStripeStoreConfiguration;

namespace Quenza.Nexo.IAP;

/// <summary>What the card store can do besides selling.</summary>
public interface IStripeStoreExtension : IStoreExtension
{
    /// <summary>Changes who buys, and where. False when that does not work, and then all stays as it was.</summary>
    Task<bool> ReInitialize(StripeConfigurationParams stripeConfigurationParams);

    /// <summary>How things are sold now; those that are not sold are missing.</summary>
    Task<IReadOnlyList<StoreOffer>> FetchProducts(IReadOnlyList<StoreArticle> products);
}
