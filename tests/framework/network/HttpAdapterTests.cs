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
    private const string Address = "https://farm.example/eggs";

    [Theory]
    [InlineData(false, Address, 200, HttpError.None, "grün", null)]
    [InlineData(false, Address, 404, HttpError.Network, "grün", "404")]
    [InlineData(false, "no address", 200, HttpError.Client, "", "cannot be sent")]
    [InlineData(false, Address, 0, HttpError.Timeout, "", "Request timeout")]
    [InlineData(true, Address, 200, HttpError.None, "grün", null)]
    [InlineData(true, Address, 404, HttpError.Client, "grün", "404")]
    [InlineData(true, "no address", 200, HttpError.Client, "", "cannot be sent")]
    [InlineData(true, Address, 0, HttpError.Timeout, "Timeout", "Timeout")]
    public void AnswersExactlyOnceInALaterFrame(bool isLegacy, string address, int status, HttpError error, string body, string? message)
    {
        Answer = (status, "grün");
        var answers = new List<ResponseData>();
        CreateAdapter(isLegacy).Get(address, answers.Add, timeoutOverride: 2.5f);
        Assert.Empty(answers);

        if (status == 0)
        {
            Host.Run(2.4);
            Assert.Empty(answers);
            Host.Run(0.7);
        }

        Await(() => answers.Count > 0);
        Host.RunFrames(3);
        var answer = Assert.Single(answers);
        Assert.Equal((error, body), (answer.ErrorType, answer.Body));
        Assert.Contains(message ?? "", answer.ErrorMessage ?? "", StringComparison.Ordinal);
        Assert.Equal(isLegacy || message is "cannot be sent" or "Request timeout" ? 0 : status, answer.StatusCode);
    }

    [Fact]
    public void SendsWhatItIsGivenAndReturnsWhatWasAskedFor()
    {
        var adapter = CreateAdapter(false);
        var headers = new Dictionary<string, string> { ["a"] = "1", ["Content-Type"] = "text/plain", ["b"] = "2" };
        adapter.Post(Address, "grün", null, headers: headers);
        Await(() => Asked.Count == 1);
        adapter.Post(Address, "", null);
        Await(() => Asked.Count == 2);
        CreateAdapter(true).Put(Address, [65], null);
        Await(() => Asked.Count == 3);
        Assert.Equal([$"POST {Address}|a=1 b=2 Content-Type=text/plain|grün", $"POST {Address}||", $"PUT {Address}||A"], Asked);

        Answer = (200, "egg");
        ResponseData? bytes = null, whole = null;
        adapter.Get(Address, answer => bytes = answer, onlyBytes: true);
        adapter.Get(Address, answer => whole = answer, includeHttpHeadersInCallback: true);
        Await(() => bytes != null && whole != null);
        Assert.Equal(("", "egg", null), (bytes!.Body, Encoding.UTF8.GetString(bytes.RawBody!), bytes.Headers));
        Assert.Equal(("egg", "farm"), (whole!.Body, whole.Headers!["from"]));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void SendsNothingAtTheEndOfTheSunset(bool isLegacy)
    {
        SunsetActivation.State = SunsetState.Phase2;
        ResponseData? answer = null;
        CreateAdapter(isLegacy).Put(Address, "egg", given => answer = given);
        Assert.Null(answer);

        Host.RunFrames();
        Assert.Equal((HttpError.Client, "Sunset", 0), (answer!.ErrorType, answer.ErrorMessage, answer.StatusCode));
        Assert.Empty(Asked);
    }

    [Fact]
    public async Task ThePlatformsClientGivesTheWholeAnswerOrOneError()
    {
        IHttpAdapterAsync adapter = new AsyncHttpAdapter(30, manualCertificateValidation: true);
        adapter.SetDefaultRequestHeaders(new Dictionary<string, string> { ["app"] = "1" });
        var headers = new Dictionary<string, string> { ["Authorization"] = "Bearer x", ["Content-Language"] = "de" };
        Answer = (404, "none");
        using var answer = await adapter.Post(Address, [65], headers);
        Assert.Equal((404, "none"), ((int)answer.StatusCode, await answer.Content.ReadAsStringAsync(TestContext.Current.CancellationToken)));
        Assert.True(answer.RequestMessage!.Options.TryGetValue(WebGateway.ChecksRevocation, out var checksRevocation) && checksRevocation);
        using var other = await adapter.Put(Address, "ä", "text/plain");
        Assert.Equal([$"POST {Address}|Authorization=Bearer x app=1 Content-Language=de|A", $"PUT {Address}|app=1 Content-Type=text/plain; charset=utf-8|ä"], Asked);

        headers["Authorization"] = "x\r\nHost: elsewhere.example";
        foreach (var failing in new Func<Task>[]
        {
            () => adapter.Get("no address"),
            () => adapter.Post(Address, [], headers),
            () =>
            {
                Answer = (200, new string(' ', WebGateway.MaxResponseSize + 1));
                return adapter.Get(Address);
            },
            () =>
            {
                SunsetActivation.State = SunsetState.Phase2;
                return adapter.Get(Address);
            },
        })
        {
            Assert.Equal(60400012, (await Assert.ThrowsAsync<VXException>(failing)).ErrorCode);
        }

        Assert.Equal(3, Asked.Count);
    }

    [Theory]
    [InlineData(500, 3_600_000, 4, new[] { 500, 2000, 8000, 32_000, 128_000, 512_000, 2_048_000, 3_600_000, 3_600_000 })]
    [InlineData(1000, 300_000, 2, new[] { 1000, 2000, 4000, 8000, 16_000, 32_000, 64_000, 128_000, 256_000, 300_000, 300_000 })]
    [InlineData(int.MaxValue, int.MaxValue, 3, new[] { int.MaxValue, int.MaxValue, int.MaxValue })]
    public void WaitsLongerEachTime(int first, int longest, float factor, int[] waits)
    {
        var backOff = new ExponentialBackOff(first, longest, factor);
        Assert.Equal(waits, waits.Select(_ => backOff.Next()));
    }

    [Theory]
    [InlineData(NetworkKind.LocalNetwork, 0, true)]
    [InlineData(NetworkKind.None, 10.1, false)]
    public void TellsOnceWhetherThereIsAConnection(NetworkKind network, double seconds, bool isConnected)
    {
        Reachability.SimulatedConnection = network;
        var reports = new List<bool>();
        NetUtils.CheckConnection(new CoroutineController(), reports.Add);
        Host.Run(Math.Max(0, seconds - 0.2));
        Assert.Equal(isConnected, NetUtils.Initialized);

        Host.Run(0.4);
        Assert.Equal([isConnected], reports);
        Assert.Equal((true, isConnected), (NetUtils.Initialized, NetUtils.Connected));
        Assert.Equal(Clock.UtcNow, DateTime.UnixEpoch.AddSeconds(NetUtils.LastCheckTimestamp), TimeSpan.FromSeconds(2));
    }

    private static AbstractHttpAdapter CreateAdapter(bool isLegacy) =>
        isLegacy ? new WWWHttpAdapter(new CoroutineController(), 5) : new NexoWebRequestHttpAdapter(new CoroutineController(), 5);
}
