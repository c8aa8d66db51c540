using System.Diagnostics;
using Nexo;
using Outside;
using Outside.Advertising;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>Kills real processes during a rewarded video, and tests the next start.</summary>
public sealed class AdCrashTests
{
    private const int InitialGold = 40;
    private const int Reward = 500;

    /// <summary>
    /// The reward is granted when the video closes, and survives a crash from then on. If the network reports the reward after a restart,
    /// it is ignored.
    /// </summary>
    [Fact]
    public void ARewardIsGrantedAtMostOnceWheneverTheProcessCrashes()
    {
        // The processes crash during the video, after the player has earned the reward, and after the game has granted it.
        foreach (var (moment, folder) in CrashingProcess.RunAll(WatchVideoAndCrash, ["Shown", "Earned", "Paid"]))
        {
            for (var start = 1; start <= 2; start++)
            {
                using var game = new HeadlessGame(folder, hasAds: true);
                game.Host.Run(1);

                // Both values contain the moment, so that the message of a failed assertion shows it.
                var expectedGold = moment == "Paid" ? InitialGold + Reward : InitialGold;
                Assert.Equal((moment, expectedGold), (moment, game.Player.softCurrency));

                // The network reports a reward that was earned before the crash.
                var eventNames = PlatformServices.Ads.Events;
                var hasCredit = eventNames.Any(static name => name.StartsWith("OnCreditAvailable", StringComparison.Ordinal));
                var expectsCredit = start == 1 && moment != "Shown";
                Assert.Equal((moment, expectsCredit), (moment, hasCredit));
            }
        }
    }

    /// <summary>
    /// Runs in the process that is killed. Does nothing unless <see cref="ARewardIsGrantedAtMostOnceWheneverTheProcessCrashes"/> has
    /// started this process.
    /// </summary>
    [Fact(Explicit = true)]
    public void WatchVideoAndCrash()
    {
        if (CrashingProcess.CurrentCrash is not var (moment, folder))
        {
            return;
        }

        using var game = new HeadlessGame(folder, hasAds: true);
        game.Player.softCurrency = InitialGold;
        GameServices.GetAdManager().PrepareRewardedVideo();
        game.Host.RunFrames(8);
        PlatformServices.Ads.Settings = PlatformServices.Ads.Settings with { Viewer = AdViewerBehavior.Player };
        GameServices.GetAdManager().ShowRewardedVideo(() =>
        {
            game.Player.softCurrency += Reward;
            MainThread.Post(Process.GetCurrentProcess().Kill);
        });

        // The player has earned the reward after eight seconds.
        game.Host.Run(moment == "Shown" ? 5 : 9);
        if (moment != "Paid")
        {
            // Writes the data that would already be on disk by now.
            Preferences.Save();
            Process.GetCurrentProcess().Kill();
        }

        // Closes the video.
        game.Host.PressKeys(Key.Escape);
        game.Host.Run(5);
    }
}
