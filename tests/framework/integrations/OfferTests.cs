/*
 * Checks how experiments stored in the embedded backend reach the game as assignments and offers.
 * The constructor first writes the configuration contexts, then loads the services, and finally
 * stores two working experiments and a broken one. Some tests call the two assignment adapters
 * directly and compare their results. Others load the assignment or offer service, whose listeners
 * turn its events into short strings in the shared event list, and wait until the list has the
 * expected length.
 */
using System.Text.Json.Nodes;
using Backend;
using Newtonsoft.Json;
using Nexo;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.CRM;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.QuenzaPallix;
using Xunit;
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Framework.Tests.Integrations;

/// <summary>Tests experiments and offers, from the publisher's backend to the game.</summary>
public sealed class OfferTests : StudioClientTest
{
    /// <summary>
    /// The base class configures the backend with the same ID, so both values must change together.
    /// </summary>
    private const string AppId = "5120347";
    private const string SpringSale = "spring_sale";
    private const string SummerSale = "summer_sale";
    /// <summary>
    /// Is not stored in the backend, so a request for it must report that the experiment does not
    /// exist.
    /// </summary>
    private const string UnknownSale = "unknown_sale";

    /// <summary>The ID that the game gives to its requests. The events repeat it.</summary>
    private const string RequestId = "request";

    /// <summary>The events about offers and experiments that the game has received, in order.</summary>
    private readonly List<string> _events = [];

    public OfferTests()
    {
        ContextBuilder.Create().BeginContext("ctx/crmservice")
            .PutData("redeemcodeimpl", new Dictionary<string, ICRMServiceRedeemCode>())
            .PutData("quenzaappid", AppId);
        ContextBuilder.Create().BeginContext("ctx/qh4").PutData("QuenzaAppId", AppId);
        // The backend takes its secrets from the same Secrets.Get, so both sides work with the
        // same values.
        ContextBuilder.Create().BeginContext("ctx/quenzapallixservice")
            .PutData("shared_secret", Secrets.Get("experiments-secret"))
            .PutData("seed", Secrets.Get("experiments-seed"));
        // The services are loaded after the contexts are filled, so the configuration is there
        // whenever they read it.
        ServiceUtils.LoadDependency<IQdkService, QdkService>();
        ServiceUtils.LoadDependency<ICRMService, CRMService>();
        // The values are strings, as the backend delivers them: the tests expect the price "12" to
        // become the number 12 and the duration "60" to become one minute. The data is JSON inside
        // a string, which is why its quotes are escaped.
        SetOffer(
            SpringSale,
            """{"id":"s1","name":"Seeds","price":"12","savings":"0.5","duration":"60","is_one_time":"true","data":"{\"a\":1}"}""");
        // The price is no number. It is expected to become 0 with a message in the console, and
        // the missing fields get default values, without failing the whole request.
        SetOffer(SummerSale, """{"id":"s2","price":"many"}""");

        // This experiment has no variant, so requests for it fail.
        Backend.Records<JsonNode>("experiments").Set("spring_broken", JsonNode.Parse("""{"variants":[],"isGamewide":true}""")!);
    }

    /// <summary>One adapter uses the publisher's SDK, and the other sends its own requests.</summary>
    [Fact]
    public void BothAdaptersReturnTheSameRecords()
    {
        // The type check on the second adapter ensures that two different implementations are
        // compared, whatever the factory chooses.
        var sdkAdapter = new QdkPallixAdapter(ServiceLocator.Instance.GetService<IQdkService>(), "development");
        var ownAdapter = QuenzaPallixFactory.Create(AppId, clientId: "3", "development");
        Assert.IsType<QuenzaPallixAdapter>(ownAdapter);
        var response = FetchAssignments(sdkAdapter);
        // Compares the request ID, the order of the results, the values and the error codes at
        // once, because all of them are part of the text.
        Assert.Equal(response, FetchAssignments(ownAdapter));

        Assert.Contains("\"price\":12,\"savings\":0.5,\"duration\":60", response, StringComparison.Ordinal);
        const string offerWithDefaultValues = "\"id\":\"s2\",\"bundle_id\":null,\"name\":null,\"description\":null,\"price\":0";
        Assert.Contains(offerWithDefaultValues, response, StringComparison.Ordinal);
        Assert.True(Console.Contains("'price' cannot be convert to 'Int32'"));

        string FetchAssignments(IQuenzaPallixAdapter adapter)
        {
            // The null attribute and the entry without an experiment check that both adapters cope
            // with incomplete input in the same way. The unknown experiment adds an error among
            // the results.
            var request = new PallixGetAssignmentsRequest
            {
                attributes = new() { ["level"] = 7, ["pet"] = null },
                assignments =
                [
                    new() { ["experiment"] = SpringSale },

                    // This entry is ignored, because it names no experiment.
                    new() { ["invalid"] = 1 },
                    new() { ["experiment"] = SummerSale },
                    new() { ["experiment"] = UnknownSale },
                ],
            };
            // A failure leaves only the error message here. If both adapters failed alike, the
            // texts would still be equal, but the later checks for the price and the default
            // values would not pass.
            string? result = null;
            adapter.GetAssignments(
                RequestId,
                FetchQid(),
                request,
                (id, assignments, _) => result = id + Serialize(assignments),
                (_, error, _) => result = $"{error.errorMessage}");
            WaitFor(() => result != null);
            return result!;
        }
    }

