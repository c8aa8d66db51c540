/*
 * Defines the calls that report advertising consent, ad attribution and conversion values through
 * the tracking service passed to each call. Every kind of report has an abstract method, which a
 * provider implements, and a virtual overload that also takes isAutoCollected. By default that
 * overload drops the flag and forwards the rest, so a provider that needs the flag has to override
 * it.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Logs which information about the player the operating system shares with advertisers.</summary>
public abstract class TrackAppTransparencyProviderBase
{
    /// <summary>
    /// An implementation must not delegate to the isAutoCollected overload unless it overrides that
    /// too, because the two would call each other without end.
    /// </summary>
    public abstract void LogConversionValue(
        TrackServiceBase trackService,
        int fineValue,
        QTrackIosAppAdCv.EIosCoarseValue coarseValue,
        bool lockWindow,
        int postbackWindow,
        string? skanVersion,
        string? uaPackageVersion);

    public virtual void LogConversionValue(
        TrackServiceBase trackService,
        int fineValue,
        QTrackIosAppAdCv.EIosCoarseValue coarseValue,
        bool lockWindow,
        int postbackWindow,
        string? skanVersion,
        string? uaPackageVersion,
        bool isAutoCollected) =>
        LogConversionValue(trackService, fineValue, coarseValue, lockWindow, postbackWindow, skanVersion, uaPackageVersion);

    public abstract void LogIosAppTrackingTransparencyConsent(TrackServiceBase trackService, string? attAuthStatus, string? attSurface);

    public virtual void LogIosAppTrackingTransparencyConsent(
        TrackServiceBase trackService, string? attAuthStatus, string? attSurface, bool isAutoCollected) =>
        LogIosAppTrackingTransparencyConsent(trackService, attAuthStatus, attSurface);

    public abstract void LogIosAppTrackingTransparencyConsent(TrackServiceBase trackService, string? attSurface);

    /// <summary>
    /// With three arguments, the type of the last one picks the overload: a bool means surface plus
    /// flag, a string means status plus surface.
    /// </summary>
    public virtual void LogIosAppTrackingTransparencyConsent(TrackServiceBase trackService, string? attSurface, bool isAutoCollected) =>
        LogIosAppTrackingTransparencyConsent(trackService, attSurface);

    public abstract void LogIosAdNetworkAttributionRegistration(TrackServiceBase trackService);

    public virtual void LogIosAdNetworkAttributionRegistration(TrackServiceBase trackService, bool isAutoCollected) =>
        LogIosAdNetworkAttributionRegistration(trackService);

    public abstract void LogWindowsAdTracking(TrackServiceBase trackService);

    public virtual void LogWindowsAdTracking(TrackServiceBase trackService, bool isAutoCollected) => LogWindowsAdTracking(trackService);
}
