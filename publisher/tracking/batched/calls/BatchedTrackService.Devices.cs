/*
 * Queues a track call for the user agent and answers the remaining device methods with the shared
 * success result. Those methods do not go through AddCall, so they skip its usability check and
 * report success even after the service is disposed. Windows ad tracking is left to a provider, if
 * there is one.
 */
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Logs device information. The methods for iOS advertising log nothing.</content>
public partial class BatchedTrackService
{
    public override Task<Result> LogUserAgent(
        string? userAgent,
        string? browser,
        string? version,
        string? os,
        string? locale,
        DateTime? clientDeviceTs) => AddCall(
            "LogUserAgent called.",
            factory => factory.CreateUserAgentTrack(userAgent, browser, version, os, locale, clientDeviceTs),
            formatArguments: () => $"{userAgent}{browser}{version}{os}{locale}{clientDeviceTs}");

    public override Task<Result> LogConversionValue(
        int fineValue,
        QTrackIosAppAdCv.EIosCoarseValue coarseValue,
        bool lockWindow,
        int postbackWindow,
        string? skanVersion,
        string? uaPackageVersion)
    {
        Logger.Trace("BTS LogConversionValue called");
        return _successTask;
    }

    public override Task<Result> LogIosAppTrackingTransparencyConsent(string? attAuthStatus, string? attSurface) => _successTask;

    public override Task<Result> LogIosAppTrackingTransparencyConsent(string? attSurface) => _successTask;

    public override Task<Result> LogIosAdNetworkAttributionRegistration() => _successTask;

    public override Task<Result> LogWindowsAdTracking() => LogWindowsAdTracking(false);

    /// <summary>
    /// The provider gets this service and the flag, so it can log through the service. Success does
    /// not depend on the provider: without one, nothing is logged and the result is the same.
    /// </summary>
    internal override Task<Result> LogWindowsAdTracking(bool isAutoCollected)
    {
        _appTransparencyProvider?.LogWindowsAdTracking(this, isAutoCollected);
        return _successTask;
    }
}
