/*
 * Controls the forced offline mode and the skipped time, both of which live outside the page in
 * Reachability and Clock. The live texts get their content from the Describe methods, so they do
 * not depend on which control caused a change. Each clock button goes through SkipTime, which
 * moves the game first and then sends the backend its new time.
 */
using Nexo;
using Quenza.Core.Net;

namespace Vrelworks.Orchado;

/// <summary>A developer page for disconnecting the game from the network and for changing the clocks of the game and the backend.</summary>
internal sealed class NetworkPage : DeveloperPage
{
    public override string Name => "Network, clock";

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Heading("Network");
        yield return Ui.Setting(
            "Connected", static () => !Reachability.IsForcedOffline, static isConnected => Reachability.IsForcedOffline = !isConnected);
        yield return Ui.LiveText(static () => $"The device is {DescribeStatus(Reachability.IsOnline)}.");
        yield return Ui.LiveText(DescribeServiceStatus);

        yield return Ui.Heading("Clock");
        yield return Ui.LiveText(DescribeTime);
        // Resetting skips the negative of what has been skipped so far: after a day and an hour,
        // the duration is -25 hours.
        yield return Ui.Buttons(
            columnCount: 3,
            ("Skip an hour", static () => SkipTime(TimeSpan.FromHours(1))),
            ("Skip a day", static () => SkipTime(TimeSpan.FromDays(1))),
            ("Skip a week", static () => SkipTime(TimeSpan.FromDays(7))),
            ("Reset the clock", static () => SkipTime(-Clock.SkippedTime)));
        yield return Ui.PlainText("The farm grows during the skipped time as if the game had been closed.");
    }

    private static string DescribeTime()
    {
        // Adds nothing while no time is skipped. After a day and an hour, the suffix is " (25
        // hours ahead)".
        var skippedTime = Clock.SkippedTime == default ? "" : $" ({Clock.SkippedTime.TotalHours:0} hours ahead)";
        return $"{Clock.Now:dddd, d MMMM yyyy, HH:mm:ss}{skippedTime}";
    }

    /// <summary>Describes the network status of the publisher's services, which depends on the outcome of their last request.</summary>
    private static string DescribeServiceStatus()
    {
        // The container is null while the services are not running, which gives a null status and
        // the message below.
        var status = CallableServices.Container?.Get<NetStatusBase>();
        if (status == null)
        {
            return "The publisher's services are not running.";
        }

        var delay = status.IsLagging ? ", and responses are slow" : "";
        return $"The publisher's services are {DescribeStatus(status.IsOnline)}{delay}.";
    }

    private static string DescribeStatus(bool isOnline) => isOnline ? "online" : "offline";

    private static void SkipTime(TimeSpan duration)
    {
        // Read before the game skips, so that the duration is counted once. At 10:00, skipping an
        // hour sends 11:00; a clock read after the skip could already include that hour.
        var newTime = Clock.Source.GetUtcNow() + duration;
        GameLoop.SkipTime(duration);
        _ = BackendAdminClient.SendAndShowSuccess(
            HttpMethod.Put, "clock", new { now = newTime }, "The clock of the backend was changed too.");
    }
}
