using Game.Tests.Menus;
using MenuSystem;
using Nexo;
using Outside;
using Outside.Shop;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>What a player buys in the practice shop, by the panels that he sees.</summary>
public sealed class SimulatedPurchaseTests : IDisposable
{
    private const int Gold = 100;
    private readonly PlayedGame _game = new(prepare: OpenShop);

    public SimulatedPurchaseTests()
    {
        (_game.Player.softCurrency, _game.Player.xpLevel) = (Gold, 3);
        GameServices.GetDB().SetInt("game_index", 2, true);
        GameServices.GetOffers().GetOfferStatus(OfferProvider.OFFER_STARTER_PACK, true);
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void WhatWasBoughtComesBackWhenTheDataOfThePlayerWereDeleted()
    {
        BuyStarterPack("Buy for $4.99");
        Assert.Equal((true, Gold + 2500), (_game.Player.hasStarterPack, _game.Player.softCurrency));

        GameServices.DeleteDataFromDevice();
        _game.Restart(prepare: OpenShop);
        var beginnersGold = _game.Player.softCurrency;
        Assert.False(_game.Player.hasStarterPack);
        _game.Open(MenuType.Settings);
        _game.Tap(_game.Menu<SettingsMenu>().RestorePurchasesButton);
        _game.Host.Run(1);
        Assert.Equal((true, true, beginnersGold), (_game.Player.hasStarterPack, _game.Player.hasRemoveAds, _game.Player.softCurrency));
        Assert.False(GameServices.GetPurchaseHandlerService().HasUnhandledPurchaseItem());
    }

    [Fact]
    public void APurchaseThatADeveloperApprovesLaterBringsEverythingAndAWordToThePlayer()
    {
        BuyStarterPack("Ask the family");
        Assert.Contains("Your purchase has been sent for approval", _game.Texts());
        _game.Restart(prepare: OpenShop);
        Assert.False(_game.Player.hasStarterPack);

        DeveloperPanel.Initialize();
        _game.Host.PressKeys(Key.Developer);
        _game.Host.Tap(SceneObject.Find("Shop")!);
        _game.Host.Tap(SceneObject.Find("Approve")!);
        _game.Host.PressKeys(Key.Developer);
        _game.Host.RunFrames(3);
        Assert.Equal((true, Gold + 2500), (_game.Player.hasStarterPack, _game.Player.softCurrency));

        _game.Open(MenuType.Settings);
        _game.Tap(_game.Menu<SettingsMenu>().CloseButton);
        _game.Host.Run(0.7);
        Assert.Contains("Your purchase got approved and completed!", _game.Texts());
    }

    /// <summary>What is missing there would just not be on sale.</summary>
    [Fact]
    public void ThePracticeShopHasAllThatTheGameSells() =>
        Assert.Equal(new StoreConfig().GetProductIDs(), GameServices.GetStore().products!.Select(static product => product.id));

    private static void OpenShop()
    {
        PlatformServices.Shop = new SimulatedShop { OffersFailures = true };
        TestShop.LetEverybodyBuy();
    }

    private void BuyStarterPack(string answer)
    {
        _game.Open(MenuType.StarterPack);
        _game.Tap(_game.Menu<StarterPackMenu>().purchaseButton);
        _game.Host.Run(1);
        _game.Host.Tap(SceneObject.Find(answer)!);
        _game.Host.Run(1);
    }
}
