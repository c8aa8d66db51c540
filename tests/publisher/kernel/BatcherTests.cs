using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Kernel;

public class BatcherTests : PublisherTestBase
{
    private const float IntervalSeconds = 5;

    private readonly ManualHeartBeat _heartBeat = new();
    private readonly BatcherSettings _settings = new(
        maxQueuedJobs: 64000,
        maxConcurrentBatches: 16,
        maxBatchSize: 2000,
        interval: IntervalSeconds,
        maxRetries: 3,
        resetTimerOnNewBatch: false,
        maxStorageUsage: -1);
    private readonly List<string> _sentBatches = [];
    private readonly List<string> _droppedJobs = [];
    private readonly Queue<Action<BatchRetryType>> _completions = new();
    private readonly Batcher<int> _batcher;

    public BatcherTests()
    {
        _batcher = new Batcher<int>(_heartBeat, (IEnumerable<int> jobs, Action<BatchRetryType> complete) =>
        {
            _sentBatches.Add(string.Join(",", jobs));
            _completions.Enqueue(complete);
        }, _settings);
        _batcher.OnJobDropped += (_, e) => _droppedJobs.Add($"{e.Job} {e.Cause} {e.CancelReason}".TrimEnd());
    }

    [Fact]
    public void TheFirstJobIsSentImmediatelyAndTheNextAfterTheInterval()
    {
        _batcher.Add(1);
        _heartBeat.Pump();
        _batcher.Add(2);
        Host.Now += TimeSpan.FromSeconds(IntervalSeconds - 0.1);
        _heartBeat.Pump();
        Assert.Equal(["1"], _sentBatches);

        Host.Now += TimeSpan.FromSeconds(0.1);
        _heartBeat.Pump();
        Assert.Equal(["1", "2"], _sentBatches);

        // Setting the clock back does not delay a batch.
        _batcher.Add(3);
        Host.Now -= TimeSpan.FromDays(1);
        _heartBeat.Pump();
        Assert.Equal("3", _sentBatches[^1]);
    }

    [Fact]
    public void ANewBatchCanRestartTheInterval()
    {
        _settings.ResetTimerOnNewBatch = true;
        Host.Now += TimeSpan.FromHours(1);
        _batcher.Add(1);
        _heartBeat.Pump();
        Assert.Empty(_sentBatches);

        Host.Now += TimeSpan.FromSeconds(IntervalSeconds);
        _heartBeat.Pump();
        Assert.Equal(["1"], _sentBatches);
    }

    [Fact]
    public void FullBatchesAreSentImmediatelyUpToTheConcurrencyLimit()
    {
        _batcher.MaxBatchSize = 2;
        _batcher.MaxConcurrentBatches = 2;
        _batcher.SendBatchImmediately();
        _batcher.Add([1, 2, 3, 4, 5]);
        _heartBeat.Pump();
        Assert.Equal(["1,2", "3,4"], _sentBatches);

        _batcher.SendBatchImmediately();
        Assert.Equal(2, _sentBatches.Count);

        _completions.Dequeue()(BatchRetryType.None);
        _batcher.Pause();
        _heartBeat.Pump();
        Assert.Equal(2, _sentBatches.Count);

        _batcher.SendBatchImmediately();
        Assert.Equal(["1,2", "3,4", "5"], _sentBatches);

        _completions.Dequeue()(BatchRetryType.None);
        _batcher.Add([6, 7]);
        _batcher.Resume();
        _heartBeat.Pump();
        Assert.Equal("6,7", _sentBatches[^1]);
    }

    [Fact]
    public void JobsCanBeSentImmediatelyWhileABatchIsSent()
    {
        _batcher.OnBeforeBatch += (_, e) =>
        {
            if (e.Jobs.First().Job == 1)
            {
                _batcher.Add(2);
                _batcher.SendBatchImmediately();
            }
        };
        _batcher.Add(1);
        _heartBeat.Pump();
        _heartBeat.Pump();

        Assert.Equal(["1", "2"], _sentBatches);
    }

    [Fact]
    public void AFullQueueDropsItsOldestJobs()
    {
        _batcher.MaxQueuedJobs = 3;
        _batcher.Add([1, 2, 3, 4]);
        Assert.Equal(["1 QueueSizeExceeded"], _droppedJobs);
        Assert.Equal([[2, 3, 4]], _batcher.DrainBatches());
        Assert.Equal(0, _batcher.QueuedJobs);
    }

