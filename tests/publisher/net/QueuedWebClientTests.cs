using Quenza.Core.Net;
using Xunit;

namespace Publisher.Tests.Net;

public class QueuedWebClientTests : NetTest
{
    private readonly ReachabilityNetStatus _status;

    public QueuedWebClientTests() => _status = new ReachabilityNetStatus(static () => 1, new NetSettings(), Dispatcher) { IsOnline = true };

    [Fact]
    public void OnlySomeRequestsRunAtOnce()
    {
        using var queue = Create();
        var told = new List<string>();
        queue.OnSuccess += (sender, args) => told.Add($"{sender == queue} {args.Request.Url}");
        Task<WebResult>[] sent = [.. Enumerable.Range(0, 12).Select(i => queue.CreateRequest(WebMethod.Get, $"https://farm.example/{i}", null)!.Send())];
        Assert.Equal(10, Attempts.Count);
        Attempts[3].Answer(200, "eggs");
        Host.RunFrames();
        Assert.Equal((11, "eggs"), (Attempts.Count, sent[3].Result.Response!.Text));
        Assert.Equal(["True https://farm.example/3"], told);
    }

    [Theory]
    [InlineData(4.9, true)]
    [InlineData(5.1, false)]
    public void RequestsWaitForTheConnectionForAWhile(double seconds, bool isSent)
    {
        _status.IsOnline = false;
        using var queue = Create();
        var sent = queue.CreateRequest(WebMethod.Get, Address, null)!.Send();
        Host.Run(seconds);
        _status.IsOnline = true;
        Assert.Equal((isSent ? 1 : 0, !isSent), (Attempts.Count, sent.IsCompleted));
        if (!isSent)
        {
            Assert.Equal("Purging all web requests: No Internet connection after 00:00:05", sent.Result.ErrorInfo!.Message);
        }
    }

    [Fact]
    public void WhoAsksAgainAtOnceWhileOfflineHoldsNothingUp()
    {
        using var queue = Create(TimeSpan.Zero, 1);
        var failures = 0;
        queue.CreateRequest(WebMethod.Get, Address, null)!.Send();
        Ask();
        _status.IsOnline = false;
        Answer(200);
        Assert.Equal(1, failures);
        Host.RunFrames(3);
        Assert.InRange(failures, 2, 4);

        void Ask() => queue.CreateRequest(WebMethod.Get, Address, null)!.Send().ContinueWith(
            sent =>
            {
                Assert.Equal("Purging all web requests: No Internet connection, failing immediately.", sent.Result.ErrorInfo!.Message);
                failures++;
                Ask();
            },
            TaskContinuationOptions.ExecuteSynchronously);
    }

    [Fact]
    public void ARequestThatIsDisposedBeforeItsTurnIsCancelled()
    {
        using var queue = Create(concurrent: 1);
        var first = queue.CreateRequest(WebMethod.Get, Address, null)!.Send();
        using var second = queue.CreateRequest(WebMethod.Get, Address, null)!;
        var (cancelled, third) = (second.Send(), queue.CreateRequest(WebMethod.Get, Address, null)!.Send());
        second.Dispose();
        Assert.Equal(WebError.Canceled, cancelled.Result.ErrorValue.ErrorType);
        Assert.Equal("QueuedRequest is disposed", second.Send().Result.ErrorInfo!.Message);
        Answer(200);
        Answer(200);
        Assert.True(first.Result.IsSuccessful && third.Result.IsSuccessful);
    }

    [Fact]
    public void DelayedRequestsTakeTurnsButNoRoom()
    {
        var calls = new List<bool>();
        using var queue = Create(concurrent: 1);
        queue.QueueDelayedRequest(calls.Add);
        queue.CreateRequest(WebMethod.Get, Address, null)!.Send();
        queue.QueueDelayedRequest(calls.Add);
        Assert.Equal([false], calls);
        Answer(200);
        Assert.Equal([false, false], calls);

        _status.IsOnline = false;
        queue.QueueDelayedRequest(calls.Add);
        queue.Dispose();
        Assert.Equal([false, false, true], calls);
        Assert.Null(queue.CreateRequest(Address, null));
    }

    [Fact]
    public void ASecondSendLeavesTheFirstAlone()
    {
        using var queue = Create();
        using var request = queue.CreateRequest(WebMethod.Get, Address, null)!;
        var (first, second) = (request.Send(), request.Send());
        Answer(200, "eggs");
        Assert.Equal((true, false), (first.Result.IsSuccessful, second.Result.IsSuccessful));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ADelayedRequestThatFailsHoldsNobodyUp(bool comesOnline)
    {
        _status.IsOnline = false;
        using var queue = Create();
        queue.QueueDelayedRequest(static _ => throw new IOException());
        var behind = queue.CreateRequest(WebMethod.Get, Address, null)!.Send();
        _status.IsOnline = comesOnline;
        Host.Run(5.1);
        Assert.Equal((comesOnline ? 1 : 0, !comesOnline), (Attempts.Count, behind.IsCompleted));
    }

    [Fact]
    public void AFullQueueTakesNoMore()
    {
        _status.IsOnline = false;
        using var queue = Create();
        for (var i = 0; i < QueuedWebClient.MaxRequestQueueSize; i++)
        {
            Assert.False(queue.CreateRequest(WebMethod.Get, Address, null)!.Send().IsCompleted);
        }

        Assert.Equal("QueuedRequest is overflown", queue.CreateRequest(WebMethod.Get, Address, null)!.Send().Result.ErrorInfo!.Message);
    }

    private QueuedWebClient Create(TimeSpan? patience = null, int concurrent = 10) => new(
        Client,
        _status,
        new NetSettings.Builder
        {
            WebQueueWaitForInternetTimeoutTimeSpan = patience ?? TimeSpan.FromSeconds(5),
            MaxConcurrentRequests = concurrent,
        }.Build(),
        Dispatcher);
}
