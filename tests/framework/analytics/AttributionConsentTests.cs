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

/// <summary>What the attribution provider is told of the player's consents before it starts.</summary>
public sealed class AttributionConsentTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly ConsoleLines _console = new();
    private readonly List<object> _told = [];

    public AttributionConsentTests() => PlatformServices.Attribution = Scripted<IAttribution>.As((operation, values) =>
    {
        _told.Add(operation == nameof(IAttribution.SetConsent) ? values[0]! : string.Join(' ', (string[])values[0]!));
        return null;
    });

    public void Dispose() => _host.Dispose();

    [Theory]
    [InlineData("free", false, null)]
    [InlineData("protected", true, false)]
    [InlineData("unknown", true, false)]
    [InlineData("not asked", null, null)]
    public void EuropeansHaveAgreedToNothing(string player, bool? isProtected, bool? hasAgreed)
    {
        var settings = new SettingsKeeper(player == "unknown" ? null : new PlayerSettings(player != "not asked", player == "protected"));
        Assert.True(Begin(settings, settings.Arrive));
        Assert.Equal(isProtected == null ? [] : [new AttributionConsent(isProtected, hasAgreed, hasAgreed, null)], _told);
    }

    [Theory]
    [InlineData(true, false, ConsentStatus.Deny, "all")]
    [InlineData(true, false, ConsentStatus.Accept, "")]
    [InlineData(false, true, ConsentStatus.Deny, "")]
    [InlineData(false, false, ConsentStatus.Deny, null)]
    public void WhoForbidsTheSaleOfHisDataKeepsThemFromAllPartners(bool isProtected, bool wasProtected, ConsentStatus consent, string? expected)
    {
        Logger.GlobalSettings.Level = LogLevel.Debug;
        var sale = new ConsentKeeper { IsApplicable = isProtected, WasApplicable = wasProtected, Consent = consent };
        Assert.True(Begin(sale, sale.Resolve));
        Assert.Equal(expected == null ? [] : [expected], _told);
        Assert.Equal(expected == "all", _console.All.Exists(static line => line.EndsWith("CCPA Is Applicable=True, Consent=Deny", StringComparison.Ordinal)));
    }

    /// <summary>The dialog promises it. Where it is shown, the law may have come to apply only after the start.</summary>
    [Theory]
    [InlineData(true, "all", "", "all")]
    [InlineData(false, "", "all")]
    public void WhoForbidsTheSaleWhileHePlaysNeedNotStartAnew(bool isProtectedFromTheStart, params string[] expected)
    {
        var sale = new ConsentKeeper { IsApplicable = isProtectedFromTheStart };
        Begin(sale, () =>
        {
            sale.Change(ConsentStatus.Deny);
            Assert.Empty(_told);
            sale.Resolve();
        });
        sale.Change(ConsentStatus.Accept);
        sale.Change(ConsentStatus.Deny);
        Assert.Equal(expected, _told);
    }

    [Fact]
    public void NobodyIsToldOfAPlayerBeforeHisAgeAndHisConsentsAreKnown()
    {
        var told = new List<string>();
        PlatformServices.Attribution = Scripted<IAttribution>.As((operation, _) =>
        {
            told.Add(operation);
            return operation == nameof(IAttribution.GetId) ? "" : null;
        });
        var gate = new GrownUps(new ConsentKeeper { IsApplicable = true }) { IsHeld = true };
        ContextBuilder.Create().BeginContext(KRVNCoreComplianceServiceConts.Context.Name);
        ContextBuilder.Create().BeginContext("AnalyticsService").PutData("ApplicationId", "farm").PutData("AppsFlyerDevKey", "key");
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()),
            (typeof(IKRVNCoreComplianceService), static () => new KRVNCoreComplianceService()),
            (typeof(IAnalyticsService), static () => new AnalyticsService(null)),
            (typeof(IComplianceService), () => gate));
        _host.Run(1);
        Assert.DoesNotContain(nameof(IAttribution.Initialize), told);
        Assert.NotEqual(PlatformServices.AdvertisingId.Value, VA.Config.IDFA);

        gate.Pass();
        _host.Run(1);
        Assert.Contains(nameof(IAttribution.Initialize), told);
        Assert.DoesNotContain(nameof(IAttribution.Start), told);
        Assert.Equal(PlatformServices.AdvertisingId.Value, VA.Config.IDFA);
    }

    private static bool Begin(IComplianceAdapter adapter, Action decide)
    {
        ServiceUtils.LoadMissingServices((typeof(IComplianceService), () => new GrownUps(adapter)));
        var (compliance, isResolved) = (new AppsflyerCompliance(), false);
        compliance.WhenResolved(() => isResolved = true);
        compliance.Initialize();
        decide();
        return isResolved;
    }
}
