namespace Backend;

/// <summary>Assigns a service to a host with its subdomains and a path with its subpaths.</summary>
internal sealed record Route(string Host, string Path, Service Service)
{
    /// <summary>Returns the most specific route for a URL, or null.</summary>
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
