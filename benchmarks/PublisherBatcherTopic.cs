/*
 * Compares adding a job to a full batcher with writing to a full channel of the same capacity,
 * then times adding and sending a batch. The batch handler completes at once without a retry, and
 * the heartbeat is pumped by hand, so no network or timer affects the result.
 */
using System.Threading.Channels;
using Quenza.Core.Util;

namespace Benchmarks;

internal sealed class PublisherBatcherTopic : Topic
{
    private const int MaxQueuedJobs = 64_000;

    public override string Name => "publisher batcher, compared with a bounded channel of .NET";

    public override void Run(ResultTable table)
    {
        using var heartBeat = new ManualHeartBeat();
        using var batcher = new Batcher<object>(heartBeat, static (IEnumerable<object> _, Action<BatchRetryType> complete) =>
            complete(BatchRetryType.None));
        var job = new object();
        // With DropOldest, writing to the full channel succeeds by discarding the oldest job, so
        // the measurement can repeat without a reader.
        var channel = Channel.CreateBounded<object>(
            new BoundedChannelOptions(MaxQueuedJobs) { FullMode = BoundedChannelFullMode.DropOldest });
        for (var i = 0; i < MaxQueuedJobs; i++)
        {
            batcher.Add(job);
            channel.Writer.TryWrite(job);
        }

        table.Measure($"add a job to a full queue of {MaxQueuedJobs:N0} jobs", () => batcher.Add(job), limit: 0.001);
        table.Measure("the same with the channel", () => channel.Writer.TryWrite(job));
        batcher.SendBatchImmediately();
        var jobs = Enumerable.Repeat(job, 2000).ToArray();
        table.Measure("add 2,000 jobs and send them in a batch", () =>
        {
            batcher.Add(jobs);
            heartBeat.Pump();
        }, limit: 0.5);
    }
}
