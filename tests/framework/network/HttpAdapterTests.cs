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

public sealed class HttpAdapterTests : NetworkTest
{
    private const int HttpAdapterException = 60400012;
    private const string EggsUrl = "https://farm.example/eggs";

    [Theory]
    [InlineData(false, EggsUrl, 200, HttpError.None, "grün", null)]
    [InlineData(false, EggsUrl, 404, HttpError.Network, "grün", "404")]
    [InlineData(false, "no address", 200, HttpError.Client, "", "cannot be sent")]
    [InlineData(false, EggsUrl, 0, HttpError.Timeout, "", "Request timeout")]
    [InlineData(true, EggsUrl, 200, HttpError.None, "grün", null)]
    [InlineData(true, EggsUrl, 404, HttpError.Client, "grün", "404")]
    [InlineData(true, "no address", 200, HttpError.Client, "", "cannot be sent")]
    [InlineData(true, EggsUrl, 0, HttpError.Timeout, "Timeout", "Timeout")]
    public void EachRequestGetsOneResponseInALaterFrame(
        bool isLegacy, string address, int status, HttpError error, string body, string? message)
    {
        ServerResponse = (status, "grün");
        var responses = new List<ResponseData>();
        CreateAdapter(isLegacy).Get(address, responses.Add, timeoutOverride: 2.5f);
        Assert.Empty(responses);

        if (status == 0)
        {
            Host.Run(2.4);
            Assert.Empty(responses);
            Host.Run(0.7);
        }

        WaitFor(() => responses.Count > 0);
        Host.RunFrames(3);
        var response = Assert.Single(responses);
        Assert.Equal(error, response.ErrorType);
        Assert.Equal(body, response.Body);
        Assert.Contains(message ?? "", response.ErrorMessage ?? "", StringComparison.Ordinal);
        Assert.Equal(isLegacy || message is "cannot be sent" or "Request timeout" ? 0 : status, response.StatusCode);
    }

