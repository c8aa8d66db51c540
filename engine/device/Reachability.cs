using System.Net.NetworkInformation;

namespace Nexo;

/// <summary>How the network can be reached.</summary>
public enum NetworkKind
{
    None,
    CarrierData,
    LocalNetwork,
}

/// <summary>Whether the device has a network. Cheap: the system reports changes by itself.</summary>
public static class Reachability
{
    private static volatile bool _isAvailable;
    private static bool _isWatching;

    static Reachability() => ProcessState.OnReset(static () => (Replacement, IsCut) = (null, false));

    /// <summary>Answers in place of the system, for tests and simulations.</summary>
    public static NetworkKind? Replacement { get; set; }

    /// <summary>Takes the network away, for trials: the program counts as offline, and what it sends fails.</summary>
    public static bool IsCut { get; set; }

    public static NetworkKind Current
    {
        get
        {
            if (IsCut)
            {
                return NetworkKind.None;
            }

            if (Replacement is { } replacement)
            {
                return replacement;
            }

            if (!_isWatching)
            {
                _isWatching = true;
                _isAvailable = NetworkInterface.GetIsNetworkAvailable();
                NetworkChange.NetworkAvailabilityChanged += static (_, change) => _isAvailable = change.IsAvailable;
            }

            return _isAvailable ? NetworkKind.LocalNetwork : NetworkKind.None;
        }
    }

    public static bool IsOnline => Current != NetworkKind.None;
}
