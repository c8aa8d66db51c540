/*
 * Builds a console page that controls a simulated ad network and exercises the game's own ad code
 * against it. The upper half edits the network's settings: each setter replaces the whole settings
 * value with a changed copy, so the network holds the only state and the page keeps none. The
 * lower half calls the ad manager and ad service as the game does, and shows their state beside
 * the network's recorded calls. Choices travel as list indexes, so captions and values must stay
 * in the same order.
 */
using Nexo;
using Outside;
using Outside.Advertising;
using Quenza.Ads.TestConsole;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Advertising;

namespace Vrelworks.Orchado;

/// <summary>Configures the simulated ad network, shows each kind of ad, and lists the calls that the network has received.</summary>
internal sealed class AdsPage : DeveloperPage
{
    /// <summary>
    /// Limits the list to the last 14 entries of the network's events, which keep their order.
    /// </summary>
    private const int MaxShownEvents = 14;

    /// <summary>The captions of the <see cref="AdOutcome"/> values, in the same order.</summary>
    private static readonly string[] OutcomeCaptions = ["Succeeds", "Fails", "No response", "Out of memory"];

    /// <summary>The captions of the <see cref="AdViewerBehavior"/> values, in the same order.</summary>
    private static readonly string[] ViewerCaptions = ["The player", "Watches to the end", "Closes it at once"];
    /// <summary>
    /// The choices for the loading time in seconds. The captions are made from this array and
    /// SetLoadTime indexes into it, so a new time needs to be added only here.
    /// </summary>
    private static readonly float[] LoadTimes = [1.5f, 0, 10, 60];

    public override string Name => "Ads";

    private static SimulatedAds AdNetwork => PlatformServices.Ads;

    /// <summary>
    /// Changes must be assigned back through the setter. A copy made using "with" has no effect on
    /// the network until then.
    /// </summary>
    private static AdSimulationSettings AdSettings
    {
        get => AdNetwork.Settings;
        set => AdNetwork.Settings = value;
    }

    /// <summary>
    /// Tells whether the game was started with ads. Code that calls the ad service checks this
    /// first.
    /// </summary>
    private static bool HasAdService => ServiceLocator.Instance.HasService<IAdvertisingService>();

    /// <summary>
    /// The spreads run both iterators to the end at once, so the settings passed as plain values
    /// are those at the time of the build.
    /// </summary>
    public override IEnumerable<SceneObject?> Build() => [.. BuildSettings(), .. BuildActions()];

    private static IEnumerable<SceneObject?> BuildSettings()
    {
        // The invariant format gives "1.5 s" in every language, never "1,5 s".
        string[] loadTimeCaptions = [.. LoadTimes.Select(static time => FormattableString.Invariant($"{time} s"))];
        // A time that is not in the array gives -1, which Math.Max turns into 0. The list then
        // shows "1.5 s" although the network uses another time.
        var loadTimeIndex = Math.Max(0, Array.IndexOf(LoadTimes, AdSettings.LoadSeconds));
        // "Any" takes index 0 and moves each house ad up by one. GetNextAdIndex and SetNextAd both
        // allow for this shift.
        string[] adTitles = ["Any", .. SimulatedAds.HouseAdTitles];

        yield return Ui.Heading("Simulated ads");
        // The start never fails because of low memory, which is the last outcome.
        var startOutcomeCaptions = OutcomeCaptions[..^1];
        yield return Ui.Setting("Next start", startOutcomeCaptions, (int)AdSettings.Start, SetStartOutcome);
        yield return Ui.Setting("Loading", OutcomeCaptions, (int)AdSettings.Load, SetLoadOutcome);
        yield return Ui.Setting("Loading time", loadTimeCaptions, loadTimeIndex, SetLoadTime);
        yield return Ui.Setting("Showing", OutcomeCaptions, (int)AdSettings.Show, SetShowOutcome);
        yield return Ui.Setting("Viewer", ViewerCaptions, (int)AdSettings.Viewer, SetViewer);
        yield return Ui.Setting("Next ad", adTitles, GetNextAdIndex(), SetNextAd);
        yield return Ui.Setting("Error code for rewards", AdSettings.CreditError, SetCreditError, "no error");
        // This setting takes a function to read its value, unlike the ones above, which take the
        // value itself.
        yield return Ui.Setting("Modules can show ads in the scene", static () => AdSettings.HasInGameAds, SetHasInGameAds);
    }

