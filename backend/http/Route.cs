namespace Backend;

/// <summary>Assigns a service to a host with its subdomains and a path with its subpaths.</summary>
internal sealed record Route(string Host, string Path, Service Service)
{
    /// <summary>Returns the most specific route for a URL, or null.</summary>
    public static Route? Find(Route[] routes, Uri address) =>
        routes.Where(route => route.Takes(address)).MaxBy(static route => (route.Path.Length, route.Host.Length));

    /// <summary>Returns the part of the URL's path after the path of this route, without surrounding slashes.</summary>
    public string Rest(Uri address) => address.AbsolutePath[Path.Length..].Trim('/');

    private bool Takes(Uri address)
    {
        var hasHost = $".{address.Host}".EndsWith($".{Host}", StringComparison.Ordinal);
        var hasPath = $"{address.AbsolutePath}/".StartsWith($"{Path}/", StringComparison.Ordinal);
        return hasHost && hasPath;
    }
}
