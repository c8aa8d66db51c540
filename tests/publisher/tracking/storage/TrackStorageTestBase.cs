using Publisher.Tests.Kernel;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;

namespace Publisher.Tests.Tracking.Storage;

/// <summary>Base class for tests of the event storages. The files and preferences survive restarts of the storage.</summary>
public abstract class TrackStorageTestBase : PublisherTestBase
{
    private readonly InMemoryPreferences _preferences = new();
    private readonly string _ownFolder = Directory.CreateTempSubdirectory("jobs-").FullName;
    private readonly List<IBatchedTrackStorage> _startedStorages = [];
    private SingleThreadDispatcher _worker = new(int.MaxValue);
    private int _nextEventNumber;

    protected TrackStorageTestBase() => Folder = _ownFolder;

    protected BatcherSettings Settings { get; } = new(
        maxQueuedJobs: 100_000,
        maxConcurrentBatches: 1,
        maxBatchSize: 1_000,
        interval: 5,
        maxRetries: 5,
        resetTimerOnNewBatch: true,
        maxStorageUsage: 0);

    /// <summary>Collects the work that the storages pass to the main thread, until <see cref="RunPendingWork"/> runs it.</summary>
    protected ManualThreadDispatcher MainDispatcher { get; } = new(invokeOnThisThread: false);

    /// <summary>The parent folder of <see cref="FilesFolder"/>. By default, a new temporary folder.</summary>
    protected string Folder { get; set; }

    /// <summary>The file system, or null to use the real one.</summary>
    protected IFileSystem? FileSystem { get; set; }

    /// <summary>The folder in which the file storage stores its files.</summary>
    protected string FilesFolder => Path.Combine(Folder, "trackCalls");

    public override void Dispose()
    {
        _startedStorages.ForEach(static storage => storage.Dispose());
        base.Dispose();
        Directory.Delete(_ownFolder, recursive: true);
    }

    /// <summary>
    /// Simulates a restart: creates a storage on the existing files or preferences, and returns the events that it loads.
    /// </summary>
    protected (IBatchedTrackStorage Storage, List<TrackEventBase> LoadedEvents) StartStorage(bool usesFiles = true)
    {
        _worker = new SingleThreadDispatcher(int.MaxValue);
        var factory = new JsonTrackCallFactory();
        IBatchedTrackStorage storage = usesFiles
            ? new FileTrackStorage(MainDispatcher, factory, Folder, _worker, Settings, FileSystem)
            : new PreferencesTrackStorage(_preferences, factory, "", Settings);
        _startedStorages.Add(storage);
        var loadedEvents = new List<TrackEventBase>();
        storage.OnTrackEventsLoaded += (_, args) => loadedEvents.Add(args.TrackEvent!);
        storage.Init();
        RunPendingWork();
        return (storage, loadedEvents);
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

    /// <summary>Stores new events, whose names ("e0", "e1" and so on) and batch indices are numbered consecutively.</summary>
    protected TrackEvent[] StoreNewEvents(IBatchedTrackStorage storage, int count)
    {
        var events = new TrackEvent[count];
        for (var i = 0; i < count; i++)
        {
            events[i] = new TrackEvent($"e{_nextEventNumber}", "", """{"a":1}""", highPriority: false);
            events[i].BatchUuidAndIndex("uuid", _nextEventNumber);
            _nextEventNumber++;
            storage.Store(events[i]);
        }

        RunPendingWork();
        return events;
    }

    /// <summary>Returns the lines of all files in <see cref="FilesFolder"/>. Each line contains an event.</summary>
    protected string[] ReadStoredLines() => Directory.Exists(FilesFolder)
        ? [.. Directory.GetFiles(FilesFolder).Order().SelectMany(File.ReadAllLines)]
        : [];
}