    [Fact]
    public void ThePublishersSdkNeedsANumericPlayerId()
    {
        var adapter = new QdkPallixAdapter(ServiceLocator.Instance.GetService<IQdkService>(), environmentOverride: null);
        // The error must arrive through the failure callback. The helper catches nothing, so an
        // exception thrown by the adapter itself would fail the test.
        AssertRequestFails(adapter, playerId: "no number", expectedError: "UNKNOWN");
    }

    /// <summary>If the server refuses a request, the error message is the body of its response.</summary>
    [Theory]
    [InlineData("", System.Net.HttpStatusCode.Forbidden, "{}", "{}")]
    [InlineData("7", System.Net.HttpStatusCode.OK, "moo", "INVALID_JSON")]
    public void InvalidResponsesAreFailures(string playerId, System.Net.HttpStatusCode status, string response, string expectedError)
    {
        // Replaces the handler that the base class has set, so these requests never reach the
        // embedded backend. With status 403 the body "{}" is itself the message. With status 200
        // the body "moo" is no JSON, so the message is INVALID_JSON.
        SharedHttp.Handler = new FixedResponseHandler(status, response);
        AssertRequestFails(QuenzaPallixFactory.Create(AppId, clientId: "3", environmentOverride: null), playerId, expectedError);
    }

    /// <summary>Players have production builds. Other builds can request any environment with a known name.</summary>
    [Theory]
    [InlineData(Environment.Production, "development", "production")]
    [InlineData(Environment.Staging, "development", "development")]
    [InlineData(Environment.Staging, null, "staging")]
    [InlineData(Environment.Test, "moon", "development")]
    public void PlayersReceiveOnlyProductionExperiments(Environment environment, string? requestedEnvironment, string expectedEnvironment)
    {
        // Must happen before the adapters are created, so that they cannot pick up the previous
        // environment. A production build ignores the requested "development", a staging build
        // accepts it or falls back to "staging" for null, and the unknown name "moon" leads to
        // "development" in a test build.
        ApplicationInfo.ReplaceApplicationInfo(new TestApplicationInfo(environment));
        var ownAdapter = QuenzaPallixFactory.Create(AppId, clientId: "3", requestedEnvironment);
        Assert.Equal(expectedEnvironment, ownAdapter.GetCurrentEnvironment());
        var sdkAdapter = new QdkPallixAdapter(ServiceLocator.Instance.GetService<IQdkService>(), requestedEnvironment);
        Assert.Equal(expectedEnvironment, sdkAdapter.GetCurrentEnvironment());
    }

    /// <summary>The adapter that uses the publisher's SDK returns error codes in a different format.</summary>
    [Theory]
    [InlineData(true, false, "ExperimentDoesNotExist")]
    [InlineData(false, false, "EXPERIMENT_DOES_NOT_EXIST")]
    [InlineData(false, true, "EXPERIMENT_DOES_NOT_EXIST")]
    public void EachExperimentIsReportedInOrder(bool usesSdk, bool isOverNetwork, string expectedErrorCode)
    {
        // The connection is switched before the service is loaded, so each of its requests passes
        // through the real network.
        if (isOverNetwork)
        {
            ConnectOverNetwork();
        }

        // This setting selects the adapter, so it must be in the context before the assignment
        // service is loaded. The expected notation of the error code shows which adapter was used.
        ContextBuilder.Create().BeginContext("QuenzaPallix").PutData("UseQdkAdapter", usesSdk);
        var assignmentService = LoadAssignmentService();
        // LoadAssignmentService has already added the recording listener. Listeners run in the
        // order in which they were added, so the failure is in the list before this one throws.
        assignmentService.AssignmentFail += static (_, _) => throw new InvalidOperationException("The barn is full.");
        // One request names two experiments and must raise two events: a success for the first and
        // a failure for the second.
        assignmentService.RequestAssignment(RequestId, [], [new() { ["experiment"] = SpringSale }, new() { ["experiment"] = UnknownSale }]);
        WaitFor(() => _events.Count == 2);

        // The variant of the first experiment is called "offer".
        Assert.Equal([$"{RequestId} offer s1 {{\"a\":1}}", $"{RequestId} failed {expectedErrorCode}"], _events);

        // The exception of a listener is only logged.
        Assert.Contains("Exception: InvalidOperationException: The barn is full.", Console.Lines);
    }

