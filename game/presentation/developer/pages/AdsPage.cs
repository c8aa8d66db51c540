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
    private const int MaxShownEvents = 14;
    private static readonly string[] Outcomes = ["Works", "Fails", "No answer", "Too little memory"];
    private static readonly string[] Viewers = ["The player", "Somebody patient", "Somebody hasty"];
    private static readonly float[] LoadTimes = [1.5f, 0, 10, 60];

    public override string Name => "Ads";

    private static SimulatedAds AdNetwork => PlatformServices.Ads;

    private static AdSimulationSettings AdSettings => AdNetwork.Settings;

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Heading("Practice ads");
        yield return Ui.Setting("The next start", Outcomes[..3], (int)AdSettings.Start, static chosen => ApplySettings(AdSettings with { Start = (AdOutcome)chosen }));
        yield return Ui.Setting("Loading", Outcomes, (int)AdSettings.Load, static chosen => ApplySettings(AdSettings with { Load = (AdOutcome)chosen }));
        yield return Ui.Setting(
            "It takes",
            [.. LoadTimes.Select(static time => FormattableString.Invariant($"{time} s"))],
            Math.Max(0, Array.IndexOf(LoadTimes, AdSettings.LoadSeconds)),
            static chosen => ApplySettings(AdSettings with { LoadSeconds = LoadTimes[chosen] }));
        yield return Ui.Setting("Showing", Outcomes, (int)AdSettings.Show, static chosen => ApplySettings(AdSettings with { Show = (AdOutcome)chosen }));
        yield return Ui.Setting("Who watches", Viewers, (int)AdSettings.Viewer, static chosen => ApplySettings(AdSettings with { Viewer = (AdViewer)chosen }));
        yield return Ui.Setting("The next ad", ["Any", .. SimulatedAds.HouseAdTitles], Math.Max(0, FindNextAdIndex()), static chosen => ApplySettings(
            AdSettings with { Next = chosen == 0 ? "" : SimulatedAds.HouseAdTitles[chosen - 1] }));
        yield return Ui.Setting("Credits fail with", AdSettings.CreditError, static code => ApplySettings(AdSettings with { CreditError = code }), "no error");
        yield return Ui.Setting(
            "A module may draw ads in the scene", static () => AdSettings.HasInGameAds, static isOn => ApplySettings(AdSettings with { HasInGameAds = isOn }));

        yield return Ui.Heading("By hand");
        yield return Ui.Buttons(1, ("Open the test console", OpenConsole));

        yield return Ui.Heading("Now");
        yield return Ui.LiveText(Describe);
        yield return Ui.Buttons(
            3,
            ("Watch a video", static () => ShowAd(static ads => ads.ShowRewardedVideo(static () => DeveloperPanel.ShowMessage("The video has paid.")))),
            ("Be interrupted", static () => ShowAd(static ads => ads.ShowInterstitial())),
            ("Show the banner", static () => GameServices.GetAdManager().ShowBanner()),
            ("Hide the banner", static () => GameServices.GetAdManager().HideBanner()),
            ("Disable all", static () => SetAdsEnabled(isOn: false)),
            ("Enable all", static () => SetAdsEnabled(isOn: true)));
        yield return Ui.Heading("What was said");
        yield return Ui.LiveText(static () => string.Join('\n', AdNetwork.Events.TakeLast(MaxShownEvents)));
    }

    private static void OpenConsole()
    {
        DeveloperPanel.Close();
        QADEUIManager.Open();
    }

    private static void ApplySettings(AdSimulationSettings settings) => AdNetwork.Settings = settings;

    private static int FindNextAdIndex() => AdSettings.Next.Length == 0 ? 0 : SimulatedAds.HouseAdTitles.ToList().IndexOf(AdSettings.Next) + 1;

    /// <summary>Shows an ad. If none is loaded, the game loads one now, and the next attempt shows it.</summary>
    private static void ShowAd(Action<AdManager> show)
    {
        var ads = GameServices.GetAdManager();
        DeveloperPanel.ShowMessage("If nothing comes, it is being loaded now.");
        show(ads);
    }

    private static void SetAdsEnabled(bool isOn)
    {
        if (!ServiceLocator.Instance.HasService<IAdvertisingService>())
        {
            DeveloperPanel.ShowMessage("This run has no ads.");
        }
        else if (isOn)
        {
            GameServices.GetAdService().Enable();
        }
        else
        {
            GameServices.GetAdService().Disable();
        }
    }

    private static string Describe()
    {
        if (!ServiceLocator.Instance.HasService<IAdvertisingService>())
        {
            return "The farm is played without ads.";
        }

        var (service, ads) = (GameServices.GetAdService(), GameServices.GetAdManager());
        var state = (service.IsDisabled, service.IsInitialized, service.HasReportedInitialization) switch
        {
            (true, _, _) => "disabled",
            (_, true, _) => "running",
            (_, _, true) => "given up",
            _ => "starting",
        };
        return $"""
            Engine: {state}
            Video: {(ads.CanShowRewardedVideo() ? "loaded" : "none")}, interstitial: {(ads.CanShowInterstitial() ? "loaded" : "none")}, banner: {AdNetwork.BannerSlot ?? "none"}
            Consents told: {AdNetwork.Consent ?? "none"}{(AdNetwork.IsSubjectToGdpr ? ", the law asks for them" : "")}
            """;
    }
}
