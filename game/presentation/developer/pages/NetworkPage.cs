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
        yield return Ui.Live(static () => $"The device counts as {Word(Reachability.IsOnline)}.");
        yield return Ui.Live(Describe);

        yield return Ui.Heading("Clock");
        yield return Ui.Live(static () => $"It is {Clock.Now:dddd, d MMMM yyyy, HH:mm:ss}{(Clock.SkippedTime == default ? "" : $", {Clock.SkippedTime.TotalHours:0} hours ahead")}.");
        yield return Ui.Actions(
            3,
            ("An hour later", static () => Skip(TimeSpan.FromHours(1))),
            ("A day later", static () => Skip(TimeSpan.FromDays(1))),
            ("A week later", static () => Skip(TimeSpan.FromDays(7))),
            ("The real time", static () => Skip(-Clock.SkippedTime)));
        yield return Ui.Plain("What is skipped passes on the farm as when the game was away.");
    }

    /// <summary>Describes the network status of the publisher's services, which depends on the outcome of their last request.</summary>
    private static string Describe() => ServiceTable.Container?.Get<NetStatusBase>() is { } status
        ? $"For the publisher's services it is {Word(status.IsOnline)}{(status.IsLagging ? ", and answers are slow" : "")}."
        : "The publisher's services are not running.";

    private static string Word(bool isOnline) => isOnline ? "online" : "offline";

    private static void Skip(TimeSpan time)
    {
        var then = Clock.Source.GetUtcNow() + time;
        GameLoop.SkipTime(time);
        _ = BackendControl.Move(HttpMethod.Put, "clock", new { now = then }, "The clocks of the servers are set as well.");
    }
}
