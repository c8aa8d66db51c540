/*
 * Tests the life of a NexoWebClient request: preparation, sending, retries, timeouts,
 * cancellation, the events raised and the text written to logs. The base class's client creates a
 * fake engine request per attempt, and Respond answers the latest one. Game time passes through
 * Host.Run, while setting Host.Now shifts the clock without running frames. Several tests read a
 * task's Result without running a frame first; they rely on the request failing within Send, since
 * an unfinished task would block the test.
 */
using System.Collections;
using System.Text;
using Quenza.Core.Net;
using Quenza.Core.Net.NexoWebRequestImplementation;
using Quenza.Core.Tasks;
using Xunit;

namespace Publisher.Tests.Net;

public class NexoWebClientTests : WebClientTestBase
{
    private const string ConnectionLostMessage = "The network connection was lost.";

    /// <summary>The caller must have a chance to wait for the response before it arrives.</summary>
    [Fact]
    public void ARequestNeverCompletesWithinTheCall()
    {
        // This fake is done from the start, the earliest moment at which a response can exist.
        // Even so, the result may only appear in a later frame.
        using var client = new NexoWebClient(new NetSettings.Builder().Build(), Dispatcher)
        {
            CreateNexoWebRequestProxy = static () => new FakeWebRequestProxy { isDone = true, responseCode = 200 },
        };
        using var request = client.CreateRequest(WebMethod.Get, TestUrl, payload: null)!;
        var task = request.Send();
        Assert.False(task.IsCompleted);

        Host.RunFrames();
        Assert.True(task.Result.IsSuccessful);
    }

    [Fact]
    public void ARequestIsSentAndItsResponseIsReturned()
    {
        var request = Client.CreateRequest(WebMethod.Post, TestUrl, [1, 2])!;
        request.Headers["X"] = "3";
        var task = request.Send();
        // Frames without an answer must leave the task pending and must not raise "started" again.
        Host.RunFrames(3);
        Assert.Equal(TestUrl, LastAttempt.Url);
        Assert.Equal("POST", LastAttempt.Method);
        Assert.Equal("3", LastAttempt.Headers["X"]);
        Assert.Equal(DefaultTimeoutSeconds, LastAttempt.timeout);
        Assert.Equal([1, 2], LastAttempt.SentBody);
        Assert.False(task.IsCompleted);
        Assert.Equal(["started"], Events);

        Respond(200, "eggs");
        Assert.Equal("eggs", task.Result.Response!.Text);
        Assert.Equal(200, task.Result.Response.Status);
        Assert.True(task.Result.IsSuccessful);
        Assert.False(task.Result.IsRetryable);
        Assert.Equal(["started", "success"], Events);
        // The test has not disposed the request, so the client itself must release the engine's
        // request after reading the response.
        Assert.True(LastAttempt.IsDisposed);
    }

    /// <param name="lostConnectionCount">The number of attempts that fail before the server responds.</param>
    [Theory]
    [InlineData(3, 3, true)]
    [InlineData(3, 4, false)]
    [InlineData(0, 1, false)]
    public void ALostConnectionIsRetriedUpToTheLimit(int maxRetries, int lostConnectionCount, bool isSuccessful)
    {
        // The retry limit is a client setting, so each case needs its own client, whose attempts
        // Respond can still answer.
        var client = CreateClient(new NetSettings.Builder { MaxInternalErrorRetries = maxRetries }.Build());
        using var request = (NexoWebRequest)client.CreateRequest(WebMethod.Get, TestUrl, payload: null)!;
        var reportedRetries = new List<bool>();
        request.OnInternalWebError += (_, args) => reportedRetries.Add(args.WillRetry);
        var task = request.Send();
        for (var i = 0; i < lostConnectionCount; i++)
        {
            Respond(0, text: null, ConnectionLostMessage);
        }

        // With a limit of 3 and 4 lost connections, the reports are true, true, true, false; with
        // a limit of 0, the first failure already reports false.
        Assert.Equal(Enumerable.Range(0, lostConnectionCount).Select(retryCount => retryCount < maxRetries), reportedRetries);

        if (isSuccessful)
        {
            // Answers the attempt after the last loss, for example the fourth one after three
            // retries.
            Respond(200, "eggs");
            Assert.True(task.Result.IsSuccessful);
        }
        else
        {
            Assert.Equal(WebError.NetworkingError, task.Result.ErrorValue.ErrorType);
            Assert.True(task.Result.IsRetryable);
            Assert.Equal($"Gave up retrying after low-level network error: {ConnectionLostMessage}", task.Result.ErrorInfo!.Message);
        }
    }

