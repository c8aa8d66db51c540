using System.Net;

namespace Quenza.Core.Net;

public interface IDnsResolver
{
    /// <summary>Returns the IP addresses of a host.</summary>
    Task<IPAddress[]> GetHostAddressesAsync(string host);
}

/// <summary>Resolves host names through the operating system, without blocking the caller.</summary>
public class DnsResolver : IDnsResolver
{
    public Task<IPAddress[]> GetHostAddressesAsync(string host) => Task.Run(() => Dns.GetHostAddresses(host));
}
