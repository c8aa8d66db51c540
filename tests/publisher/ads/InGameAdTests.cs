/*
 * Tests in-game ads together with a module, declared below, that draws nothing and writes each
 * call it receives to a log. The static CurrentLog connects the two: the tests set it before a
 * session starts, the module's constructor picks it up, and the tests compare its entries
 * afterwards. A null log makes the constructor throw, which plays the part of a module that is not
 * installed. Two other tests wrap the plugin in a recorder to count how many native objects are
 * destroyed.
 */
using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Nexo;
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
        /// <summary>
        /// The test framework creates a new instance of this class for each test, so each one
        /// begins with an empty log although the property is static.
        /// </summary>
        public InGameAdTests() => QuenzaInGameManager.CurrentLog = new QuenzaInGameManager.CallLog();

        [Theory]
        [InlineData(false, true, "N/A Disabled")]
        [InlineData(true, false, "N/A Disabled")]
        [InlineData(true, true, "7 Initialized")]
        public void TheModuleStartsOnlyIfItIsInstalledAndThePluginAllowsIt(bool isAllowed, bool isInstalled, string expectedState)
        {
            // Has to happen before the session starts, because the module reads the property only
            // while it is constructed.
            QuenzaInGameManager.CurrentLog = isInstalled ? new QuenzaInGameManager.CallLog() : null;
            ChangeAdSettings(settings => settings with { HasInGameAds = isAllowed });
            // Before the session, the state is the same in all three cases, even if the module is
            // available and allowed.
            Assert.Equal("N/A Disabled", GetModuleState());

            StartSessionAndWait();
            Assert.Equal(expectedState, GetModuleState());

            string GetModuleState() => $"{AdManager.GetQigProviderVersion()} {AdManager.QIGInitStatus}";
        }

        /// <summary>A finalizer detects the undisposed ad on another thread, which must not call the plugin.</summary>
        [Fact]
        public void AnAdThatIsNotDisposedIsOnlyLogged()
        {
            StartSessionAndWait();
            // The finalizer runs on its own thread and may log from there, so the queue must be
            // safe for concurrent use.
            var messages = new ConcurrentQueue<string>();
            EngineConsole.MessageLogged += (message, _, kind) => messages.Enqueue($"{kind}: {message}");
            // Wrapped before the ad is created, so that a destroy call for it would pass through
            // the recorder.
            var recorder = WrapPlugin(static plugin => new PluginObjectRecorder(plugin));
            LeakAd();
            GC.Collect();
            // Collecting only queues the finalizer. Waiting for it, and then letting the plugin
            // run, gives a wrong destroy call time to show up before the count is checked.
            GC.WaitForPendingFinalizers();
            WaitForPluginAndAnimations();

            Assert.Equal(
                ["Warning: NativeQuenzaInGameAd: Dispose() has not been called. NativeQuenzaInGameAd[slot, barn] is leaking."], messages);
            Assert.Equal(0, recorder.DestroyedCount);
        }

        [Fact]
        public void AnAdThatIsDisposedTwiceIsDestroyedOnce()
        {
            StartSessionAndWait();
            var recorder = WrapPlugin(static plugin => new PluginObjectRecorder(plugin));
            var ad = new NativeQuenzaInGameAd("slot", "barn");
            ad.Dispose();
            ad.Dispose();
            Assert.Equal(1, recorder.DestroyedCount);
        }

        /// <summary>Creates an ad without a reference to it. If this method were inlined, the caller could keep the ad alive.</summary>
        [MethodImpl(MethodImplOptions.NoInlining)]
        private static void LeakAd() => _ = new NativeQuenzaInGameAd("slot", "barn");

        [Fact]
        public void TheModuleLoadsAdsAndReportsEvents()
        {
            ChangeAdSettings(static settings => settings with { HasInGameAds = true });
            StartSessionAndWait();
            var log = QuenzaInGameManager.CurrentLog!;
            // The SDK forwards this to the module's CreateAd, which stores the ad in the log. That
            // is why log.Ad is set below.
            AdManager.CreateQIGAd("slot", "barn", quenzaInGameAdDelegate: null);
            WaitForPluginAndAnimations();
            // Changed only after the first load has finished, so the first load is logged as
            // "loading" and the second one as "no ad for".
            ChangeAdSettings(static settings => settings with { Load = AdOutcome.Failed });
            log.Ad!.LoadNextAvailableAd();
            WaitForPluginAndAnimations();
            log.Ad.ReportEvent(new ReportCreator().ReportLoadLineItem(5));
            Assert.Contains("""loadLineItem {"startMs":5}""", SimulatedAds.Events);

            log.Ad.Dispose();
            AdManager.Dispose();
            // Compares the whole log, so an extra call to the module fails the test too. Disposing
            // the ad adds no entry; "disposed" comes from the module.
            Assert.Equal(["started", "loading slot-barn, rotation interval 30", "no ad for slot barn", "disposed"], log);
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
        /// <summary>
        /// Each instance keeps the log it was constructed with, even if CurrentLog is replaced
        /// later.
        /// </summary>
        private readonly CallLog _log = CurrentLog ?? throw new InvalidOperationException("There is no module.");

        public static CallLog? CurrentLog { get; set; }

        public QIGInitStatus InitStatus => QIGInitStatus.Initialized;

        public ReportCreator ReportCreator { get; } = new();

        public void Init() => _log.Add("started");

        public void Dispose() => _log.Add("disposed");

        public void LoadAd(string? adSlot, string? surfaceName, QuenzaInGameAdDetails? qigDetails) =>
            _log.Add($"loading {qigDetails?.adUnitId}, rotation interval {qigDetails?.rotationInterval}");

        public void OnLoadAdFailed(string? adSlot, string? surfaceName) => _log.Add($"no ad for {adSlot} {surfaceName}");

        public void CreateAd(string? adSlot, string? surfaceName, IQuenzaInGameAdDelegate? quenzaInGameAdDelegate)
        {
            // Stored before loading starts, so the test can reach the ad and later load it again,
            // report events and dispose it.
            _log.Ad = new NativeQuenzaInGameAd(adSlot, surfaceName);
            _log.Ad.LoadAd(isPrecache: false);
        }

        /// <summary>
        /// This method and the container, destroy, show and hide methods only leave an entry, so
        /// that an unexpected call becomes visible in the compared log.
        /// </summary>
        public void SelectAds(string? adSlot, string? surfaceName) => _log.Add("select");

        public void SetAdContainer(string? slotName, string? surfaceName, IQuenzaInGameAdContainer? container) => _log.Add("container");

        public void DestroyAd(string? adSlot, string? surfaceName) => _log.Add("destroy");

        public void ShowAd(string? adSlot, string? surfaceName) => _log.Add("show");

        public void HideAd(string? adSlot, string? surfaceName) => _log.Add("hide");

        public string? GetProviderVersion() => "7";

        /// <summary>
        /// Being a list itself, the log can be compared directly with the expected entries, while
        /// it also carries the created ad.
        /// </summary>
        public sealed class CallLog : List<string>
        {
            public NativeQuenzaInGameAd? Ad { get; set; }
        }
    }
}
