namespace Backend;

/// <summary>One row of the table of routes.</summary>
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

    /// <summary>What the address says below the path of this row, without slashes around it.</summary>
    public string Rest(Uri address) => address.AbsolutePath[Path.Length..].Trim('/');

    private bool Takes(Uri address) =>
        $".{address.Host}".EndsWith($".{Host}", StringComparison.Ordinal) && $"{address.AbsolutePath}/".StartsWith(Path + "/", StringComparison.Ordinal);
}
