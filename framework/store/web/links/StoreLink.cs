using System.Collections.Specialized;
using System.Net;
using System.Text;
using System.Web;

namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>Reads links that come from outside, and writes those that carry the player's token.</summary>
internal static class StoreLink
{
    private const string Gateway = "/connect/gateway";

    /// <summary>The link, when it comes from one of the hosts.</summary>
    public static Uri? Read(string? url, IReadOnlyList<string>? hosts) =>
        Uri.TryCreate(url, UriKind.Absolute, out var link) && hosts?.Contains(link.Host, StringComparer.Ordinal) == true ? link : null;

    /// <summary>Whether a link is of a kind and for an app. "/store-open/9001" is not for the app "900".</summary>
    public static bool IsFor(Uri link, string prefix, string appId) =>
        $"{link.AbsolutePath}/".StartsWith($"{prefix}{appId}/", StringComparison.Ordinal);

    /// <summary>As web servers read it: what stands there several times is joined by commas.</summary>
    public static NameValueCollection QueryOf(Uri link) => HttpUtility.ParseQueryString(WebUtility.HtmlDecode(link.Query), Encoding.UTF8);

    /// <summary>The address that a visit from the game begins with. None unless it can be trusted with a token.</summary>
    public static string? BaseOf(object? setting) =>
        setting is string text && Uri.TryCreate(text, UriKind.Absolute, out var address) && address.Scheme == Uri.UriSchemeHttps
            ? text
            : null;

    /// <summary>Signs the player in on the host from which a link came.</summary>
    public static string ToHostOf(Uri link, string query) => $"https://{link.Host}{Gateway}?{query}";

    public static string ToLanding(string address, string landing, string token) =>
        $"{address}{Gateway}?{Field("landing", landing)}&{Field("token", token)}";

    public static string ToCheckout(string address, string productId, string? checkoutKey, bool isWebview, string token) =>
        $"{address}{Gateway}?{Field("token", token)}&landing=/checkout&{Field("product_id", productId)}&utm_source=game_client"
        + (isWebview ? "&checkout_context=webview&auto_redirect=true" : "")
        + (string.IsNullOrEmpty(checkoutKey) ? "" : $"&{Field("checkout_key", checkoutKey)}");

    public static string Field(string name, string? value) => $"{name}={Uri.EscapeDataString(value ?? "")}";
}
