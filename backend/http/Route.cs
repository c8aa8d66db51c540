namespace Backend;

/// <summary>The host and path at which a service responds, including subdomains and all paths below.</summary>
internal sealed record Route(string Host, string Path, Service Service)
{
    /// <summary>
    /// Returns the route that matches a URL most specifically, or null if none does. The length of the path counts more than that of the
    /// host.
    /// </summary>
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
