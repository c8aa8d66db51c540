/*
 * Turns the consent strings into the enums that the capture and update records expect. The two
 * methods for updates do the matching, and the two for captures call them and cast the result, so
 * a new string has to be handled in one place only. The aliases keep the equally named enums of
 * both records apart.
 */
using Capture = Quenza.Qdk.Durezazi.Duvaz.QTrackIosAttConsentCapture;
using Update = Quenza.Qdk.Durezazi.Duvaz.QTrackIosAttConsentUpdate;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// Converts strings describing the player's tracking consent on iOS to enum values. Unknown strings become the first value.
/// </summary>
public static class QTrackIosAppTrackingTransparencyEvent
{
    /// <summary>
    /// These strings are spelled like the texts that the records write, so a known status leaves
    /// the record as it came in.
    /// </summary>
    public const string AuthorizationStatusAuthorized = "authorized";
    public const string AuthorizationStatusDenied = "denied";
    public const string AuthorizationStatusNotDetermined = "notDetermined";
    public const string AuthorizationStatusRestricted = "restricted";
    public const string SurfaceInApp = "in_app";
    public const string SurfaceOutApp = "out_app";

    /// <summary>
    /// The match is exact and case-sensitive: "denied" gives Denied, but "Denied" and null give
    /// NotDetermined.
    /// </summary>
    public static Update.EAttAuthStatus ConsentUpdateAuthStatus(string? authorizationStatus) => authorizationStatus switch
    {
        AuthorizationStatusAuthorized => Update.EAttAuthStatus.Authorized,
        AuthorizationStatusDenied => Update.EAttAuthStatus.Denied,
        AuthorizationStatusRestricted => Update.EAttAuthStatus.Restricted,
        _ => Update.EAttAuthStatus.NotDetermined,
    };

    public static Update.EAttSurface ConsentUpdateSurface(string? surface) =>
        surface == SurfaceOutApp ? Update.EAttSurface.OutApp : Update.EAttSurface.InApp;

    // The enums of both records have the same values.
    public static Capture.EAttAuthStatus ConsentCaptureAuthStatus(string? authorizationStatus) =>
        (Capture.EAttAuthStatus)ConsentUpdateAuthStatus(authorizationStatus);

    /// <summary>
    /// For "out_app" the update method returns OutApp, which is 1, and the cast gives the capture
    /// record's OutApp.
    /// </summary>
    public static Capture.EAttSurface ConsentCaptureSurface(string? surface) => (Capture.EAttSurface)ConsentUpdateSurface(surface);
}
