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
        var storage = CreateStorage(out _);
        storage.Store(new string("plough,1"));
        storage.Store(new string("plough,1"));
        storage.Store(new string("sow,2"));
        storage.Dispose();

        for (var i = 0; i < 2; i++)
        {
            storage = CreateStorage(out var loaded);
            Assert.Equal(["plough,1", "plough,1", "sow,2"], loaded.Order());
            storage.Store(loaded[0]);
            storage.Dispose();
        }

        storage = CreateStorage(out var done);
        storage.Remove(done);
        storage.Dispose();
        CreateStorage(out var left).Dispose();
        Assert.Empty(left);
    }

    [Fact]
    public void AStorageWithoutPartialBatchesStoresTheRemainingJobsAgain()
    {
        var storage = new WholeBatchStorage();
        ((IBatchedJobStorage<string>)storage).EndBatch(1, ["plough"], ["sow", "reap"]);
        Assert.Equal(["end 1", "store sow", "store reap"], storage.Calls);
    }

    private FileJobStorage<string> CreateStorage(out List<string> loaded)
    {
        var jobs = loaded = [];
        var main = new ManualThreadDispatcher(false);
        var worker = new SingleThreadDispatcher(int.MaxValue);
        var storage = new FileJobStorage<string>(
            main, "jobs", Host.DataFolder, "Jobs", worker, new BatcherSettings(100, 1, 10, 5, 5, true, 0), new LineSerializer(), null);
        storage.OnJobLoaded += (_, e) => jobs.Add(e.Job);
        storage.Init();
        do
        {
            main.ProcessQueue();
            worker.WaitToFinish();
        }
        while (main.HasQueuedActions);
        return storage;
    }

    private sealed class WholeBatchStorage : IBatchedJobStorage<string>
    {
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

        public string Deserialize(string data, string additional) => $"{data},{additional}";
    }
}
