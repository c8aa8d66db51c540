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

public sealed class PlayerIdTests : BackendTest
{
    private static IQidService Qids => ServiceUtils.LoadDependency<IQidService, QidService>();

    [Fact]
    public void TheIdIsFetchedOnceAndStored()
    {
        var analytics = new RecordingAnalytics();
        ServiceUtils.LoadDependency<IAnalyticsService, RecordingAnalytics>(analytics);
        var receivedIds = new List<string>();
        Qids.Get(_ => throw new InvalidOperationException("The barn door is stuck."), null);
        Qids.Get(receivedIds.Add, null);
        var qid = WaitFor(Qids.GetAsync());
        Assert.Equal([qid!], receivedIds);
        Assert.Equal([$"link_id type=quenza_qid linked_id={qid}"], analytics.Events);
        Assert.Equal(["/qids/map"], TakeRequestedPaths());
        RestartGame();
        Assert.Equal(qid, Qids.GetPersistedQid());
        Assert.Equal(qid, WaitFor(Qids.GetAsync()));
        Assert.Empty(TakeRequestedPaths());
    }

    [Theory]
    [InlineData("""{"USER":{"50":"a","18":"123"}}""", "123", null)]
    [InlineData("""{"USER":{"50":7,"18":"123"}}""", "123", "NetworkId (string) -> ID (string)")]
    [InlineData("""{"USER":{"18":"../7"}}""", null, "The Qid in the response is not a number.")]
    [InlineData("""{"USER":{"50":"a"}}""", null, "Network Id value cannot be found in response: 18")]
    [InlineData("""{"USER":null}""", null, "No Qid found in response.")]
    [InlineData("""{"somebody":{"18":"123"}}""", null, "Invalid response.")]
    [InlineData("{}", null, "Json data is empty.")]
    [InlineData("[]", null, "Json deserialization failed with an exception.")]
    public void OnlyAValidIdIsAccepted(string response, string? qid, string? logMessage)
    {
        Backend.Faults.Add(
            new Fault(FaultKind.Refusing) { Status = 200, Body = response.Replace("USER", GetService<IUserService>().GetUserId()) });
        Assert.Equal(qid, WaitFor(Qids.GetAsync()));
        Assert.Equal(qid, GetService<IPersistencyService>().GetString("quenza_qid", null));
        Assert.True(logMessage == null || Console.Contains(logMessage));
    }

    /// <summary>Normal requests time out after 3 seconds, and insistent ones after 20 seconds.</summary>
    [Fact]
    public void LocationRequestsEndAfterTheirTimeout()
    {
        var api = ServiceUtils.LoadDependency<IQApiService, QApiService>();
        DelayRequest = static _ => Task.Delay(Timeout.Infinite);
        var quickRequest = api.GetLocationAsync();
        var longRequest = api.GetLocationInsistentAsync();
        Host.Now += TimeSpan.FromSeconds(4);
        WaitFor(() => quickRequest.IsCompleted);
        Assert.Equal(HttpError.Timeout, Assert.IsType<URApiException>(quickRequest.Exception!.InnerException).ApiError!.Value.ErrorType);
        Assert.False(longRequest.IsCompleted);
        Host.Now += TimeSpan.FromSeconds(17);
        WaitFor(() => longRequest.IsCompleted);

        DelayRequest = static _ => Task.CompletedTask;
        Backend.Records<object>("location").Set("here", new { countryCode = "DE", isEU = true });
        Assert.Equal("DE", WaitFor(api.GetLocationAsync()).CountryCode);
        Assert.True(WaitFor(api.GetLocationInsistentAsync()).IsEu);
        Assert.Equal(3, TakeRequestedPaths().Length);
    }

    private sealed class RecordingAnalytics : FakeAnalytics
    {
        public List<string> Events { get; } = [];

        public override void TrackEvent(string name, IDictionary<string, string?>? payload = null) =>
            Events.Add($"{name} {string.Join(' ', payload!.Select(static item => $"{item.Key}={item.Value}"))}");
    }
}