    [Fact]
    public void PlayersWithoutAnIdReceiveNoOffers()
    {
        // Only the lookup of the player ID is refused. The experiment itself exists, so the
        // failures below come from the missing ID.
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = "qids/map" });
        LoadAssignmentService().RequestAssignment(RequestId, [], [new() { ["experiment"] = SpringSale }]);
        WaitFor(() => _events.Count == 1);

        // These failures have no error code.
        Assert.Equal($"{RequestId} failed ", _events[0]);

        // The offer service reports into the same list as the assignment service, so each step
        // waits for one more event and checks the newest one.
        var offerService = LoadOfferService();
        offerService.RequestOffer(RequestId, [], [new() { ["experiment"] = SpringSale }]);
        WaitFor(() => _events.Count == 2);
        Assert.Equal("failed ", _events[1]);
        offerService.RequestGameWideOffer(RequestId, "", [], []);
        WaitFor(() => _events.Count == 3);
        Assert.Equal("failed ", _events[2]);
        Assert.True(Console.Contains("QID retrieval failed"));
    }

    /// <summary>The attributes are added to the caller's dictionary, which is used again for the second request.</summary>
    [Fact]
    public void PlayerAttributesAreAddedToEachRequest()
    {
        // The attributes are stored before the service is allowed to use them, so they are
        // available whenever it fetches them.
        Backend.Records<object>("attributes").Set(PlayerId, new { level = 7, pets = 2 });
        ServiceLocator.Instance.GetService<ICRMService>().SetUserAttributesEnabled(true);
        var assignmentService = LoadAssignmentService();
        // The backend has the value 2 for the same attribute, so the final check can tell whose
        // value was kept.
        var attributes = new Dictionary<string, object?> { ["pets"] = 3 };
        // In the second round the dictionary already contains the added attribute, and this must
        // not make the request fail. The number of events grows over both rounds, so the loop
        // counter is also the expected length of the list.
        for (var requestCount = 1; requestCount <= 2; requestCount++)
        {
            assignmentService.RequestAssignment(RequestId, attributes, [new() { ["experiment"] = SpringSale }]);
            WaitFor(() => _events.Count == requestCount);
        }

        // The added attribute has a prefix. The caller's value for the pets is kept.
        var descriptions = attributes.Select(
            static attribute => $"{attribute.Key} {attribute.Value}".Replace("request.custom.", "", StringComparison.Ordinal));
        // The descriptions are sorted because a dictionary guarantees no order. If the backend's
        // pets were added under the prefixed key, a third entry "pets 2" would appear and the
        // check would fail.
        Assert.Equal(["level 7", "pets 3"], descriptions.Order());
    }

    [Fact]
    public void OffersArriveEvenIfThePlayerAttributesAreUnavailable()
    {
        ServiceLocator.Instance.GetService<ICRMService>().SetUserAttributesEnabled(true);
        // Only the attributes are refused, while the player ID and the experiments remain
        // available. The assignment must then be made without attributes.
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = "user-attributes" });
        LoadAssignmentService().RequestAssignment(RequestId, [], [new() { ["experiment"] = SpringSale }]);
        WaitFor(() => _events.Count == 1);

        // The start of the text is enough here: a failed request would have "failed" in place of
        // the variant "offer".
        Assert.StartsWith($"{RequestId} offer", _events[0], StringComparison.Ordinal);
    }

    /// <summary>
    /// All experiments are requested whose names contain the filter. The event lists the name and price of each offer, its duration, and
    /// whether it can be used only once.
    /// </summary>
    [Theory]
    [InlineData("spring", "Seeds 12 00:01:00 True")]
    [InlineData("_sale", "Seeds 12 00:01:00 True,  0 00:00:00 False")]
    [InlineData("broken", "failed VARIANT_NOT_FOUND")]
    [InlineData("winter", "failed ")]
    public void GameWideOffersArriveInOneEvent(string experimentFilter, string expectedEvent)
    {
        // The filter "spring" also matches the experiment without variants, yet only the working
        // offer is expected, so a failing experiment does not spoil the others. The filter
        // "broken" matches nothing else, so its error code is reported. "winter" matches no
        // experiment, and that failure has no code.
        LoadOfferService().RequestGameWideOffer(RequestId, experimentFilter, [], []);
        WaitFor(() => _events.Count > 0);
        // Comparing the whole list also rules out a second event. In the case of "_sale" the
        // second offer has no name and the price 0, which explains the two spaces after the comma.
        Assert.Equal([expectedEvent], _events);
    }

    /// <summary>
    /// Changes the error codes in the response itself before it is converted to text, so that the
    /// notation does not count as a difference. Both "ExperimentDoesNotExist" and
    /// "EXPERIMENT_DOES_NOT_EXIST" become "EXPERIMENTDOESNOTEXIST".
    /// </summary>
    private static string Serialize(PallixGetAssignmentsResponse response)
    {
        // If a result has no error, the conditional assignment skips its right side too, so
        // successful results stay as they are.
        foreach (var result in response.data!)
        {
            // Both adapters return the same error code in different notations.
            result.error?.code = result.error.code!.Replace("_", "", StringComparison.Ordinal).ToUpperInvariant();
        }

        return JsonConvert.SerializeObject(response);
    }

    /// <summary>
    /// Gets the player ID through the real service, because the adapters expect the caller to
    /// provide it. No failure callback is passed, so the ID stays null if the lookup is refused.
    /// </summary>
    private string FetchQid()
    {
        string? playerId = null;
        ServiceUtils.LoadDependency<IQidService, QidService>().Get(qid => playerId = qid, null);
        WaitFor(() => playerId != null);
        return playerId!;
    }

    /// <summary>Sends an invalid request, and checks that one error with the given message is reported.</summary>
    private void AssertRequestFails(IQuenzaPallixAdapter adapter, string playerId, string expectedError)
    {
        // All failures checked here share this code, so the callers specify only the message.
        const int genericErrorCode = 10000;
        // A list instead of a single value makes repeated or contradictory callbacks visible.
        var results = new List<string>();
        adapter.GetAssignments(
            RequestId,
            playerId,
            new PallixGetAssignmentsRequest(),
            (_, _, _) => results.Add("succeeded"),
            (_, error, _) => results.Add($"{error.errorCode} {error.errorMessage}"));
        WaitFor(() => results.Count > 0);

        // A second result would arrive during this time.
        Host.Run(1);
        Assert.Equal([$"{genericErrorCode} {expectedError}"], results);
    }

    /// <summary>
    /// Loads the ID service first and attaches the listeners before returning, so no event of a
    /// later request is missed. A success is recorded as "request offer s1" followed by the data,
    /// and a failure as "request failed" followed by the code.
    /// </summary>
    private ICRMAssignmentService LoadAssignmentService()
    {
        ServiceUtils.LoadDependency<IQidService, QidService>();
        var service = ServiceUtils.LoadDependency<ICRMAssignmentService, QuenzaCRMAssignmentService>();
        service.AssignmentSuccess += (_, result) => _events.Add(
            $"{result.RequestId} {result.Variant} {result.VariableId} {result.VariableData}");
        service.AssignmentFail += (_, result) => _events.Add($"{result.RequestId} failed {result.ErrorCode}");
        return service;
    }

    /// <summary>
    /// Unlike the texts for assignments, these contain no request ID. All offers of one event are
    /// joined into one entry, so the length of the list equals the number of events, not of offers.
    /// </summary>
    private ICRMOfferService LoadOfferService()
    {
        ServiceUtils.LoadDependency<IQidService, QidService>();
        var service = ServiceUtils.LoadDependency<ICRMOfferService, QuenzaCRMOfferService>();
        service.OfferRequestSuccess += (_, result) => _events.Add(string.Join(", ", result.Offers.Select(
            static offer => $"{offer.Name} {offer.Price} {offer.Duration} {new CRMOffer(offer).IsOneTime}")));
        service.OfferRequestFail += (_, result) => _events.Add($"failed {result.ErrorCode}");
        return service;
    }

    /// <summary>
    /// The variables are inserted without quotes, so they must be a complete JSON object, or
    /// parsing throws. With two dollar signs, single braces are plain text and only double braces
    /// insert a value.
    /// </summary>
    private void SetOffer(string name, string variables) => Backend.Records<JsonNode>("experiments").Set(
        name, JsonNode.Parse($$"""{"isGamewide":true,"variants":[{"name":"offer","variables":{{variables}}}]}""")!);

    /// <summary>
    /// Changes only the environment and keeps the other default values, so a test can act as a
    /// production or staging build.
    /// </summary>
    private sealed class TestApplicationInfo(Environment environment) : DefaultApplicationInfo
    {
        public override Environment Environment => environment;
    }
}
