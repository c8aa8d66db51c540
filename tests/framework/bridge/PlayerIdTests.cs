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

public sealed class PlayerIdTests : BridgeTest
{
    private static IQidService Qids => ServiceUtils.LoadDependency<IQidService, QidService>();

    [Fact]
    public void TheIdIsAskedForOnceAndKept()
    {
        var ear = new Ear();
        ServiceUtils.LoadDependency<IAnalyticsService, Ear>(ear);
        var told = new List<string>();
        Qids.Get(_ => throw new InvalidOperationException("The barn door is stuck."), null);
        Qids.Get(told.Add, null);
        var qid = Await(Qids.GetAsync());
        Assert.Equal([qid!], told);
        Assert.Equal([$"link_id type=quenza_qid linked_id={qid}"], ear.Events);
        Assert.Equal(["/qids/map"], Paths);
        Restart();
        Assert.Equal(qid, Qids.GetPersistedQid());
        Assert.Equal(qid, Await(Qids.GetAsync()));
        Assert.Empty(Paths);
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
    public void OnlyAnIdThatIsOneIsTaken(string answer, string? qid, string? complaint)
    {
        World.Faults.Add(new Fault(FaultKind.Refusing) { Status = 200, Body = answer.Replace("USER", Service<IUserService>().GetUserId()) });
        Assert.Equal(qid, Await(Qids.GetAsync()));
        Assert.Equal(qid, Service<IPersistencyService>().GetString("quenza_qid", null));
        Assert.True(complaint == null || Console.All.Exists(line => line.Contains(complaint, StringComparison.Ordinal)));
    }

    [Fact]
    public void ThePlaceOfAPlayerIsAskedForOnceAndSoonGivenUp()
    {
        var api = ServiceUtils.LoadDependency<IQApiService, QApiService>();
        Delay = static _ => Task.Delay(Timeout.Infinite);
        var (hasty, insistent) = (api.GetLocationAsync(), api.GetLocationInsistentAsync());
        Host.Now += TimeSpan.FromSeconds(4);
        Await(() => hasty.IsCompleted);
        Assert.Equal(HttpError.Timeout, Assert.IsType<URApiException>(hasty.Exception!.InnerException).ApiError!.Value.ErrorType);
        Assert.False(insistent.IsCompleted);
        Host.Now += TimeSpan.FromSeconds(17);
        Await(() => insistent.IsCompleted);

        Delay = static _ => Task.CompletedTask;
        World.Records<object>("location").Set("here", new { countryCode = "DE", isEU = true });
        Assert.Equal(("DE", true), (Await(api.GetLocationAsync()).CountryCode, Await(api.GetLocationInsistentAsync()).IsEu));
        Assert.Equal(3, Paths.Length);
    }

    private sealed class Ear : QuietAnalytics
    {
        public List<string> Events { get; } = [];

        public override void TrackEvent(string name, IDictionary<string, string?>? payload = null) =>
            Events.Add($"{name} {string.Join(' ', payload!.Select(static item => $"{item.Key}={item.Value}"))}");
    }
}
