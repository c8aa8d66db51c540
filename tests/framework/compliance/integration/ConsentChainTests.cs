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
    /// European law requires consent to advertising, and Californian law allows players to forbid the sale of their data. The SDK receives
    /// one combined decision, and the privacy string of the advertising industry, whose third character says whether the sale is forbidden.
    /// </summary>
    [Theory]
    [InlineData("is not requested", "never applied", "")]
    [InlineData("is not requested", "no longer applies", "1--- restored")]
    [InlineData("is not requested", "allows the sale", "1YNN accepted")]
    [InlineData("is not requested", "forbids the sale", "1YYN refused")]
    [InlineData("has no settings", "allows the sale", "1YNN refused")]
    [InlineData("is required", "never applied", "refused")]
    [InlineData("is required", "allows the sale", "1YNN refused")]
    [InlineData("is not required", "never applied", "accepted")]
    [InlineData("is not required", "no longer applies", "1--- accepted")]
    [InlineData("is not required", "forbids the sale", "1YYN refused")]
    [InlineData("is disabled", "is disabled", "")]
    public void AnSdkStartsOnceWithTheCombinedDecision(string europeanConsent, string californianLaw, string expectedReports)
    {
        var settings = new FakeSettingsAdapter(europeanConsent == "has no settings"
            ? null
            : new FakeUAConfig(enableCMPConsent: europeanConsent != "is not requested", isGDPRUser: europeanConsent == "is required"));
        var saleConsent = new FakeConsentAdapter
        {
            IsApplicable = californianLaw is "allows the sale" or "forbids the sale",
            WasApplicable = californianLaw == "no longer applies",
            Consent = californianLaw == "forbids the sale" ? ConsentStatus.Deny : ConsentStatus.NoResponse,
        };
        var isDisabled = europeanConsent == "is disabled";
        IComplianceAdapter[] adapters = isDisabled ? [] : [settings, saleConsent];
        var reports = new List<string>();
        var chain = new TestChain(ComplianceServiceProxy.CreateService(adapters), reports);
        var hasSdkStarted = false;
        chain.WhenResolved(() => hasSdkStarted = true);
        chain.Initialize();

        // The SDK waits for both decisions.
        saleConsent.Resolve();
        Assert.Equal(isDisabled, hasSdkStarted);
        settings.DeliverSettings();
        Assert.True(hasSdkStarted);
        Assert.Equal(expectedReports, string.Join(' ', reports.Order(StringComparer.Ordinal)));
    }

    /// <summary>The SDK has already received the earlier decision, and cannot change it while it is running.</summary>
    [Fact]
    public void ALaterChangeAppliesAtTheNextStart()
    {
        var saleConsent = new FakeConsentAdapter { IsApplicable = true };
        var reports = new List<string>();
        var integration = new DataSaleIntegration(ComplianceServiceProxy.CreateService(saleConsent), reports);
        Assert.Equal("1---", integration.GetIABUSPrivacyString());
        integration.Initialize();
        saleConsent.ChangeConsent(ConsentStatus.Deny);
        Assert.False(integration.IsResolved);
        saleConsent.Resolve();

        saleConsent.ChangeConsent(ConsentStatus.Accept);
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

    /// <summary>
    /// On the consent platform, the player has allowed this SDK but not another one. This decision counts only if the platform is ready.
    /// Otherwise, the general consent counts.
    /// </summary>
    [Theory]
    [InlineData("The studio's dialog is used.", ConsentStatus.Deny, false)]
    [InlineData("The studio's dialog is used.", ConsentStatus.NoResponse, true)]
    [InlineData("The platform is unsupported.", ConsentStatus.Accept, true)]
    [InlineData("The platform has failed.", ConsentStatus.Deny, false)]
    [InlineData("The platform is ready.", ConsentStatus.Deny, true)]
    [InlineData("No consent is required.", ConsentStatus.Deny, null)]
    public void AListedSdkFollowsItsOwnConsent(string situation, ConsentStatus generalConsent, bool? isSdkAllowed)
    {
        var generalConsentAdapter = new FakeConsentAdapter
        {
            IsApplicable = situation != "No consent is required.",
            UseLegacyConsent = situation == "The studio's dialog is used.",
            Consent = generalConsent,
        };
        var sdkConsents = new FeatureAvailabilityData(
            [new(CMPFeatures.Vungle, false, false, null, null), new(CMPFeatures.Firebase, true, false, null, null)]);
        var platformOptions = situation switch
        {
            "The platform is unsupported." => MockOptions.None,
            "The platform is ready." => MockOptions.Supports | MockOptions.ShouldInitialize,
            _ => MockOptions.Supports,
        };
        Preferences.SetInt("cmp_consent_collected", 1);
        var platformService = ConsentServiceTests.StartService(new CMPService(new MockAdapter(platformOptions, sdkConsents)));
        var integration = new FirebaseIntegration();
        integration.SetComplianceService(ComplianceServiceProxy.CreateService(generalConsentAdapter));
        integration.SetCMPService(platformService);
        integration.Initialize();
        generalConsentAdapter.Resolve();
        platformService.Initialize(null);
        Assert.True(integration.IsResolved);
        Assert.Equal(isSdkAllowed, integration.IsAccepted);
    }

    /// <summary>Combines three integrations, of which two are the same.</summary>
    /// <param name="service">The service that contains the decisions, or null to create a chain without integrations.</param>
    /// <param name="reports">Receives everything that is reported to the SDK.</param>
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
