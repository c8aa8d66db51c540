/*
 * Plays purchases of the starter pack through the dialogs of the simulated shop, from the menu
 * button to the granted goods. The constructor gives the player the progress that the offer needs
 * and starts the offer, and BuyStarterPack then presses the dialog button that decides the
 * outcome. Restarts receive OpenShop again, which installs a new shop object, yet earlier
 * purchases can still be restored or approved afterwards.
 */
using Game.Tests.Menus;
using MenuSystem;
using Nexo;
using Outside;
using Outside.Shop;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>Tests purchases with the dialogs of the simulated shop.</summary>
public sealed class SimulatedPurchaseTests : IDisposable
{
    private const int InitialGold = 100;
    private const int PackGold = 2500;
    private readonly HeadlessGame _game = new(configure: OpenShop);

    public SimulatedPurchaseTests()
    {
        _game.Player.softCurrency = InitialGold;

        // The starter pack is offered from the player's second visit and level 3 on.
        _game.Player.xpLevel = 3;
        GameServices.GetDB().SetInt("game_index", 2, flush: true);
        // The call is made for its effect: it begins the offer. The level and the game index must
        // be set before it.
        GameServices.GetOffers().GetOfferStatus(OfferProvider.OFFER_STARTER_PACK, canInitiateEvent: true);
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void PurchasesCanBeRestoredAfterTheDataWasDeleted()
    {
        BuyStarterPack("Buy for $4.99");
        Assert.True(_game.Player.hasStarterPack);
        Assert.Equal(InitialGold + PackGold, _game.Player.softCurrency);

        // This erases the player's data, but not the shop's record of the purchase, from which the
        // pack is restored below.
        GameServices.DeleteDataFromDevice();
        _game.Restart(configure: OpenShop);
        // A new player has some gold already, so the amount is noted before the restoration for
        // comparison.
        var beginnersGold = _game.Player.softCurrency;
        Assert.False(_game.Player.hasStarterPack);

        _game.ShowMenu(MenuType.Settings);
        _game.Tap(_game.GetMenu<SettingsMenu>().RestorePurchasesButton);
        _game.Host.Run(1);
        Assert.True(_game.Player.hasStarterPack);
        Assert.True(_game.Player.hasRemoveAds);
        // Restoring returns the pack and the removal of ads, but not the gold, which could
        // otherwise be collected again by deleting the data repeatedly.
        Assert.Equal(beginnersGold, _game.Player.softCurrency);
        Assert.False(GameServices.GetPurchaseHandlerService().HasUnhandledPurchaseItem());
    }

    [Fact]
    public void APurchaseThatIsApprovedLaterIsGrantedAndReported()
    {
        BuyStarterPack("Ask the family");
        Assert.Contains("Your purchase has been sent for approval", _game.GetVisibleTexts());
        _game.Restart(configure: OpenShop);
        // The purchase is still waiting for approval, so the restart alone must not grant it.
        Assert.False(_game.Player.hasStarterPack);

        DeveloperPanel.Initialize();
        _game.Host.PressKeys(Key.DeveloperConsole);
        _game.Host.Tap(SceneObject.Find("Shop")!);
        _game.Host.Tap(SceneObject.Find("Approve")!);
        _game.Host.PressKeys(Key.DeveloperConsole);
        _game.Host.RunFrames(3);
        Assert.True(_game.Player.hasStarterPack);
        // The 100 gold from before the restart are still there, and the pack adds 2500 once.
        Assert.Equal(InitialGold + PackGold, _game.Player.softCurrency);

        _game.ShowMenu(MenuType.Settings);
        _game.Tap(_game.GetMenu<SettingsMenu>().CloseButton);
        _game.Host.Run(0.7);
        // The message is looked for only after a menu was opened and closed again and 0.7 seconds
        // have passed.
        Assert.Contains("Your purchase got approved and completed!", _game.GetVisibleTexts());
    }

    /// <summary>A product that the simulated shop lacks would silently not be for sale.</summary>
    [Fact]
    public void TheSimulatedShopHasAllProductsOfTheGame() =>
        Assert.Equal(new StoreConfig().GetProductIDs(), GameServices.GetStore().products!.Select(static product => product.id));

    private static void OpenShop()
    {
        PlatformServices.Shop = new SimulatedShop { ShowsFailureButtons = true };
        TestShop.AllowAllPurchases();
    }

    /// <summary>
    /// The caption selects the outcome: "Buy for $4.99" completes the purchase at once, while "Ask
    /// the family" leaves it pending.
    /// </summary>
    private void BuyStarterPack(string button)
    {
        _game.ShowMenu(MenuType.StarterPack);
        _game.Tap(_game.GetMenu<StarterPackMenu>().purchaseButton);
        _game.Host.Run(1);
        _game.Host.Tap(SceneObject.Find(button)!);
        _game.Host.Run(1);
    }
}