    [Fact]
    public void TheQueueLimitAppliesToJobsAddedWhileABatchIsSent()
    {
        _batcher.MaxQueuedJobs = 3;
        _batcher.MaxBatchSize = 1;
        _batcher.MaxConcurrentBatches = 1;
        _batcher.OnBeforeBatch += (_, _) => _batcher.Add([4, 5]);
        _batcher.Add([1, 2, 3]);
        _heartBeat.Pump();

        Assert.Equal(["1"], _sentBatches);
        Assert.Equal(["2 QueueSizeExceeded"], _droppedJobs);
        Assert.Equal(3, _batcher.QueuedJobs);
    }

    [Fact]
    public void SubscribersCanCancelJobsBeforeTheyAreSent()
    {
        _batcher.OnBeforeBatch += (_, e) =>
        {
            foreach (var job in e.Jobs.Where(job => job.Job > 1))
            {
                job.IsCanceled = true;
                job.CancelReason = "too large";
            }
        };
        _batcher.Add([1, 2]);
        _heartBeat.Pump();
        _batcher.Add(3);
        _batcher.SendBatchImmediately();

        Assert.Equal(["1"], _sentBatches);
        Assert.Equal(["2 Canceled too large", "3 Canceled too large"], _droppedJobs);
    }

    [Theory]
    [InlineData(BatchRetryType.CountedRetry, 4, 1)]
    [InlineData(BatchRetryType.UncountedRetry, 10, 0)]
    public void FailedBatchesAreRetried(BatchRetryType retryType, int runs, int dropped)
    {
        _batcher.Add(1);
        for (var i = 0; i < 10; i++)
        {
            _batcher.SendBatchImmediately();
            if (_completions.TryDequeue(out var complete))
            {
                // Completing a batch a second time has no effect.
                complete(retryType);
                complete(retryType);
            }
        }

        Assert.Equal(runs, _sentBatches.Count);
        Assert.Equal(Enumerable.Repeat("1 MaxRetriesReached", dropped), _droppedJobs);
    }

    [Theory]
    [InlineData(BatchRetryType.CountedRetry)]
    [InlineData(BatchRetryType.UncountedRetry)]
    public void AFullQueueWaitsForTheIntervalAfterARetry(BatchRetryType retryType)
    {
        _batcher.MaxBatchSize = 2;
        _batcher.MaxConcurrentBatches = 1;
        _batcher.Add([1, 2, 3, 4, 5]);
        _heartBeat.Pump();
        Host.Now += TimeSpan.FromSeconds(30);
        _completions.Dequeue()(retryType);
        Host.Now += TimeSpan.FromSeconds(IntervalSeconds - 0.1);
        _heartBeat.Pump();
        Assert.Single(_sentBatches);

        Host.Now += TimeSpan.FromSeconds(0.1);
        _heartBeat.Pump();
        Assert.Equal(2, _sentBatches.Count);

        // An explicit request does not wait for the interval.
        _batcher.SendBatchImmediately();
        _completions.Dequeue()(retryType);
        _heartBeat.Pump();
        Assert.Equal(3, _sentBatches.Count);
    }

    [Fact]
    public void ABooleanResultDeterminesWhetherABatchIsRetried()
    {
        var sentJobs = new List<int>();
        using var batcher = new Batcher<int>(
            _heartBeat,
            (IEnumerable<int> jobs, Action<bool> complete) =>
            {
                sentJobs.AddRange(jobs);
                complete(sentJobs.Count == 1);
            },
            _settings);
        batcher.Add(1);
        for (var i = 0; i < 3; i++)
        {
            batcher.SendBatchImmediately();
        }

        Assert.Equal([1, 1], sentJobs);
    }

    [Theory]
    [InlineData("subscriber")]
    [InlineData("run function")]
    [InlineData("run function after its response")]
    public void AnExceptionDoesNotLoseABatch(string failingStep)
    {
        var sentJobs = new List<int>();
        var remainingFailure = failingStep;
        using var batcher = new Batcher<int>(_heartBeat, (IEnumerable<int> jobs, Action<BatchRetryType> complete) =>
        {
            ThrowOnceIn("run function");
            sentJobs.AddRange(jobs);
            complete(BatchRetryType.None);
            ThrowOnceIn("run function after its response");
        }, new BatcherSettings(
            maxQueuedJobs: 9,
            maxConcurrentBatches: 1,
            maxBatchSize: 2,
            interval: IntervalSeconds,
            maxRetries: 1,
            resetTimerOnNewBatch: false,
            maxStorageUsage: -1));
        batcher.OnBeforeBatch += (_, _) => ThrowOnceIn("subscriber");
        batcher.Add([1, 2, 3]);

        Assert.Equal("boom", Assert.Throws<InvalidOperationException>(batcher.SendBatchImmediately).Message);

        batcher.SendBatchImmediately();

        Assert.Equal([1, 2, 3], sentJobs.Order());

        void ThrowOnceIn(string step)
        {
            if (remainingFailure == step)
            {
                remainingFailure = "";
                throw new InvalidOperationException("boom");
            }
        }
    }

