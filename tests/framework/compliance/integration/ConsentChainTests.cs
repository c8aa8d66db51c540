using Nexo;
using Vrelworks.Framework.Services.Compliance;
using Xunit;

namespace Framework.Tests.Compliance;

/// <summary>Tests when a third-party SDK may start, and with which consent.</summary>
public sealed class ConsentChainTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    /// <summary>
    /// The reports contain the privacy string of the advertising industry. Its third character says whether the player has forbidden the
    /// sale of their data.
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
    public void AnSdkStartsOnceWithTheCombinedDecision(string europeanConsent, string dataSale, string expected)
    {
        var settings = new FakeSettingsAdapter(
            europeanConsent == "no settings"
                ? null
                : new FakeUAConfig(enableCMPConsent: europeanConsent != "off", isGDPRUser: europeanConsent == "protected"));
        var sale = new FakeConsentAdapter
        {
            IsApplicable = dataSale is "yes" or "refused",
            WasApplicable = dataSale == "before",
            Consent = dataSale == "refused" ? ConsentStatus.Deny : ConsentStatus.NoResponse,
        };
        var reports = new List<string>();
        var adapters = new List<IComplianceAdapter>();
        if (europeanConsent != "disabled")
        {
            adapters.Add(settings);
        }

        if (dataSale != "disabled")
        {
            adapters.Add(sale);
        }

        var chain = new TestChain(ComplianceServiceProxy.CreateService([.. adapters]), reports);
        var hasStarted = false;
        chain.WhenResolved(() => hasStarted = true);
        chain.Initialize();
        sale.Resolve();
        Assert.Equal(europeanConsent == "disabled", hasStarted);
        settings.DeliverSettings();
        Assert.True(hasStarted);
        Assert.Equal(expected, string.Join(' ', reports.Order(StringComparer.Ordinal)));
    }

    [Fact]
    public void ALaterChangeAppliesAtTheNextStart()
    {
        var sale = new FakeConsentAdapter { IsApplicable = true };
        var reports = new List<string>();
        var integration = new DataSaleIntegration(ComplianceServiceProxy.CreateService(sale), reports);
        Assert.Equal("1---", integration.GetIABUSPrivacyString());
        integration.Initialize();
        sale.ChangeConsent(ConsentStatus.Deny);
        Assert.False(integration.IsResolved);
        sale.Resolve();
        sale.ChangeConsent(ConsentStatus.Accept);
        Assert.False(integration.IsAccepted!.Value);
        Assert.Equal(ConsentStatus.Accept, integration.Data!.Value);
        Assert.Equal(["1YYN"], reports);
    }

    [Fact]
    public void AChainNeedsAtLeastOneIntegration()
    {
        Assert.Throws<InvalidOperationException>(static () => new TestChain(service: null, []));
        var service = ComplianceServiceProxy.CreateService();
        Assert.Equal(2, new TestChain(service, []).GetIntegrations().Length);
    }

    [Theory]
    [InlineData("legacy", ConsentStatus.Deny, false)]
    [InlineData("legacy", ConsentStatus.NoResponse, true)]
    [InlineData("unsupported", ConsentStatus.Accept, true)]
    [InlineData("failed", ConsentStatus.Deny, false)]
    [InlineData("ready", ConsentStatus.Deny, true)]
    [InlineData("free", ConsentStatus.Deny, null)]
    public void AListedSdkFollowsItsOwnConsent(string situation, ConsentStatus consent, bool? expected)
    {
        var consentAdapter = new FakeConsentAdapter
        {
            IsApplicable = situation != "free",
            UseLegacyConsent = situation == "legacy",
            Consent = consent,
        };
        var features = new FeatureAvailabilityData(
            [new(CMPFeatures.Vungle, false, false, null, null), new(CMPFeatures.Firebase, true, false, null, null)]);
        var options = situation switch
        {
            "unsupported" => MockOptions.None,
            "ready" => MockOptions.Supports | MockOptions.ShouldInitialize,
            _ => MockOptions.Supports,
        };
        var platform = new MockAdapter(options, features);
        Preferences.SetInt("cmp_consent_collected", 1);
        var service = ConsentServiceTests.StartService(new CMPService(platform));
        var integration = new FirebaseIntegration();
        integration.SetComplianceService(ComplianceServiceProxy.CreateService(consentAdapter));
        integration.SetCMPService(service);
        integration.Initialize();
        consentAdapter.Resolve();
        service.Initialize(null);
        Assert.True(integration.IsResolved);
        Assert.Equal(expected, integration.IsAccepted);
    }

    private sealed class TestChain(IComplianceService? service, List<string> reports) : ComplianceChainIntegration
    {
        protected override void SetupIntegrations()
        {
            if (service != null)
            {
                AddIntegration(new EuropeanConsentIntegration(service));
                AddIntegration(new DataSaleIntegration(service, reports));
                AddIntegration(new DataSaleIntegration(service, reports));
            }
        }

        protected override void OnPostApply(bool value) => reports.Add(value ? "accepted" : "refused");

        protected override void OnRestore() => reports.Add("restored");
    }

    private sealed class EuropeanConsentIntegration : ComplianceQuenzaPallixIntegrationAbstract
    {
        public EuropeanConsentIntegration(IComplianceService service) => SetService(service);
    }

    private sealed class DataSaleIntegration : ComplianceCCPAIntegrationAbstract
    {
        private readonly List<string> _reports;

        public DataSaleIntegration(IComplianceService service, List<string> reports)
        {
            _reports = reports;
            SetComplianceService(service);
        }

        protected override void OnIABUSPrivacyStringAvailable(string value) => _reports.Add(value);
    }

    private sealed class FirebaseIntegration : ComplianceCMPIntegrationAbstract
    {
        public override CMPFeatures[] SubjectFeatures => [CMPFeatures.Firebase];
    }
}
