/*
 * Declares the calls that log device details and advertising consent. The public methods are
 * abstract, except for LogWindowsAdTracking, which reports success without logging. The internal
 * overloads add an auto-collected flag, discard it by default, and return the task of the public
 * method that takes the remaining arguments.
 */
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Logs device information, and what the operating system tells advertisers.</content>
public abstract partial class TrackServiceBase
{
    public abstract Task<Result> LogUserAgent(
        string? userAgent,
        string? browser = null,
        string? version = null,
        string? os = null,
        string? locale = null,
        DateTime? clientDeviceTs = null);

    public abstract Task<Result> LogConversionValue(
        int fineValue,
        QTrackIosAppAdCv.EIosCoarseValue coarseValue,
        bool lockWindow,
        int postbackWindow,
        string? skanVersion,
        string? uaPackageVersion);

    public abstract Task<Result> LogIosAppTrackingTransparencyConsent(string? attAuthStatus, string? attSurface);

    /// <summary>
    /// The single string is the surface, not the status. In the overload with two strings, the
    /// status comes first.
    /// </summary>
    public abstract Task<Result> LogIosAppTrackingTransparencyConsent(string? attSurface);

    public abstract Task<Result> LogIosAdNetworkAttributionRegistration();

    public virtual Task<Result> LogWindowsAdTracking()
    {
        // No work is started, so the returned task is already completed. PreventUncheckedError
        // runs on this new result before the caller receives it.
        var result = Result.Success();
        result.PreventUncheckedError();
        return Task.FromResult(result);
    }

    internal virtual Task<Result> LogConversionValue(
        int fineValue,
        QTrackIosAppAdCv.EIosCoarseValue coarseValue,
        bool lockWindow,
        int postbackWindow,
        string? skanVersion,
        string? uaPackageVersion,
        bool isAutoCollected) =>
        LogConversionValue(fineValue, coarseValue, lockWindow, postbackWindow, skanVersion, uaPackageVersion);

    /// <summary>
    /// A subclass that must tell automatic calls from manual ones has to override this overload,
    /// because the flag is not passed on.
    /// </summary>
    internal virtual Task<Result> LogIosAppTrackingTransparencyConsent(string? attAuthStatus, string? attSurface, bool isAutoCollected) =>
        LogIosAppTrackingTransparencyConsent(attAuthStatus, attSurface);

    internal virtual Task<Result> LogIosAppTrackingTransparencyConsent(string? attSurface, bool isAutoCollected) =>
        LogIosAppTrackingTransparencyConsent(attSurface);

    internal virtual Task<Result> LogIosAdNetworkAttributionRegistration(bool isAutoCollected) => LogIosAdNetworkAttributionRegistration();

    internal virtual Task<Result> LogWindowsAdTracking(bool isAutoCollected) => LogWindowsAdTracking();
}
