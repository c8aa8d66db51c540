/*
 * Checks the HTTP adapters against a simulated server: two that report through callbacks while
 * frames run, and one that returns tasks. The base class provides the host, the server's response
 * and the log of received requests. The callback tests send a request, confirm that nothing is
 * reported immediately, then run the host and examine the response. Further tests cover the
 * growing delay between attempts and the check of the network connection.
 */
using System.Text;
using Nexo;
using Vrelworks.Framework.Core.Coroutine;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Network;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.Http.Async;
using Vrelworks.Framework.Services.Compliance;
using Xunit;

namespace Framework.Tests.Network;

/// <summary>Tests how the adapters send requests, and which responses and errors they return.</summary>
public sealed class HttpAdapterTests : NetworkTest
{
    /// <summary>
    /// Every failure of the async adapter tested here must have this code, whether it is caused by
    /// the address, a header, the size of the response or the sunset.
    /// </summary>
    private const int HttpAdapterException = 60400012;
    private const string EggsUrl = "https://farm.example/eggs";
    private const string InvalidUrl = "no address";

    /// <summary>
    /// Server status 0 means that the server does not respond until the timeout of 2.5 seconds. The legacy adapter never reports the status,
    /// so its responses have status 0.
    /// </summary>
    [Theory]
    [InlineData(false, 200, HttpError.None, "grün", 200, null)]
    [InlineData(false, 404, HttpError.Network, "grün", 404, "404")]
    [InlineData(false, 0, HttpError.Timeout, "", 0, "Request timeout")]
    [InlineData(true, 200, HttpError.None, "grün", 0, null)]
    [InlineData(true, 404, HttpError.Client, "grün", 0, "404")]
    [InlineData(true, 0, HttpError.Timeout, "Timeout", 0, "Timeout")]
    public void EachRequestGetsOneResponseInALaterFrame(
        bool isLegacyAdapter, int serverStatus, HttpError expectedError, string expectedBody, int expectedStatus, string? expectedMessage)
    {
        // The umlaut takes two bytes in UTF-8, so a wrong decoding of the body would be noticed.
        ServerResponse = (serverStatus, "grün");
        var responses = new List<ResponseData>();
        // The override is shorter than the five seconds that CreateAdapter sets, so the timeout
        // cases also prove that it takes precedence.
        CreateAdapter(isLegacyAdapter).Get(EggsUrl, responses.Add, timeoutOverride: 2.5f);
        Assert.Empty(responses);
        if (serverStatus == 0)
        {
            // After 2.4 seconds the timeout of 2.5 seconds has not passed yet. The next 0.7
            // seconds lead to 3.1 seconds, which is after the override but well before the
            // adapter's own timeout.
            Host.Run(2.4);
            Assert.Empty(responses);
            Host.Run(0.7);
        }

        WaitFor(() => responses.Count > 0);
        // Gives a wrongly repeated callback time to arrive, which the check for a single response
        // would then detect.
        Host.RunFrames(3);
        var response = Assert.Single(responses);
        Assert.Equal(expectedError, response.ErrorType);
        Assert.Equal(expectedBody, response.Body);
        Assert.Contains(expectedMessage ?? "", response.ErrorMessage ?? "", StringComparison.Ordinal);
        Assert.Equal(expectedStatus, response.StatusCode);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ARequestWithAnInvalidUrlIsAClientError(bool isLegacyAdapter)
    {
        ResponseData? response = null;
        // The invalid address must neither throw here nor call back at once. Callers can therefore
        // rely on one path for errors: a response in a later frame.
        CreateAdapter(isLegacyAdapter).Get(InvalidUrl, receivedResponse => response = receivedResponse);
        Assert.Null(response);
        WaitFor(() => response != null);
        Assert.Equal(HttpError.Client, response!.ErrorType);
        Assert.Equal("", response.Body);
        Assert.Equal(0, response.StatusCode);
        Assert.Contains("cannot be sent", response.ErrorMessage, StringComparison.Ordinal);
    }

    [Fact]
    public void HeadersAndBodiesAreSentCompletely()
    {
        // The content type is listed between the others, but the log shows it last. The check also
        // proves that no charset is added to the caller's value.
        var headers = new Dictionary<string, string> { ["a"] = "1", ["Content-Type"] = "text/plain", ["b"] = "2" };
        // No callback is passed, so the test watches the server's log instead. It waits for each
        // request before sending the next one, which keeps the log in a fixed order.
        CreateAdapter(isLegacy: false).Post(EggsUrl, "grün", null, headers: headers);
        WaitFor(() => ReceivedRequests.Count == 1);
        // An empty body must still lead to a request.
        CreateAdapter(isLegacy: false).Post(EggsUrl, "", null);
        WaitFor(() => ReceivedRequests.Count == 2);
        CreateAdapter(isLegacy: true).Put(EggsUrl, "A"u8.ToArray(), null);
        WaitFor(() => ReceivedRequests.Count == 3);
        Assert.Equal([$"POST {EggsUrl}|a=1 b=2 Content-Type=text/plain|grün", $"POST {EggsUrl}||", $"PUT {EggsUrl}||A"], ReceivedRequests);
    }

    [Fact]
    public void CallersChooseWhichPartsOfAResponseTheyReceive()
    {
        ServerResponse = (200, "egg");
        var adapter = CreateAdapter(isLegacy: false);
        ResponseData? responseWithBytes = null;
        // With this option the text stays empty and only the raw bytes are filled. The headers are
        // null because they were not requested either.
        adapter.Get(EggsUrl, response => responseWithBytes = response, onlyBytes: true);
        WaitFor(() => responseWithBytes != null);
        Assert.Equal("", responseWithBytes!.Body);
        Assert.Equal("egg", Encoding.UTF8.GetString(responseWithBytes.RawBody!));
        Assert.Null(responseWithBytes.Headers);

        ResponseData? responseWithHeaders = null;
        adapter.Get(EggsUrl, response => responseWithHeaders = response, includeHttpHeadersInCallback: true);
        WaitFor(() => responseWithHeaders != null);
        Assert.Equal("egg", responseWithHeaders!.Body);

        // The server sends this header with each response.
        Assert.Equal("farm", responseWithHeaders.Headers!["from"]);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void NothingIsSentAfterTheSunset(bool isLegacyAdapter)
    {
        // Must be set before the request, because the adapter is expected to refuse it without
        // contacting the server.
        SunsetActivation.State = SunsetState.Phase2;
        ResponseData? response = null;
        CreateAdapter(isLegacyAdapter).Put(EggsUrl, "egg", receivedResponse => response = receivedResponse);
        Assert.Null(response);

        // Even a refusal is delivered by callback in a later frame, like any other response.
        Host.RunFrames();
        Assert.Equal(HttpError.Client, response!.ErrorType);
        Assert.Equal("Sunset", response.ErrorMessage);
        Assert.Equal(0, response.StatusCode);
        Assert.Empty(ReceivedRequests);
    }

    [Fact]
    public async Task TheAsyncAdapterSendsItsHeadersAndReturnsTheResponse()
    {
        var adapter = CreateAsyncAdapter();
        // These headers belong to the adapter, so they appear in both requests below, while the
        // headers passed to Post appear only in the first.
        adapter.SetDefaultRequestHeaders(new Dictionary<string, string> { ["app"] = "1" });
        var headers = new Dictionary<string, string> { ["Authorization"] = "Bearer x", ["Content-Language"] = "de" };
        ServerResponse = (404, "none");
        // A response with status 404 is returned normally. The async adapter throws only if it
        // gets no usable response, so callers must check the status themselves.
        using var postResponse = await adapter.Post(EggsUrl, "A"u8.ToArray(), headers);
        Assert.Equal(404, (int)postResponse.StatusCode);
        Assert.Equal("none", await postResponse.Content.ReadAsStringAsync(TestContext.Current.CancellationToken));

        // Here the text/plain argument is a media type, and the adapter adds the charset to it.
        // The callback adapter sends a given Content-Type header unchanged.
        using var putResponse = await adapter.Put(EggsUrl, "ä", "text/plain");
        Assert.Equal(
            [
                $"POST {EggsUrl}|Authorization=Bearer x app=1 Content-Language=de|A",
                $"PUT {EggsUrl}|app=1 Content-Type=text/plain; charset=utf-8|ä",
            ],
            ReceivedRequests);
    }

    [Fact]
    public async Task TheAsyncAdapterCanCheckWhetherCertificatesAreRevoked()
    {
        // CreateAsyncAdapter turns on the manual validation of certificates, and the request must
        // carry this as an option. The response refers to its request, so the option can be read
        // from there.
        using var response = await CreateAsyncAdapter().Get(EggsUrl);
        Assert.True(response.RequestMessage!.Options.TryGetValue(SharedHttp.ChecksRevocation, out var checksRevocation));
        Assert.True(checksRevocation);
    }

    [Fact]
    public async Task TheAsyncAdapterThrowsIfARequestFails()
    {
        var adapter = CreateAsyncAdapter();
        // This address is refused before anything is sent, so it leaves no entry in the server's
        // log.
        await AssertFails(() => adapter.Get(InvalidUrl));

        // The line break would add another header.
        var invalidHeaders = new Dictionary<string, string> { ["Authorization"] = "x\r\nHost: elsewhere.example" };
        await AssertFails(() => adapter.Post(EggsUrl, [], invalidHeaders));

        // A space is one byte in UTF-8, so this body exceeds the limit by exactly one byte.
        ServerResponse = (200, new string(' ', SharedHttp.MaxResponseSize + 1));
        await AssertFails(() => adapter.Get(EggsUrl));

        // Only this request has reached the server.
        Assert.Single(ReceivedRequests);

        SunsetActivation.State = SunsetState.Phase2;
        // The address is valid, so only the sunset can cause this failure. The number of received
        // requests must stay at one.
        await AssertFails(() => adapter.Get(EggsUrl));
        Assert.Single(ReceivedRequests);

        static async Task AssertFails(Func<Task> sendRequest)
        {
            // ThrowsAsync accepts only this exact type, so an exception of the HTTP library that
            // is passed on unchanged fails the test.
            var exception = await Assert.ThrowsAsync<VXException>(sendRequest);
            Assert.Equal(HttpAdapterException, exception.ErrorCode);
        }
    }

    [Theory]
    [InlineData(500, 3_600_000, 4, new[] { 500, 2000, 8000, 32_000, 128_000, 512_000, 2_048_000, 3_600_000, 3_600_000 })]
    [InlineData(1000, 300_000, 2, new[] { 1000, 2000, 4000, 8000, 16_000, 32_000, 64_000, 128_000, 256_000, 300_000, 300_000 })]
    [InlineData(int.MaxValue, int.MaxValue, 3, new[] { int.MaxValue, int.MaxValue, int.MaxValue })]
    public void TheDelayGrowsWithEachAttempt(int firstDelay, int longestDelay, float factor, int[] expectedDelays)
    {
        // The first delay is returned unchanged, and each further one is multiplied by the factor
        // and limited. In the first case 512,000 grows to 2,048,000, and the next product of
        // 8,192,000 is cut to 3,600,000. The case with int.MaxValue checks that the product does
        // not overflow into a negative delay.
        var backOff = new ExponentialBackOff(firstDelay, longestDelay, factor);
        // The expected values only determine how often Next is called. The back-off keeps its
        // state between the calls, so their order matters.
        Assert.Equal(expectedDelays, expectedDelays.Select(_ => backOff.Next()));
    }

    /// <summary>Without a connection, the result is reported after ten seconds.</summary>
    [Theory]
    [InlineData(NetworkKind.LocalNetwork, 0, true)]
    [InlineData(NetworkKind.None, 10, false)]
    public void TheConnectionIsReportedOnce(NetworkKind network, double secondsUntilReport, bool isConnected)
    {
        // The simulated network must be set before the check starts.
        Reachability.SimulatedConnection = network;
        var reportedStates = new List<bool>();
        NetUtils.CheckConnection(new CoroutineController(), reportedStates.Add);
        // Stops just before the report is due: after 9.9 seconds without a connection. With a
        // connection the difference would be negative, so it is raised to 0.
        Host.Run(Math.Max(0, secondsUntilReport - 0.1));

        // With a connection, the result is known at once.
        Assert.Equal(isConnected, NetUtils.Initialized);

        // Without a connection this leads to 10.3 seconds, just after the report. The list must
        // then hold exactly one result, so a repeated report would fail the test.
        Host.Run(0.4);
        Assert.Equal([isConnected], reportedStates);
        Assert.True(NetUtils.Initialized);
        Assert.Equal(isConnected, NetUtils.Connected);
        // The timestamp counts seconds since the Unix epoch. The tolerance allows for rounding and
        // for the time that has passed since the check.
        Assert.Equal(Clock.UtcNow, DateTime.UnixEpoch.AddSeconds(NetUtils.LastCheckTimestamp), TimeSpan.FromSeconds(2));
    }

    private static IHttpAdapterAsync CreateAsyncAdapter() => new AsyncHttpAdapter(timeoutSeconds: 30, manualCertificateValidation: true);

    /// <summary>
    /// Both adapters share the abstract base class, so the tests can run the same steps with either
    /// of them. Each one gets its own coroutine controller.
    /// </summary>
    private static AbstractHttpAdapter CreateAdapter(bool isLegacy) => isLegacy
        ? new WWWHttpAdapter(new CoroutineController(), timeoutSeconds: 5)
        : new NexoWebRequestHttpAdapter(new CoroutineController(), timeoutSeconds: 5);
}
