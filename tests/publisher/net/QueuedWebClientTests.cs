using Quenza.Core.Net;
using Xunit;

namespace Publisher.Tests.Net;

public class QueuedWebClientTests : WebClientTestBase
{
    private readonly ReachabilityNetStatus _status;

    public QueuedWebClientTests() => _status = new ReachabilityNetStatus(static () => 1, new NetSettings(), Dispatcher) { IsOnline = true };

    [Fact]
    public void TheNumberOfConcurrentRequestsIsLimited()
    {
        using var queue = CreateQueue();
        var events = new List<string>();
        queue.OnSuccess += (sender, args) => events.Add($"{sender == queue} {args.Request.Url}");
        Task<WebResult>[] tasks = [.. Enumerable.Range(0, 12).Select(i => queue.CreateRequest(WebMethod.Get, $"https://farm.example/{i}", null)!.Send())];
        Assert.Equal(10, Attempts.Count);

        Attempts[3].Complete(200, "eggs");
        Host.RunFrames();
        Assert.Equal(11, Attempts.Count);
        Assert.Equal("eggs", tasks[3].Result.Response!.Text);
        Assert.Equal(["True https://farm.example/3"], events);
    }

    [Theory]
    [InlineData(4.9, true)]
    [InlineData(5.1, false)]
    public void RequestsWaitForTheConnectionUntilTheTimeout(double seconds, bool isSent)
    {
        _status.IsOnline = false;
        using var queue = CreateQueue();
        var task = queue.CreateRequest(WebMethod.Get, TestUrl, payload: null)!.Send();
        Host.Run(seconds);
        _status.IsOnline = true;
        Assert.Equal(isSent ? 1 : 0, Attempts.Count);
        Assert.Equal(!isSent, task.IsCompleted);

        if (!isSent)
        {
            Assert.Equal("Purging all web requests: No Internet connection after 00:00:05", task.Result.ErrorInfo!.Message);
        }
    }

    [Fact]
    public void ImmediateRetriesWhileOfflineDoNotBlockFrames()
    {
        using var queue = CreateQueue(TimeSpan.Zero, maxConcurrentRequests: 1);
        var failures = 0;
        queue.CreateRequest(WebMethod.Get, TestUrl, payload: null)!.Send();
        SendAndRetry();
        _status.IsOnline = false;
        Respond(200);
        Assert.Equal(1, failures);

        Host.RunFrames(3);
        Assert.InRange(failures, 2, 4);

        void SendAndRetry() => queue.CreateRequest(WebMethod.Get, TestUrl, payload: null)!.Send().ContinueWith(
            task =>
            {
                Assert.Equal("Purging all web requests: No Internet connection, failing immediately.", task.Result.ErrorInfo!.Message);

                failures++;
                SendAndRetry();
            },
            TaskContinuationOptions.ExecuteSynchronously);
    }

    [Fact]
    public void AQueuedRequestIsCancelledWhenItIsDisposed()
    {
        using var queue = CreateQueue(maxConcurrentRequests: 1);
        var first = queue.CreateRequest(WebMethod.Get, TestUrl, payload: null)!.Send();
        using var second = queue.CreateRequest(WebMethod.Get, TestUrl, payload: null)!;
        var cancelled = second.Send();
        var third = queue.CreateRequest(WebMethod.Get, TestUrl, payload: null)!.Send();
        second.Dispose();
        Assert.Equal(WebError.Canceled, cancelled.Result.ErrorValue.ErrorType);
        Assert.Equal("QueuedRequest is disposed", second.Send().Result.ErrorInfo!.Message);

        Respond(200);
        Respond(200);
        Assert.True(first.Result.IsSuccessful);
        Assert.True(third.Result.IsSuccessful);
    }

    [Fact]
    public void DelayedRequestsAreQueuedButDoNotCountAsConcurrent()
    {
        var calls = new List<bool>();
        using var queue = CreateQueue(maxConcurrentRequests: 1);
        queue.QueueDelayedRequest(calls.Add);
        queue.CreateRequest(WebMethod.Get, TestUrl, payload: null)!.Send();
        queue.QueueDelayedRequest(calls.Add);
        Assert.Equal([false], calls);

        Respond(200);
        Assert.Equal([false, false], calls);

        _status.IsOnline = false;
        queue.QueueDelayedRequest(calls.Add);
        queue.Dispose();
        Assert.Equal([false, false, true], calls);
        Assert.Null(queue.CreateRequest(TestUrl, parameters: null));
    }

    [Fact]
    public void ASecondSendDoesNotAffectTheFirst()
    {
        using var queue = CreateQueue();
        using var request = queue.CreateRequest(WebMethod.Get, TestUrl, payload: null)!;
        var first = request.Send();
        var second = request.Send();
        Respond(200, "eggs");
        Assert.True(first.Result.IsSuccessful);
        Assert.False(second.Result.IsSuccessful);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AFailedDelayedRequestDoesNotBlockTheQueue(bool goesOnline)
    {
        _status.IsOnline = false;
        using var queue = CreateQueue();
        queue.QueueDelayedRequest(static _ => throw new IOException());
        var nextRequest = queue.CreateRequest(WebMethod.Get, TestUrl, payload: null)!.Send();
        _status.IsOnline = goesOnline;
        Host.Run(5.1);
        Assert.Equal(goesOnline ? 1 : 0, Attempts.Count);
        Assert.Equal(!goesOnline, nextRequest.IsCompleted);
    }

    [Fact]
    public void AFullQueueRejectsRequests()
    {
        _status.IsOnline = false;
        using var queue = CreateQueue();
        for (var i = 0; i < QueuedWebClient.MaxRequestQueueSize; i++)
        {
            Assert.False(queue.CreateRequest(WebMethod.Get, TestUrl, payload: null)!.Send().IsCompleted);
        }

        Assert.Equal("QueuedRequest is overflown", queue.CreateRequest(WebMethod.Get, TestUrl, null)!.Send().Result.ErrorInfo!.Message);
    }

    private QueuedWebClient CreateQueue(TimeSpan? timeout = null, int maxConcurrentRequests = 10) => new(
        Client,
        _status,
        new NetSettings.Builder
        {
            WebQueueWaitForInternetTimeoutTimeSpan = timeout ?? TimeSpan.FromSeconds(5),
            MaxConcurrentRequests = maxConcurrentRequests,
        }.Build(),
        Dispatcher);
}
