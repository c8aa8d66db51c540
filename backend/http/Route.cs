namespace Backend;

/// <summary>The host and path at which a service responds, including subdomains and all paths below.</summary>
internal sealed record Route(string Host, string Path, Service Service)
{
    /// <summary>Returns the most specific route that matches a URL, or null if none matches.</summary>
    /// <remarks>The route with the longest path is preferred, and among equally long paths the one with the longest host.</remarks>
    public static Route? Find(Route[] routes, Uri url) =>
        routes.Where(route => route.Matches(url)).MaxBy(static route => (route.Path.Length, route.Host.Length));

    /// <summary>Returns the part of the URL's path after the path of this route, without surrounding slashes.</summary>
    public string GetRemainingPath(Uri url) => url.AbsolutePath[Path.Length..].Trim('/');

    private bool Matches(Uri url)
    {
        var hasHost = $".{url.Host}".EndsWith($".{Host}", StringComparison.Ordinal);
        var hasPath = $"{url.AbsolutePath}/".StartsWith($"{Path}/", StringComparison.Ordinal);
        return hasHost && hasPath;
    }
}