    private static IEnumerable<SceneObject?> BuildActions()
    {
        yield return Ui.Heading("Test console");
        yield return Ui.Buttons(columnCount: 1, ("Open the test console", static () => CloseConsoleAndRun(QADEUIManager.Open)));

        yield return Ui.Heading("Current state");
        yield return Ui.LiveText(DescribeState);
        yield return Ui.Buttons(
            columnCount: 3,
            ("Show a video", static () => ShowAd(static ads => ads.ShowRewardedVideo(ReportReward))),
            ("Show an interstitial", static () => ShowAd(static ads => ads.ShowInterstitial())),
            ("Show the banner", static () => GameServices.GetAdManager().ShowBanner()),
            ("Hide the banner", static () => GameServices.GetAdManager().HideBanner()),
            ("Disable all ads", static () => SetAdsEnabled(isEnabled: false)),
            ("Enable all ads", static () => SetAdsEnabled(isEnabled: true)));

        yield return Ui.Heading("Calls to the ad network");
        yield return Ui.LiveText(static () => string.Join('\n', AdNetwork.Events.TakeLast(MaxShownEvents)));
    }

    /// <summary>
    /// The cast relies on the captions having the order of the enum. Leaving out the last caption
    /// for this setting does not move the others.
    /// </summary>
    private static void SetStartOutcome(int index) => AdSettings = AdSettings with { Start = (AdOutcome)index };

    private static void SetLoadOutcome(int index) => AdSettings = AdSettings with { Load = (AdOutcome)index };

    /// <summary>
    /// Stores the time itself and not the index, which is why the build has to search the array for
    /// it.
    /// </summary>
    private static void SetLoadTime(int index) => AdSettings = AdSettings with { LoadSeconds = LoadTimes[index] };

    private static void SetShowOutcome(int index) => AdSettings = AdSettings with { Show = (AdOutcome)index };

    private static void SetViewer(int index) => AdSettings = AdSettings with { Viewer = (AdViewerBehavior)index };

    private static void SetCreditError(string code) => AdSettings = AdSettings with { CreditError = code };

    private static void SetHasInGameAds(bool isOn) => AdSettings = AdSettings with { HasInGameAds = isOn };

    /// <summary>Returns the list index of the ad that the developer has selected to appear next, or 0 for any ad.</summary>
    private static int GetNextAdIndex() => SimulatedAds.HouseAdTitles.ToList().IndexOf(AdSettings.Next) + 1;

    private static void SetNextAd(int index)
    {
        // Undoes the shift by "Any": index 3 stands for title 2 of the array, and GetNextAdIndex
        // turns title 2 back into 3. Index 0 must be handled apart, as it would read position -1.
        var title = index == 0 ? "" : SimulatedAds.HouseAdTitles[index - 1];
        AdSettings = AdSettings with { Next = title };
    }

    /// <summary>Shows an ad if one is loaded. Otherwise, the game starts to load one for the next attempt.</summary>
    private static void ShowAd(Action<AdManager> show)
    {
        var ads = GameServices.GetAdManager();
        // The hint appears on every attempt, even if an ad follows, because nothing here tells
        // whether one was shown. It comes first so that a reward message can follow it.
        DeveloperPanel.ShowMessage("If no ad appears, it is being loaded. Try again in a few seconds.");
        show(ads);
    }

    private static void ReportReward() => DeveloperPanel.ShowMessage("The reward for the video was granted.");

    private static void SetAdsEnabled(bool isEnabled)
    {
        // Guards both branches below, which need the registered ad service.
        if (!HasAdService)
        {
            DeveloperPanel.ShowMessage("The game was started without ads.");
        }
        else if (isEnabled)
        {
            GameServices.GetAdService().Enable();
        }
        else
        {
            GameServices.GetAdService().Disable();
        }
    }

    private static string DescribeState()
    {
        // Must come first, because the status text further down asks the ad service for its state.
        if (!HasAdService)
        {
            return "The game was started without ads.";
        }

        var ads = GameServices.GetAdManager();
        var video = ads.CanShowRewardedVideo() ? "loaded" : "none";
        var interstitial = ads.CanShowInterstitial() ? "loaded" : "none";
        var legalBasis = AdNetwork.IsSubjectToGdpr ? " (required by law)" : "";
        return $"""
            Ad service: {DescribeServiceStatus()}
            Video: {video}, interstitial: {interstitial}, banner: {AdNetwork.BannerSlot ?? "none"}
            Consents sent to the network: {AdNetwork.Consent ?? "none"}{legalBasis}
            """;
    }

    private static string DescribeServiceStatus()
    {
        var service = GameServices.GetAdService();
        // The order matters: a disabled service is reported as disabled even if it is also
        // initialized.
        if (service.IsDisabled)
        {
            return "disabled";
        }

        if (service.IsInitialized)
        {
            return "running";
        }

        // Reached only if the service is not initialized. If it has reported the end of its
        // initialization all the same, the start failed; without a report it is still under way.
        return service.HasReportedInitialization ? "failed to start" : "starting";
    }
}
