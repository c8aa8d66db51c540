using System.Net;
using System.Net.NetworkInformation;

namespace Nexo;

/// <summary>
/// Checks whether a host responds to a ping. <see cref="IsDone"/> stays false if there is no response, so the caller must set a time limit.
/// </summary>
/// <remarks>If <see cref="Reachability"/> simulates a connection, the result is simulated as well.</remarks>
public sealed class PingRequest : IWaitable
{
    private volatile bool _hasResponded;

    /// <summary>Starts pinging a host.</summary>
    /// <param name="address">The IP address of the host.</param>
    public PingRequest(string address)
    {
        if (Reachability.IsForcedOffline || Reachability.SimulatedConnection != null)
        {
            _hasResponded = Reachability.IsOnline;
        }
        else if (IPAddress.TryParse(address, out var target))
        {
            Task.Run(() => SendPing(target));
        }
    }

    /// <summary>Whether the pinged host has responded.</summary>
    public bool IsDone => _hasResponded;

    private async Task SendPing(IPAddress target)
    {
        try
        {
            using var ping = new Ping();
            var reply = await ping.SendPingAsync(target, TimeSpan.FromMinutes(1));
            _hasResponded = reply.Status == IPStatus.Success;
        }
        catch (Exception e) when (e is PingException or PlatformNotSupportedException)
        {
            // The machine cannot be reached, or the program has no permission to send pings. Both count as no response.
        }
    }
}
