using System.Net.NetworkInformation;

namespace Nexo;

public enum NetworkKind
{
    None,
    CarrierData,
    LocalNetwork,
}

/// <summary>Detects whether the device has a network connection.</summary>
/// <remarks>Reading the state is cheap, because the operating system reports changes.</remarks>
public static class Reachability
{
    private static volatile bool _isNetworkAvailable;
    private static bool _isWatchingNetwork;

    static Reachability() => StaticState.OnReset(static () =>
    {
        SimulatedConnection = null;
        IsForcedOffline = false;
    });

    /// <summary>The connection that tests and simulations use instead of the real one, or null.</summary>
    public static NetworkKind? SimulatedConnection { get; set; }

    /// <summary>Whether to simulate a lost connection. While this is true, the device appears offline, and all requests fail.</summary>
    public static bool IsForcedOffline { get; set; }

    public static NetworkKind Current
    {
        get
        {
            if (IsForcedOffline)
            {
                return NetworkKind.None;
            }

            if (SimulatedConnection is { } simulated)
            {
                return simulated;
            }

            if (!_isWatchingNetwork)
            {
                _isWatchingNetwork = true;
                _isNetworkAvailable = NetworkInterface.GetIsNetworkAvailable();
                NetworkChange.NetworkAvailabilityChanged += static (_, change) => _isNetworkAvailable = change.IsAvailable;
            }

            return _isNetworkAvailable ? NetworkKind.LocalNetwork : NetworkKind.None;
        }
    }

    public static bool IsOnline => Current != NetworkKind.None;
}
