using System.Collections;
using System.Text;
using Quenza.Core.Net;
using Quenza.Core.Net.NexoWebRequestImplementation;
using Quenza.Core.Tasks;
using Xunit;

namespace Publisher.Tests.Net;

public class NexoWebClientTests : NetTest
{
    private const string Lost = "The network connection was lost.";

    /// <summary>Whoever asks goes on before he hears of the answer, which he may only begin to wait for.</summary>
    [Fact]
    public void NoAnswerIsSoQuickThatItComesWithinTheCall()
    {
        using var client = new NexoWebClient(new NetSettings.Builder().Build(), Dispatcher)
        {
            CreateNexoWebRequestProxy = static () => new FakeProxy { isDone = true, responseCode = 200 },
        };
        using var request = client.CreateRequest(WebMethod.Get, Address, null)!;
        var sent = request.Send();
        Assert.False(sent.IsCompleted);
        Host.RunFrames();
        Assert.True(sent.Result.IsSuccessful);
    }

    [Fact]
    public void ARequestGoesOutAndItsAnswerComesBack()
    {
        var request = Client.CreateRequest(WebMethod.Post, Address, [1, 2])!;
        request.Headers["X"] = "3";
        var sent = request.Send();
        Host.RunFrames(3);
        Assert.Equal((Address, "POST", "3", 15), (Last.Url, Last.Method, Last.Headers["X"], Last.timeout));
        Assert.Equal([1, 2], Last.Sent);
        Assert.False(sent.IsCompleted);
        Assert.Equal(["started"], Events);

        Answer(200, "eggs");
        Assert.Equal(("eggs", 200), (sent.Result.Response!.Text, sent.Result.Response.Status));
        Assert.Equal((true, false), (sent.Result.IsSuccessful, sent.Result.IsRetryable));
        Assert.Equal(["started", "success"], Events);
        Assert.True(Last.IsDisposed);
    }

    [Theory]
    [InlineData(3, 3, true)]
    [InlineData(3, 4, false)]
    [InlineData(0, 1, false)]
    public void ALostConnectionIsTriedAgainAFewTimes(int retries, int losses, bool succeeds)
    {
        var client = CreateClient(new NetSettings.Builder { MaxInternalErrorRetries = retries }.Build());
        using var request = (NexoWebRequest)client.CreateRequest(WebMethod.Get, Address, null)!;
        var reports = new List<bool>();
        request.OnInternalWebError += (_, args) => reports.Add(args.WillRetry);
        var sent = request.Send();
        for (var i = 0; i < losses; i++)
        {
            Answer(0, null, Lost);
        }

        if (succeeds)
        {
            Answer(200, "eggs");
        }

        Assert.Equal(Enumerable.Range(0, losses).Select(loss => loss < retries), reports);
        Assert.Equal(succeeds, sent.Result.IsSuccessful);
        if (!succeeds)
        {
            Assert.Equal((WebError.NetworkingError, true), (sent.Result.ErrorValue.ErrorType, sent.Result.IsRetryable));
            Assert.Equal($"Gave up retrying after low-level network error: {Lost}", sent.Result.ErrorInfo!.Message);
        }
    }

    [Fact]
    public void AllAttemptsShareOneTimeLimit()
    {
        using var request = Get();
        request.TimeoutTimeSpan = TimeSpan.FromSeconds(6);
        var sent = request.Send();
        Host.Run(1.8);
        Answer(0, null, Lost);
        Assert.Equal([6, 5], Attempts.Select(attempt => attempt.timeout));

        Host.Run(5);
        Answer(0, null, Lost);
        Assert.Equal((WebError.Timeout, true), (sent.Result.ErrorValue.ErrorType, sent.Result.IsRetryable));
        Assert.Equal("Request timed out after 6 seconds.", sent.Result.ErrorInfo!.Message);
        Assert.Equal(["started"], Events);
    }

    [Fact]
    public void AClockThatWasSetBackGivesARequestNoMoreTime()
    {
        using var request = Get();
        request.Send();
        Host.Now -= TimeSpan.FromHours(1);
        Answer(0, null, Lost);
        Assert.Equal([15, 15], Attempts.Select(static attempt => attempt.timeout));
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(true, true)]
    public void PreparationCountsUnlessItIsLeftOut(bool excludesPreparation, bool isSent)
    {
        using var request = Get();
        request.TimeoutTimeSpan = TimeSpan.FromSeconds(2);
        request.TimeoutExcludesPreparationTasks = excludesPreparation;
        request.OnRequestStarted += (_, _) => Host.Now += TimeSpan.FromSeconds(3);
        request.Send();
        Assert.Equal((isSent, isSent ? 2 : 0), (Last.IsSent, Last.timeout));
    }

    [Fact]
    public void TheTimeOfTheRewriteHookDoesNotCount()
    {
        Client.RewriteHook = rewritten =>
        {
            rewritten.Url = "https://mill.example/";
            Host.Now += TimeSpan.FromSeconds(30);
        };
        using var request = Get();
        request.Send();
        Assert.Equal((true, "https://mill.example/", 15), (Last.IsSent, Last.Url, Last.timeout));
    }

