/*
 * Checks the ID service and the location requests of the publisher's API against a simulated
 * backend. The ID tests follow an ID from the response through validation into storage and, after
 * a restart, back out without another request. The location tests control time through the host's
 * clock and count requests to prove that a response is reused. TakeRequestedPaths also empties the
 * list of requests, so each check sees only what happened since the previous one.
 */
using Framework.Tests.Analytics;
using Backend;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.User;
using Xunit;

namespace Framework.Tests.Bridge;

/// <summary>Tests how the game receives the publisher's ID for the player (QID).</summary>
public sealed class PlayerIdTests : BackendTest
{
    /// <summary>
    /// The service is looked up at each access, so no test holds on to an instance from before
    /// RestartGame.
    /// </summary>
    private static IQidService QidService => ServiceUtils.LoadDependency<IQidService, QidService>();

    [Fact]
    public void TheIdIsFetchedOnceAndStored()
    {
        var analytics = new RecordingAnalytics();
        // The recorder is registered before the first access to QidService, so that it is in place
        // when the ID is linked.
        ServiceUtils.LoadDependency<IAnalyticsService, RecordingAnalytics>(analytics);
        var receivedIds = new List<string>();
        // Three callers ask for the ID before the test waits for any response. The first one
        // throws, yet the second must receive the ID and only one request may be sent.
        QidService.Get(_ => throw new InvalidOperationException("An exception in one callback must not stop the others."), null);
        QidService.Get(receivedIds.Add, null);
        var qid = WaitFor(QidService.GetAsync());
        Assert.Equal([qid!], receivedIds);
        Assert.Equal([$"link_id type=quenza_qid linked_id={qid}"], analytics.Events);
        Assert.Equal(["/qids/map"], TakeRequestedPaths());

        // The memory of the running game is gone after this, so the ID can only come from storage.
        // The empty list of requests confirms that.
        RestartGame();
        Assert.Equal(qid, QidService.GetPersistedQid());
        Assert.Equal(qid, WaitFor(QidService.GetAsync()));
        Assert.Empty(TakeRequestedPaths());
    }

    /// <summary>The response maps the IDs of the player in different networks. The publisher is network 18.</summary>
    [Theory]
    [InlineData("""{"USER":{"50":"a","18":"123"}}""", "123", null)]
    [InlineData("""{"USER":{"50":7,"18":"123"}}""", "123", "NetworkId (string) -> ID (string)")]
    [InlineData("""{"USER":{"18":"../7"}}""", null, "The Qid in the response is not a number.")]
    [InlineData("""{"USER":{"50":"a"}}""", null, "Network Id value cannot be found in response: 18")]
    [InlineData("""{"USER":null}""", null, "No Qid found in response.")]
    [InlineData("""{"somebody":{"18":"123"}}""", null, "Invalid response.")]
    [InlineData("{}", null, "Json data is empty.")]
    [InlineData("[]", null, "Json deserialization failed with an exception.")]
    public void OnlyAValidIdIsAccepted(string responseTemplate, string? expectedQid, string? expectedLogMessage)
    {
        // The placeholder becomes the real user ID, so a response for "somebody" has no entry for
        // this player and is invalid. In the row with "50":7, the wrong type is logged, but the
        // valid ID "123" of network 18 is still accepted.
        var response = responseTemplate.Replace("USER", GetService<IUserService>().GetUserId(), StringComparison.Ordinal);
        // The status 200 makes this fault look like a successful response, so the body reaches the
        // parser instead of the error handling.
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Status = 200, Body = response });
        Assert.Equal(expectedQid, WaitFor(QidService.GetAsync()));
        // A rejected ID must not be stored either, otherwise it would be used after the next
        // start.
        Assert.Equal(expectedQid, GetService<IPersistencyService>().GetString("quenza_qid", null));
        Assert.True(expectedLogMessage == null || Console.Contains(expectedLogMessage));
    }

    /// <summary>A normal request times out after 3 seconds. An insistent request has 20 seconds.</summary>
    [Fact]
    public void LocationRequestsEndAfterTheirTimeout()
    {
        var api = ServiceUtils.LoadDependency<IQApiService, QApiService>();
        // The backend never answers, so a request can end only through its timeout.
        DelayRequest = static _ => Task.Delay(Timeout.Infinite);
        var normalRequest = api.GetLocationAsync();
        var insistentRequest = api.GetLocationInsistentAsync();

        // Four seconds exceed the limit of 3 but not that of 20. The 17 seconds added below make
        // 21, which exceeds both.
        Host.Now += TimeSpan.FromSeconds(4);
        // Waiting for completion rather than for the task itself keeps the exception inside the
        // task, where the next line unwraps it from its AggregateException.
        WaitFor(() => normalRequest.IsCompleted);
        var exception = Assert.IsType<URApiException>(normalRequest.Exception!.InnerException);
        Assert.Equal(HttpError.Timeout, exception.ApiError!.Value.ErrorType);
        Assert.False(insistentRequest.IsCompleted);

        Host.Now += TimeSpan.FromSeconds(17);
        WaitFor(() => insistentRequest.IsCompleted);
    }

    [Fact]
    public void BothKindsOfLocationRequestsShareOneResponse()
    {
        var api = ServiceUtils.LoadDependency<IQApiService, QApiService>();
        Backend.Records<object>("location").Set("here", new { countryCode = "DE", isEU = true });
        Assert.Equal("DE", WaitFor(api.GetLocationAsync()).CountryCode);
        // The second request uses the other method, but a single request in total shows that it
        // receives the response of the first.
        Assert.True(WaitFor(api.GetLocationInsistentAsync()).IsEu);
        Assert.Single(TakeRequestedPaths());
    }

    private sealed class RecordingAnalytics : FakeAnalytics
    {
        public List<string> Events { get; } = [];

        /// <summary>
        /// Each event becomes one line of text, such as "link_id type=quenza_qid linked_id=123", so
        /// that tests can compare whole events. The payload must not be null here.
        /// </summary>
        public override void TrackEvent(string name, IDictionary<string, string?>? payload = null) =>
            Events.Add($"{name} {string.Join(' ', payload!.Select(static item => $"{item.Key}={item.Value}"))}");
    }
}
