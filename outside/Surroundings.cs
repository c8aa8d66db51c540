/*
 * Holds replaceable implementations of device services in static properties. Reset fills them with
 * defaults when the class is first used, and again whenever ProcessState runs its reset callbacks.
 * Such a reset discards replacements, so they must be set again afterwards.
 */
using Nexo;
using Outside.Advertising;
using Outside.Identifiers;
using Outside.Notifications;
using Outside.Shop;

namespace Outside;

/// <summary>What this device offers to its programs. Put something else in its place before the program starts.</summary>
public static class Surroundings
{
    static Surroundings()
    {
        Reset();
        ProcessState.OnReset(Reset);
    }

    /// <summary>
    /// The null here is never seen from outside, because the static constructor calls Reset before
    /// the first access.
    /// </summary>
    public static IAppSetId AppSetId { get; set; } = null!;

    public static IShop Shop { get; set; } = null!;

    public static IAdNetwork AdNetwork { get; set; } = null!;

    public static INotificationCentre Notifications { get; set; } = null!;

    public static IPushService Push { get; set; } = null!;

    private static void Reset()
    {
        AppSetId = new DesktopAppSetId();
        Shop = new ClosedShop();
        AdNetwork = new NoAdNetwork();
        Notifications = new SilentNotificationCentre();
        Push = new DesktopPushService();
    }
}
