using Publisher.Tests.Kernel;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;

namespace Publisher.Tests.Tracking.Storage;

/// <summary>Base class for tests of the event storages. The files and preferences survive restarts of the storage.</summary>
public abstract class TrackStorageTest : PublisherTestBase
{
    private readonly InMemoryPreferences _preferences = new();
    private readonly string _ownFolder = Directory.CreateTempSubdirectory("jobs-").FullName;
    private readonly List<IBatchedTrackStorage> _started = [];
    private SingleThreadDispatcher _worker = new(int.MaxValue);
    private int _number;

    protected TrackStorageTest() => Folder = _ownFolder;

    protected BatcherSettings Settings { get; } = new(100_000, 1, 1_000, 5, 5, true, 0);

    protected ManualThreadDispatcher Main { get; } = new(false);

    protected string Folder { get; set; }

    /// <summary>The file system, or null to use the real one.</summary>
    protected IFileSystem? Disk { get; set; }

    protected string FilesFolder => Path.Combine(Folder, "trackCalls");

    public override void Dispose()
    {
        _started.ForEach(static storage => storage.Dispose());
        base.Dispose();
        Directory.Delete(_ownFolder, true);
    }

    /// <summary>
    /// Simulates a restart: creates a storage on the existing files or preferences, and returns the events that it loads.
    /// </summary>
    protected (IBatchedTrackStorage Storage, List<TrackEventBase> Loaded) Start(bool inFiles = true)
    {
        _worker = new SingleThreadDispatcher(int.MaxValue);
        var factory = new JsonTrackCallFactory();
        IBatchedTrackStorage storage = inFiles
            ? new FileTrackStorage(Main, factory, Folder, _worker, Settings, Disk)
            : new PreferencesTrackStorage(_preferences, factory, "", Settings);
        _started.Add(storage);
        var loaded = new List<TrackEventBase>();
        storage.OnTrackEventsLoaded += (_, e) => loaded.Add(e.TrackEvent!);
        storage.Init();
        Finish();
        return (storage, loaded);
    }

    /// <summary>Waits until the worker thread and the main thread have finished all work.</summary>
    protected void Finish()
    {
        do
        {
            Main.ProcessQueue();
            _worker.WaitToFinish();
        }
        while (Main.HasQueuedActions);
    }

    /// <summary>Stores new events, whose names are numbered consecutively.</summary>
    protected TrackEvent[] Store(IBatchedTrackStorage storage, int count)
    {
        var events = new TrackEvent[count];
        for (var i = 0; i < count; i++)
        {
            events[i] = new TrackEvent($"e{_number}", "", """{"a":1}""", false);
            events[i].BatchUuidAndIndex("uuid", _number++);
            storage.Store(events[i]);
        }

        Finish();
        return events;
    }

    protected string[] ReadFiles() => Directory.Exists(FilesFolder)
        ? [.. Directory.GetFiles(FilesFolder).Order().SelectMany(File.ReadAllLines)]
        : [];
}
