/*
 * Runs compliance integrations against adapters that the test resolves by hand, and checks when an
 * SDK may start and what it is told. Chain combines a European and a sale integration, and both it
 * and Sale write what they are told to one shared list. The tests that follow a decision
 * initialize the integration first and resolve the adapters afterwards, so that they can also
 * check the state in between.
 */
using Nexo;
using Vrelworks.Framework.Services.Compliance;
using Xunit;

namespace Framework.Tests.Compliance;

/// <summary>When an outside SDK may start, and with which consent.</summary>
public sealed class ChainTests : IDisposable
{
    /// <summary>
    /// xUnit creates the class anew for each test case, so each case has its own host.
    /// </summary>
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    /// <summary>
    /// One refusal is enough: "free" with "refused" gives "refused", although Europe allows
    /// everything. Missing settings count as a refusal too. If no law has ever applied ("off",
    /// "never"), the SDK is told nothing, but it may still start.
    /// </summary>
    [Theory]
    [InlineData("off", "never", "")]
    [InlineData("off", "before", "1--- restored")]
    [InlineData("off", "yes", "1YNN accepted")]
    [InlineData("off", "refused", "1YYN refused")]
    [InlineData("no settings", "yes", "1YNN refused")]
    [InlineData("protected", "never", "refused")]
    [InlineData("protected", "yes", "1YNN refused")]
    [InlineData("free", "never", "accepted")]
    [InlineData("free", "before", "1--- accepted")]
    [InlineData("free", "refused", "1YYN refused")]
    [InlineData("disabled", "disabled", "")]
    public void AnSdkStartsWithOneDecisionOnceAllIsKnown(string europe, string california, string expected)
    {
        var settings = new SettingsKeeper(europe == "no settings" ? null : new PlayerSettings(europe != "off", europe == "protected"));
        var sale = new ConsentKeeper
        {
            IsApplicable = california is "yes" or "refused",
            WasApplicable = california == "before",
            Consent = california == "refused" ? ConsentStatus.Deny : ConsentStatus.NoResponse,
        };
        var seen = new List<string>();
        // "disabled" leaves the adapter out of the service, while "off" keeps an adapter that the
        // chain has to wait for.
        var chain = new Chain(Policies.With([.. europe == "disabled" ? [] : new IComplianceAdapter[] { settings }, .. california == "disabled" ? [] : new[] { sale }]), seen);
        var hasStarted = false;
        chain.WhenResolved(() => hasStarted = true);
        chain.Initialize();
        sale.Resolve();
        // The sale is decided, but the settings have not arrived, so the SDK still waits. Only
        // without adapters is there nothing to wait for.
        Assert.Equal(europe == "disabled", hasStarted);
        settings.Arrive();
        Assert.True(hasStarted);
        // Sorting makes the result independent of the order of the callbacks. In ordinal order,
        // the digit of "1YYN" comes before the letters of "refused".
        Assert.Equal(expected, string.Join(' ', seen.Order(StringComparer.Ordinal)));
    }

    [Fact]
    public void AChangeOfMindBeforeTheDecisionCountsAndALaterOneOnlyAtTheNextStart()
    {
        var sale = new ConsentKeeper { IsApplicable = true };
        var seen = new List<string>();
        var integration = new Sale(Policies.With(sale), seen);
        Assert.Equal("1---", integration.GetIABUSPrivacyString());
        integration.Initialize();
        // The sale is not resolved yet, so this refusal becomes part of the decision and gives
        // "1YYN".
        sale.Change(ConsentStatus.Deny);
        Assert.False(integration.IsResolved);
        sale.Resolve();
        // Comes after the decision. Data follows to Accept, but IsAccepted stays false and no
        // second string is reported.
        sale.Change(ConsentStatus.Accept);
        Assert.Equal((false, ConsentStatus.Accept), (integration.IsAccepted!.Value, integration.Data!.Value));
        Assert.Equal(["1YYN"], seen);
    }

    [Fact]
    public void AChainNeedsMembersAndEachKindOnce()
    {
        // Without a service, SetupIntegrations adds nothing, and the constructor rejects the empty
        // chain.
        Assert.Throws<InvalidOperationException>(static () => new Chain(null, []));
        var service = Policies.With();
        Assert.Equal(2, new Chain(service, []).GetIntegrations().Length);
    }

    /// <summary>
    /// Firebase's own entry counts only when "answered": it is accepted there despite the general
    /// Deny. In the other situations where consent applies, anything but a general Deny accepts it.
    /// If consent does not apply, IsAccepted stays null.
    /// </summary>
    [Theory]
    [InlineData("legacy", ConsentStatus.Deny, false)]
    [InlineData("legacy", ConsentStatus.NoResponse, true)]
    [InlineData("unsupported", ConsentStatus.Accept, true)]
    [InlineData("failed", ConsentStatus.Deny, false)]
    [InlineData("answered", ConsentStatus.Deny, true)]
    [InlineData("free", ConsentStatus.Deny, null)]
    public void AnSdkThatThePlatformListsFollowsItsOwnEntryThere(string situation, ConsentStatus consent, bool? expected)
    {
        var keeper = new ConsentKeeper { IsApplicable = situation != "free", UseLegacyConsent = situation == "legacy", Consent = consent };
        // The two entries differ, so a result taken from Vungle's entry would fail the "answered"
        // case.
        var features = new FeatureAvailabilityData([new(CMPFeatures.Vungle, false, false, null, null), new(CMPFeatures.Firebase, true, false, null, null)]);
        var platform = new MockAdapter(
            (situation == "unsupported" ? MockOptions.None : MockOptions.Supports) | (situation == "answered" ? MockOptions.ShouldInitialize : MockOptions.None),
            features);
        Preferences.SetInt("cmp_consent_collected", 1);
        var service = ConsentServiceTests.Start(new CMPService(platform));
        var integration = new Firebase();
        integration.SetComplianceService(Policies.With(keeper));
        integration.SetCMPService(service);
        integration.Initialize();
        keeper.Resolve();
        service.Initialize(null);
        Assert.Equal((true, expected), (integration.IsResolved, integration.IsAccepted));
    }

    private sealed class Chain(IComplianceService? service, List<string> seen) : ComplianceChainIntegration
    {
        /// <summary>
        /// Runs while the base class is being constructed. The parameters can be used by then,
        /// because C# stores captured primary constructor parameters before it calls the base
        /// constructor. A field set in a constructor body would still be null.
        /// </summary>
        protected override void SetupIntegrations()
        {
            if (service != null)
            {
                AddIntegration(new Europe(service));
                AddIntegration(new Sale(service, seen));
                AddIntegration(new Sale(service, seen));
            }
        }

        protected override void OnPostApply(bool value) => seen.Add(value ? "accepted" : "refused");

        protected override void OnRestore() => seen.Add("restored");
    }

    private sealed class Europe : ComplianceQuenzaPallixIntegrationAbstract
    {
        public Europe(IComplianceService service) => SetService(service);
    }

    private sealed class Sale : ComplianceCCPAIntegrationAbstract
    {
        private readonly List<string> _seen;

        public Sale(IComplianceService service, List<string> seen)
        {
            _seen = seen;
            SetComplianceService(service);
        }

        protected override void OnIABUSPrivacyStringAvailable(string value) => _seen.Add(value);
    }

    private sealed class Firebase : ComplianceCMPIntegrationAbstract
    {
        public override CMPFeatures[] SubjectFeatures => [CMPFeatures.Firebase];
    }
}
