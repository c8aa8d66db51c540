using Nexo;
using Outside;
using Outside.Identifiers;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Xunit;

namespace Framework.Tests.Compliance;

/// <summary>Tests which device identifiers the game can read, and when.</summary>
public sealed class IdentifierTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly KRVNCoreComplianceService _core = new();
    private int _initializedCount;

    public IdentifierTests() => _core.OnServiceInitialized += () => _initializedCount++;

    public void Dispose() => _host.Dispose();

    [Theory]
    [InlineData(AppSetIdState.Loaded, 0.1)]
    [InlineData(AppSetIdState.Failed, 0.1)]
    [InlineData(AppSetIdState.Loading, 2.7)]
    public void TheStartWaitsBrieflyForAnIdentifier(AppSetIdState outcome, double seconds)
    {
        ((DesktopAppSetId)PlatformServices.AppSetId).Outcome = outcome;
        StartService();
        Assert.True(_core.Initialized);
        Assert.Equal(0, _initializedCount);
        if (outcome == AppSetIdState.Loading)
        {
            _host.Run(2);
            Assert.Equal(0, _initializedCount);
            seconds -= 2;
        }

        _host.Run(seconds);
        Assert.Equal(1, _initializedCount);
        Assert.Equal(outcome == AppSetIdState.Loaded, _core.PersonalDataAccessService!.DataLinks.PlatformVendorId != null);
    }

    [Theory]
    [InlineData(AppSetIdState.Loaded, true)]
    [InlineData(AppSetIdState.Failed, false)]
    public void ALoadedIdentifierIsAvailableAtOnce(AppSetIdState outcome, bool isLoaded)
    {
        ((DesktopAppSetId)PlatformServices.AppSetId).Outcome = outcome;
        PlatformVendorIdAccessProvider.PreLoadAppSetID();
        _host.RunFrames(2);
        bool? isSuccess = null;
        new PlatformVendorIdAccessProvider(true).Initialize((success, _) => isSuccess = success);
        Assert.Equal(isLoaded, isSuccess);
    }

    [Fact]
    public void IdentifiersAreCurrentAndRespectTheTrackingLimit()
    {
        StartService();
        _host.Run(0.1);
        var links = _core.PersonalDataAccessService!.DataLinks;
        Assert.Equal(PlatformServices.Phone.AndroidId, links.DeviceId);
        Assert.Equal(PlatformServices.AdvertisingId.Value, links.PlatformAdvertisingId);
        Assert.Equal(PlatformServices.AppSetId.Value, links.PlatformVendorId);

        PlatformServices.AdvertisingId.Reset();
        Assert.Equal(PlatformServices.AdvertisingId.Value, links.PlatformAdvertisingId);
        PlatformServices.AdvertisingId.IsTrackingLimited = true;
        Assert.Equal("", links.PlatformAdvertisingId);
        PlatformServices.AdvertisingId.IsTrackingLimited = false;
        PlatformServices.Phone.HasPlayServices = false;
        Assert.Equal("", links.PlatformAdvertisingId);
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData("no", true)]
    public void InvalidSwitchesAreIgnored(object value, bool isAppSetId)
    {
        StartService("UseAppSetIDForVendorID", value, "disable-compliance-appleatt", "yes");
        _host.Run(0.1);
        Assert.Equal(1, _initializedCount);
        Assert.Equal(
            isAppSetId ? PlatformServices.AppSetId.Value : PlatformServices.Phone.AndroidId, _core.PersonalDataAccessService!.DataLinks.PlatformVendorId);
    }

    [Fact]
    public void TrackingIsAllowedIfThePlatformHasNoPrompt()
    {
        StartService();
        _host.Run(0.1);
        _core.ShowAppleAppTrackingTransparencyPopup(null);
        _core.RequestUserConsentForAppleAppTrackingTransparency(null);
        Assert.False(_core.IsAppleAppTrackingSupportedOnCurrentDevice());
        Assert.True(_core.IsAnalyticsMMPSDKLoadAuthorized());
        Assert.True(_core.IsIDFAAccessAuthorized());
        Assert.False(_core.IsAppleAppTrackingTransparencyConsentDeniedOrRestricted());
        Assert.Equal(AppTrackingAuthorizationStatus.NotDetermined, _core.AppleAppTrackingTransparencyUserConsentStatus());
    }

    private void StartService(params object[] switches)
    {
        var settings = ContextBuilder.Create().BeginContext("KRVNCoreComplianceService");
        for (var i = 0; i < switches.Length; i += 2)
        {
            settings.PutData((string)switches[i], switches[i + 1]);
        }

        ServiceLocator.Instance.LoadServices(new()
        {
            [typeof(IPersistencyService)] = new PersistencyService([new PlayerPrefsAdapter()]),
            [typeof(IKRVNCoreComplianceService)] = _core,
        });
    }
}
