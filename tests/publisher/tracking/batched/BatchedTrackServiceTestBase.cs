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
    /// <summary>The number of seconds between two batches of the same queue.</summary>
    protected const double BatchInterval = 5;

    /// <summary>The value of <see cref="ReachabilityNetStatus.Reachability"/> without a network.</summary>
    protected const int NoNetwork = 0;

    /// <summary>The value of <see cref="ReachabilityNetStatus.Reachability"/> in a local network.</summary>
    protected const int LocalNetwork = 2;

    /// <summary>The player whom <see cref="StartService"/> signs in.</summary>
    protected const long PlayerId = 5;

    protected const long OtherPlayerId = 6;

    /// <summary>The app load ID that all events contain, unless a test replaces <see cref="AppLoadIds"/>.</summary>
    protected const long AppLoadId = -7;

    private const int QueueCount = 3;

    protected BatchedTrackServiceTestBase()
    {
        NetStatus = new ReachabilityNetStatus(static () => LocalNetwork, new NetSettings.Builder().Build(), Dispatcher)
        {
            Reachability = LocalNetwork,
        };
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

    /// <summary>The events that the service has raised, as text such as "sent 2" or "flushed True".</summary>
    protected List<string> RaisedEvents { get; } = [];

    /// <summary>The names of all events in <see cref="Preferences"/>, sorted.</summary>
    protected string[] StoredEventNames
    {
        get
        {
            // New events are stored separately from those that are being sent.
            const int PreferencesPerQueue = 2;
            var names = new List<string>();
            for (var queueIndex = 0; queueIndex < QueueCount; queueIndex++)
            {
                for (var preferenceIndex = 0; preferenceIndex < PreferencesPerQueue; preferenceIndex++)
                {
                    var lines = Preferences.GetString($"{queueIndex}-PreferencesTrackStorage-{preferenceIndex}", "")
                        .Split('\n', StringSplitOptions.RemoveEmptyEntries);
                    names.AddRange(lines.Select(ReadEventName));
                }
            }

            return [.. names.Order()];
        }
    }

    /// <summary>Starts the service. If it was started before, this simulates a restart.</summary>
    /// <param name="isSignedIn">Whether the player is signed in and no events are disabled. If false, nothing can be sent yet.</param>
    /// <param name="usesFiles">Whether events are stored in files instead of <see cref="Preferences"/>.</param>
    protected BatchedTrackServiceBase StartService(bool isSignedIn = true, bool usesFiles = false)
    {
        if (isSignedIn)
        {
            SignIn(PlayerId);
            DisabledEvents.TrySetResult(null);
        }

        TrackClient = new FakeTrackClient();
        IBatchedTrackStorage[] storages =
            [.. Enumerable.Range(0, QueueCount).Select(queueIndex => CreateStorage($"{queueIndex}-", usesFiles))];
        var service = new BatchedTrackService(
            TrackClient,
            Services,
            NetStatus,
            HeartBeat,
            TrackSettings,
            normalPriorityStorage: storages[0],
            highPriorityStorage: storages[1],
            semiStructuredEventStorage: storages[2],
            new TrackCallPriorityResolver().IsHighPriorityTrackCall,
            AppLoadIds,
            Hooks,
            new TrackAppTransparencyProvider(Preferences, deviceInfo: null, initializeForServer: false),
            new FakeConfig(DisabledEvents.Task));
        TakeLoggedMessages();
        RecordRaisedEvents(service);
        return service;
    }

    protected void SignIn(long playerId)
    {
        var session = CreateSession(player: playerId);
        session.SetPlayerId(new Pid(playerId));
        Services.SetSession(session);
    }

    /// <summary>Advances the clock and lets the service send the batches that are due.</summary>
    protected void AdvanceTime(double seconds)
    {
        Host.Now += TimeSpan.FromSeconds(seconds);
        HeartBeat.Pump();
    }

    /// <summary>Returns <see cref="RaisedEvents"/> and clears the list.</summary>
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

    private IBatchedTrackStorage CreateStorage(string prefix, bool usesFiles)
    {
        var factory = new JsonTrackCallFactory();
        var settings = TrackSettings.NormalPrioritySettings;
        return usesFiles
            ? new FileTrackStorage(Dispatcher, factory, Path.Combine(Host.DataFolder, prefix), settings)
            : new PreferencesTrackStorage(Preferences, factory, prefix, settings) { MaxCallsPerBatch = 5000 };
    }

    /// <summary>Adds a line of text to <see cref="RaisedEvents"/> for each event that the service raises.</summary>
    private void RecordRaisedEvents(BatchedTrackServiceBase service)
    {
        service.OnCallDropped += (_, args) =>
            RaisedEvents.Add($"call {args.DroppedCall!.TrackType} {args.Cause} {args.CancelReason}".TrimEnd());
        service.OnTrackEventDropped += (_, args) =>
            RaisedEvents.Add($"{args.DroppedEvent!.EventName} {args.Cause} {args.CancelReason}".TrimEnd());
        service.OnAfterSent += (_, args) => RaisedEvents.Add($"sent {args.TrackCalls!.Count() + args.TrackEvents!.Count()}");
        service.OnBatchFlush += (_, args) => RaisedEvents.Add($"flushed {args.Success}");
    }

    private sealed class FakeConfig(Task<AutoCollectedEventsConfig?> config)
        : AutoCollectedEventsRemoteConfigProvider(
            pallixService: null, prefs: null, new DeviceInfoDefault(), appVersion: "", PallixEnvironment.Production)
    {
        public override Task<AutoCollectedEventsConfig?> GetConfigAsync() => config;
    }

    private sealed class FakeAppLoadIds : TrackAppLoadIdProviderBase
    {
        public override long? CurrentAppLoadId(TrackServiceBase? trackService) => AppLoadId;

        public override long? ColdAppLoadId(TrackServiceBase? trackService) => AppLoadId;

        public override long? InitializeAppLoadId(TrackServiceBase? trackService) => AppLoadId;

        public override long? RefreshAppLoadId(TrackServiceBase? trackService) => AppLoadId;

        public override long? InitializeAppLoadId(TrackServiceBase? trackService, string? action, bool analyticsTriggered) => AppLoadId;

        public override long? RefreshAppLoadId(TrackServiceBase? trackService, string? action, bool analyticsTriggered) => AppLoadId;
    }
}
