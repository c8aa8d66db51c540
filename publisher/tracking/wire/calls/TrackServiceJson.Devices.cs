/*
 * Sends the user agent to the server, while the iOS attribution calls only write a trace message
 * and complete at once. Those calls never reach SendCall, so they need no session and do not raise
 * the track hooks.
 */
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Sends device information.</content>
public partial class TrackServiceJson
{
    public override Task<Result> LogUserAgent(
        string? userAgent, string? browser, string? version, string? os, string? locale, DateTime? clientDeviceTs) => SendCall(
            TrackApi.LogUserAgent,
            json => TrackUtils.WriteUserAgent(json, userAgent, browser, version, os, locale, clientDeviceTs),
            "LogUserAgent called.");

    /// <summary>
    /// None of the arguments are used, not even in the trace message, so the result is the same for
    /// every input.
    /// </summary>
    public override Task<Result> LogConversionValue(
        int fineValue,
        QTrackIosAppAdCv.EIosCoarseValue coarseValue,
        bool lockWindow,
        int postbackWindow,
        string? skanVersion,
        string? uaPackageVersion) => CompleteWithoutRequest("LogConversionValue called");

    public override Task<Result> LogIosAppTrackingTransparencyConsent(string? attAuthStatus, string? attSurface) =>
        CompleteWithoutRequest("LogIosAppTrackingTransparencyConsent called");

    /// <summary>
    /// Passing null with two arguments selects the other overload, so this does not call itself.
    /// </summary>
    public override Task<Result> LogIosAppTrackingTransparencyConsent(string? attSurface) =>
        LogIosAppTrackingTransparencyConsent(null, attSurface);

    public override Task<Result> LogIosAdNetworkAttributionRegistration() =>
        CompleteWithoutRequest("LogIosAdNetworkAttributionRegistration called");

    /// <summary>Reports success without sending a request, because no type of track call contains this information.</summary>
    private static Task<Result> CompleteWithoutRequest(string traceMessage)
    {
        Logger.Trace(traceMessage);
        return Task.FromResult(Result.Success());
    }
}
