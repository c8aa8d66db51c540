using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Nexo;
using Outside;
using Outside.Advertising;
using Quenza.Ads;
using Quenza.Ads.Engine.QuenzaInGame;
using Quenza.Ads.QuenzaInGame;
using Xunit;

namespace Publisher.Tests.Ads
{
    /// <summary>Tests ads inside the game's scene, with and without the optional module that draws them.</summary>
    public sealed class InGameAdTests : AdTestBase
    {
        public InGameAdTests() => QuenzaInGameManager.CurrentLog = new QuenzaInGameManager.CallLog();

        [Theory]
        [InlineData(false, AdOutcome.Succeeded, true, "N/A Disabled")]
        [InlineData(true, AdOutcome.Succeeded, false, "N/A Disabled")]
        [InlineData(true, AdOutcome.Succeeded, true, "7 Initialized")]
        public void TheModuleStartsOnlyIfThePluginAllowsIt(bool isAllowed, AdOutcome startOutcome, bool isInstalled, string expected)
        {
            QuenzaInGameManager.CurrentLog = isInstalled ? QuenzaInGameManager.CurrentLog : null;
            ChangeAdSettings(settings => settings with { HasInGameAds = isAllowed, Start = startOutcome });
            Assert.Equal("N/A Disabled", $"{AdManager.GetQigProviderVersion()} {AdManager.QIGInitStatus}");

            StartSessionAndWait();
            Assert.Equal(expected, $"{AdManager.GetQigProviderVersion()} {AdManager.QIGInitStatus}");
        }

        /// <summary>A finalizer detects the undisposed ad on another thread, which must not call the plugin.</summary>
        [Fact]
        public void AnAdThatIsNotDisposedIsOnlyLogged()
        {
            StartSessionAndWait();
            var warnings = new ConcurrentQueue<string>();
            var hashCodes = new List<int>();
            EngineConsole.MessageLogged += (message, _, kind) => warnings.Enqueue($"{kind}: {message}");
            var plugin = PlatformServices.Java.GetClass("com.quenza.sdk.mobileads.nexo.NexoHelper");
            var recorder = new PluginObjectRecorder(plugin, hashCodes);
            PlatformServices.Java.Register("com.quenza.sdk.mobileads.nexo.NexoHelper", recorder);
            NativeInterface.Initialize();
            LeakAd();
            GC.Collect();
            GC.WaitForPendingFinalizers();
            Host.RunFrames();

            Assert.Equal(
                ["Warning: NativeQuenzaInGameAd: Dispose() has not been called. NativeQuenzaInGameAd[slot, barn] is leaking."], warnings);
            Assert.Equal(0, recorder.DestroyedCount);

            var ad = new NativeQuenzaInGameAd("slot", "barn");
            ad.Dispose();
            ad.Dispose();
            Assert.Equal(1, recorder.DestroyedCount);
        }

        [MethodImpl(MethodImplOptions.NoInlining)]
        private static void LeakAd() => _ = new NativeQuenzaInGameAd("slot", "barn");

        [Fact]
        public void TheModuleLoadsAdsAndReportsEvents()
        {
            ChangeAdSettings(static settings => settings with { HasInGameAds = true });
            StartSessionAndWait();
            var log = QuenzaInGameManager.CurrentLog!;
            AdManager.CreateQIGAd("slot", "barn", quenzaInGameAdDelegate: null);
            Host.RunFrames(3);
            ChangeAdSettings(static settings => settings with { Load = AdOutcome.Failed });
            log.Ad!.LoadNextAvailableAd();
            Host.RunFrames(3);
            log.Ad.ReportEvent(new ReportCreator().ReportLoadLineItem(5));
            Assert.Contains("""loadLineItem {"startMs":5}""", SimulatedAds.Events);

            log.Ad.Dispose();
            AdManager.Dispose();
            Assert.Equal(["begun", "load slot-barn 30", "nothing for slot barn", "ended"], log);
        }
    }
}

namespace Quenza.Ads.QuenzaInGame
{
    /// <summary>
    /// The optional module that draws the ads. The SDK finds this class by its full name. The constructor throws an exception if
    /// <see cref="CurrentLog"/> is null.
    /// </summary>
    public sealed class QuenzaInGameManager : IQuenzaInGameManager
    {
        private readonly CallLog _log = CurrentLog ?? throw new InvalidOperationException("There is no module.");

        public static CallLog? CurrentLog { get; set; }

        public QIGInitStatus InitStatus => QIGInitStatus.Initialized;

        public ReportCreator ReportCreator { get; } = new();

        public void Init() => _log.Add("begun");

        public void Dispose() => _log.Add("ended");

        public void LoadAd(string? adSlot, string? surfaceName, QuenzaInGameAdDetails? qigDetails) =>
            _log.Add($"load {qigDetails?.adUnitId} {qigDetails?.rotationInterval}");

        public void OnLoadAdFailed(string? adSlot, string? surfaceName) => _log.Add($"nothing for {adSlot} {surfaceName}");

        public void CreateAd(string? adSlot, string? surfaceName, IQuenzaInGameAdDelegate? quenzaInGameAdDelegate)
        {
            _log.Ad = new NativeQuenzaInGameAd(adSlot, surfaceName);
            _log.Ad.LoadAd(isPrecache: false);
        }

        public void SelectAds(string? adSlot, string? surfaceName) => _log.Add("select");

        public void SetAdContainer(string? slotName, string? surfaceName, IQuenzaInGameAdContainer? container) => _log.Add("container");

        public void DestroyAd(string? adSlot, string? surfaceName) => _log.Add("destroy");

        public void ShowAd(string? adSlot, string? surfaceName) => _log.Add("show");

        public void HideAd(string? adSlot, string? surfaceName) => _log.Add("hide");

        public string? GetProviderVersion() => "7";

        public sealed class CallLog : List<string>
        {
            public NativeQuenzaInGameAd? Ad { get; set; }
        }
    }
}