    [Fact]
    public void ARequestThatStandsStillIsGivenUp()
    {
        using var request = Get();
        request.ProgressTimeoutTimeSpan = TimeSpan.FromSeconds(5);
        var sent = request.Send();
        Host.Run(4);
        Last.downloadProgress = 0.3f;
        Host.Run(4.9);
        Assert.False(sent.IsCompleted);
        Host.Run(0.3);
        Assert.Equal(WebError.ProgressTimeout, sent.Result.ErrorValue.ErrorType);
        Assert.Equal("Request made no progress for 5 seconds and timed out.", sent.Result.ErrorInfo!.Message);
    }

    [Fact]
    public void ADisposedRequestEndsAsCancelled()
    {
        var request = Get();
        var sent = request.Send();
        Host.RunFrames();
        request.Dispose();
        Host.RunFrames(3);
        Assert.Equal((WebError.Canceled, "Request canceled."), (sent.Result.ErrorValue.ErrorType, sent.Result.ErrorInfo!.Message));
        Assert.Equal(["started", "error"], Events);
        Assert.Equal((0, 0, null), (request.Progress, request.UploadProgress, request.Text));
        Assert.Empty(Logged);

        request = Get();
        request.OnRequestStarted += (_, _) => request.Dispose();
        Assert.Equal(WebError.Canceled, request.Send().Result.ErrorValue.ErrorType);
        Assert.Single(Attempts);
    }

    [Fact]
    public void RequestsThatCannotBeSentSaySo()
    {
        Assert.Null(Client.CreateRequest(WebMethod.Get, null!, null));
        Check("", "Precondition Failed! String is null or empty when it's supposed to be not null or empty. No URL specified for web request.");
        Check("no address", "The URL given was not valid: no address.  Exception: ");
        Client.RewriteHook = static request => request.Url = null!;
        Check(Address, "The URL given was not valid: .  Exception: ");
        Client.RewriteHook = null;
        Assert.Empty(Events);

        using var twice = Get();
        twice.Send();
        Assert.Equal("Precondition Failed! Statement is not false. sent", twice.Send().Result.ErrorInfo!.Message);

        Client.Dispose();
        Assert.Null(Client.CreateRequest(Address, null));

        void Check(string url, string message)
        {
            using var request = Get(url);
            var result = request.Send().Result;
            Assert.Equal((WebError.UnknownError, true), (result.ErrorValue.ErrorType, result.IsRetryable));
            Assert.StartsWith(message, result.ErrorInfo!.Message, StringComparison.Ordinal);
        }
    }

    [Fact]
    public void ASubscriberThatFailsLosesNoAnswer()
    {
        Client.OnSuccess += (_, _) => throw new InvalidOperationException("boom");
        using var request = Get();
        var sent = request.Send();
        Answer(200, "eggs");
        Assert.Equal("eggs", sent.Result.Response!.Text);
        Assert.Contains("boom", Assert.Single(Logged), StringComparison.Ordinal);
    }

    [Fact]
    public void ARequestThatNobodyCanWatchFails()
    {
        for (var i = 0; i < 256; i++)
        {
            NexoTaskUtil.RunNexoCoroutine(Forever());
        }

        using var request = Get();
        Assert.Equal(WebError.UnknownError, request.Send().Result.ErrorValue.ErrorType);

        static IEnumerator Forever()
        {
            while (true)
            {
                yield return null;
            }
        }
    }

    [Fact]
    public void AHeldRequestWaitsForAFakedEnd()
    {
        Client.HoldCompletion = true;
        using var request = (NexoWebRequest)Get();
        var sent = request.Send();
        Answer(200, "eggs");
        Assert.False(sent.IsCompleted);
        request.WrappedRequest!.FakeResponse(null, null, "milk");
        Assert.Equal("milk", sent.Result.Response!.Text);

        using var late = (NexoWebRequest)Get();
        sent = late.Send();
        late.WrappedRequest!.FakeTimeout();
        Host.RunFrames();
        Assert.Equal(WebError.Timeout, sent.Result.ErrorValue.ErrorType);
    }

    [Fact]
    public void FieldsAreSentAsAForm()
    {
        using var request = Client.CreateRequest(Address, new() { ["a b"] = "1&2", ["pin"] = "ü" })!;
        Assert.Equal("a+b=1%262&pin=%C3%BC", request.Text);
        Assert.Equal("application/x-www-form-urlencoded", request.Headers["Content-Type"]);
        Assert.Equal("1&2", request.Parameters!["a b"]);
        Assert.StartsWith($"Post {Address}  Payload: a+b=1%262&pin=[Redacted]\n", request.ToString(), StringComparison.Ordinal);
    }

    [Fact]
    public void ALoggedRequestKeepsItsSecrets()
    {
        using var request = Client.CreateRequest(WebMethod.Put, $"{Address}?session_id=5", Encoding.UTF8.GetBytes("""{"pin":1,"a":2}"""))!;
        request.Headers["Authorization"] = "token abc";
        request.Headers["a"] = "b";
        Assert.Equal(
            $$"""Put {{Address}}?session_id=[Redacted]  Payload: {"pin":"[Redacted]","a":2}""" + "\n"
                + "request.header: Authorization = [Redacted]\nrequest.header: a = b\n",
            request.ToString());
        request.Headers["Content-Encoding"] = "gzip";
        Assert.Contains("  Encoded Payload: 15 bytes\n", request.ToString(), StringComparison.Ordinal);
    }
}