    /// <summary>The engine's timeout has whole seconds, so the remaining 4.2 seconds are rounded up.</summary>
    [Fact]
    public void AllAttemptsShareOneTimeout()
    {
        using var request = CreateGetRequest();
        request.TimeoutTimeSpan = TimeSpan.FromSeconds(6);
        var task = request.Send();
        Host.Run(1.8);
        Respond(0, text: null, ConnectionLostMessage);
        // 6 - 1.8 = 4.2 seconds remain, so the second attempt gets 5.
        Assert.Equal([6, 5], Attempts.Select(static attempt => attempt.timeout));

        // 1.8 + 5 = 6.8 seconds exceed the limit of 6, so this loss ends the request as a timeout
        // although retries are left.
        Host.Run(5);
        Respond(0, text: null, ConnectionLostMessage);
        Assert.Equal(WebError.Timeout, task.Result.ErrorValue.ErrorType);
        Assert.True(task.Result.IsRetryable);
        Assert.Equal("Request timed out after 6 seconds.", task.Result.ErrorInfo!.Message);
        // This timeout raises no "error" event, unlike a cancellation.
        Assert.Equal(["started"], Events);
    }

    [Fact]
    public void SettingTheClockBackDoesNotExtendTheTimeout()
    {
        using var request = CreateGetRequest();
        request.Send();
        // The elapsed time now looks like minus one hour. The second attempt must get the full
        // default timeout, not an hour more.
        Host.Now -= TimeSpan.FromHours(1);
        Respond(0, text: null, ConnectionLostMessage);
        Assert.Equal([DefaultTimeoutSeconds, DefaultTimeoutSeconds], Attempts.Select(static attempt => attempt.timeout));
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(true, true)]
    public void PreparationCountsTowardsTheTimeoutUnlessExcluded(bool isPreparationExcluded, bool isSent)
    {
        using var request = CreateGetRequest();
        request.TimeoutTimeSpan = TimeSpan.FromSeconds(2);
        request.TimeoutExcludesPreparationTasks = isPreparationExcluded;

        // The preparation takes longer than the timeout.
        request.OnRequestStarted += (_, _) => Host.Now += TimeSpan.FromSeconds(3);
        // The subscriber runs within Send and moves the clock by 3 seconds, beyond the limit of 2,
        // before the engine's request is sent.
        request.Send();
        Assert.Equal(isSent, LastAttempt.IsSent);
        // An attempt exists in both cases, but if the time is used up it is not sent and its
        // timeout keeps the initial 0.
        Assert.Equal(isSent ? 2 : 0, LastAttempt.timeout);
    }

    [Fact]
    public void TheRewriteHookDoesNotCountTowardsTheTimeout()
    {
        Client.RewriteHook = request =>
        {
            request.Url = "https://mill.example/";
            Host.Now += TimeSpan.FromSeconds(30);
        };
        using var request = CreateGetRequest();
        request.Send();
        // The hook took 30 seconds, twice the default timeout, yet the request is sent with its
        // full time and the new URL.
        Assert.True(LastAttempt.IsSent);
        Assert.Equal("https://mill.example/", LastAttempt.Url);
        Assert.Equal(DefaultTimeoutSeconds, LastAttempt.timeout);
    }

