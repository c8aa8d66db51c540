/*
 * Checks how jobs are queued, grouped into batches, sent, retried and dropped. No real time
 * passes: a test moves Host.Now and pumps the manual heartbeat, and the batcher decides at each
 * pump whether a batch is due. The shared batcher's run function only records the batch and stores
 * its completion callback, so a batch stays in progress until the test completes it. Tests that
 * need a run function that responds at once or throws create their own batcher with the same
 * settings object.
 */
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Kernel;

public class BatcherTests : PublisherTestBase
{
    private const float IntervalSeconds = 5;
    private const int DefaultMaxBatchSize = 2000;

    private readonly ManualHeartBeat _heartBeat = new();
    /// <summary>
    /// The batcher reads this object after its construction too, so a test can change a setting
    /// here and affect the existing _batcher.
    /// </summary>
    private readonly BatcherSettings _settings = new(
        maxQueuedJobs: 64000,
        maxConcurrentBatches: 16,
        maxBatchSize: DefaultMaxBatchSize,
        interval: IntervalSeconds,
        maxRetries: 3,
        resetTimerOnNewBatch: false,
        maxStorageUsage: -1);
    private readonly List<string> _sentBatches = [];
    private readonly List<string> _droppedJobs = [];
    /// <summary>
    /// Holds the callbacks of batches that are still in progress. Each of them occupies one of the
    /// concurrent batch slots until it is called.
    /// </summary>
    private readonly Queue<Action<BatchRetryType>> _pendingCompletions = new();
    private readonly Batcher<int> _batcher;

    public BatcherTests()
    {
        // The explicit parameter types select the constructor whose callback takes a
        // BatchRetryType, because there is another one that takes a bool.
        _batcher = new Batcher<int>(_heartBeat, (IEnumerable<int> jobs, Action<BatchRetryType> complete) =>
        {
            _sentBatches.Add(string.Join(",", jobs));
            _pendingCompletions.Enqueue(complete);
        }, _settings);
        // TrimEnd removes the space that is left over when a dropped job has no cancel reason.
        _batcher.OnJobDropped += (_, args) => _droppedJobs.Add($"job {args.Job}: {args.Cause} {args.CancelReason}".TrimEnd());
    }

    [Fact]
    public void TheFirstJobIsSentImmediatelyAndTheNextAfterTheInterval()
    {
        _batcher.Add(1);
        _heartBeat.Pump();
        _batcher.Add(2);
        // At 4.9 of 5 seconds job 2 still waits, and the next 0.1 seconds make it due. Batch 1 is
        // never completed, but it doesn't block job 2 because 16 batches may run at once.
        AdvanceTime(IntervalSeconds - 0.1);
        Assert.Equal(["1"], _sentBatches);

        AdvanceTime(0.1);
        Assert.Equal(["1", "2"], _sentBatches);
    }

    [Fact]
    public void SettingTheClockBackDoesNotDelayABatch()
    {
        _batcher.Add(1);
        _heartBeat.Pump();
        _batcher.Add(2);
        // The last batch now lies a day in the future. A plain comparison with the elapsed time
        // would hold job 2 back for a day and five seconds.
        Host.Now -= TimeSpan.FromDays(1);
        _heartBeat.Pump();
        Assert.Equal(["1", "2"], _sentBatches);
    }

    [Fact]
    public void ANewBatchCanRestartTheInterval()
    {
        _settings.ResetTimerOnNewBatch = true;
        // After an hour the interval has long passed, so without the reset the job would leave at
        // the first pump. With it, adding the job starts a new interval of five seconds.
        Host.Now += TimeSpan.FromHours(1);
        _batcher.Add(1);
        _heartBeat.Pump();
        Assert.Empty(_sentBatches);

        AdvanceTime(IntervalSeconds);
        Assert.Equal(["1"], _sentBatches);
    }

