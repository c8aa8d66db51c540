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
    private const int Lines = 14;
    private static readonly string[] Outcomes = ["Works", "Fails", "No answer", "Too little memory"];
    private static readonly string[] Viewers = ["The player", "Somebody patient", "Somebody hasty"];
    private static readonly float[] Times = [1.5f, 0, 10, 60];

    public override string Name => "Ads";

    private static SimulatedAds Practice => PlatformServices.Ads;

    private static AdSimulationSettings Manners => Practice.Settings;

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Heading("Practice ads");
        yield return Ui.Setting("The next start", Outcomes[..3], (int)Manners.Start, static chosen => Behave(Manners with { Start = (AdOutcome)chosen }));
        yield return Ui.Setting("Loading", Outcomes, (int)Manners.Load, static chosen => Behave(Manners with { Load = (AdOutcome)chosen }));
        yield return Ui.Setting(
            "It takes",
            [.. Times.Select(static time => FormattableString.Invariant($"{time} s"))],
            Math.Max(0, Array.IndexOf(Times, Manners.LoadSeconds)),
            static chosen => Behave(Manners with { LoadSeconds = Times[chosen] }));
        yield return Ui.Setting("Showing", Outcomes, (int)Manners.Show, static chosen => Behave(Manners with { Show = (AdOutcome)chosen }));
        yield return Ui.Setting("Who watches", Viewers, (int)Manners.Viewer, static chosen => Behave(Manners with { Viewer = (AdViewer)chosen }));
        yield return Ui.Setting("The next ad", ["Any", .. SimulatedAds.HouseAdTitles], Math.Max(0, IndexOfNext()), static chosen => Behave(
            Manners with { Next = chosen == 0 ? "" : SimulatedAds.HouseAdTitles[chosen - 1] }));
        yield return Ui.Setting("Credits fail with", Manners.CreditError, static code => Behave(Manners with { CreditError = code }), "no error");
        yield return Ui.Setting(
            "A module may draw ads in the scene", static () => Manners.HasInGameAds, static isOn => Behave(Manners with { HasInGameAds = isOn }));

        yield return Ui.Heading("By hand");
        yield return Ui.Actions(1, ("Open the test console", OpenConsole));

        yield return Ui.Heading("Now");
        yield return Ui.Live(Describe);
        yield return Ui.Actions(
            3,
            ("Watch a video", static () => Play(static ads => ads.ShowRewardedVideo(static () => DeveloperPanel.Say("The video has paid.")))),
            ("Be interrupted", static () => Play(static ads => ads.ShowInterstitial())),
            ("Show the banner", static () => GameServices.GetAdManager().ShowBanner()),
            ("Hide the banner", static () => GameServices.GetAdManager().HideBanner()),
            ("Disable all", static () => Switch(isOn: false)),
            ("Enable all", static () => Switch(isOn: true)));
        yield return Ui.Heading("What was said");
        yield return Ui.Live(static () => string.Join('\n', Practice.Events.TakeLast(Lines)));
    }

    private static void OpenConsole()
    {
        DeveloperPanel.Close();
        QADEUIManager.Open();
    }

    private static void Behave(AdSimulationSettings manners) => Practice.Settings = manners;

    private static int IndexOfNext() => Manners.Next.Length == 0 ? 0 : SimulatedAds.HouseAdTitles.ToList().IndexOf(Manners.Next) + 1;

    /// <summary>Shows an ad. If none is loaded, the game loads one now, and the next attempt shows it.</summary>
    private static void Play(Action<AdManager> show)
    {
        var ads = GameServices.GetAdManager();
        DeveloperPanel.Say("If nothing comes, it is being loaded now.");
        show(ads);
    }

    private static void Switch(bool isOn)
    {
        if (!ServiceLocator.Instance.HasService<IAdvertisingService>())
        {
            DeveloperPanel.Say("This run has no ads.");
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
            Video: {(ads.CanShowRewardedVideo() ? "loaded" : "none")}, interstitial: {(ads.CanShowInterstitial() ? "loaded" : "none")}, banner: {Practice.BannerSlot ?? "none"}
            Consents told: {Practice.Consent ?? "none"}{(Practice.IsSubjectToGdpr ? ", the law asks for them" : "")}
            """;
    }
}