    [Fact]
    public void ARequestWithoutProgressTimesOut()
    {
        using var request = CreateGetRequest();
        request.ProgressTimeoutTimeSpan = TimeSpan.FromSeconds(5);
        var task = request.Send();
        Host.Run(4);

        // Progress restarts the timeout.
        LastAttempt.downloadProgress = 0.3f;
        // 4 + 4.9 = 8.9 seconds in total, but only 4.9 since the last progress.
        Host.Run(4.9);
        Assert.False(task.IsCompleted);

        // 5.2 seconds since the last progress, and still well below the overall timeout.
        Host.Run(0.3);
        Assert.Equal(WebError.ProgressTimeout, task.Result.ErrorValue.ErrorType);
        Assert.Equal("Request made no progress for 5 seconds and timed out.", task.Result.ErrorInfo!.Message);
    }

    [Fact]
    public void ADisposedRequestIsCancelled()
    {
        var request = CreateGetRequest();
        var task = request.Send();
        Host.RunFrames();
        request.Dispose();
        Host.RunFrames(3);
        Assert.Equal(WebError.Canceled, task.Result.ErrorValue.ErrorType);
        Assert.Equal("Request canceled.", task.Result.ErrorInfo!.Message);
        Assert.Equal(["started", "error"], Events);
        // The fake throws when its progress is read after disposal, so these properties must
        // answer without asking it.
        Assert.Equal(0, request.Progress);
        Assert.Equal(0, request.UploadProgress);
        Assert.Null(request.Text);
        // A cancellation is expected behavior and leaves nothing in the log.
        Assert.Empty(LoggedMessages);
    }

    [Fact]
    public void ARequestCanBeDisposedBeforeItIsSent()
    {
        var request = CreateGetRequest();
        request.OnRequestStarted += (_, _) => request.Dispose();
        // The subscriber disposes the request within Send, before an engine request is created, so
        // the result is there at once and Attempts stays empty.
        Assert.Equal(WebError.Canceled, request.Send().Result.ErrorValue.ErrorType);
        Assert.Empty(Attempts);
    }

    [Fact]
    public void AnInvalidUrlIsReported()
    {
        // An empty URL fails a precondition, a malformed one fails the parsing, and a null one
        // yields no request at all.
        AssertUnknownError(
            "",
            "Precondition Failed! String is null or empty when it's supposed to be not null or empty. No URL specified for web request.");
        AssertUnknownError("no URL", "The URL given was not valid: no URL.  Exception: ");
        Assert.Null(Client.CreateRequest(WebMethod.Get, url: null!, payload: null));

        // The URL can also become invalid before the request is sent.
        Client.RewriteHook = static request => request.Url = null!;
        // The URL passed in is valid; the hook sets it to null, so nothing stands after the colon
        // in the message.
        AssertUnknownError(TestUrl, "The URL given was not valid: .  Exception: ");
        // None of these failures reaches a subscriber, not even as "started".
        Assert.Empty(Events);
    }

    [Fact]
    public void ARequestCanBeSentOnlyOnce()
    {
        using var request = CreateGetRequest();
        request.Send();
        // A second call returns a failed result instead of throwing.
        Assert.Equal("Precondition Failed! Statement is not false. sent", request.Send().Result.ErrorInfo!.Message);
    }

    [Fact]
    public void ADisposedClientCreatesNoRequest()
    {
        Client.Dispose();
        // Callers get null rather than an exception.
        Assert.Null(Client.CreateRequest(TestUrl, parameters: null));
    }

    /// <summary>
    /// Reads the result without running a frame, so the error must be known when Send returns. Only
    /// the start of the message is compared, because the text of an exception can follow it.
    /// </summary>
    private void AssertUnknownError(string url, string expectedMessageStart)
    {
        using var request = CreateGetRequest(url);
        var result = request.Send().Result;
        Assert.Equal(WebError.UnknownError, result.ErrorValue.ErrorType);
        Assert.True(result.IsRetryable);
        Assert.StartsWith(expectedMessageStart, result.ErrorInfo!.Message, StringComparison.Ordinal);
    }

    [Fact]
    public void AnExceptionInASubscriberDoesNotLoseTheResponse()
    {
        // The exception must end up in the log, exactly once, and the caller must still get the
        // response.
        Client.OnSuccess += (_, _) => throw new InvalidOperationException("boom");
        using var request = CreateGetRequest();
        var task = request.Send();
        Respond(200, "eggs");
        Assert.Equal("eggs", task.Result.Response!.Text);
        Assert.Contains("boom", Assert.Single(LoggedMessages), StringComparison.Ordinal);
    }

