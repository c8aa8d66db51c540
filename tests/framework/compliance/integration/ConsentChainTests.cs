using Nexo;
using Vrelworks.Framework.Services.Compliance;
using Xunit;

namespace Framework.Tests.Compliance;

/// <summary>Tests when a third-party SDK may start, and with which consent.</summary>
public sealed class ConsentChainTests : IDisposable
{
    /// <summary>Whether European law requires the player's consent to advertising.</summary>
    public enum EuropeanConsent
    {
        NotRequested,
        Unknown,
        Required,
        NotRequired,
    }

    /// <summary>Whether Californian law lets the player forbid the sale of their data, and whether they have done so.</summary>
    public enum DataSale
    {
        NeverRegulated,
        NoLongerRegulated,
        Allowed,
        Forbidden,
    }

    /// <summary>Where the player decides about advertising.</summary>
    public enum ConsentSource
    {
        NotRequired,
        StudioDialog,
        UnsupportedPlatform,
        FailedPlatform,
        ReadyPlatform,
    }

    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    /// <summary>
    /// The SDK receives one decision for both laws. It also receives a privacy string, whose third character says whether the player has
    /// forbidden the sale of their data.
    /// </summary>
    [Theory]
    [InlineData(EuropeanConsent.NotRequested, DataSale.NeverRegulated, "")]
    [InlineData(EuropeanConsent.NotRequested, DataSale.NoLongerRegulated, "1--- restored")]
    [InlineData(EuropeanConsent.NotRequested, DataSale.Allowed, "1YNN accepted")]
    [InlineData(EuropeanConsent.NotRequested, DataSale.Forbidden, "1YYN refused")]
    [InlineData(EuropeanConsent.Unknown, DataSale.Allowed, "1YNN refused")]
    [InlineData(EuropeanConsent.Required, DataSale.NeverRegulated, "refused")]
    [InlineData(EuropeanConsent.Required, DataSale.Allowed, "1YNN refused")]
    [InlineData(EuropeanConsent.NotRequired, DataSale.NeverRegulated, "accepted")]
    [InlineData(EuropeanConsent.NotRequired, DataSale.NoLongerRegulated, "1--- accepted")]
    [InlineData(EuropeanConsent.NotRequired, DataSale.Forbidden, "1YYN refused")]
    public void AnSdkStartsOnceWithTheCombinedDecision(EuropeanConsent europeanConsent, DataSale dataSale, string expectedReports)
    {
        var settings = new FakeSettingsAdapter(europeanConsent == EuropeanConsent.Unknown
            ? null
            : new FakeUAConfig(
                enableCMPConsent: europeanConsent != EuropeanConsent.NotRequested,
                isGDPRUser: europeanConsent == EuropeanConsent.Required));
        var saleConsent = new FakeConsentAdapter
        {
            IsApplicable = dataSale is DataSale.Allowed or DataSale.Forbidden,
            WasApplicable = dataSale == DataSale.NoLongerRegulated,
            Consent = dataSale == DataSale.Forbidden ? ConsentStatus.Deny : ConsentStatus.NoResponse,
        };
        var reports = new List<string>();
        var chain = new TestChain(ComplianceServiceProxy.CreateService(settings, saleConsent), reports);
        var hasSdkStarted = false;
        chain.WhenResolved(() => hasSdkStarted = true);
        chain.WhenResolved(() => hasSdkStarted = true);
        chain.Initialize();

        // The SDK waits for both decisions.
        saleConsent.Resolve();
        Assert.False(hasSdkStarted);
        settings.DeliverSettings();
        Assert.True(hasSdkStarted);
        Assert.Equal(expectedReports, string.Join(' ', reports.Order(StringComparer.Ordinal)));
    }

    [Fact]
    public void AnSdkStartsAtOnceIfConsentIsDisabled()
    {
        var reports = new List<string>();
        var chain = new TestChain(ComplianceServiceProxy.CreateService(), reports);
        var hasSdkStarted = false;
        chain.WhenResolved(() => hasSdkStarted = true);
        chain.Initialize();
        Assert.True(hasSdkStarted);
        Assert.Empty(reports);
    }

    /// <summary>
    /// The SDK has already received the earlier decision, and cannot change it while it is running. The third character of the privacy
    /// string says whether the player has forbidden the sale of their data.
    /// </summary>
    [Fact]
    public void ALaterChangeAppliesAtTheNextStart()
    {
        var saleConsent = new FakeConsentAdapter { IsApplicable = true };
        var reports = new List<string>();
        var integration = new DataSaleIntegration(ComplianceServiceProxy.CreateService(saleConsent), reports);

        // The decision is not known yet.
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

    /// <summary>A chain contains each type of integration only once, even if it is added twice.</summary>
    [Fact]
    public void AChainNeedsAtLeastOneIntegration()
    {
        Assert.Throws<InvalidOperationException>(static () => new TestChain(service: null, []));

        // The test chain adds three integrations of two types.
        var service = ComplianceServiceProxy.CreateService();
        Assert.Equal(2, new TestChain(service, []).GetIntegrations().Length);
    }

    /// <summary>
    /// On the consent platform, the player has allowed Firebase but not Vungle. This decision counts only if the platform is ready.
    /// Otherwise, Firebase is allowed unless the player has denied the general consent.
    /// </summary>
    [Theory]
    [InlineData(ConsentSource.StudioDialog, ConsentStatus.Deny, false)]
    [InlineData(ConsentSource.StudioDialog, ConsentStatus.NoResponse, true)]
    [InlineData(ConsentSource.UnsupportedPlatform, ConsentStatus.Accept, true)]
    [InlineData(ConsentSource.FailedPlatform, ConsentStatus.Deny, false)]
    [InlineData(ConsentSource.ReadyPlatform, ConsentStatus.Deny, true)]
    [InlineData(ConsentSource.NotRequired, ConsentStatus.Deny, null)]
    public void AListedSdkFollowsItsOwnConsent(ConsentSource source, ConsentStatus generalConsent, bool? isFirebaseAllowed)
    {
        var generalConsentAdapter = new FakeConsentAdapter
        {
            IsApplicable = source != ConsentSource.NotRequired,
            UseLegacyConsent = source == ConsentSource.StudioDialog,
            Consent = generalConsent,
        };
        var sdkConsents = new FeatureAvailabilityData(
        [
            new(CMPFeatures.Vungle, Status: false, IsEssential: false, Value: null, Name: null),
            new(CMPFeatures.Firebase, Status: true, IsEssential: false, Value: null, Name: null),
        ]);
        var platformOptions = source switch
        {
            ConsentSource.UnsupportedPlatform => MockOptions.None,
            ConsentSource.ReadyPlatform => MockOptions.Supports | MockOptions.ShouldInitialize,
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
        Assert.Equal(isFirebaseAllowed, integration.IsAccepted);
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
