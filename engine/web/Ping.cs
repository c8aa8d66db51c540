using System.Net;
using System.Net.NetworkInformation;

namespace Nexo;

/// <summary>Asks a machine for a sign of life. Without one it is never done, so the caller sets the limit. Where <see cref="Reachability"/> is replaced, that answers.</summary>
public sealed class Ping : IOperation
{
    private volatile bool _isDone;

    /// <param name="address">An IP address.</param>
    public Ping(string address)
    {
        if (Reachability.IsCut || Reachability.Replacement != null)
        {
            _isDone = Reachability.IsOnline;
        }
        else if (IPAddress.TryParse(address, out var target))
        {
            Task.Run(() => Ask(target));
        }
    }

    /// <summary>Whether the machine has answered.</summary>
    public bool IsDone => _isDone;

    private async Task Ask(IPAddress target)
    {
        try
        {
            using var ping = new System.Net.NetworkInformation.Ping();
            var reply = await ping.SendPingAsync(target, TimeSpan.FromMinutes(1));
            _isDone = reply.Status == IPStatus.Success;
        }
        catch (Exception e) when (e is PingException or PlatformNotSupportedException)
        {
            // No way to the machine, or no right to ask: the same as no answer.
        }
    }
}
