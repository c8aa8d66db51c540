using System.Diagnostics;
using Backend;
using Backend.Host;

namespace Trials;

/// <summary>
/// Repeatedly kills a game at random times while it sends events to a backend that rejects, ignores or delays requests. At the end, the
/// backend must have received every event that was ever found on disk. A final start without kills or faults must not send any event twice.
/// </summary>
internal abstract class KillTrial(string kind, bool isEmbedded) : IDisposable
{
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(5);

    private static readonly Fault?[] Faults =
    [
        null,
        null,
        new(FaultKind.Refusing),
        new(FaultKind.Silent),
        new(FaultKind.Slow) { Seconds = 0.3 },
        new(FaultKind.Lost),
    ];

    private readonly Random _dice = new(1);
    private readonly string _folder = Directory.CreateTempSubdirectory("trial-").FullName;
    private readonly HashSet<string> _onDisk = [];

    public void Dispose() => Directory.Delete(_folder, true);

    /// <summary>Returns whether no event was lost, and no event was repeated without a kill or a fault.</summary>
    public bool Run(int kills)
    {
        using var place = new Place(_folder, isEmbedded);
        for (var i = 1; i <= kills; i++)
        {
            var fault = Faults[_dice.Next(Faults.Length)];
            place.Misbehave(fault == null ? null : fault with { Address = kind == "tracking" ? "/track/events" : "events.vrelworks" });
            using var game = Start(place, i, talks: true);
            game.WaitForExit(_dice.Next(300, 3000));
            game.Kill();
            game.WaitForExit();
            _onDisk.UnionWith(ReadDisk(_folder));
        }

        place.Misbehave(null);
        if (!Deliver(place))
        {
            Console.WriteLine("The last game did not get rid of its events.");
            return false;
        }

        var (lost, repeated) = Report(place, kills);
        var isCalm = Deliver(place) && Report(place, kills).Repeated == repeated;
        Console.WriteLine(isCalm ? "A start without kills and faults repeated nothing." : "A start without kills and faults repeated events!");
        return lost == 0 && isCalm;
    }

    /// <summary>Returns the events that a killed game has stored, by the IDs that the backend uses.</summary>
    protected abstract IEnumerable<string> ReadDisk(string folder);

    /// <summary>Returns the IDs of all events that the backend has received, and the number of repeated events.</summary>
    protected abstract (IReadOnlySet<string> Arrived, int Repeated) ReadServers(BackendState world);

    private bool Deliver(Place place)
    {
        using var game = Start(place, 0, talks: false);
        if (game.WaitForExit(Patience))
        {
            return game.ExitCode == 0;
        }

        game.Kill();
        return false;
    }

    private Process Start(Place place, int seed, bool talks) =>
        Process.Start(Environment.ProcessPath!, ["game", kind, _folder, place.Server, $"{seed}", $"{talks}"]);

    private (int Lost, int Repeated) Report(Place place, int kills) => place.Read(world =>
    {
        var (arrived, repeated) = ReadServers(world);
        var lost = _onDisk.Count(id => !arrived.Contains(id));
        Console.WriteLine(
            $"{kills} kills: {_onDisk.Count} events were found on the disk, {arrived.Count} arrived, {lost} were lost, {repeated} came again.");
        return (lost, repeated);
    });

    /// <summary>The backend, which runs either in this process, where it survives the killed games, or embedded in each game.</summary>
    private sealed class Place : IDisposable
    {
        private readonly string _folder;
        private readonly BackendState? _world;
        private readonly BackendServer? _server;

        public Place(string folder, bool isEmbedded)
        {
            _folder = folder;
            if (!isEmbedded)
            {
                _world = TalkativeGame.OpenWorld(folder);
                _server = BackendServer.Start(_world).Result;
            }
        }

        public string Server => _server == null ? TalkativeGame.Embedded : $"{_server.Address} {TalkativeGame.OpenSession(_world!)}";

        public void Misbehave(Fault? fault) => Read(world =>
        {
            world.Faults.Clear();
            if (fault != null)
            {
                world.Faults.Add(fault);
            }

            return true;
        });

        public T Read<T>(Func<BackendState, T> read)
        {
            if (_world != null)
            {
                return read(_world);
            }

            using var world = TalkativeGame.OpenWorld(_folder);
            return read(world);
        }

        public void Dispose()
        {
            _server?.DisposeAsync().AsTask().Wait();
            _world?.Dispose();
        }
    }
}