    [Fact]
    public void FullBatchesAreSentImmediatelyUpToTheConcurrencyLimit()
    {
        _batcher.MaxBatchSize = 2;
        _batcher.MaxConcurrentBatches = 2;
        // Five jobs with a batch size of two make two full batches, which take both slots. Job 5
        // stays queued until a slot is free, and then leaves as a partial batch.
        _batcher.Add([1, 2, 3, 4, 5]);
        _heartBeat.Pump();
        Assert.Equal(["1,2", "3,4"], _sentBatches);

        // The limit also applies to explicit requests.
        _batcher.SendBatchImmediately();
        Assert.Equal(2, _sentBatches.Count);

        CompleteOldestBatch();
        _batcher.SendBatchImmediately();
        Assert.Equal(["1,2", "3,4", "5"], _sentBatches);
    }

    [Fact]
    public void APausedBatcherSendsBatchesOnlyOnRequest()
    {
        // There is nothing to send yet.
        _batcher.SendBatchImmediately();
        _batcher.Add(1);
        _batcher.Pause();
        _heartBeat.Pump();
        Assert.Empty(_sentBatches);

        _batcher.SendBatchImmediately();
        Assert.Equal(["1"], _sentBatches);

        _batcher.Add(2);
        _batcher.Resume();
        AdvanceTime(IntervalSeconds);
        Assert.Equal(["1", "2"], _sentBatches);
    }

