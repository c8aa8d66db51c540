/*
 * Checks that a job storage works for jobs that carry no ids of their own. One test writes strings
 * to files and opens new storages on the same folder to see what is loaded, with `StartStorage`
 * running both dispatchers by hand until loading is complete. The other test calls the default
 * batch handling of `IBatchedJobStorage` on a small storage that only records its calls.
 */
using Publisher.Tests.Kernel;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Xunit;

namespace Publisher.Tests.Tracking.Storage;

/// <summary>Tests the file storage with jobs that are plain text instead of tracking events.</summary>
public class PlainJobTests : PublisherTestBase
{
    [Fact]
    public void JobsWithoutIdsAreLoadedUntilTheyAreRemoved()
    {
        // Two jobs can have the same text, but they are different objects.
        var (storage, _) = StartStorage();
        // Equal literals would be the same interned object, so the constructor is needed to get
        // two separate jobs.
        storage.Store(new string("plough,1"));
        storage.Store(new string("plough,1"));
        storage.Store(new string("sow,2"));
        storage.Dispose();

        // The second pass would find four jobs if storing a loaded job in the first pass had added
        // a line.
        for (var i = 0; i < 2; i++)
        {
            (storage, var loadedJobs) = StartStorage();
            // Sorted, so that the test does not depend on the order of loading.
            Assert.Equal(["plough,1", "plough,1", "sow,2"], loadedJobs.Order());

            // Storing a loaded job again must not duplicate it.
            storage.Store(loadedJobs[0]);
            storage.Dispose();
        }

        (storage, var storedJobs) = StartStorage();
        storage.Remove(storedJobs);
        storage.Dispose();
        (storage, var remainingJobs) = StartStorage();
        storage.Dispose();
        Assert.Empty(remainingJobs);
    }

    /// <summary>
    /// The call goes through the interface because the class only implements `EndBatch` with an id.
    /// The default version ends batch 1 and then stores "sow" and "reap", but not the finished
    /// "plough".
    /// </summary>
    [Fact]
    public void AStorageThatCanOnlyRemoveWholeBatchesStoresTheRemainingJobsAgain()
    {
        var storage = new WholeBatchStorage();
        ((IBatchedJobStorage<string>)storage).EndBatch(1, done: ["plough"], left: ["sow", "reap"]);
        Assert.Equal(["end 1", "store sow", "store reap"], storage.Calls);
    }

    /// <summary>Creates a storage on the existing files, and returns the jobs that it loads.</summary>
    private (FileJobStorage<string> Storage, List<string> LoadedJobs) StartStorage()
    {
        var mainDispatcher = new ManualThreadDispatcher(invokeOnThisThread: false);
        var worker = new SingleThreadDispatcher(int.MaxValue);
        var settings = new BatcherSettings(
            maxQueuedJobs: 100,
            maxConcurrentBatches: 1,
            maxBatchSize: 10,
            interval: 5,
            maxRetries: 5,
            resetTimerOnNewBatch: true,
            maxStorageUsage: 0);
        var storage = new FileJobStorage<string>(
            mainDispatcher, jobPath: "jobs", Host.DataFolder, fileName: "Jobs", worker, settings, new LineSerializer(), fileSystem: null);
        var loadedJobs = new List<string>();
        // Subscribed before `Init`, so that no loaded job is missed.
        storage.OnJobLoaded += (_, args) => loadedJobs.Add(args.Job);
        storage.Init();
        // Each dispatcher can give work to the other, so one pass may not be enough. The loop ends
        // when the worker has finished and has left nothing for the main dispatcher.
        do
        {
            mainDispatcher.ProcessQueue();
            worker.WaitToFinish();
        }
        while (mainDispatcher.HasQueuedActions);

        return (storage, loadedJobs);
    }

    private sealed class WholeBatchStorage : IBatchedJobStorage<string>
    {
        /// <summary>
        /// The accessors are empty because this storage raises no events.
        /// </summary>
        public event EventHandler<JobEventArgs<string>>? OnJobLoaded
        {
            add { }
            remove { }
        }

        public event EventHandler<InsufficientJobStorageEventArgs<string>>? OnInsufficientJobStorage
        {
            add { }
            remove { }
        }

        public List<string> Calls { get; } = [];

        public bool IsDisposed => false;

        public void Init()
        {
        }

        public void Store(string job) => Calls.Add($"store {job}");

        public int BeginBatch() => 0;

        public void EndBatch(int batchId) => Calls.Add($"end {batchId}");

        public void Dispose()
        {
        }
    }

    private sealed class LineSerializer : IJobSerializer<string>
    {
        public string Serialize(string job) => job;

        /// <summary>
        /// Restores the comma between the two parts: "plough" and "1" become "plough,1" again.
        /// </summary>
        public string Deserialize(string data, string additional) => $"{data},{additional}";
    }
}
