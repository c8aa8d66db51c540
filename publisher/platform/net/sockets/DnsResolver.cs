using System.Net;

namespace Quenza.Core.Net;

public interface IDnsResolver
{
    /// <summary>The addresses of a host.</summary>
    Task<IPAddress[]> GetHostAddressesAsync(string host);
}

/// <summary>Asks the machine, without blocking the caller.</summary>
public class DnsResolver : IDnsResolver
{
    public Task<IPAddress[]> GetHostAddressesAsync(string host) => Task.Run(() => Dns.GetHostAddresses(host));
}
