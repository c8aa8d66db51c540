using System.Collections.Specialized;
using System.Net;
using System.Text;
using System.Web;

namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>Parses deep links, and builds links to the web store that contain the player's token.</summary>
internal static class StoreLink
{
    private const string GatewayPath = "/connect/gateway";

    /// <summary>Returns the link if it is valid and points to one of the hosts. Otherwise returns null.</summary>
    public static Uri? Parse(string? url, IReadOnlyList<string>? hosts)
    {
        if (!Uri.TryCreate(url, UriKind.Absolute, out var link))
        {
            return null;
        }

        var isFromAcceptedHost = hosts?.Contains(link.Host, StringComparer.Ordinal) == true;
        return isFromAcceptedHost ? link : null;
    }

    /// <summary>
    /// Returns whether the path of a link starts with the prefix and the app ID. "/store-open/9001" does not match the app "900".
    /// </summary>
    public static bool HasPath(Uri link, string prefix, string appId) =>
        $"{link.AbsolutePath}/".StartsWith($"{prefix}{appId}/", StringComparison.Ordinal);

    /// <summary>Returns the query parameters. If a parameter occurs more than once, its values are joined with commas.</summary>
    public static NameValueCollection ParseQuery(Uri link) => HttpUtility.ParseQueryString(WebUtility.HtmlDecode(link.Query), Encoding.UTF8);

    /// <summary>
    /// Returns the configured URL of the web store, or null if it does not use HTTPS. The player's token is sent to this URL.
    /// </summary>
    public static string? GetStoreUrl(object? setting)
    {
        var urlText = setting as string;
        var isHttps = Uri.TryCreate(urlText, UriKind.Absolute, out var url) && url.Scheme == Uri.UriSchemeHttps;
        return isHttps ? urlText : null;
    }

    /// <summary>Returns a link that signs the player in on the host of the given link.</summary>
    public static string CreateSignInLink(Uri link, string query) => $"https://{link.Host}{GatewayPath}?{query}";

    public static string CreateLandingLink(string storeUrl, string landing, string token) =>
        $"{storeUrl}{GatewayPath}?{FormatParameter("landing", landing)}&{FormatParameter("token", token)}";

    public static string CreateCheckoutLink(string storeUrl, string productId, string? checkoutKey, bool isWebview, string token)
    {
        var link = $"{storeUrl}{GatewayPath}?{FormatParameter("token", token)}&landing=/checkout&{FormatParameter("product_id", productId)}";
        link += "&utm_source=game_client";
        if (isWebview)
        {
            link += "&checkout_context=webview&auto_redirect=true";
        }

        if (!string.IsNullOrEmpty(checkoutKey))
        {
            link += $"&{FormatParameter("checkout_key", checkoutKey)}";
        }

        return link;
    }

    public static string FormatParameter(string name, string? value) => $"{name}={Uri.EscapeDataString(value ?? "")}";
}
