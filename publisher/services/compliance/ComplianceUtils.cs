using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Dodarido.Dedididaza;

/// <summary>Where a player sees and manages what the publisher knows about him.</summary>
public static class ComplianceUtils
{
    public const string PortalUrl = "https://privacy.quenza.example/portal";

    /// <inheritdoc cref="PortalUrlAutoLogin(string, string, string, string, string)"/>
    public static string PortalUrlAutoLogin(int appId, Pid playerId, string pin, string? path, string? locale) =>
        PortalUrlAutoLogin(StringUtil.ToStringInvariant(appId), playerId.ToString(), pin, path, locale);

    /// <summary>The address that opens the portal with the player signed in. It is as secret as the pin.</summary>
    public static string PortalUrlAutoLogin(string appId, string playerId, string pin, string? path, string? locale)
    {
        var place = string.Join('/', (path ?? "").Split('/').Select(Uri.EscapeDataString));
        var slash = path == null || path.StartsWith('/') ? "" : "/";
        var language = string.IsNullOrEmpty(locale) ? "" : $"&locale={Uri.EscapeDataString(locale)}";
        return $"{PortalUrl}/#/app/{Uri.EscapeDataString(appId)}/player/{Uri.EscapeDataString(playerId)}{slash}{place}"
            + $"?playerPin={Uri.EscapeDataString(pin)}{language}";
    }
}
