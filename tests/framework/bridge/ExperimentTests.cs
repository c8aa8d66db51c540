/*
 * Runs the assignment fetch of the game against an experiment stored in the test backend, and
 * reads the result through typed properties. SetExperiment defines the variables, CreateFetch
 * builds a PriceFetch, and GetConfigFromAssignment turns the assignment into a Prices object.
 * Assignments also go to the storage under CacheKey, which is how a later fetch can still have
 * values when the servers are slow or fail. Tests of that fallback must therefore complete one
 * fetch before they add a fault or hold a request.
 */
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

/// <summary>Tests how the game fetches, caches and reads the variables of an experiment about prices.</summary>
public sealed class ExperimentTests : BackendTest
{
    private const string CacheKey = "data_assignments_cache";
    private const string StudioTokenKey = "VJWT_TOKEN_KEY_generic";
    private const string PublisherTokenKey = "QJWT_TOKEN_KEY_generic";

    private static IPersistencyService Storage => GetService<IPersistencyService>();

    [Fact]
    public void ValuesAreConvertedToTheTypesOfTheProperties()
    {
        // Only price has its final JSON type. The share and the Boolean arrive as strings, and
        // barn is a JSON object inside a string, which has to be parsed a second time.
        SetExperiment("""{"price":3,"share":"1.5","open":"TRUE","barn":"{\"cows\":4}"}""");
        var prices = FetchAssignments().GetConfigFromAssignment<Prices>()!;
        Assert.Equal(3, prices.Price);
        Assert.Equal(1.5f, prices.Share);
        Assert.True(prices.IsOpen);
        Assert.Equal(4, prices.CowCount);
    }

    [Fact]
    public void InvalidAndMissingValuesAreReplacedByDefaults()
    {
        // The discount is present but is no integer, so it becomes 7. The tax is absent, so it
        // becomes 8. Each case logs its own message.
        SetExperiment("""{"discount":"many"}""");
        var prices = FetchAssignments().GetConfigFromAssignment<Prices>()!;
        Assert.Equal(Prices.DefaultDiscount, prices.Discount);
        Assert.Equal(Prices.DefaultTax, prices.Tax);
        Assert.True(Console.Contains("Assignment 'cheap' key 'discount' value could not convert to integer value: 'many'"));
        Assert.True(Console.Contains("Assignment 'cheap' does not have 'tax' key."));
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

        // The hold must be in place before Fetch is called, or the response could arrive before
        // the timeout is measured.
        var delayedRequests = HoldRequests(delayedPath);
        var start = Clock.UtcNow;
        var fetch = CreateFetch();
        fetch.Fetch();
        WaitFor(() => delayedRequests.IsAnySent);
        // With stored assignments the fetch must still run after 2.9 seconds and be over after
        // 3.1, which places the timeout between the two.
        RunUntil(secondsBeforeTimeout);
        Assert.True(fetch.InProgress);
        RunUntil(secondsAfterTimeout);
        Assert.False(fetch.InProgress);
        Assert.Equal(1, fetch.FinishedCount);
        // The stored price 3 is used although the server already offers 5. Without stored
        // assignments there is no configuration at all, so the price is null.
        Assert.Equal(hasStoredAssignments ? 3 : null, fetch.GetConfigFromAssignment<Prices>()?.Price);

        // A late response is stored for the next start, with its numbers as strings.
        delayedRequests.Release();
        // In the first case the cache already holds the price 3, so only the 5 shows that the late
        // response was stored.
        var newPrice = hasStoredAssignments ? "\"5\"" : "\"3\"";
        WaitFor(() => Storage.GetString(CacheKey, null)?.Contains(newPrice, StringComparison.Ordinal) == true);
        // The late response changes the storage but must not raise OnFetched a second time.
        Assert.Equal(1, fetch.FinishedCount);

        // Subtracts the time that has already passed, so the call with 3.1 after the one with 2.9
        // runs the clock for only about 0.2 seconds more.
        void RunUntil(double secondsSinceStart) => Host.Run(secondsSinceStart - (Clock.UtcNow - start).TotalSeconds);
    }

    [Theory]
    [InlineData(FaultKind.Refusing, "/optimize")]
    [InlineData(FaultKind.Broken, "/optimize")]
    [InlineData(FaultKind.Lost, "/get-auth-token")]
    public void StoredAssignmentsAreUsedIfTheServersFail(FaultKind fault, string failingPath)
    {
        SetExperiment("""{"price":3}""");
        FetchAssignments();
        // Without stored tokens the next fetch has to request new ones, so a fault at
        // /get-auth-token takes effect too.
        RestartWithoutTokens();
        AddFault(fault, failingPath);
        Assert.Equal(3, FetchAssignments().GetConfigFromAssignment<Prices>()!.Price);
    }

