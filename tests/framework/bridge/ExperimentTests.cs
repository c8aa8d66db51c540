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

public sealed class ExperimentTests : BackendTest
{
    private const string CacheKey = "data_assignments_cache";

    [Fact]
    public void InvalidValuesFallBackToDefaults()
    {
        SetExperiment("""{"price":3,"share":"1.5","open":"TRUE","odd":"many","barn":"{\"cows\":4}"}""");
        var prices = FetchAssignments().GetConfigFromAssignment<Prices>()!;
        Assert.Equal(3, prices.Price);
        Assert.Equal(1.5f, prices.Share);
        Assert.True(prices.IsOpen);
        Assert.Equal(7, prices.Odd);
        Assert.Equal(8, prices.Missing);
        Assert.Equal(4, prices.Cows);
        Assert.Contains(
            Console.Lines, static line => line.Contains("Assignment 'cheap' key 'odd' value could not convert to integer value: 'many'"));
        Assert.Contains(Console.Lines, static line => line.Contains("Assignment 'cheap' does not have 'nothing' key."));
    }

    /// <summary>The game waits three seconds for a response at startup if assignments are stored, and ten seconds otherwise.</summary>
    [Theory]
    [InlineData("/optimize/v3/assignments", true, 2.9, 3.1)]
    [InlineData("/get-auth-token", false, 9.9, 10.1)]
    public void AStartContinuesWithoutAResponseAndUsesItNextTime(
        string delayedPath, bool hasStoredAssignments, double secondsBeforeTimeout, double secondsAfterTimeout)
    {
        SetExperiment("""{"price":3}""");
        if (hasStoredAssignments)
        {
            FetchAssignments();
            SetExperiment("""{"price":5}""");
        }

        var response = new TaskCompletionSource();
        DelayRequest = path => path == delayedPath ? response.Task : Task.CompletedTask;
        var start = Clock.UtcNow;
        var fetch = CreateFetch();
        fetch.Fetch();
        var isSent = false;
        WaitFor(() => isSent |= TakeRequestedPaths().Contains(delayedPath));
        RunUntil(secondsBeforeTimeout);
        Assert.True(fetch.InProgress);
        RunUntil(secondsAfterTimeout);
        Assert.False(fetch.InProgress);
        Assert.Equal(1, fetch.FinishedCount);
        Assert.Equal(hasStoredAssignments ? 3 : null, fetch.GetConfigFromAssignment<Prices>()?.Price);

        response.SetResult();
        var newPrice = hasStoredAssignments ? "\"5\"" : "\"3\"";
        WaitFor(() => GetService<IPersistencyService>().GetString(CacheKey, null)?.Contains(newPrice, StringComparison.Ordinal) == true);
        Assert.Equal(1, fetch.FinishedCount);

        void RunUntil(double seconds)
        {
            Host.Run(seconds - (Clock.UtcNow - start).TotalSeconds);
        }
    }

    [Theory]
    [InlineData(FaultKind.Refusing, "/optimize")]
    [InlineData(FaultKind.Broken, "/optimize")]
    [InlineData(FaultKind.Lost, "/get-auth-token")]
    public void StoredAssignmentsAreUsedIfTheServersFail(FaultKind fault, string address)
    {
        SetExperiment("""{"price":3}""");
        FetchAssignments();
        GetService<IPersistencyService>().Remove("VJWT_TOKEN_KEY_generic");
        GetService<IPersistencyService>().Remove("QJWT_TOKEN_KEY_generic");
        RestartGame();
        AddFault(fault, address);
        Assert.Equal(3, FetchAssignments().GetConfigFromAssignment<Prices>()!.Price);

        GetService<IPersistencyService>().SetString(CacheKey, "{", flush: true);
        var fetch = FetchAssignments();
        Assert.False(fetch.DidFetched);
        Assert.Null(fetch.GetConfigFromAssignment<Prices>());

        GetService<IPersistencyService>().SetString(CacheKey, """{"IsSuccessful":true,"Assignments":{"prices":null}}""", flush: true);
        Assert.Null(FetchAssignments().GetConfigFromAssignment<Prices>());
    }

    [Fact]
    public void AFailingCallbackDoesNotBlockTheFetch()
    {
        SetExperiment("""{"price":3}""");
        var fetch = CreateFetch();
        fetch.ThrowsOnResult = true;
        var callbackCount = 0;
        fetch.WhenFetched(() => callbackCount++, ignoreCache: false);
        fetch.Fetch();
        fetch.Fetch();
        WaitFor(() => callbackCount == 1);
        Assert.True(fetch.WhenFetched(() => callbackCount++, ignoreCache: false));
        Assert.Equal(2, callbackCount);
        Assert.Equal(1, fetch.FinishedCount);
    }

    private static PriceFetch CreateFetch()
    {
        var fetch = new PriceFetch();
        fetch.SetQdkService(ServiceUtils.LoadDependency<IQdkService, QdkService>());
        fetch.SetPersistencyService(GetService<IPersistencyService>());
        fetch.SetContext(Context.GetInstance());
        fetch.SetPallixEnvironment(PallixEnvironment.Development);
        fetch.Initialize();
        return fetch;
    }

    private PriceFetch FetchAssignments()
    {
        var fetch = CreateFetch();
        fetch.Fetch();
        WaitFor(() => !fetch.InProgress);
        return fetch;
    }

    private void SetExperiment(string variables) => Backend.Records<object>("experiments").Set(
        "prices", System.Text.Json.Nodes.JsonNode.Parse($$"""{"variants":[{"name":"cheap","variables":{{variables}}}]}""")!);

    private sealed class PriceFetch : PallixFetchInternalAbstract
    {
        public PriceFetch() => OnFetched += () => FinishedCount++;

        public int FinishedCount { get; private set; }

        public bool ThrowsOnResult { get; set; }

        protected override bool ForceQdkLogin => true;

        protected override IReadOnlyList<string> GetConfigNames() => ["prices"];

        protected override string GetPersistencyAssignmentsCacheKey() => CacheKey;

        protected override void OnAssigmentResultSet(PallixAssignments result)
        {
            if (ThrowsOnResult)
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

        public int Cows => GetCachedObject<Barn>("barn", defaultValue: null)!.cows;
    }

    private sealed class Barn
    {
        public int cows { get; set; }
    }
}
