using Nexo;
using Quenza.Core.Net;

namespace Vrelworks.Orchado;

/// <summary>Disconnects the game from the network, and changes the clocks of the game and the backend.</summary>
internal sealed class NetworkPage : DeveloperPage
{
    public override string Name => "Network, clock";

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Heading("Network");
        yield return Ui.Setting("There is a network", static () => !Reachability.IsDisconnected, static isThere => Reachability.IsDisconnected = !isThere);
        yield return Ui.LiveText(static () => $"The device counts as {DescribeStatus(Reachability.IsOnline)}.");
        yield return Ui.LiveText(DescribeServiceStatus);

        yield return Ui.Heading("Clock");
        yield return Ui.LiveText(static () => $"It is {Clock.Now:dddd, d MMMM yyyy, HH:mm:ss}{(Clock.SkippedTime == default ? "" : $", {Clock.SkippedTime.TotalHours:0} hours ahead")}.");
        yield return Ui.Buttons(
            3,
            ("An hour later", static () => SkipTime(TimeSpan.FromHours(1))),
            ("A day later", static () => SkipTime(TimeSpan.FromDays(1))),
            ("A week later", static () => SkipTime(TimeSpan.FromDays(7))),
            ("The real time", static () => SkipTime(-Clock.SkippedTime)));
        yield return Ui.PlainText("What is skipped passes on the farm as when the game was away.");
    }

    /// <summary>Describes the network status of the publisher's services, which depends on the outcome of their last request.</summary>
    private static string DescribeServiceStatus() => ServiceTable.Container?.Get<NetStatusBase>() is { } status
        ? $"For the publisher's services it is {DescribeStatus(status.IsOnline)}{(status.IsLagging ? ", and answers are slow" : "")}."
        : "The publisher's services are not running.";

    private static string DescribeStatus(bool isOnline) => isOnline ? "online" : "offline";

    private static void SkipTime(TimeSpan time)
    {
        var then = Clock.Source.GetUtcNow() + time;
        GameLoop.SkipTime(time);
        _ = BackendControl.SendAndConfirm(HttpMethod.Put, "clock", new { now = then }, "The clocks of the servers are set as well.");
    }
}
