namespace Backend;

/// <summary>Assigns a service to a host with its subdomains and a path with its subpaths.</summary>
internal sealed record Route(string Host, string Path, Service Service)
{
    public static Route? Find(Route[] routes, Uri address)
    {
        Route? found = null;
        foreach (var route in routes)
        {
            if (route.Takes(address) && (found == null || (route.Path.Length, route.Host.Length).CompareTo((found.Path.Length, found.Host.Length)) > 0))
            {
                found = route;
            }
        }

        return found;
    }

    /// <summary>Returns the part of the URL's path after the path of this route, without surrounding slashes.</summary>
    public string Rest(Uri address) => address.AbsolutePath[Path.Length..].Trim('/');

    private bool Takes(Uri address) =>
        $".{address.Host}".EndsWith($".{Host}", StringComparison.Ordinal) && $"{address.AbsolutePath}/".StartsWith(Path + "/", StringComparison.Ordinal);
}
