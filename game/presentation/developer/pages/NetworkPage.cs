using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Takes the network away and lets time pass, here and in the world behind the servers.</summary>
internal sealed class NetworkPage : DeveloperPage
{
    private TimeSpan _ahead;

    public override string Name => "Network, clock";

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Heading("Network");
        yield return Ui.Setting("There is a network", static () => !Reachability.IsCut, static isThere => Reachability.IsCut = !isThere);
        yield return Ui.Live(static () => $"The device counts as {(Reachability.IsOnline ? "online" : "offline")}.");

        yield return Ui.Heading("Clock");
        yield return Ui.Live(() => $"It is {Clock.Now:dddd, d MMMM yyyy, HH:mm:ss}{(_ahead == default ? "" : $", {_ahead.TotalHours:0} hours ahead")}.");
        yield return Ui.Actions(
            3,
            ("An hour later", () => Skip(TimeSpan.FromHours(1))),
            ("A day later", () => Skip(TimeSpan.FromDays(1))),
            ("A week later", () => Skip(TimeSpan.FromDays(7))),
            ("The real time", () => Skip(-_ahead)));
        yield return Ui.Plain("What is skipped passes on the farm as when the game was away.");
    }

    private void Skip(TimeSpan time)
    {
        var then = Clock.Source.GetUtcNow() + time;
        _ahead += time;
        GameLoop.SkipTime(time);
        _ = WorldLevers.Move(HttpMethod.Put, "clock", new { now = then }, "The clocks of the servers are set as well.");
    }
}
