using System.Diagnostics;
using Game.Tests.Menus;
using MenuSystem;
using Nexo;
using Outside;
using Outside.Shop;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>Kills real processes during a purchase, and tests the next start.</summary>
public sealed class PurchaseCrashTests
{
    private const int InitialGold = 40;
    private const int PackGold = 2500;

    [Fact]
    public void APaidPackIsGrantedOnceWheneverTheProcessCrashes()
    {
        // The first crash occurs before the player has paid.
        var moments = Enum.GetNames<PurchaseStage>().Prepend("Asked");
        foreach (var (moment, folder) in CrashingProcess.RunAll(BuyPackAndCrash, moments))
        {
            for (var start = 1; start <= 2; start++)
            {
                var shop = new SimulatedShop();
                using var game = new HeadlessGame(folder, () => PlatformServices.Shop = shop);
                game.Host.Run(1);
                var isPaid = moment != "Asked";
                Assert.Equal(isPaid ? [ShopPurchaseState.Confirmed] : [], shop.Purchases.Select(static purchase => purchase.State));

                // Both values contain the moment, so that the message of a failed assertion shows it.
                var expectedGold = isPaid ? InitialGold + PackGold : InitialGold;
                Assert.Equal((moment, isPaid, expectedGold), (moment, game.Player.hasStarterPack, game.Player.softCurrency));
            }
        }
    }

    /// <summary>
    /// Runs in the process that is killed. Does nothing unless <see cref="APaidPackIsGrantedOnceWheneverTheProcessCrashes"/> has started
    /// this process.
    /// </summary>
    [Fact(Explicit = true)]
    public void BuyPackAndCrash()
    {
        if (CrashingProcess.CurrentCrash is not var (moment, folder))
        {
            return;
        }

        using var game = new HeadlessGame(folder, static () =>
        {
            PlatformServices.Shop = new SimulatedShop();
            TestShop.AllowAllPurchases();
        });
        game.Player.softCurrency = InitialGold;

        // The starter pack is offered from the player's second visit and level 3 on.
        game.Player.xpLevel = 3;
        GameServices.GetDB().SetInt("game_index", 2, flush: true);
        GameServices.GetOffers().GetOfferStatus(OfferProvider.OFFER_STARTER_PACK, canInitiateEvent: true);
        if (moment != "Asked")
        {
            PurchaseWatch.RunAtStage(Enum.Parse<PurchaseStage>(moment), Process.GetCurrentProcess().Kill);
        }

        game.ShowMenu(MenuType.StarterPack);
        game.Tap(game.GetMenu<StarterPackMenu>().purchaseButton);
        game.Host.Run(1);
        var payButton = SceneObject.Find("Buy for $4.99")!;
        if (moment == "Asked")
        {
            Process.GetCurrentProcess().Kill();
        }

        game.Host.Tap(payButton);
        game.Host.Run(2);
    }
}
