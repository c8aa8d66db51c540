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
    private const string Trial = "ORCHADO_KILLED_PURCHASE";
    private const int Gold = 2500;
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(3);

    [Fact]
    public void WhoeverHasPaidHasHisGoodsOnceWheneverTheProcessDies()
    {
        var trials = Enum.GetNames<PurchaseMoment>().Prepend("Asked").Select(Begin).ToList();
        foreach (var (moment, folder, process) in trials)
        {
            Assert.True(process.WaitForExit(Patience), $"{moment}: the process lives on.");
            Assert.True(process.ExitCode is not (0 or 1), $"{moment}: the process ended by itself.");
            process.Dispose();
            for (var start = 1; start <= 2; start++)
            {
                var shop = new PracticeShop();
                using var game = new PlayedGame(folder, () => Surroundings.Shop = shop);
                game.Host.Run(1);
                var isPaid = moment != "Asked";
                Assert.Equal(isPaid ? [ShopPurchaseState.Closed] : [], shop.Purchases.Select(static purchase => purchase.State));
                Assert.Equal((moment, isPaid, isPaid ? Gold : 0), (moment, game.Player.hasStarterPack, game.Player.softCurrency - BeginnersGold));
            }

            Directory.Delete(folder, recursive: true);
        }
    }

    /// <summary>The process that dies. It runs only where the other test has started it.</summary>
    [Fact(Explicit = true)]
    public void Buy()
    {
        if (Environment.GetEnvironmentVariable(Trial)?.Split('|') is not [var moment, var folder])
        {
            return;
        }

        using var game = new PlayedGame(folder, static () =>
        {
            Surroundings.Shop = new PracticeShop();
            TestShop.LetEverybodyBuy();
        });
        (game.Player.softCurrency, game.Player.xpLevel) = (BeginnersGold, 3);
        GameServices.GetDB().SetInt("game_index", 2, true);
        GameServices.GetOffers().GetOfferStatus(OfferProvider.OFFER_STARTER_PACK, true);
        if (moment != "Asked")
        {
            PurchaseWatch.When(Enum.Parse<PurchaseMoment>(moment), Process.GetCurrentProcess().Kill);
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

    private static (string Moment, string Folder, Process Process) Begin(string moment)
    {
        var folder = Directory.CreateTempSubdirectory("farm-").FullName;
        var start = new ProcessStartInfo(Environment.ProcessPath!, ["-method", $"{typeof(KilledPurchaseTests).FullName}.{nameof(Buy)}", "-explicit", "only"])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            Environment = { [Trial] = $"{moment}|{folder}" },
        };
        var process = Process.Start(start)!;
        process.OutputDataReceived += static (_, _) => { };
        process.ErrorDataReceived += static (_, _) => { };
        process.BeginOutputReadLine();
        process.BeginErrorReadLine();
        return (moment, folder, process);
    }
}
