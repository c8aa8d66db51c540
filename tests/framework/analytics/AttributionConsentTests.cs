using Framework.Tests.Compliance;
using Framework.Tests.Social;
using Nexo;
using Outside;
using Outside.Attribution;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Framework.Services.User;
using Xunit;

namespace Framework.Tests.Analytics;

/// <summary>Tests which consent is reported to the attribution provider before the provider starts.</summary>
public sealed class AttributionConsentTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly ConsoleLog _console = new();

    /// <summary>The reported consents, and each filter with the blocked partners as a text.</summary>
    private readonly List<object> _reportedConsents = [];

    public AttributionConsentTests() => PlatformServices.Attribution = ScriptedFake<IAttributionSdk>.CreateInstance((operation, values) =>
    {
        _reportedConsents.Add(operation == nameof(IAttributionSdk.SetConsent) ? values[0]! : string.Join(' ', (string[])values[0]!));
        return null;
    });

    public void Dispose() => _host.Dispose();

    /// <summary>If the player's region is unknown, European privacy law is assumed to apply.</summary>
    [Theory]
    [InlineData(false, false, null)]
    [InlineData(true, true, false)]
    [InlineData(null, true, false)]
    public void PlayersUnderEuropeanLawAreReportedAsNotConsenting(bool? isGdprUser, bool isReportedAsGdprUser, bool? reportedConsent)
    {
        var config = isGdprUser == null ? null : new FakeUAConfig(enableCMPConsent: true, isGdprUser.Value);
        var settings = new FakeSettingsAdapter(config);
        Assert.True(InitializeConsent(settings, settings.DeliverSettings));
        var expectedConsent = new AttributionConsent(isReportedAsGdprUser, reportedConsent, reportedConsent, HasConsentForAdStorage: null);
        Assert.Equal([expectedConsent], _reportedConsents);
    }

    [Fact]
    public void NoConsentIsReportedIfTheConsentPlatformIsDisabled()
    {
        var settings = new FakeSettingsAdapter(new FakeUAConfig(enableCMPConsent: false, isGDPRUser: false));
        Assert.True(InitializeConsent(settings, settings.DeliverSettings));
        Assert.Empty(_reportedConsents);
    }

    /// <summary>
    /// The expected filter is "all" if no partner may receive the player's data, empty if all partners may, and null if no filter is set.
    /// </summary>
    [Theory]
    [InlineData(true, false, ConsentStatus.Deny, "all")]
    [InlineData(true, false, ConsentStatus.Accept, "")]
    [InlineData(false, true, ConsentStatus.Deny, "")]
    [InlineData(false, false, ConsentStatus.Deny, null)]
    public void ForbiddingTheSaleOfDataBlocksAllPartners(
        bool isLawApplicable, bool wasLawApplicable, ConsentStatus consent, string? expectedFilter)
    {
        Logger.GlobalSettings.Level = LogLevel.Debug;
        var saleConsent = new FakeConsentAdapter { IsApplicable = isLawApplicable, WasApplicable = wasLawApplicable, Consent = consent };

        Assert.True(InitializeConsent(saleConsent, saleConsent.Resolve));

        Assert.Equal(expectedFilter == null ? [] : [expectedFilter], _reportedConsents);
        var isBlockLogged = _console.Lines.Exists(
            static line => line.EndsWith("CCPA Is Applicable=True, Consent=Deny", StringComparison.Ordinal));
        Assert.Equal(expectedFilter == "all", isBlockLogged);
    }

    /// <summary>
    /// The dialog promises that the choice applies immediately, even if the law starts to apply only while the game is running. The filter
    /// "all" means that no partner may receive the player's data, and an empty one that all partners may.
    /// </summary>
    [Theory]
    [InlineData(true, "all", "", "all")]
    [InlineData(false, "", "all")]
    public void ForbiddingTheSaleOfDataAppliesWithoutARestart(bool isLawApplicableAtStart, params string[] expectedFilters)
    {
        var saleConsent = new FakeConsentAdapter { IsApplicable = isLawApplicableAtStart };
        InitializeConsent(saleConsent, () =>
        {
            saleConsent.ChangeConsent(ConsentStatus.Deny);
            Assert.Empty(_reportedConsents);
            saleConsent.Resolve();
        });
        saleConsent.ChangeConsent(ConsentStatus.Accept);
        saleConsent.ChangeConsent(ConsentStatus.Deny);
        Assert.Equal(expectedFilters, _reportedConsents);
    }

    [Fact]
    public void AttributionStartsOnlyAfterTheAgeGateAndTheConsents()
    {
        var operations = new List<string>();
        PlatformServices.Attribution = ScriptedFake<IAttributionSdk>.CreateInstance((operation, _) =>
        {
            operations.Add(operation);
            return operation == nameof(IAttributionSdk.GetId) ? "" : null;
        });

        // The player never answers the consent dialog, so attribution does not start even after the age gate.
        var pendingConsent = new FakeConsentAdapter { IsApplicable = true };
        var complianceService = new FakeComplianceService(pendingConsent) { IsBlockedByAgeGate = true };

        // The compliance service starts only if its context exists.
        ContextBuilder.Create().BeginContext(KRVNCoreComplianceServiceConts.Context.Name);
        ContextBuilder.Create().BeginContext("AnalyticsService").PutData("ApplicationId", "farm").PutData("AppsFlyerDevKey", "key");
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()),
            (typeof(IKRVNCoreComplianceService), static () => new KRVNCoreComplianceService()),
            (typeof(IAnalyticsService), static () => new AnalyticsService(null)),
            (typeof(IComplianceService), () => complianceService));
        _host.Run(1);
        Assert.DoesNotContain(nameof(IAttributionSdk.Initialize), operations);
        Assert.NotEqual(PlatformServices.AdvertisingId.Value, VA.Config.IDFA);

        complianceService.PassAgeGate();
        _host.Run(1);
        Assert.Contains(nameof(IAttributionSdk.Initialize), operations);
        Assert.DoesNotContain(nameof(IAttributionSdk.Start), operations);
        Assert.Equal(PlatformServices.AdvertisingId.Value, VA.Config.IDFA);
    }

    /// <summary>
    /// Initialises the consent for the attribution provider, makes the decision and returns whether the consent is resolved afterwards.
    /// </summary>
    private static bool InitializeConsent(IComplianceAdapter adapter, Action makeDecision)
    {
        ServiceUtils.LoadMissingServices((typeof(IComplianceService), () => new FakeComplianceService(adapter)));
        var attributionCompliance = new AppsflyerCompliance();
        var isResolved = false;
        attributionCompliance.WhenResolved(() => isResolved = true);
        attributionCompliance.Initialize();
        makeDecision();
        return isResolved;
    }
}