    [Theory]
    [InlineData("{")]
    [InlineData("""{"IsSuccessful":true,"Assignments":{"prices":null}}""")]
    public void InvalidStoredAssignmentsAreIgnored(string storedAssignments)
    {
        SetExperiment("""{"price":3}""");
        FetchAssignments();
        RestartWithoutTokens();
        // The server must fail here, because a fresh response would hide how the stored text is
        // handled.
        AddFault(FaultKind.Refusing, "/optimize");
        // Replaces the valid assignments of the first fetch. One case is broken JSON, the other is
        // well-formed but has null in place of the assignment.
        Storage.SetString(CacheKey, storedAssignments, flush: true);
        Assert.Null(FetchAssignments().GetConfigFromAssignment<Prices>());
    }

    [Fact]
    public void AFailingCallbackDoesNotAffectOtherCallers()
    {
        SetExperiment("""{"price":3}""");
        var fetch = CreateFetch();
        fetch.ThrowsOnResult = true;
        var callbackCount = 0;
        // Registered before the fetch starts, so the callback has to wait. It must run even though
        // OnAssigmentResultSet throws.
        fetch.WhenFetched(() => callbackCount++, ignoreCache: false);
        fetch.Fetch();

        // The second call joins the running fetch.
        fetch.Fetch();
        WaitFor(() => callbackCount == 1);
        // Two calls of Fetch lead to one OnFetched event, which the exception does not suppress.
        Assert.Equal(1, fetch.FinishedCount);

        // After the fetch, callbacks are called immediately.
        Assert.True(fetch.WhenFetched(() => callbackCount++, ignoreCache: false));
        Assert.Equal(2, callbackCount);
    }

    /// <summary>
    /// The tokens are removed before the restart so that the new run cannot find them. The stored
    /// assignments stay, because the callers test how these are used.
    /// </summary>
    private void RestartWithoutTokens()
    {
        Storage.Remove(StudioTokenKey);
        Storage.Remove(PublisherTokenKey);
        RestartGame();
    }

    /// <summary>
    /// The object is created by hand, so its services, context and environment have to be set
    /// before Initialize is called.
    /// </summary>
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

    /// <summary>
    /// Returns as soon as the fetch is no longer in progress, whether it succeeded or not. Callers
    /// find out from GetConfigFromAssignment, which returns null if there are no usable
    /// assignments.
    /// </summary>
    private PriceFetch FetchAssignments()
    {
        var fetch = CreateFetch();
        fetch.Fetch();
        WaitFor(() => !fetch.InProgress);
        return fetch;
    }

    /// <summary>
    /// Expects the variables as a JSON object, because the text is inserted unquoted. A second call
    /// under the same name replaces the variables, for example to raise the price from 3 to 5. With
    /// a single variant, the assignment is always "cheap".
    /// </summary>
    private void SetExperiment(string variables) => Backend.Records<object>("experiments").Set(
        "prices", System.Text.Json.Nodes.JsonNode.Parse($$"""{"variants":[{"name":"cheap","variables":{{variables}}}]}""")!);

    private sealed class PriceFetch : PallixFetchInternalAbstract
    {
        public PriceFetch() => OnFetched += () => FinishedCount++;

        public int FinishedCount { get; private set; }

        public bool ThrowsOnResult { get; set; }

        protected override bool ForceQdkLogin => true;

        /// <summary>
        /// Must equal the name under which SetExperiment stores the experiment.
        /// </summary>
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
        /// <summary>
        /// The two defaults differ from each other and from 0, so a test can tell which fallback
        /// was used.
        /// </summary>
        public const int DefaultDiscount = 7;
        public const int DefaultTax = 8;

        public int Price => GetInt("price", 0);

        public float Share => GetFloat("share", 0);

        public bool IsOpen => GetBool("open", false);

        public int Discount => GetInt("discount", DefaultDiscount);

        public int Tax => GetInt("tax", DefaultTax);

        /// <summary>
        /// Throws if the experiment has no barn, so only a test that defines one may read this
        /// property.
        /// </summary>
        public int CowCount => GetCachedObject<Barn>("barn", defaultValue: null)!.cows;
    }

    private sealed class Barn
    {
        /// <summary>
        /// Spelled like the key in the JSON text of barn.
        /// </summary>
        public int cows { get; set; }
    }
}
