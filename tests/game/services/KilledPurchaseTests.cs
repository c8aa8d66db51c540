/*
 * Kills real processes at different moments of a purchase and checks what later starts find in the
 * same data folder. The outer test passes the moments to DyingProcess.RunAll, "Asked" first and
 * then the name of each PurchaseStage. Buy does its work only in a process for which
 * DyingProcess.Own gives a moment and a folder, and it kills that process itself. The folder is
 * what links the two sides.
 */
using System.Diagnostics;
using Game.Tests.Menus;
using MenuSystem;
using Nexo;
using Outside;
using Outside.Shop;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>Processes that really die in the middle of a purchase, and what their successors find.</summary>
public sealed class KilledPurchaseTests
{
    private const int Gold = 2500;

    [Fact]
    public void WhoeverHasPaidHasHisGoodsOnceWheneverTheProcessDies()
    {
        foreach (var (moment, folder) in DyingProcess.RunAll(Buy, Enum.GetNames<PurchaseStage>().Prepend("Asked")))
        {
            // The second start shows that goods granted by the first one are not granted again.
            for (var start = 1; start <= 2; start++)
            {
                var shop = new SimulatedShop();
                using var game = new PlayedGame(folder, () => PlatformServices.Shop = shop);
                game.Host.Run(1);
                var isPaid = moment != "Asked";
                Assert.Equal(isPaid ? [ShopPurchaseState.Confirmed] : [], shop.Purchases.Select(static purchase => purchase.State));
                // Gold is compared as a gain over the starting amount: 2540 - 40 = 2500 after
                // payment, 40 - 40 = 0 otherwise.
                Assert.Equal((moment, isPaid, isPaid ? Gold : 0), (moment, game.Player.hasStarterPack, game.Player.softCurrency - BeginnersGold));
            }
        }
    }

    /// <summary>The process that dies. It runs only where the other test has started it.</summary>
    [Fact(Explicit = true)]
    public void Buy()
    {
        if (DyingProcess.Own is not var (moment, folder))
        {
            return;
        }

        using var game = new PlayedGame(folder, static () =>
        {
            PlatformServices.Shop = new SimulatedShop();
            TestShop.LetEverybodyBuy();
        });
        (game.Player.softCurrency, game.Player.xpLevel) = (BeginnersGold, 3);
        GameServices.GetDB().SetInt("game_index", 2, true);
        GameServices.GetOffers().GetOfferStatus(OfferProvider.OFFER_STARTER_PACK, true);
        if (moment != "Asked")
        {
            // The kill is registered before the menu opens, so that it is in place when the
            // purchase reaches the stage.
            PurchaseWatch.RunAtStage(Enum.Parse<PurchaseStage>(moment), Process.GetCurrentProcess().Kill);
        }

        game.Open(MenuType.StarterPack);
        game.Tap(game.Menu<StarterPackMenu>().purchaseButton);
        game.Host.Run(1);
        var pay = SceneObject.Find("Buy for $4.99")!;
        if (moment == "Asked")
        {
            Process.GetCurrentProcess().Kill();
        }

        game.Host.Tap(pay);
        game.Host.Run(2);
    }

    private const int BeginnersGold = 40;
}
