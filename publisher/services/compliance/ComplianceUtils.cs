using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Dodarido.Dedididaza;

/// <summary>Creates links to the portal where players can view and manage their personal data.</summary>
public static class ComplianceUtils
{
    public const string PortalUrl = "https://privacy.quenza.example/portal";

    /// <inheritdoc cref="PortalUrlAutoLogin(string, string, string, string, string)"/>
    public static string PortalUrlAutoLogin(int appId, Pid playerId, string pin, string? path, string? locale) =>
        PortalUrlAutoLogin(StringUtil.ToStringInvariant(appId), playerId.ToString(), pin, path, locale);

    /// <summary>Returns a URL that signs the player in to the privacy portal. The URL contains the PIN and must be kept secret.</summary>
    public static string PortalUrlAutoLogin(string appId, string playerId, string pin, string? path, string? locale)
    {
        var escapedPath = string.Join('/', (path ?? "").Split('/').Select(Uri.EscapeDataString));
        var separator = path == null || path.StartsWith('/') ? "" : "/";
        var localeParameter = string.IsNullOrEmpty(locale) ? "" : $"&locale={Uri.EscapeDataString(locale)}";
        return $"{PortalUrl}/#/app/{Uri.EscapeDataString(appId)}/player/{Uri.EscapeDataString(playerId)}{separator}{escapedPath}"
            + $"?playerPin={Uri.EscapeDataString(pin)}{localeParameter}";
    }
}
