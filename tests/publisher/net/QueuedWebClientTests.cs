/*
 * Exercises a queue in front of a web client: how many requests it lets through at once, how long
 * it holds them while the device is offline, and how it ends those it does not send. Each test
 * builds its own queue over the inherited client, so a request that leaves the queue appears in
 * Attempts while a held one does not. The tests steer the connection through _status, time through
 * Host, and answers through Respond or Complete. Reading Result on a task blocks until it has
 * ended, so the tests first bring about the event that ends it.
 */
using Quenza.Core.Net;
using Xunit;

namespace Publisher.Tests.Net;

public class QueuedWebClientTests : WebClientTestBase
{
    /// <summary>How long a queued request waits for a connection, in seconds.</summary>
    private const double ConnectionTimeout = 5;

    /// <summary>
    /// The queue reads the connection from here. xUnit creates a new instance of the class for each
    /// test, so a test may leave it offline without affecting the next.
    /// </summary>
    private readonly ReachabilityNetStatus _status;

    /// <summary>
    /// Starts online, so a test that never touches the flag sees its requests leave the queue at
    /// once.
    /// </summary>
    public QueuedWebClientTests() =>
        _status = new ReachabilityNetStatus(static () => MobileNetwork, new NetSettings(), Dispatcher) { IsOnline = true };

    [Fact]
    public void AtMostTenRequestsAreSentAtTheSameTime()
    {
        using var queue = CreateQueue(maxConcurrentRequests: 10);
        var successfulUrls = new List<string>();
        // The event must name the queue as its sender, not the web client behind it, and must be
        // raised just for the request that was answered.
        queue.OnSuccess += (sender, args) =>
        {
            Assert.Same(queue, sender);
            successfulUrls.Add(args.Request.Url);
        };
        // Requests 0 to 9 take the ten slots, and 10 and 11 stay in the queue.
        Task<WebResult>[] tasks = [.. Enumerable.Range(0, 12).Select(i => SendRequest(queue, $"https://farm.example/{i}"))];
        Assert.Equal(10, Attempts.Count);

        // Answering the fourth request rather than the first shows that a slot is freed in
        // whatever order answers arrive. One waiting request moves up, so 10 attempts become 11.
        Attempts[3].Complete(200, "eggs");
        Host.RunFrames();
        Assert.Equal(11, Attempts.Count);
        Assert.Equal("eggs", tasks[3].Result.Response!.Text);
        Assert.Equal(["https://farm.example/3"], successfulUrls);
    }

    [Fact]
    public void ARequestWaitsForTheConnection()
    {
        _status.IsOnline = false;
        using var queue = CreateQueue();
        var task = SendRequest(queue);
        // Stops at 4.9 of the 5 seconds, when the request must still be held and not yet purged.
        Host.Run(ConnectionTimeout - 0.1);
        Assert.Empty(Attempts);

        // No frame runs between this and the check, so the change of the flag itself must send the
        // held request.
        _status.IsOnline = true;
        Assert.Single(Attempts);
        Assert.False(task.IsCompleted);
    }

    [Fact]
    public void ARequestFailsAfterFiveSecondsWithoutAConnection()
    {
        _status.IsOnline = false;
        using var queue = CreateQueue();
        var task = SendRequest(queue);
        Host.Run(ConnectionTimeout + 0.1);
        Assert.Equal("Purging all web requests: No Internet connection after 00:00:05", task.Result.ErrorInfo!.Message);

        // The purged request has left the queue, so a connection that returns later must not send
        // it.
        _status.IsOnline = true;
        Assert.Empty(Attempts);
    }

    /// <summary>
    /// Without a timeout, a request fails immediately while the device is offline, and its caller may retry it immediately. Such retries
    /// must be spread over several frames.
    /// </summary>
    [Fact]
    public void ImmediateRetriesWhileOfflineDoNotBlockFrames()
    {
        // With a single slot, the first request is sent and the second stays in the queue, where
        // it meets the loss of the connection.
        using var queue = CreateQueue(connectionTimeout: TimeSpan.Zero, maxConcurrentRequests: 1);
        var failureCount = 0;
        SendRequest(queue);
        SendAndRetry();
        _status.IsOnline = false;
        // The answer frees the slot and one frame runs, in which the held request fails and is
        // retried. A count of exactly 1 shows that the retry did not fail within that same frame.
        Respond(200);
        Assert.Equal(1, failureCount);

        // At most one retry follows in each frame.
        const int FrameCount = 3;
        Host.RunFrames(FrameCount);
        // Leaves out the failure counted before these frames. With 3 frames, 1 to 3 retries may
        // have failed: none would mean that the queue is stuck, more that retries share a frame.
        var retryCount = failureCount - 1;
        Assert.InRange(retryCount, 1, FrameCount);

        // Runs as part of completing the failed task, so the next request enters the queue while
        // that failure is still being handled. A wrong message ends the chain before the count
        // rises, which the checks outside then reveal.
        void SendAndRetry() => SendRequest(queue).ContinueWith(
            task =>
            {
                Assert.Equal("Purging all web requests: No Internet connection, failing immediately.", task.Result.ErrorInfo!.Message);

                failureCount++;
                SendAndRetry();
            },
            TaskContinuationOptions.ExecuteSynchronously);
    }

