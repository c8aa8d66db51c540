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

/// <summary>A player before the dialogs of the compliance service, and the servers behind it.</summary>
public abstract class ComplianceTest : BridgeTest
{
    protected const string Terms = "data_policy_terms_of_services_status";

    /// <summary>Each event of the statistics as its name and its values.</summary>
    protected List<string> Events { get; } = [];

    protected IComplianceService Compliance { get; private set; } = null!;

    protected IPersistencyService Store => Service<IPersistencyService>();

    /// <summary>Starts the service as the game does. What is stored from an earlier start holds.</summary>
    protected void Begin(ComplianceServiceConsts.DeleteDataFromDevice? delete = null)
    {
        ContextBuilder.Create().BeginContext("ComplianceService").PutData("HashSecretCode", "the compliance-hash-secret");
        ContextBuilder.Create().BeginContext("KRVNCoreComplianceService");
        VPPAAdapter.RegisterPallixAttributeCallback();
        Compliance = new ComplianceService(delete);
        ServiceUtils.LoadMissingServices(
            (typeof(IKRVNCoreComplianceService), static () => new KRVNCoreComplianceService()),
            (typeof(IAnalyticsService), () => new Statistics(Events)),
            (typeof(IQdkService), static () => new QdkService()),
            (typeof(IPallixPrefetchService), static () => new PallixPrefetchService()),
            (typeof(IComplianceService), () => Compliance));
    }

    /// <summary>As after a restart of the program, which takes its windows with it.</summary>
    protected new void Restart()
    {
        SceneObject.Find("Compliance")?.Destroy();
        base.Restart();
    }

    /// <summary>The servers give every player this variant.</summary>
    protected void Set(string experiment, string variant, object variables) =>
        World.Records<object>("experiments").Set(experiment, new { variants = new[] { new { name = variant, variables } } });

    /// <summary>Waits until the player reads that, and lets him tap it.</summary>
    protected void Tap(string caption)
    {
        Host.Run(0.5);
        if (!Sees(caption))
        {
            Await(() => Sees(caption), () => $"'{caption}' is not among: {string.Join(" | ", Seen().Select(static label => label.Text))}");
            Host.Run(0.5);
        }

        Host.Tap(Seen().First(label => label.Text.Contains(caption, StringComparison.Ordinal)).Object);
        Host.RunFrames(2);
    }

    protected static bool Sees(string text) => Seen().Any(label => label.Text.Contains(text, StringComparison.Ordinal));

    protected static IEnumerable<Label> Seen() =>
        SceneObject.Find("Compliance") is { ActiveInHierarchy: true } root ? root.GetAllInChildren<Label>() : [];

    private sealed class Statistics(List<string> events) : QuietAnalytics
    {
        public override void TrackEvent(string name, IDictionary<string, string?>? payload = null) =>
            events.Add($"{name} {string.Join(' ', (payload ?? new Dictionary<string, string?>()).Values.Where(static value => value != "5.4.1"))}");

        public override void DestroyAnalyticsData() => events.Clear();
    }
}