    [Fact]
    public void ARequestFailsIfNoCoroutineCanBeStarted()
    {
        const int MaxCoroutineCount = 256;
        for (var i = 0; i < MaxCoroutineCount; i++)
        {
            // Takes up every coroutine slot, so that the request cannot start its own.
            NexoTaskUtil.RunNexoCoroutine(RunForever());
        }

        using var request = CreateGetRequest();
        // The failure must come back as a result; a task left open would block here.
        Assert.Equal(WebError.UnknownError, request.Send().Result.ErrorValue.ErrorType);

        static IEnumerator RunForever()
        {
            // Never ends, so its slot is not freed during the test.
            while (true)
            {
                yield return null;
            }
        }
    }

    [Fact]
    public void AHeldRequestWaitsForAFakeResponse()
    {
        // Set before sending. The real response then arrives without completing the task, which
        // stays open until a fake outcome is supplied.
        Client.HoldCompletion = true;
        using var request = (NexoWebRequest)CreateGetRequest();
        var task = request.Send();
        Respond(200, "real response");
        Assert.False(task.IsCompleted);

        request.WrappedRequest!.FakeResponse(error: null, responseHeaders: null, "fake response");
        // The fake text replaces the real one, and no frame is needed after the call.
        Assert.Equal("fake response", task.Result.Response!.Text);
    }

    [Fact]
    public void AHeldRequestCanTimeOut()
    {
        Client.HoldCompletion = true;
        using var request = (NexoWebRequest)CreateGetRequest();
        var task = request.Send();
        request.WrappedRequest!.FakeTimeout();
        Host.RunFrames();
        Assert.Equal(WebError.Timeout, task.Result.ErrorValue.ErrorType);
    }

    [Fact]
    public void FieldsAreSentAsAForm()
    {
        using var request = Client.CreateRequest(TestUrl, new() { ["a b"] = "1&2", ["pin"] = "ü" })!;
        // Without the escaping, "1&2" would split into two fields. A space becomes "+", and "ü"
        // becomes its two UTF-8 bytes, C3 and BC.
        Assert.Equal("a+b=1%262&pin=%C3%BC", request.Text);
        Assert.Equal("application/x-www-form-urlencoded", request.Headers["Content-Type"]);
        // The parameters keep the values as given, before escaping.
        Assert.Equal("1&2", request.Parameters!["a b"]);
        // Only the text for logs hides the pin; the body checked above still contains it.
        Assert.StartsWith($"Post {TestUrl}  Payload: a+b=1%262&pin=[Redacted]\n", request.ToString(), StringComparison.Ordinal);
    }

    [Fact]
    public void SecretsAreRemovedFromLoggedRequests()
    {
        // Puts a secret in each place that is logged: the query, the JSON body and, below, a
        // header. The harmless "a" in the body and the headers must stay readable.
        using var request = Client.CreateRequest(WebMethod.Put, $"{TestUrl}?session_id=5", Encoding.UTF8.GetBytes("""{"pin":1,"a":2}"""))!;
        request.Headers["Authorization"] = "token abc";
        request.Headers["a"] = "b";
        Assert.Equal(
            $$"""Put {{TestUrl}}?session_id=[Redacted]  Payload: {"pin":"[Redacted]","a":2}""" + "\n"
                + "request.header: Authorization = [Redacted]\nrequest.header: a = b\n",
            request.ToString());
    }

    [Fact]
    public void OnlyTheSizeOfACompressedBodyIsLogged()
    {
        using var request = Client.CreateRequest(WebMethod.Put, TestUrl, new byte[15])!;
        request.Headers["Content-Encoding"] = "gzip";
        // The bytes are all zero and not real gzip data, so the choice to log only the size rests
        // on the header, not on the content.
        Assert.Contains("  Encoded Payload: 15 bytes\n", request.ToString(), StringComparison.Ordinal);
    }
}
