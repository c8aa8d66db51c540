/*
 * Starts the core compliance service on a headless host and compares the identifiers it exposes
 * with those of the simulated platform. Time passes only when a test runs the host, so waiting
 * periods can be checked to a fraction of a second. Platform state and settings that affect the
 * start must be in place before StartService, while later changes show whether a value is read
 * afresh. The counter filled by the constructor tells when, and how often, initialization was
 * announced.
 */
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
    /// <summary>
    /// Created here rather than by the service locator, so that the constructor can subscribe
    /// before the service is loaded.
    /// </summary>
    private readonly KRVNCoreComplianceService _coreCompliance = new();
    /// <summary>
    /// A count rather than a flag, so that a second announcement would also fail the tests.
    /// </summary>
    private int _initializedCount;

    public IdentifierTests() => _coreCompliance.OnServiceInitialized += () => _initializedCount++;

    public void Dispose() => _host.Dispose();

    /// <summary>The platform has 2.5 seconds to provide the identifier.</summary>
    [Theory]
    [InlineData(AppSetIdState.Loaded, 0, 0.1)]
    [InlineData(AppSetIdState.Failed, 0, 0.1)]
    [InlineData(AppSetIdState.Loading, 2, 2.7)]
    public void TheStartWaitsBrieflyForAnIdentifier(AppSetIdState outcome, double secondsStillWaiting, double secondsUntilStart)
    {
        ((DesktopAppSetId)PlatformServices.AppSetId).Outcome = outcome;
        StartService();
        // Already true right after loading, although the event has not been raised yet. Code that
        // needs the identifiers must therefore wait for the event, not for this property.
        Assert.True(_coreCompliance.Initialized);
        _host.Run(secondsStillWaiting);
        Assert.Equal(0, _initializedCount);
        // In the Loading case the host has run for 2 seconds and now runs 0.7 more. This passes
        // the limit of 2.5 seconds, so the service starts without an identifier.
        _host.Run(secondsUntilStart - secondsStillWaiting);
        Assert.Equal(1, _initializedCount);
        // Both a failure and a timeout leave the vendor ID null; neither keeps the service from
        // starting.
        Assert.Equal(outcome == AppSetIdState.Loaded, _coreCompliance.PersonalDataAccessService!.DataLinks.PlatformVendorId != null);
    }

    [Theory]
    [InlineData(AppSetIdState.Loaded, true)]
    [InlineData(AppSetIdState.Failed, false)]
    public void APreloadedIdentifierIsAvailableAtOnce(AppSetIdState outcome, bool isAvailable)
    {
        ((DesktopAppSetId)PlatformServices.AppSetId).Outcome = outcome;
        PlatformVendorIdAccessProvider.PreLoadAppSetID();
        // Gives the preloaded request time to finish before the provider is created.
        _host.RunFrames(2);
        // Stays null if the callback is not called, which differs from a reported failure. No
        // frame runs before the assertion, so the provider must answer within Initialize.
        bool? isSuccessful = null;
        new PlatformVendorIdAccessProvider(useAppSetIDForVendorIDForAndroid: true).Initialize((isSuccess, _) => isSuccessful = isSuccess);
        Assert.Equal(isAvailable, isSuccessful);
    }

    [Fact]
    public void IdentifiersAreReadFromThePlatformEachTime()
    {
        StartAndWait();
        var identifiers = _coreCompliance.PersonalDataAccessService!.DataLinks;
        Assert.Equal(PlatformServices.Phone.AndroidId, identifiers.DeviceId);
        Assert.Equal(PlatformServices.AdvertisingId.Value, identifiers.PlatformAdvertisingId);
        Assert.Equal(PlatformServices.AppSetId.Value, identifiers.PlatformVendorId);

        PlatformServices.AdvertisingId.Reset();
        // Read through the object obtained before the reset, so a value cached there would no
        // longer match.
        Assert.Equal(PlatformServices.AdvertisingId.Value, identifiers.PlatformAdvertisingId);
    }

    [Fact]
    public void TheAdvertisingIdIsEmptyIfTrackingIsLimitedOrUnsupported()
    {
        StartAndWait();
        var identifiers = _coreCompliance.PersonalDataAccessService!.DataLinks;
        PlatformServices.AdvertisingId.IsTrackingLimited = true;
        Assert.Equal("", identifiers.PlatformAdvertisingId);

        // Lifts the limit first, so that the second empty result can only come from the missing
        // Play services.
        PlatformServices.AdvertisingId.IsTrackingLimited = false;
        PlatformServices.Phone.HasPlayServices = false;
        Assert.Equal("", identifiers.PlatformAdvertisingId);
    }

    /// <summary>
    /// By default, the vendor ID is the app set ID. The setting can replace it with the ID of the device, but must be a boolean.
    /// </summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData("no", true)]
    public void SettingsOfTheWrongTypeAreIgnored(object useAppSetId, bool isAppSetIdUsed)
    {
        // "yes" is not a boolean either, so the second setting is ignored.
        StartAndWait(("UseAppSetIDForVendorID", useAppSetId), ("disable-compliance-appleatt", "yes"));
        // An ignored setting must not stop or repeat the initialization.
        Assert.Equal(1, _initializedCount);
        // The boolean false is obeyed and selects the device's ID. The text "no" is not, so the
        // default, the app set ID, remains.
        var expectedId = isAppSetIdUsed ? PlatformServices.AppSetId.Value : PlatformServices.Phone.AndroidId;
        Assert.Equal(expectedId, _coreCompliance.PersonalDataAccessService!.DataLinks.PlatformVendorId);
    }

    [Fact]
    public void TrackingIsAllowedIfThePlatformHasNoPrompt()
    {
        StartAndWait();

        // Neither call can show a prompt, so the status does not change.
        _coreCompliance.ShowAppleAppTrackingTransparencyPopup(null);
        _coreCompliance.RequestUserConsentForAppleAppTrackingTransparency(null);

        Assert.False(_coreCompliance.IsAppleAppTrackingSupportedOnCurrentDevice());
        // Access is authorized although the status below is still NotDetermined, so callers should
        // ask these methods instead of deriving the answer from the status.
        Assert.True(_coreCompliance.IsAnalyticsMMPSDKLoadAuthorized());
        Assert.True(_coreCompliance.IsIDFAAccessAuthorized());
        Assert.False(_coreCompliance.IsAppleAppTrackingTransparencyConsentDeniedOrRestricted());
        Assert.Equal(AppTrackingAuthorizationStatus.NotDetermined, _coreCompliance.AppleAppTrackingTransparencyUserConsentStatus());
    }

    /// <summary>Starts the service and waits until it has read the identifiers.</summary>
    private void StartAndWait(params (string Key, object Value)[] settings)
    {
        StartService(settings);
        // Long enough when the platform answers at once, but shorter than the time limit for a
        // pending identifier.
        _host.Run(0.1);
    }

    private void StartService(params (string Key, object Value)[] settings)
    {
        // The context must be filled before LoadServices, because the service starts during that
        // call.
        var context = ContextBuilder.Create().BeginContext("KRVNCoreComplianceService");
        foreach (var (key, value) in settings)
        {
            context.PutData(key, value);
        }

        // Registers the very instance whose event the constructor observes; another one would
        // leave the counter at zero.
        ServiceLocator.Instance.LoadServices(new()
        {
            [typeof(IPersistencyService)] = new PersistencyService([new PlayerPrefsAdapter()]),
            [typeof(IKRVNCoreComplianceService)] = _coreCompliance,
        });
    }
}
