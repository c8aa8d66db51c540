using Framework.Tests.Analytics;
using Framework.Tests.Bridge;
using Nexo;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;

namespace Framework.Tests.Compliance;

/// <summary>Base class for tests of the compliance service and its dialogs, using the embedded backend.</summary>
public abstract class ComplianceTest : BackendTest
{
    protected const string TermsAcceptedKey = "data_policy_terms_of_services_status";

    /// <summary>The time that a dialog needs to open or close.</summary>
    protected const double DialogAnimationSeconds = 0.5;

    /// <summary>The tracked analytics events, each as its name and its values.</summary>
    protected List<string> TrackedEvents { get; } = [];

    protected IComplianceService Compliance { get; private set; } = null!;

    protected IPersistencyService Storage => GetService<IPersistencyService>();

    /// <summary>Starts the service as the game does. Data from earlier starts is kept.</summary>
    protected void StartCompliance(ComplianceServiceConsts.DeleteDataFromDevice? deleteDataFromDevice = null)
    {
        ContextBuilder.Create().BeginContext("ComplianceService").PutData("HashSecretCode", "the compliance-hash-secret");

        // The core service starts only if its context exists.
        ContextBuilder.Create().BeginContext("KRVNCoreComplianceService");

        VPPAAdapter.RegisterPallixAttributeCallback();
        Compliance = new ComplianceService(deleteDataFromDevice);
        ServiceUtils.LoadMissingServices(
            (typeof(IKRVNCoreComplianceService), static () => new KRVNCoreComplianceService()),
            (typeof(IAnalyticsService), () => new RecordingAnalytics(TrackedEvents)),
            (typeof(IQdkService), static () => new QdkService()),
            (typeof(IPallixPrefetchService), static () => new PallixPrefetchService()),
            (typeof(IComplianceService), () => Compliance));
    }

    /// <summary>Restarts all services and closes the dialogs, as if the program had been restarted.</summary>
    protected new void RestartGame()
    {
        SceneObject.Find("Compliance")?.Destroy();
        base.RestartGame();
    }

    /// <summary>Assigns a variant of an experiment to all players.</summary>
    protected void SetExperiment(string experiment, string variant, object variables) =>
        Backend.Records<object>("experiments").Set(experiment, new { variants = new[] { new { name = variant, variables } } });

    /// <summary>Makes the player decide about personalised advertising, as European privacy law requires.</summary>
    /// <param name="usesConsentPlatform">Whether the consent platform asks the player, instead of the studio's own dialog.</param>
    /// <param name="isRequestedAgain">Whether players who have already decided must decide again.</param>
    protected void RequireConsent(bool usesConsentPlatform, bool isRequestedAgain = false) => SetExperiment(
        "cmp_ad_consent",
        isRequestedAgain ? "CMPInitRePop" : "CMPInit",
        new
        {
            cmp_enable = usesConsentPlatform ? "true" : "false",
            cmp_reprompt = isRequestedAgain ? "true" : "false",
            cmp_last_updated_ts = "0",
        });

    /// <summary>Allows the player to forbid the sale of their data, as Californian privacy law requires.</summary>
    protected void AllowOptOutOfDataSale() =>
        SetExperiment("all_games_ua_compliance", "CMP_CCPA_NOT_SET", new { isCcpaUser = "true" });

    /// <summary>Accepts the terms of service in the first dialog of a new player, or in the dialog about changed terms.</summary>
    protected void AcceptTermsDialog() => Tap("ACCEPT");

    /// <summary>Opens the dialog about the sale of data from the privacy settings, and taps the switch in this dialog.</summary>
    protected void TapDataSaleSwitch()
    {
        Tap("DO NOT SELL");
        Tap("Do not sell");
    }

    /// <summary>Waits until a label with the given text is visible and taps it.</summary>
    protected void Tap(string caption)
    {
        Host.Run(DialogAnimationSeconds);
        if (!IsTextVisible(caption))
        {
            WaitFor(
                () => IsTextVisible(caption),
                () => $"'{caption}' is not among: {string.Join(" | ", GetVisibleLabels().Select(static label => label.Text))}");
            Host.Run(DialogAnimationSeconds);
        }

        Host.Tap(GetVisibleLabels().First(label => label.Text.Contains(caption, StringComparison.Ordinal)).Object);
        Host.RunFrames(2);
    }

    protected static bool IsTextVisible(string text) =>
        GetVisibleLabels().Any(label => label.Text.Contains(text, StringComparison.Ordinal));

    protected static IEnumerable<Label> GetVisibleLabels() =>
        SceneObject.Find("Compliance") is { ActiveInHierarchy: true } root ? root.GetAllInChildren<Label>() : [];

    private sealed class RecordingAnalytics(List<string> events) : FakeAnalytics
    {
        public override void TrackEvent(string name, IDictionary<string, string?>? payload = null)
        {
            // The version of the SDK is left out, because it changes with each release.
            var values = payload?.Values.Where(static value => value != ComplianceServiceConsts.SdkVersion) ?? [];
            events.Add($"{name} {string.Join(' ', values)}");
        }

        public override void DestroyAnalyticsData() => events.Clear();
    }
}
