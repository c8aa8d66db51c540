using Publisher.Tests.Kernel;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;

namespace Publisher.Tests.Tracking.Storage;

/// <summary>Base class for tests of the event storages. The files and preferences survive restarts of the storage.</summary>
public abstract class TrackStorageTestBase : PublisherTestBase
{
    private readonly InMemoryPreferences _preferences = new();
    private readonly string _ownFolder = Directory.CreateTempSubdirectory("jobs-").FullName;
    private readonly List<IBatchedTrackStorage> _started = [];
    private SingleThreadDispatcher _worker = new(int.MaxValue);
    private int _number;

    protected TrackStorageTestBase() => Folder = _ownFolder;

    protected BatcherSettings Settings { get; } = new(
        maxQueuedJobs: 100_000,
        maxConcurrentBatches: 1,
        maxBatchSize: 1_000,
        interval: 5,
        maxRetries: 5,
        resetTimerOnNewBatch: true,
        maxStorageUsage: 0);

    protected ManualThreadDispatcher MainDispatcher { get; } = new(invokeOnThisThread: false);

    protected string Folder { get; set; }

    /// <summary>The file system, or null to use the real one.</summary>
    protected IFileSystem? FileSystem { get; set; }

    protected string FilesFolder => Path.Combine(Folder, "trackCalls");

    public override void Dispose()
    {
        _started.ForEach(static storage => storage.Dispose());
        base.Dispose();
        Directory.Delete(_ownFolder, recursive: true);
    }

    /// <summary>
    /// Simulates a restart: creates a storage on the existing files or preferences, and returns the events that it loads.
    /// </summary>
    protected (IBatchedTrackStorage Storage, List<TrackEventBase> Loaded) StartStorage(bool usesFiles = true)
    {
        _worker = new SingleThreadDispatcher(int.MaxValue);
        var factory = new JsonTrackCallFactory();
        IBatchedTrackStorage storage = usesFiles
            ? new FileTrackStorage(MainDispatcher, factory, Folder, _worker, Settings, FileSystem)
            : new PreferencesTrackStorage(_preferences, factory, "", Settings);
        _started.Add(storage);
        var loaded = new List<TrackEventBase>();
        storage.OnTrackEventsLoaded += (_, e) => loaded.Add(e.TrackEvent!);
        storage.Init();
        RunPendingWork();
        return (storage, loaded);
    }

    /// <summary>Waits until the worker thread and the main thread have finished all work.</summary>
    protected void RunPendingWork()
    {
        do
        {
            MainDispatcher.ProcessQueue();
            _worker.WaitToFinish();
        }
        while (MainDispatcher.HasQueuedActions);
    }

    /// <summary>Stores new events, whose names are numbered consecutively.</summary>
    protected TrackEvent[] StoreNewEvents(IBatchedTrackStorage storage, int count)
    {
        var events = new TrackEvent[count];
        for (var i = 0; i < count; i++)
        {
            events[i] = new TrackEvent($"e{_number}", "", """{"a":1}""", highPriority: false);
            events[i].BatchUuidAndIndex("uuid", _number++);
            storage.Store(events[i]);
        }

        RunPendingWork();
        return events;
    }

    protected string[] ReadFiles() => Directory.Exists(FilesFolder)
        ? [.. Directory.GetFiles(FilesFolder).Order().SelectMany(File.ReadAllLines)]
        : [];
}
