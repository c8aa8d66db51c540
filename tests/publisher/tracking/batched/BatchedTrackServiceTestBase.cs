using Publisher.Tests.Services;
using Quenza.Core.Net;
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Pallix;

namespace Publisher.Tests.Tracking.Batched;

/// <summary>
/// Base class for tests of the batched tracking service. The test provides the server's responses. Stored events survive restarts of the
/// service.
/// </summary>
public abstract class BatchedTrackServiceTestBase : ServiceClientTestBase
{

    protected BatchedTrackServiceTestBase()
    {
        NetStatus = new ReachabilityNetStatus(static () => 2, new NetSettings.Builder().Build(), Dispatcher) { Reachability = 2 };
        Host.Now += TimeSpan.FromDays(1);
    }

    /// <summary>The storage, which survives restarts of the service.</summary>
    protected InMemoryPreferences Preferences { get; set; } = new();

    /// <summary>Provides the app load IDs. Returns a constant ID unless a test replaces it with the real provider.</summary>
    protected TrackAppLoadIdProviderBase AppLoadIds { get; set; } = new FakeAppLoadIds();

    protected ManualHeartBeat HeartBeat { get; } = new();

    protected TrackHooks Hooks { get; } = new();

    protected ReachabilityNetStatus NetStatus { get; }

    protected BatchedTrackSettings TrackSettings { get; } = BatchedTrackSettings.DefaultBuilder.Build()!;

    protected FakeTrackClient TrackClient { get; private set; } = null!;

    protected TaskCompletionSource<AutoCollectedEventsConfig?> DisabledEvents { get; } = new();

    /// <summary>The events that the service has raised, as text.</summary>
    protected List<string> RaisedEvents { get; } = [];

    /// <summary>The names of all stored events, sorted.</summary>
    protected string[] StoredEventNames
    {
        get
        {
            const int Queues = 3;
            const int BatchesPerQueue = 2;
            var names = new List<string>();
            for (var queue = 0; queue < Queues; queue++)
            {
                for (var batch = 0; batch < BatchesPerQueue; batch++)
                {
                    var lines = Preferences.GetString($"{queue}-PreferencesTrackStorage-{batch}", "")
                        .Split('\n', StringSplitOptions.RemoveEmptyEntries);
                    names.AddRange(lines.Select(ReadEventName));
                }
            }

            return [.. names.Order()];
        }
    }

    /// <summary>Starts the service. If it was started before, this simulates a restart.</summary>
    protected BatchedTrackServiceBase StartService(bool isSignedIn = true, bool usesFiles = false)
    {
        if (isSignedIn)
        {
            SignIn(5);
            DisabledEvents.TrySetResult(null);
        }

        TrackClient = new FakeTrackClient();
        IBatchedTrackStorage[] storages = [.. Enumerable.Range(0, 3).Select(lane => CreateStorage($"{lane}-", usesFiles))];
        var service = new BatchedTrackService(
            TrackClient,
            Services,
            NetStatus,
            HeartBeat,
            TrackSettings,
            storages[0],
            storages[1],
            storages[2],
            new TrackCallPriorityResolver().IsHighPriorityTrackCall,
            AppLoadIds,
            Hooks,
            new TrackAppTransparencyProvider(Preferences, deviceInfo: null, initializeForServer: false),
            new FakeConfig(DisabledEvents.Task));
        TakeLoggedMessages();
        service.OnCallDropped += (_, e) => RaisedEvents.Add($"call {e.DroppedCall!.TrackType} {e.Cause} {e.CancelReason}".TrimEnd());
        service.OnTrackEventDropped += (_, e) => RaisedEvents.Add($"{e.DroppedEvent!.EventName} {e.Cause} {e.CancelReason}".TrimEnd());
        service.OnAfterSent += (_, e) => RaisedEvents.Add($"sent {e.TrackCalls!.Count() + e.TrackEvents!.Count()}");
        service.OnBatchFlush += (_, e) => RaisedEvents.Add($"flushed {e.Success}");
        return service;
    }

    protected void SignIn(long player)
    {
        var session = CreateSession(player: player);
        session.SetPlayerId(new Pid(player));
        Services.SetSession(session);
    }

    protected void AdvanceTime(double seconds)
    {
        Host.Now += TimeSpan.FromSeconds(seconds);
        HeartBeat.Pump();
    }

    protected string[] TakeRaisedEvents()
    {
        string[] events = [.. RaisedEvents];
        RaisedEvents.Clear();
        return events;
    }

    protected static TrackEvent CreateEvent(string name, string data = "{}", bool isHighPriority = false) =>
        new("space", name, "", data, isHighPriority);

    /// <summary>
    /// Returns the name of the event in a stored line, which consists of the event in JSON, a comma and the format version.
    /// </summary>
    private static string ReadEventName(string line)
    {
        var comma = line.LastIndexOf(',');
        var serializer = new TrackJobSerializer(new JsonTrackCallFactory());
        return serializer.Deserialize(line[..comma], line[(comma + 1)..])!.EventName!;
    }

    private IBatchedTrackStorage CreateStorage(string prefix, bool usesFiles) => usesFiles
        ? new FileTrackStorage(Dispatcher, new JsonTrackCallFactory(), Path.Combine(Host.DataFolder, prefix), TrackSettings.NormalPrioritySettings)
        : new PreferencesTrackStorage(Preferences, new JsonTrackCallFactory(), prefix, TrackSettings.NormalPrioritySettings) { MaxCallsPerBatch = 5000 };

    private sealed class FakeConfig(Task<AutoCollectedEventsConfig?> config)
        : AutoCollectedEventsRemoteConfigProvider(null, null, new DeviceInfoDefault(), "", PallixEnvironment.Production)
    {
        public override Task<AutoCollectedEventsConfig?> GetConfigAsync() => config;
    }

    private sealed class FakeAppLoadIds : TrackAppLoadIdProviderBase
    {
        public override long? CurrentAppLoadId(TrackServiceBase? trackService) => -7;

        public override long? ColdAppLoadId(TrackServiceBase? trackService) => -7;

        public override long? InitializeAppLoadId(TrackServiceBase? trackService) => -7;

        public override long? RefreshAppLoadId(TrackServiceBase? trackService) => -7;

        public override long? InitializeAppLoadId(TrackServiceBase? trackService, string? action, bool analyticsTriggered) => -7;

        public override long? RefreshAppLoadId(TrackServiceBase? trackService, string? action, bool analyticsTriggered) => -7;
    }
}
