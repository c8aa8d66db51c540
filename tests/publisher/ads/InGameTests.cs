/*
 * Follows ads in the game's scene through a module, declared below, that takes notes instead of
 * drawing. The notes in the static property Present are handed to the module when it is
 * constructed; without them its constructor throws, as if there were no module. The tests
 * therefore set Present first, then call Begin, and read the notes at the end. One test puts a
 * recorder in front of the plug-in's Java class to count the ads that are given back.
 */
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
    /// <summary>Ads within the game's scene, with and without the module that draws them.</summary>
    public sealed class InGameTests : AdEngineTest
    {
        /// <summary>
        /// Runs before each test, so that no notes are left over from the one before.
        /// </summary>
        public InGameTests() => QuenzaInGameManager.Present = new QuenzaInGameManager.Notes();

        [Theory]
        [InlineData(false, AdOutcome.Succeeded, true, "N/A Disabled")]
        [InlineData(true, AdOutcome.Succeeded, false, "N/A Disabled")]
        [InlineData(true, AdOutcome.Succeeded, true, "7 Initialized")]
        public void TheModuleRunsWhereThePlugInAllowsIt(bool isAllowed, AdOutcome start, bool isPresent, string expected)
        {
            // Keeps the notes from the constructor or takes them away. This must precede Begin,
            // where the module is looked up.
            QuenzaInGameManager.Present = isPresent ? QuenzaInGameManager.Present : null;
            Behave(manners => manners with { HasInGameAds = isAllowed, Start = start });
            // Nothing is known of the module before the session begins, whatever the case.
            Assert.Equal("N/A Disabled", $"{Facade.GetQigProviderVersion()} {Facade.QIGInitStatus}");
            Begin();
            Assert.Equal(expected, $"{Facade.GetQigProviderVersion()} {Facade.QIGInitStatus}");
        }

        /// <summary>That nobody disposes an ad is noticed on another thread, from which nobody may call the plug-in.</summary>
        [Fact]
        public void AnAdThatNobodyDisposesIsOnlyMentioned()
        {
            Begin();
            var (warnings, codes) = (new ConcurrentQueue<string>(), new List<int>());
            // The queue takes messages from several threads, since the warning about a lost ad may
            // come from the finalizer's thread.
            EngineConsole.MessageLogged += (message, _, kind) => warnings.Enqueue($"{kind}: {message}");
            var plugin = PlatformServices.Java.GetClass("com.quenza.sdk.mobileads.nexo.NexoHelper");
            var recorder = new Recorder(plugin, codes);
            // The recorder takes the place of the class under the same name and passes the calls
            // on. Initialize follows the registration, and the count of 1 at the end shows that
            // calls then reach the recorder.
            PlatformServices.Java.Register("com.quenza.sdk.mobileads.nexo.NexoHelper", recorder);
            NativeInterface.Initialize();
            Lose();
            GC.Collect();
            GC.WaitForPendingFinalizers();
            // Gives work that was put off to a later frame the chance to run, so that a count of 0
            // means something.
            Host.RunFrames();

            Assert.Equal(["Warning: NativeQuenzaInGameAd: Dispose() has not been called. NativeQuenzaInGameAd[slot, barn] is leaking."], warnings);
            Assert.Equal(0, recorder.Destroyed);

            // The lost ad has added nothing to the count, so the 1 below belongs to this ad alone,
            // although it is disposed twice.
            var ad = new NativeQuenzaInGameAd("slot", "barn");
            ad.Dispose();
            ad.Dispose();
            Assert.Equal(1, recorder.Destroyed);
        }

        /// <summary>
        /// Were this inlined, the caller's frame might keep the ad alive, and its finalizer would
        /// not run during the test.
        /// </summary>
        [MethodImpl(MethodImplOptions.NoInlining)]
        private static void Lose() => _ = new NativeQuenzaInGameAd("slot", "barn");

        [Fact]
        public void TheModuleLearnsWhatToDrawAndReportsIt()
        {
            Behave(static manners => manners with { HasInGameAds = true });
            Begin();
            var told = QuenzaInGameManager.Present!;
            Facade.CreateQIGAd("slot", "barn", null);
            Host.RunFrames(3);
            // The first load is over by now, so only the next one fails and reaches
            // OnLoadAdFailed.
            Behave(static manners => manners with { Load = AdOutcome.Failed });
            told.Ad!.LoadNextAvailableAd();
            Host.RunFrames(3);
            told.Ad.ReportEvent(new ReportCreator().ReportLoadLineItem(5));
            Assert.Contains("""loadLineItem {"startMs":5}""", Ads.Events);
            told.Ad.Dispose();
            Facade.Dispose();
            // The four notes come from Init, from the ad's first load, from the failed second load
            // and from the module's own Dispose, in this order.
            Assert.Equal(["begun", "load slot-barn 30", "nothing for slot barn", "ended"], told);
        }
    }
}

namespace Quenza.Ads.QuenzaInGame
{
    /// <summary>The module that is looked up by this name; missing while nobody takes notes.</summary>
    public sealed class QuenzaInGameManager : IQuenzaInGameManager
    {
        /// <summary>
        /// Read once for each module. A null here ends the construction, and no half-made module
        /// remains.
        /// </summary>
        private readonly Notes _notes = Present ?? throw new InvalidOperationException("There is no module.");

        public static Notes? Present { get; set; }

        public QIGInitStatus InitStatus => QIGInitStatus.Initialized;

        public ReportCreator ReportCreator { get; } = new();

        public void Init() => _notes.Add("begun");

        public void Dispose() => _notes.Add("ended");

        public void LoadAd(string? adSlot, string? surfaceName, QuenzaInGameAdDetails? qigDetails) =>
            _notes.Add($"load {qigDetails?.adUnitId} {qigDetails?.rotationInterval}");

        public void OnLoadAdFailed(string? adSlot, string? surfaceName) => _notes.Add($"nothing for {adSlot} {surfaceName}");

        public void CreateAd(string? adSlot, string? surfaceName, IQuenzaInGameAdDelegate? quenzaInGameAdDelegate)
        {
            // The ad is noted before it loads, since the test needs it later to load again, report
            // and dispose.
            _notes.Ad = new NativeQuenzaInGameAd(adSlot, surfaceName);
            _notes.Ad.LoadAd(isPrecache: false);
        }

        /// <summary>
        /// Not expected in these tests. A call to this or to the other methods with a one-word note
        /// would spoil the comparison of all notes.
        /// </summary>
        public void SelectAds(string? adSlot, string? surfaceName) => _notes.Add("select");

        public void SetAdContainer(string? slotName, string? surfaceName, IQuenzaInGameAdContainer? container) => _notes.Add("container");

        public void DestroyAd(string? adSlot, string? surfaceName) => _notes.Add("destroy");

        public void ShowAd(string? adSlot, string? surfaceName) => _notes.Add("show");

        public void HideAd(string? adSlot, string? surfaceName) => _notes.Add("hide");

        public string? GetProviderVersion() => "7";

        public sealed class Notes : List<string>
        {
            public NativeQuenzaInGameAd? Ad { get; set; }
        }
    }
}
