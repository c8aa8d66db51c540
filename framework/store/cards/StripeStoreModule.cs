/*
 * Registers one store whose configuration object is also the one bound for the game, so that
 * StripeStore reads the game's settings from it when the shop calls Initialize.
 */
using Outside.Shop;

namespace Quenza.Nexo.IAP;

/// <summary>Registers the store for card payments with the shop.</summary>
public class StripeStoreModule : StoreModule
{
    public override void Configure() => RegisterStore(Vrelworks.Framework.Services.IAP.Standalone.StripeStore.Name, InstantiateMyStore());

    public StripeStore InstantiateMyStore()
    {
        var configuration = new StripeStoreConfiguration();
        BindConfiguration<IStripeStoreConfiguration>(configuration);
        var store = new StripeStore(configuration);
        BindExtension<IStripeStoreExtension>(store);
        return store;
    }
}