    [Fact]
    public void AQueuedRequestIsCancelledWhenItIsDisposed()
    {
        using var queue = CreateQueue(maxConcurrentRequests: 1);
        var firstTask = SendRequest(queue);
        // Created by hand rather than through SendRequest, because the test needs the request
        // itself to dispose it while it waits behind the first.
        var disposedRequest = queue.CreateRequest(WebMethod.Get, TestUrl, payload: null)!;
        var cancelledTask = disposedRequest.Send();
        var lastTask = SendRequest(queue);
        disposedRequest.Dispose();
        Assert.Equal(WebError.Canceled, cancelledTask.Result.ErrorValue.ErrorType);
        // Sending after disposal gives a failed result and does not throw.
        Assert.Equal("QueuedRequest is disposed", disposedRequest.Send().Result.ErrorInfo!.Message);

        // The first answer frees the slot for the last request, which becomes LastAttempt and
        // takes the second answer. If the cancelled request were still sent, it would take that
        // answer instead.
        Respond(200);
        Respond(200);
        Assert.True(firstTask.Result.IsSuccessful);
        Assert.True(lastTask.Result.IsSuccessful);
    }

    /// <summary>A delayed request is queued as a callback, which sends the actual request later.</summary>
    [Fact]
    public void DelayedRequestsAreQueuedButDoNotCountAsConcurrent()
    {
        var startedRequests = new List<string>();
        using var queue = CreateQueue(maxConcurrentRequests: 1);
        // Runs at once and holds no slot, so the request after it can be sent. That request then
        // fills the only slot, and the second callback waits until it is answered.
        queue.QueueDelayedRequest(_ => startedRequests.Add("first"));
        SendRequest(queue);
        queue.QueueDelayedRequest(_ => startedRequests.Add("second"));
        Assert.Equal(["first"], startedRequests);

        Respond(200);
        Assert.Equal(["first", "second"], startedRequests);
    }

    [Fact]
    public void DisposingTheQueueDiscardsDelayedRequests()
    {
        _status.IsOnline = false;
        var queue = CreateQueue();
        // Starts as null to tell a callback that never ran from one that ran with false.
        bool? isDiscarded = null;
        queue.QueueDelayedRequest(failure => isDiscarded = failure);
        queue.Dispose();
        Assert.True(isDiscarded);
        // A disposed queue returns null instead of a request.
        Assert.Null(queue.CreateRequest(TestUrl, parameters: null));
    }

    [Fact]
    public void ASecondSendDoesNotAffectTheFirst()
    {
        using var queue = CreateQueue();
        using var request = queue.CreateRequest(WebMethod.Get, TestUrl, payload: null)!;
        var firstTask = request.Send();
        // The second call gets a failed task of its own, while the single answer goes to the
        // first.
        var secondTask = request.Send();
        Respond(200, "eggs");
        Assert.True(firstTask.Result.IsSuccessful);
        Assert.False(secondTask.Result.IsSuccessful);
    }

    /// <summary>The callback throws an exception whether the request can be sent or is discarded after the timeout.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AFailedDelayedRequestDoesNotBlockTheQueue(bool goesOnline)
    {
        _status.IsOnline = false;
        using var queue = CreateQueue();
        queue.QueueDelayedRequest(static _ => throw new IOException());
        var nextTask = SendRequest(queue);
        _status.IsOnline = goesOnline;
        Host.Run(ConnectionTimeout + 0.1);

        // Online, the next request is sent and stays unanswered; offline, it is purged after 5
        // seconds. Checking both values in both cases shows that the exception neither holds it
        // back nor ends it wrongly.
        var isSent = Attempts.Count == 1;
        var hasFailed = nextTask.IsCompleted;
        Assert.Equal(goesOnline, isSent);
        Assert.Equal(!goesOnline, hasFailed);
    }

    [Fact]
    public void AFullQueueRejectsRequests()
    {
        _status.IsOnline = false;
        using var queue = CreateQueue();
        // Being offline keeps each request in the queue, so the loop fills it exactly to its limit
        // and the next request is the first one too many.
        for (var i = 0; i < QueuedWebClient.MaxRequestQueueSize; i++)
        {
            Assert.False(SendRequest(queue).IsCompleted);
        }

        Assert.Equal("QueuedRequest is overflown", SendRequest(queue).Result.ErrorInfo!.Message);
    }

    /// <summary>
    /// Needs a queue that is not yet disposed, since CreateRequest otherwise returns null.
    /// </summary>
    private static Task<WebResult> SendRequest(QueuedWebClient queue, string url = TestUrl) =>
        queue.CreateRequest(WebMethod.Get, url, payload: null)!.Send();

    /// <summary>
    /// A null timeout means the usual 5 seconds, whereas TimeSpan.Zero makes requests fail at once
    /// while offline.
    /// </summary>
    private QueuedWebClient CreateQueue(TimeSpan? connectionTimeout = null, int maxConcurrentRequests = 10) => new(
        Client,
        _status,
        new NetSettings.Builder
        {
            WebQueueWaitForInternetTimeoutTimeSpan = connectionTimeout ?? TimeSpan.FromSeconds(ConnectionTimeout),
            MaxConcurrentRequests = maxConcurrentRequests,
        }.Build(),
        Dispatcher);
}
