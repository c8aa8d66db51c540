using Quenza.Core.ErrorHandling;
using Quenza.Core.Platform;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// An implementation for systems that share no information with advertisers. Stores the time of the first start, but never sends any
/// events.
/// </summary>
public class TrackAppTransparencyProvider : TrackAppTransparencyProviderBase
{
    // The value is in milliseconds despite the key's name. The name must not change, because existing installations use it.
    private const string FirstStartKey = "Quenza_QDK_Services_Track_install_app_load_timestamp_seconds";

    public TrackAppTransparencyProvider(PreferencesBase? prefs, DeviceInfoBase? deviceInfo, bool initializeForServer)
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(prefs, nameof(prefs));
        checks.False(initializeForServer, nameof(initializeForServer));
        if (checks.IsSuccessful)
        {
            StoreFirstStartTime(prefs!);
        }
    }

    public string GetAuthStatus() => "notDetermined";

    public override void LogConversionValue(
        TrackServiceBase trackService,
        int fineValue,
        QTrackIosAppAdCv.EIosCoarseValue coarseValue,
        bool lockWindow,
        int postbackWindow,
        string? skanVersion,
        string? uaPackageVersion) =>
        LogConversionValue(trackService, fineValue, coarseValue, lockWindow, postbackWindow, skanVersion, uaPackageVersion, false);

    public override void LogConversionValue(
        TrackServiceBase trackService,
        int fineValue,
        QTrackIosAppAdCv.EIosCoarseValue coarseValue,
        bool lockWindow,
        int postbackWindow,
        string? skanVersion,
        string? uaPackageVersion,
        bool isAutoCollected) => Log<TrackAppTransparencyProvider>.Trace("BTS LogConversionValue called");

    public override void LogIosAppTrackingTransparencyConsent(TrackServiceBase trackService, string? attAuthStatus, string? attSurface) =>
        LogIosAppTrackingTransparencyConsent(trackService, attAuthStatus, attSurface, false);

    public override void LogIosAppTrackingTransparencyConsent(
        TrackServiceBase trackService, string? attAuthStatus, string? attSurface, bool isAutoCollected) =>
        Log<TrackAppTransparencyProvider>.Trace(
            "LogIosAppTrackingTransparencyConsent({0}, {1}, {2}) called", attAuthStatus, attSurface, isAutoCollected);

    public override void LogIosAppTrackingTransparencyConsent(TrackServiceBase trackService, string? attSurface) =>
        LogIosAppTrackingTransparencyConsent(trackService, attSurface, false);

    public override void LogIosAppTrackingTransparencyConsent(TrackServiceBase trackService, string? attSurface, bool isAutoCollected) =>
        Log<TrackAppTransparencyProvider>.Trace("LogIosAppTrackingTransparencyConsent({0}, {1}) called", attSurface, isAutoCollected);

    public override void LogIosAdNetworkAttributionRegistration(TrackServiceBase trackService) =>
        LogIosAdNetworkAttributionRegistration(trackService, false);

    public override void LogIosAdNetworkAttributionRegistration(TrackServiceBase trackService, bool isAutoCollected) =>
        Log<TrackAppTransparencyProvider>.Trace(
            "LogIosAdNetworkAttributionRegistration called. isAutoCollected : {0}", isAutoCollected);

    public override void LogWindowsAdTracking(TrackServiceBase trackService)
    {
        // This information does not exist on this system.
    }

    private static void StoreFirstStartTime(PreferencesBase prefs)
    {
        try
        {
            if (!prefs.HasKey(FirstStartKey))
            {
                prefs.SetLong(FirstStartKey, TimeUtil.CurrentTimeStampInMilliseconds());
                prefs.Save();
            }
        }
        catch (Exception e)
        {
            Log<TrackAppTransparencyProvider>.Error(e, "InitializeAppTransparency() failed");
        }
    }
}