    [Fact]
    public void NoJobIsLostIfManyThreadsAddJobs()
    {
        const int Threads = 4;
        const int JobsPerThread = 20_000;
        var sentJobs = new List<int>();
        using var batcher = new Batcher<int>(_heartBeat, (IEnumerable<int> jobs, Action<BatchRetryType> complete) =>
        {
            sentJobs.AddRange(jobs);
            complete(BatchRetryType.None);
        }, new BatcherSettings(
            maxQueuedJobs: int.MaxValue,
            maxConcurrentBatches: 1,
            maxBatchSize: 100,
            interval: 0,
            maxRetries: 0,
            resetTimerOnNewBatch: false,
            maxStorageUsage: -1));
        var addingTasks = Enumerable.Range(0, Threads).Select(thread => Task.Run(() => AddJobs(thread * JobsPerThread))).ToArray();
        while (!Task.WhenAll(addingTasks).IsCompleted)
        {
            _heartBeat.Pump();
        }

        batcher.SendBatchImmediately();

        Assert.Equal(Enumerable.Range(0, Threads * JobsPerThread), sentJobs.Order());

        void AddJobs(int firstJob)
        {
            for (var i = 0; i < JobsPerThread; i++)
            {
                batcher.Add(firstJob + i);
            }
        }
    }

    [Fact]
    public void InvalidLimitsAndCallsAfterDisposalAreRejected()
    {
        _batcher.MaxBatchSize = 0;
        Assert.Equal(2000, _batcher.MaxBatchSize);

        _batcher.Add(1);
        _batcher.Dispose();
        _heartBeat.Pump();
        _batcher.Add(2);
        Assert.Equal(0, _batcher.MaxRetries);
        Assert.Empty(_sentBatches);
        Assert.Equal(
            [
                "Precondition Failed! Statement is not true. value > 0",
                "Precondition Failed! Statement is not false. disposed",
                "Precondition Failed! Statement is not false. disposed",
            ],
            TakeLoggedMessages());

        using var invalidBatcher = new Batcher<int>(null!, (RunJobDelegate<int>)null!);
        invalidBatcher.Add(1);
        Assert.Equal(0, invalidBatcher.QueuedJobs);
        Assert.StartsWith("Precondition Failed! Object is null when it's supposed to be not null. heartBeat", LoggedMessages[0]);
    }

    [Fact]
    public void APeriodicJobRunsOncePerInterval()
    {
        var runs = 0;
        var settings = new PeriodicJobSchedulerSettings.Builder().Build()!;
        using var scheduler = new PeriodicJobScheduler(_heartBeat, settings);
        scheduler.OnUpdate += (_, _) =>
        {
            runs++;
            throw new InvalidOperationException("boom");
        };
        Assert.True(scheduler.Start());
        Assert.False(scheduler.Start());
        Assert.Equal([1, 1, 2], CountRunsAfter(0, 59, 1));

        Host.Now -= TimeSpan.FromDays(1);
        Assert.Equal([2, 2, 3], CountRunsAfter(0, 59, 1));

        Assert.True(scheduler.Stop());
        Assert.False(scheduler.Stop());
        Assert.Equal([3], CountRunsAfter(100));
        Assert.True(scheduler.Start(TimeSpan.FromSeconds(10)));
        Assert.Equal([3, 4], CountRunsAfter(9, 1));
        Assert.All(TakeLoggedMessages(), line => Assert.Equal("RaiseOnUpdate() failed (boom)", line));

        scheduler.Interval = TimeSpan.Zero;
        Assert.Equal(60, scheduler.Interval.TotalSeconds);
        Assert.Equal(["Precondition Failed! Statement is not true. value > TimeSpan.Zero"], LoggedMessages);
        Assert.Null(new PeriodicJobSchedulerSettings.Builder { Interval = TimeSpan.Zero }.Build());

        int[] CountRunsAfter(params int[] seconds) => Array.ConvertAll(seconds, s =>
        {
            Host.Now += TimeSpan.FromSeconds(s);
            _heartBeat.Pump();
            return runs;
        });
    }
}
