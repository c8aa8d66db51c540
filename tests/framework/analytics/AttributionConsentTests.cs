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
    private readonly List<object> _reportedConsents = [];

    public AttributionConsentTests() => PlatformServices.Attribution = ScriptedFake<IAttribution>.CreateInstance((operation, values) =>
    {
        _reportedConsents.Add(operation == nameof(IAttribution.SetConsent) ? values[0]! : string.Join(' ', (string[])values[0]!));
        return null;
    });

    public void Dispose() => _host.Dispose();

    [Theory]
    [InlineData("free", false, null)]
    [InlineData("protected", true, false)]
    [InlineData("unknown", true, false)]
    [InlineData("not asked", null, null)]
    public void EuropeanPlayersAreReportedWithoutConsentAtFirst(string player, bool? isProtected, bool? hasAgreed)
    {
        var config = player == "unknown"
            ? null
            : new FakeUAConfig(enableCMPConsent: player != "not asked", isGDPRUser: player == "protected");
        var settings = new FakeSettingsAdapter(config);
        Assert.True(InitializeConsent(settings, settings.DeliverSettings));
        Assert.Equal(isProtected == null ? [] : [new AttributionConsent(isProtected, hasAgreed, hasAgreed, null)], _reportedConsents);
    }

    [Theory]
    [InlineData(true, false, ConsentStatus.Deny, "all")]
    [InlineData(true, false, ConsentStatus.Accept, "")]
    [InlineData(false, true, ConsentStatus.Deny, "")]
    [InlineData(false, false, ConsentStatus.Deny, null)]
    public void ForbiddingTheSaleOfDataBlocksAllPartners(bool isProtected, bool wasProtected, ConsentStatus consent, string? expected)
    {
        Logger.GlobalSettings.Level = LogLevel.Debug;
        var sale = new FakeConsentAdapter { IsApplicable = isProtected, WasApplicable = wasProtected, Consent = consent };
        Assert.True(InitializeConsent(sale, sale.Resolve));
        Assert.Equal(expected == null ? [] : [expected], _reportedConsents);
        Assert.Equal(
            expected == "all",
            _console.Lines.Exists(static line => line.EndsWith("CCPA Is Applicable=True, Consent=Deny", StringComparison.Ordinal)));
    }

    /// <summary>
    /// The dialog promises that the choice applies immediately, even if the law starts to apply only while the game is running.
    /// </summary>
    [Theory]
    [InlineData(true, "all", "", "all")]
    [InlineData(false, "", "all")]
    public void ForbiddingTheSaleOfDataAppliesWithoutARestart(bool isProtectedFromTheStart, params string[] expected)
    {
        var sale = new FakeConsentAdapter { IsApplicable = isProtectedFromTheStart };
        InitializeConsent(sale, () =>
        {
            sale.ChangeConsent(ConsentStatus.Deny);
            Assert.Empty(_reportedConsents);
            sale.Resolve();
        });
        sale.ChangeConsent(ConsentStatus.Accept);
        sale.ChangeConsent(ConsentStatus.Deny);
        Assert.Equal(expected, _reportedConsents);
    }

    [Fact]
    public void AttributionStartsOnlyAfterTheAgeGateAndTheConsents()
    {
        var operations = new List<string>();
        PlatformServices.Attribution = ScriptedFake<IAttribution>.CreateInstance((operation, _) =>
        {
            operations.Add(operation);
            return operation == nameof(IAttribution.GetId) ? "" : null;
        });
        var complianceService = new FakeComplianceService(new FakeConsentAdapter { IsApplicable = true }) { IsBlockedByAgeGate = true };
        ContextBuilder.Create().BeginContext(KRVNCoreComplianceServiceConts.Context.Name);
        ContextBuilder.Create().BeginContext("AnalyticsService").PutData("ApplicationId", "farm").PutData("AppsFlyerDevKey", "key");
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()),
            (typeof(IKRVNCoreComplianceService), static () => new KRVNCoreComplianceService()),
            (typeof(IAnalyticsService), static () => new AnalyticsService(null)),
            (typeof(IComplianceService), () => complianceService));
        _host.Run(1);
        Assert.DoesNotContain(nameof(IAttribution.Initialize), operations);
        Assert.NotEqual(PlatformServices.AdvertisingId.Value, VA.Config.IDFA);

        complianceService.PassAgeGate();
        _host.Run(1);
        Assert.Contains(nameof(IAttribution.Initialize), operations);
        Assert.DoesNotContain(nameof(IAttribution.Start), operations);
        Assert.Equal(PlatformServices.AdvertisingId.Value, VA.Config.IDFA);
    }

    private static bool InitializeConsent(IComplianceAdapter adapter, Action makeDecision)
    {
        ServiceUtils.LoadMissingServices((typeof(IComplianceService), () => new FakeComplianceService(adapter)));
        var compliance = new AppsflyerCompliance();
        var isResolved = false;
        compliance.WhenResolved(() => isResolved = true);
        compliance.Initialize();
        makeDecision();
        return isResolved;
    }
}
