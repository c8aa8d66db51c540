using System.Diagnostics;
using Nexo;
using Outside;
using Outside.Advertising;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>Processes that really die around a video, and what their successors find.</summary>
public sealed class KilledAdTests
{
    private const int Before = 40;
    private const int Reward = 500;

    /// <summary>The reward comes with the end of the video, and is not lost then. What the network still owes pays nobody.</summary>
    [Fact]
    public void AVideoPaysOnceOrNotAtAllWheneverTheProcessDies()
    {
        foreach (var (moment, folder) in DyingProcess.RunAll(Watch, ["Shown", "Earned", "Paid"]))
        {
            for (var start = 1; start <= 2; start++)
            {
                using var game = new PlayedGame(folder, hasAds: true);
                game.Host.Run(1);
                Assert.Equal((moment, moment == "Paid" ? Before + Reward : Before), (moment, game.Player.softCurrency));
                var isOwed = PlatformServices.Ads.Events.Any(static text => text.StartsWith("OnCreditAvailable", StringComparison.Ordinal));
                Assert.Equal((moment, start == 1 && moment != "Shown"), (moment, isOwed));
            }
        }
    }

    /// <summary>The process that dies. It runs only where the other test has started it.</summary>
    [Fact(Explicit = true)]
    public void Watch()
    {
        if (DyingProcess.Own is not var (moment, folder))
        {
            return;
        }

        using var game = new PlayedGame(folder, hasAds: true);
        game.Player.softCurrency = Before;
        GameServices.GetAdManager().PrepareRewardedVideo();
        game.Host.RunFrames(8);
        PlatformServices.Ads.Settings = PlatformServices.Ads.Settings with { Viewer = AdViewer.Player };
        GameServices.GetAdManager().ShowRewardedVideo(() =>
        {
            game.Player.softCurrency += Reward;
            MainThread.Post(Process.GetCurrentProcess().Kill);
        });
        game.Host.Run(moment == "Shown" ? 5 : 9);
        if (moment != "Paid")
        {
            // The disk has had its time.
            Preferences.Save();
            Process.GetCurrentProcess().Kill();
        }

        game.Host.PressKeys(Key.Back);
        game.Host.Run(5);
    }
}