    [Fact]
    public void JobsCanBeSentImmediatelyWhileAnotherBatchIsSent()
    {
        // The request is made from inside the sending of batch 1, before its run function is
        // called, yet batch 1 must still be recorded first. The clock doesn't move between the two
        // pumps, so job 2 isn't waiting for the interval. The check for job 1 keeps batch 2 from
        // adding yet another job.
        _batcher.OnBeforeBatch += (_, args) =>
        {
            if (args.Jobs.First().Job == 1)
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
        Assert.Equal(["job 1: QueueSizeExceeded"], _droppedJobs);
        // Draining returns the remaining jobs grouped into batches and empties the queue without
        // calling the run function.
        Assert.Equal([[2, 3, 4]], _batcher.DrainBatches());
        Assert.Equal(0, _batcher.QueuedJobs);
    }

    [Fact]
    public void TheQueueLimitAppliesToJobsAddedWhileABatchIsSent()
    {
        _batcher.MaxQueuedJobs = 3;
        _batcher.MaxBatchSize = 1;
        _batcher.MaxConcurrentBatches = 1;
        // Job 1 has already left the queue when 4 and 5 arrive, so the queue holds 2, 3, 4 and 5.
        // Dropping job 2 restores the limit of three. Job 1 is never completed and keeps the only
        // slot, so this handler runs once.
        _batcher.OnBeforeBatch += (_, _) => _batcher.Add([4, 5]);
        _batcher.Add([1, 2, 3]);
        _heartBeat.Pump();

        // While job 1 is being sent, four jobs are queued. The oldest of them is dropped.
        Assert.Equal(["1"], _sentBatches);
        Assert.Equal(["job 2: QueueSizeExceeded"], _droppedJobs);
        Assert.Equal(3, _batcher.QueuedJobs);
    }

    [Fact]
    public void SubscribersCanCancelJobsBeforeTheyAreSent()
    {
        _batcher.OnBeforeBatch += static (_, args) =>
        {
            foreach (var job in args.Jobs.Where(static job => job.Job > 1))
            {
                job.IsCanceled = true;
                job.CancelReason = "too large";
            }
        };
        _batcher.Add([1, 2]);
        _heartBeat.Pump();
        _batcher.Add(3);
        // Every job of this batch is canceled, so the run function isn't called at all and no
        // empty batch is recorded.
        _batcher.SendBatchImmediately();

        Assert.Equal(["1"], _sentBatches);
        Assert.Equal(["job 2: Canceled too large", "job 3: Canceled too large"], _droppedJobs);
    }

    /// <summary>Only counted retries are limited. The limit is three retries after the first attempt.</summary>
    /// <remarks>The test tries to send the batch ten times.</remarks>
    [Theory]
    [InlineData(BatchRetryType.CountedRetry, 1 + 3, 1)]
    [InlineData(BatchRetryType.UncountedRetry, 10, 0)]
    public void FailedBatchesAreRetried(BatchRetryType retryType, int expectedAttemptCount, int expectedDroppedCount)
    {
        _batcher.Add(1);
        // With counted retries, the first four rounds each send the job and fail it, and the
        // fourth failure drops it. The other six rounds find neither a job to send nor a
        // completion to call. Uncounted retries use all ten rounds.
        for (var i = 0; i < 10; i++)
        {
            _batcher.SendBatchImmediately();
            if (_pendingCompletions.TryDequeue(out var completeBatch))
            {
                // Completing a batch a second time has no effect.
                completeBatch(retryType);
                completeBatch(retryType);
            }
        }

        Assert.Equal(expectedAttemptCount, _sentBatches.Count);
        Assert.Equal(Enumerable.Repeat("job 1: MaxRetriesReached", expectedDroppedCount), _droppedJobs);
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

        // The interval starts when the batch fails, no matter how long ago the batch was sent.
        Host.Now += TimeSpan.FromSeconds(30);
        // Jobs 3 to 5 and the two failed ones would fill a batch, which normally leaves at once.
        // After a retry even a full batch waits, so a failing receiver isn't called again on every
        // heartbeat.
        CompleteOldestBatch(retryType);
        AdvanceTime(IntervalSeconds - 0.1);
        Assert.Single(_sentBatches);

        AdvanceTime(0.1);
        Assert.Equal(2, _sentBatches.Count);

        // A request that was made while the batch was being sent does not wait for the interval.
        _batcher.SendBatchImmediately();
        CompleteOldestBatch(retryType);
        _heartBeat.Pump();
        Assert.Equal(3, _sentBatches.Count);
    }

    [Fact]
    public void ABooleanResultDeterminesWhetherABatchIsRetried()
    {
        var sentJobs = new List<int>();
        using var batcher = new Batcher<int>(
            _heartBeat,
            (IEnumerable<int> jobs, Action<bool> completeBatch) =>
            {
                sentJobs.AddRange(jobs);
                // True asks for a retry. The first attempt makes the count 1 and is retried, the
                // second makes it 2 and ends the job, and the third round has nothing left to
                // send.
                var shouldRetry = sentJobs.Count == 1;
                completeBatch(shouldRetry);
            },
            _settings);
        batcher.Add(1);
        for (var i = 0; i < 3; i++)
        {
            batcher.SendBatchImmediately();
        }

        Assert.Equal([1, 1], sentJobs);
    }

    /// <summary>
    /// Each case throws once at a different point of the sending. With a single slot, a failed
    /// batch that kept its slot would block the second request.
    /// </summary>
    [Theory]
    [InlineData("subscriber")]
    [InlineData("run function")]
    [InlineData("run function after its response")]
    public void AnExceptionDoesNotLoseABatch(string failingStep)
    {
        var sentJobs = new List<int>();
        var hasThrown = false;
        _settings.MaxConcurrentBatches = 1;
        _settings.MaxBatchSize = 2;
        using var batcher = new Batcher<int>(
            _heartBeat,
            (IEnumerable<int> jobs, Action<BatchRetryType> complete) =>
            {
                ThrowOnceIn("run function");
                sentJobs.AddRange(jobs);
                complete(BatchRetryType.None);
                ThrowOnceIn("run function after its response");
            },
            _settings);
        batcher.OnBeforeBatch += (_, _) => ThrowOnceIn("subscriber");
        batcher.Add([1, 2, 3]);

        // The exception reaches the caller of SendBatchImmediately instead of being logged.
        Assert.Equal("boom", Assert.Throws<InvalidOperationException>(batcher.SendBatchImmediately).Message);

        batcher.SendBatchImmediately();

        // Jobs are sorted because a failed batch may be sent in a different order. A lost job or
        // one that was sent twice would still show up. In the last case jobs 1 and 2 were already
        // confirmed, so only job 3 may follow.
        Assert.Equal([1, 2, 3], sentJobs.Order());

        void ThrowOnceIn(string step)
        {
            if (step == failingStep && !hasThrown)
            {
                hasThrown = true;
                throw new InvalidOperationException("boom");
            }
        }
    }

    [Fact]
    public void NoJobIsLostIfManyThreadsAddJobs()
    {
        const int ThreadCount = 4;
        const int JobsPerThread = 20_000;
        var sentJobs = new List<int>();
        // Without this, the queue could overflow and drop jobs while the threads add them faster
        // than the pump sends them.
        _settings.MaxQueuedJobs = int.MaxValue;
        _settings.MaxConcurrentBatches = 1;
        _settings.MaxBatchSize = 100;
        _settings.IntervalTimeSpan = TimeSpan.Zero;
        using var batcher = new Batcher<int>(
            _heartBeat,
            (IEnumerable<int> jobs, Action<BatchRetryType> complete) =>
            {
                sentJobs.AddRange(jobs);
                complete(BatchRetryType.None);
            },
            _settings);
        // Each thread adds its own range, from 0 to 19,999 for the first up to 60,000 to 79,999
        // for the fourth. Together they give every number below 80,000 once, which the final
        // comparison relies on.
        var addingTasks = Enumerable.Range(0, ThreadCount).Select(thread => Task.Run(() => AddJobs(thread * JobsPerThread))).ToArray();
        while (!Task.WhenAll(addingTasks).IsCompleted)
        {
            _heartBeat.Pump();
        }

        // Sends what was added after the last pump. The run function completes at once, so a
        // single request can send several batches.
        batcher.SendBatchImmediately();

        Assert.Equal(Enumerable.Range(0, ThreadCount * JobsPerThread), sentJobs.Order());

        void AddJobs(int firstJob)
        {
            for (var i = 0; i < JobsPerThread; i++)
            {
                batcher.Add(firstJob + i);
            }
        }
    }

    [Fact]
    public void AnInvalidLimitIsRejected()
    {
        // An invalid limit is logged and ignored instead of throwing, and the previous value stays
        // in force.
        _batcher.MaxBatchSize = 0;
        Assert.Equal(DefaultMaxBatchSize, _batcher.MaxBatchSize);
        Assert.Equal(["Precondition Failed! Statement is not true. value > 0"], LoggedMessages);
    }

    [Fact]
    public void ADisposedBatcherSendsAndAcceptsNoJobs()
    {
        _batcher.Add(1);
        _batcher.Dispose();
        _heartBeat.Pump();
        Assert.Empty(_sentBatches);

        const string DisposedMessage = "Precondition Failed! Statement is not false. disposed";
        _batcher.Add(2);

        // Its settings can no longer be read either.
        Assert.Equal(0, _batcher.MaxRetries);
        // One message comes from Add and the other from reading MaxRetries, which gives 0 instead
        // of the configured 3. Pumping the heartbeat after the disposal logs nothing.
        Assert.Equal([DisposedMessage, DisposedMessage], LoggedMessages);
    }

    [Fact]
    public void ABatcherWithoutAHeartBeatAcceptsNoJobs()
    {
        // The cast picks one of the constructor overloads, which a bare null couldn't do. A
        // missing heartbeat is logged and doesn't throw.
        using var batcher = new Batcher<int>(heartBeat: null!, (RunJobDelegate<int>)null!);
        batcher.Add(1);
        Assert.Equal(0, batcher.QueuedJobs);
        Assert.StartsWith("Precondition Failed! Object is null when it's supposed to be not null. heartBeat", LoggedMessages[0]);
    }

    /// <summary>
    /// Throws if no batch is in progress. The default value, None, completes the batch without a
    /// retry.
    /// </summary>
    private void CompleteOldestBatch(BatchRetryType retryType = BatchRetryType.None) => _pendingCompletions.Dequeue()(retryType);

    /// <summary>
    /// Moves the clock first and then pumps once, so the batcher sees the whole step as a single
    /// jump.
    /// </summary>
    private void AdvanceTime(double seconds)
    {
        Host.Now += TimeSpan.FromSeconds(seconds);
        _heartBeat.Pump();
    }
}