    [Fact]
    public void RequestsAndResponsesAreTransferredCompletely()
    {
        var adapter = CreateAdapter(isLegacy: false);
        var headers = new Dictionary<string, string> { ["a"] = "1", ["Content-Type"] = "text/plain", ["b"] = "2" };
        adapter.Post(EggsUrl, "grün", null, headers: headers);
        WaitFor(() => ReceivedRequests.Count == 1);
        adapter.Post(EggsUrl, "", null);
        WaitFor(() => ReceivedRequests.Count == 2);
        CreateAdapter(isLegacy: true).Put(EggsUrl, [65], null);
        WaitFor(() => ReceivedRequests.Count == 3);
        Assert.Equal([$"POST {EggsUrl}|a=1 b=2 Content-Type=text/plain|grün", $"POST {EggsUrl}||", $"PUT {EggsUrl}||A"], ReceivedRequests);

        ServerResponse = (200, "egg");
        ResponseData? bytesOnly = null, fullResponse = null;
        adapter.Get(EggsUrl, response => bytesOnly = response, onlyBytes: true);
        adapter.Get(EggsUrl, response => fullResponse = response, includeHttpHeadersInCallback: true);
        WaitFor(() => bytesOnly != null && fullResponse != null);
        Assert.Equal("", bytesOnly!.Body);
        Assert.Equal("egg", Encoding.UTF8.GetString(bytesOnly.RawBody!));
        Assert.Null(bytesOnly.Headers);
        Assert.Equal("egg", fullResponse!.Body);
        Assert.Equal("farm", fullResponse.Headers!["from"]);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void NothingIsSentAfterTheSunset(bool isLegacy)
    {
        SunsetActivation.State = SunsetState.Phase2;
        ResponseData? response = null;
        CreateAdapter(isLegacy).Put(EggsUrl, "egg", received => response = received);
        Assert.Null(response);

        Host.RunFrames();
        Assert.Equal(HttpError.Client, response!.ErrorType);
        Assert.Equal("Sunset", response.ErrorMessage);
        Assert.Equal(0, response.StatusCode);
        Assert.Empty(ReceivedRequests);
    }

    [Fact]
    public async Task TheAsyncAdapterReturnsAResponseOrThrows()
    {
        IHttpAdapterAsync adapter = new AsyncHttpAdapter(30, manualCertificateValidation: true);
        adapter.SetDefaultRequestHeaders(new Dictionary<string, string> { ["app"] = "1" });
        var headers = new Dictionary<string, string> { ["Authorization"] = "Bearer x", ["Content-Language"] = "de" };
        ServerResponse = (404, "none");
        using var response = await adapter.Post(EggsUrl, [65], headers);
        Assert.Equal(404, (int)response.StatusCode);
        Assert.Equal("none", await response.Content.ReadAsStringAsync(TestContext.Current.CancellationToken));
        Assert.True(
            response.RequestMessage!.Options.TryGetValue(WebGateway.ChecksRevocation, out var checksRevocation) && checksRevocation);
        using var secondResponse = await adapter.Put(EggsUrl, "ä", "text/plain");
        Assert.Equal(
            [
                $"POST {EggsUrl}|Authorization=Bearer x app=1 Content-Language=de|A",
                $"PUT {EggsUrl}|app=1 Content-Type=text/plain; charset=utf-8|ä",
            ],
            ReceivedRequests);

        headers["Authorization"] = "x\r\nHost: elsewhere.example";
        foreach (var failingRequest in new Func<Task>[]
        {
            () => adapter.Get("no address"),
            () => adapter.Post(EggsUrl, [], headers),
            () =>
            {
                ServerResponse = (200, new string(' ', WebGateway.MaxResponseSize + 1));
                return adapter.Get(EggsUrl);
            },
            () =>
            {
                SunsetActivation.State = SunsetState.Phase2;
                return adapter.Get(EggsUrl);
            },
        })
        {
            Assert.Equal(HttpAdapterException, (await Assert.ThrowsAsync<VXException>(failingRequest)).ErrorCode);
        }

        Assert.Equal(3, ReceivedRequests.Count);
    }

    [Theory]
    [InlineData(500, 3_600_000, 4, new[] { 500, 2000, 8000, 32_000, 128_000, 512_000, 2_048_000, 3_600_000, 3_600_000 })]
    [InlineData(1000, 300_000, 2, new[] { 1000, 2000, 4000, 8000, 16_000, 32_000, 64_000, 128_000, 256_000, 300_000, 300_000 })]
    [InlineData(int.MaxValue, int.MaxValue, 3, new[] { int.MaxValue, int.MaxValue, int.MaxValue })]
    public void TheDelayGrowsWithEachAttempt(int first, int longest, float factor, int[] expectedDelays)
    {
        var backOff = new ExponentialBackOff(first, longest, factor);
        Assert.Equal(expectedDelays, expectedDelays.Select(_ => backOff.Next()));
    }

    [Theory]
    [InlineData(NetworkKind.LocalNetwork, 0, true)]
    [InlineData(NetworkKind.None, 10.1, false)]
    public void TheConnectionIsReportedOnce(NetworkKind network, double seconds, bool isConnected)
    {
        Reachability.SimulatedConnection = network;
        var reports = new List<bool>();
        NetUtils.CheckConnection(new CoroutineController(), reports.Add);
        Host.Run(Math.Max(0, seconds - 0.2));
        Assert.Equal(isConnected, NetUtils.Initialized);

        Host.Run(0.4);
        Assert.Equal([isConnected], reports);
        Assert.True(NetUtils.Initialized);
        Assert.Equal(isConnected, NetUtils.Connected);
        Assert.Equal(Clock.UtcNow, DateTime.UnixEpoch.AddSeconds(NetUtils.LastCheckTimestamp), TimeSpan.FromSeconds(2));
    }

    private static AbstractHttpAdapter CreateAdapter(bool isLegacy) =>
        isLegacy ? new WWWHttpAdapter(new CoroutineController(), 5) : new NexoWebRequestHttpAdapter(new CoroutineController(), 5);
}
