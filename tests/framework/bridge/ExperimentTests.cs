using Backend;
using Nexo;
using Quenza.Qdk.Services.Pallix;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.Qdk.Pallix;
using Xunit;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Bridge;

public sealed class ExperimentTests : BridgeTest
{
    private const string Cache = "data_assignments_cache";

    [Fact]
    public void SettingsAreReadAsTheyWereMeantOrYieldToDefaults()
    {
        Offer("""{"price":3,"share":"1.5","open":"TRUE","odd":"many","barn":"{\"cows\":4}"}""");
        var prices = Fetch().GetConfigFromAssignment<Prices>()!;
        Assert.Equal((3, 1.5f, true, 7, 8, 4), (prices.Price, prices.Share, prices.IsOpen, prices.Odd, prices.Missing, prices.Cows));
        Assert.Contains(Console.All, static line => line.Contains("Assignment 'cheap' key 'odd' value could not convert to integer value: 'many'"));
        Assert.Contains(Console.All, static line => line.Contains("Assignment 'cheap' does not have 'nothing' key."));
    }

    /// <summary>A start waits for three seconds when it has something to go on with, else for ten.</summary>
    [Theory]
    [InlineData("/optimize/v3/assignments", true, 2.9, 3.1)]
    [InlineData("/get-auth-token", false, 9.9, 10.1)]
    public void AStartGoesOnWithoutAnAnswerWhichIsKeptForTheNext(string slow, bool isKept, double before, double after)
    {
        Offer("""{"price":3}""");
        if (isKept)
        {
            Fetch();
            Offer("""{"price":5}""");
        }

        var answer = new TaskCompletionSource();
        Delay = path => path == slow ? answer.Task : Task.CompletedTask;
        var start = Clock.UtcNow;
        var fetch = Create();
        fetch.Fetch();
        var isSent = false;
        Await(() => isSent |= Paths.Contains(slow));
        Pass(before);
        Assert.True(fetch.InProgress);
        Pass(after);
        Assert.Equal((false, 1), (fetch.InProgress, fetch.Ends));
        Assert.Equal(isKept ? 3 : null, fetch.GetConfigFromAssignment<Prices>()?.Price);

        answer.SetResult();
        Await(() => Service<IPersistencyService>().GetString(Cache, null)?.Contains(isKept ? "\"5\"" : "\"3\"", StringComparison.Ordinal) == true);
        Assert.Equal(1, fetch.Ends);

        void Pass(double seconds)
        {
            Host.Run(seconds - (Clock.UtcNow - start).TotalSeconds);
        }
    }

    [Theory]
    [InlineData(FaultKind.Refusing, "/optimize")]
    [InlineData(FaultKind.Broken, "/optimize")]
    [InlineData(FaultKind.Lost, "/get-auth-token")]
    public void WithoutServersTheLastSettingsHold(FaultKind fault, string address)
    {
        Offer("""{"price":3}""");
        Fetch();
        Service<IPersistencyService>().Remove("VJWT_TOKEN_KEY_generic");
        Service<IPersistencyService>().Remove("QJWT_TOKEN_KEY_generic");
        Restart();
        Fail(fault, address);
        Assert.Equal(3, Fetch().GetConfigFromAssignment<Prices>()!.Price);

        Service<IPersistencyService>().SetString(Cache, "{", true);
        var fetch = Fetch();
        Assert.Equal((false, null), (fetch.DidFetched, fetch.GetConfigFromAssignment<Prices>()));

        Service<IPersistencyService>().SetString(Cache, """{"IsSuccessful":true,"Assignments":{"prices":null}}""", true);
        Assert.Null(Fetch().GetConfigFromAssignment<Prices>());
    }

    [Fact]
    public void AFailingReaderKeepsNobodyWaiting()
    {
        Offer("""{"price":3}""");
        var fetch = Create();
        fetch.IsClumsy = true;
        var told = 0;
        fetch.WhenFetched(() => told++, false);
        fetch.Fetch();
        fetch.Fetch();
        Await(() => told == 1);
        Assert.True(fetch.WhenFetched(() => told++, false));
        Assert.Equal((2, 1), (told, fetch.Ends));
    }

    private static PriceFetch Create()
    {
        var fetch = new PriceFetch();
        fetch.SetQdkService(ServiceUtils.LoadDependency<IQdkService, QdkService>());
        fetch.SetPersistencyService(Service<IPersistencyService>());
        fetch.SetContext(Context.GetInstance());
        fetch.SetPallixEnvironment(PallixEnvironment.Development);
        fetch.Initialize();
        return fetch;
    }

    private PriceFetch Fetch()
    {
        var fetch = Create();
        fetch.Fetch();
        Await(() => !fetch.InProgress);
        return fetch;
    }

    private void Offer(string variables) => World.Records<object>("experiments").Set(
        "prices", System.Text.Json.Nodes.JsonNode.Parse($$"""{"variants":[{"name":"cheap","variables":{{variables}}}]}""")!);

    private sealed class PriceFetch : PallixFetchInternalAbstract
    {
        public PriceFetch() => OnFetched += () => Ends++;

        public int Ends { get; private set; }

        public bool IsClumsy { get; set; }

        protected override bool ForceQdkLogin => true;

        protected override IReadOnlyList<string> GetConfigNames() => ["prices"];

        protected override string GetPersistencyAssignmentsCacheKey() => Cache;

        protected override void OnAssigmentResultSet(PallixAssignments result)
        {
            if (IsClumsy)
            {
                throw new InvalidOperationException("The barn door is stuck.");
            }
        }
    }

    private sealed class Prices : PallixDataAbstract
    {
        public int Price => GetInt("price", 0);

        public float Share => GetFloat("share", 0);

        public bool IsOpen => GetBool("open", false);

        public int Odd => GetInt("odd", 7);

        public int Missing => GetInt("nothing", 8);

        public int Cows => GetCachedObject<Barn>("barn", null)!.cows;
    }

    private sealed class Barn
    {
        public int cows { get; set; }
    }
}
