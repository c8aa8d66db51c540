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
    private const int MinPlayTimeMilliseconds = 300;
    private const int MaxPlayTimeMilliseconds = 3000;

    private static readonly TimeSpan DeliveryTimeout = TimeSpan.FromMinutes(5);

    /// <summary>The faults of the backend, of which a random one is active for each game. Null means that the backend works.</summary>
    private static readonly Fault?[] Faults =
    [
        null,
        null,
        new(FaultKind.Refusing),
        new(FaultKind.Silent),
        new(FaultKind.Slow) { Seconds = 0.3 },
        new(FaultKind.Lost),
    ];

    private readonly Random _random = new(1);
    private readonly string _folder = Directory.CreateTempSubdirectory("trial-").FullName;
    private readonly HashSet<string> _storedEvents = [];

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    /// <summary>
    /// Kills games at random times, then delivers the stored events. Returns false if an event was lost, or was sent again without a kill
    /// or a fault.
    /// </summary>
    /// <param name="killCount">The number of games to kill.</param>
    public bool Run(int killCount)
    {
        using var backend = new TestBackend(_folder, isEmbedded);
        for (var gameNumber = 1; gameNumber <= killCount; gameNumber++)
        {
            backend.SetFault(ChooseFault());
            using var game = StartGame(backend, seed: gameNumber, logsEvents: true);
            game.WaitForExit(_random.Next(MinPlayTimeMilliseconds, MaxPlayTimeMilliseconds));
            game.Kill();
            game.WaitForExit();
            _storedEvents.UnionWith(ReadStoredEvents(_folder));
        }

        backend.SetFault(null);
        if (!DeliverStoredEvents(backend))
        {
            Console.WriteLine("The last game did not deliver all stored events.");
            return false;
        }

        var (lostCount, repeatedCount) = PrintResult(backend, killCount);
        var repeatsNothing = DeliverStoredEvents(backend) && PrintResult(backend, killCount).RepeatedCount == repeatedCount;
        Console.WriteLine(repeatsNothing
            ? "A start without kills and faults repeated no events."
            : "A start without kills and faults repeated events!");
        return lostCount == 0 && repeatsNothing;
    }

    /// <summary>Returns the events that a killed game has stored, by the IDs that the backend uses.</summary>
    protected abstract IEnumerable<string> ReadStoredEvents(string folder);

    /// <summary>Returns the IDs of all events that the backend has received, and how often it received an event again.</summary>
    protected abstract (IReadOnlySet<string> ReceivedIds, int RepeatedCount) ReadReceivedEvents(BackendState backend);

    /// <summary>Returns a random fault that affects only requests with events, or null.</summary>
    private Fault? ChooseFault()
    {
        var fault = Faults[_random.Next(Faults.Length)];
        var eventsAddress = kind == "tracking" ? "/track/events" : "events.vrelworks";
        return fault == null ? null : fault with { Address = eventsAddress };
    }

    /// <summary>Runs a game that logs no events until it has sent all stored ones. Returns false if this takes too long or fails.</summary>
    private bool DeliverStoredEvents(TestBackend backend)
    {
        using var game = StartGame(backend, seed: 0, logsEvents: false);
        if (game.WaitForExit(DeliveryTimeout))
        {
            return game.ExitCode == 0;
        }

        game.Kill();
        return false;
    }

    private Process StartGame(TestBackend backend, int seed, bool logsEvents) =>
        Process.Start(Environment.ProcessPath!, ["game", kind, _folder, backend.ConnectionArgument, $"{seed}", $"{logsEvents}"]);

    private (int LostCount, int RepeatedCount) PrintResult(TestBackend backend, int killCount) => backend.AccessState(state =>
    {
        var (receivedIds, repeatedCount) = ReadReceivedEvents(state);
        var lostCount = _storedEvents.Count(id => !receivedIds.Contains(id));
        Console.WriteLine(
            $"{killCount} kills: {_storedEvents.Count} events were found on disk, {receivedIds.Count} arrived, "
            + $"{lostCount} were lost. Events were delivered again {repeatedCount} times.");
        return (lostCount, repeatedCount);
    });

    /// <summary>The backend, which runs either in this process, where it survives the killed games, or embedded in each game.</summary>
    private sealed class TestBackend : IDisposable
    {
        private readonly string _folder;
        private readonly BackendState? _state;
        private readonly BackendServer? _server;

        public TestBackend(string folder, bool isEmbedded)
        {
            _folder = folder;
            if (!isEmbedded)
            {
                _state = TrackingGame.OpenBackend(folder);
                _server = BackendServer.Start(_state).Result;
            }
        }

        /// <summary>The argument that tells a game how to reach the backend.</summary>
        public string ConnectionArgument =>
            _server == null ? TrackingGame.Embedded : $"{_server.Address} {TrackingGame.CreateSession(_state!)}";

        /// <summary>Simulates a fault of the backend, or none if the fault is null.</summary>
        public void SetFault(Fault? fault) => AccessState(state =>
        {
            state.Faults.Clear();
            if (fault != null)
            {
                state.Faults.Add(fault);
            }

            return true;
        });

        /// <summary>Accesses the state of the backend. An embedded backend is opened for this purpose, so no game may be running.</summary>
        public T AccessState<T>(Func<BackendState, T> read)
        {
            if (_state != null)
            {
                return read(_state);
            }

            using var state = TrackingGame.OpenBackend(_folder);
            return read(state);
        }

        public void Dispose()
        {
            _server?.DisposeAsync().AsTask().Wait();
            _state?.Dispose();
        }
    }
}
