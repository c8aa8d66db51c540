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
    private const string AppId = "5120347";
    private readonly List<string> _events = [];

    public OfferTests()
    {
        ContextBuilder.Create().BeginContext("ctx/crmservice")
            .PutData("redeemcodeimpl", new Dictionary<string, ICRMServiceRedeemCode>())
            .PutData("quenzaappid", AppId);
        ContextBuilder.Create().BeginContext("ctx/qh4").PutData("QuenzaAppId", AppId);
        ContextBuilder.Create().BeginContext("ctx/quenzapallixservice")
            .PutData("shared_secret", Secrets.Get("experiments-secret"))
            .PutData("seed", Secrets.Get("experiments-seed"));
        ServiceUtils.LoadDependency<IQdkService, QdkService>();
        ServiceUtils.LoadDependency<ICRMService, CRMService>();
        SetOffer(
            "spring_sale",
            """{"id":"s1","name":"Seeds","price":"12","savings":"0.5","duration":"60","is_one_time":"true","data":"{\"a\":1}"}""");
        SetOffer("summer_sale", """{"id":"s2","price":"many"}""");
        Backend.Records<JsonNode>("experiments").Set("spring_broken", JsonNode.Parse("""{"variants":[],"isGamewide":true}""")!);
    }

    /// <summary>One adapter uses the publisher's SDK, and the other sends its own requests.</summary>
    [Fact]
    public void BothAdaptersReturnTheSameRecords()
    {
        var responses = new List<string>();
        IQuenzaPallixAdapter[] adapters =
        [
            new QdkPallixAdapter(ServiceLocator.Instance.GetService<IQdkService>(), "development"),
            QuenzaPallixFactory.Create(AppId, "3", "development"),
        ];
        Assert.IsType<QuenzaPallixAdapter>(adapters[1]);
        foreach (var adapter in adapters)
        {
            var count = responses.Count;
            var request = new PallixGetAssignmentsRequest
            {
                attributes = new() { ["level"] = 7, ["pet"] = null },
                assignments =
                [
                    new() { ["experiment"] = "spring_sale" },
                    new() { ["moo"] = 1 },
                    new() { ["experiment"] = "summer_sale" },
                    new() { ["experiment"] = "none" },
                ],
            };
            adapter.GetAssignments(
                "id",
                FetchQid(),
                request,
                (id, response, _) => responses.Add(id + Serialize(response)),
                (_, error, _) => responses.Add($"{error.errorMessage}"));
            WaitFor(() => responses.Count > count);
        }

        Assert.Equal(responses[0], responses[1]);
        Assert.Contains("\"price\":12,\"savings\":0.5,\"duration\":60", responses[0], StringComparison.Ordinal);
        Assert.Contains(
            "\"id\":\"s2\",\"bundle_id\":null,\"name\":null,\"description\":null,\"price\":0", responses[0], StringComparison.Ordinal);
        Assert.Contains(Console.Lines, static line => line.Contains("'price' cannot be convert to 'Int32'", StringComparison.Ordinal));
    }

    [Theory]
    [InlineData(true, "no number", "UNKNOWN")]
    [InlineData(false, "", "{}")]
    [InlineData(false, "7", "INVALID_JSON")]
    public void InvalidRequestsAndResponsesAreFailures(bool usesSdk, string player, string expected)
    {
        var adapter = usesSdk
            ? new QdkPallixAdapter(ServiceLocator.Instance.GetService<IQdkService>(), environmentOverride: null)
            : QuenzaPallixFactory.Create(AppId, "3", null);
        if (!usesSdk)
        {
            WebGateway.Handler = expected == "{}"
                ? new FixedResponseHandler(System.Net.HttpStatusCode.Forbidden, "{}")
                : new FixedResponseHandler(System.Net.HttpStatusCode.OK, "moo");
        }

        adapter.GetAssignments(
            "id",
            player,
            new PallixGetAssignmentsRequest(),
            (_, _, _) => _events.Add("done"),
            (_, error, _) => _events.Add($"{error.errorCode} {error.errorMessage}"));
        WaitFor(() => _events.Count > 0);
        Host.Run(1);
        Assert.Equal([$"10000 {expected}"], _events);
    }

    [Theory]
    [InlineData(Environment.Production, "development", "production")]
    [InlineData(Environment.Staging, "development", "development")]
    [InlineData(Environment.Staging, null, "staging")]
    [InlineData(Environment.Test, "moon", "development")]
    public void PlayersReceiveOnlyProductionExperiments(Environment environment, string? requested, string expected)
    {
        ApplicationInfo.ReplaceApplicationInfo(new TestApplicationInfo(environment));
        Assert.Equal(expected, QuenzaPallixFactory.Create(AppId, "3", requested).GetCurrentEnvironment());
        Assert.Equal(expected, new QdkPallixAdapter(ServiceLocator.Instance.GetService<IQdkService>(), requested).GetCurrentEnvironment());
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(false, false)]
    [InlineData(false, true)]
    public void EachExperimentIsReportedInOrder(bool usesSdk, bool isOverNetwork)
    {
        if (isOverNetwork)
        {
            ConnectOverNetwork();
        }

        ContextBuilder.Create().BeginContext("QuenzaPallix").PutData("UseQdkAdapter", usesSdk);
        var assignments = LoadAssignments();
        assignments.AssignmentFail += static (_, _) => throw new InvalidOperationException("The barn is full.");
        assignments.RequestAssignment("first", [], [new() { ["experiment"] = "spring_sale" }, new() { ["experiment"] = "none" }]);
        WaitFor(() => _events.Count == 2);
        Assert.Contains("Exception: InvalidOperationException: The barn is full.", Console.Lines);
        Assert.Equal(
            ["first offer s1 {\"a\":1}", usesSdk ? "first failed ExperimentDoesNotExist" : "first failed EXPERIMENT_DOES_NOT_EXIST"],
            _events);
    }

    [Fact]
    public void PlayersWithoutAnIdReceiveNoOffers()
    {
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = "qids/map" });
        LoadAssignments().RequestAssignment("first", [], [new() { ["experiment"] = "spring_sale" }]);
        WaitFor(() => _events.Count == 1);
        LoadOffers().RequestOffer("second", [], [new() { ["experiment"] = "spring_sale" }]);
        WaitFor(() => _events.Count == 2);
        LoadOffers().RequestGameWideOffer("third", "", [], []);
        WaitFor(() => _events.Count > 2);
        Assert.Equal(["first failed ", "failed "], _events.Take(2));
        Assert.Contains(Console.Lines, static line => line.Contains("QID retrieval failed", StringComparison.Ordinal));
    }

    /// <summary>The attributes are added to the caller's dictionary, which is used again for the second request.</summary>
    [Fact]
    public void PlayerAttributesAreAddedToEachRequest()
    {
        Backend.Records<object>("attributes").Set(PlayerId, new { level = 7, pets = 2 });
        ServiceLocator.Instance.GetService<ICRMService>().SetUserAttributesEnabled(true);
        var assignments = LoadAssignments();
        var attributes = new Dictionary<string, object?> { ["pets"] = 3 };
        for (var i = 1; i <= 2; i++)
        {
            assignments.RequestAssignment("id", attributes, [new() { ["experiment"] = "spring_sale" }]);
            WaitFor(() => _events.Count == i);
        }

        var texts = attributes.Select(
            static attribute => $"{attribute.Key} {attribute.Value}".Replace("request.custom.", "", StringComparison.Ordinal));
        Assert.Equal(["level 7", "pets 3"], texts.Order());
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = "user-attributes" });
        assignments.RequestAssignment("id", [], [new() { ["experiment"] = "spring_sale" }]);
        WaitFor(() => _events.Count == 3);
        Assert.All(_events, static reportedEvent => Assert.StartsWith("id offer", reportedEvent, StringComparison.Ordinal));
    }

    [Theory]
    [InlineData("spring", "Seeds 12 00:01:00 True")]
    [InlineData("_sale", "Seeds 12 00:01:00 True,  0 00:00:00 False")]
    [InlineData("broken", "failed VARIANT_NOT_FOUND")]
    [InlineData("winter", "failed ")]
    public void GameWideOffersArriveInOneEvent(string filter, string expected)
    {
        LoadOffers().RequestGameWideOffer("id", filter, [], []);
        WaitFor(() => _events.Count > 0);
        Assert.Equal([expected], _events);
    }

    private static string Serialize(PallixGetAssignmentsResponse response)
    {
        foreach (var result in response.data!)
        {
            // Both adapters return the same error code in different notations.
            result.error?.code = result.error.code!.Replace("_", "", StringComparison.Ordinal).ToUpperInvariant();
        }

        return JsonConvert.SerializeObject(response);
    }

    private string FetchQid()
    {
        string? player = null;
        ServiceUtils.LoadDependency<IQidService, QidService>().Get(qid => player = qid, null);
        WaitFor(() => player != null);
        return player!;
    }

    private ICRMAssignmentService LoadAssignments()
    {
        ServiceUtils.LoadDependency<IQidService, QidService>();
        var service = ServiceUtils.LoadDependency<ICRMAssignmentService, QuenzaCRMAssignmentService>();
        service.AssignmentSuccess += (_, result) => _events.Add(
            $"{result.RequestId} {result.Variant} {result.VariableId} {result.VariableData}");
        service.AssignmentFail += (_, result) => _events.Add($"{result.RequestId} failed {result.ErrorCode}");
        return service;
    }

    private ICRMOfferService LoadOffers()
    {
        ServiceUtils.LoadDependency<IQidService, QidService>();
        var service = ServiceUtils.LoadDependency<ICRMOfferService, QuenzaCRMOfferService>();
        service.OfferRequestSuccess += (_, result) => _events.Add(string.Join(", ", result.Offers.Select(
            static offer => $"{offer.Name} {offer.Price} {offer.Duration} {new CRMOffer(offer).IsOneTime}")));
        service.OfferRequestFail += (_, result) => _events.Add($"failed {result.ErrorCode}");
        return service;
    }

    private void SetOffer(string name, string variables) => Backend.Records<JsonNode>("experiments").Set(
        name, JsonNode.Parse($$"""{"isGamewide":true,"variants":[{"name":"offer","variables":{{variables}}}]}""")!);

    private sealed class TestApplicationInfo(Environment environment) : DefaultApplicationInfo
    {
        public override Environment Environment => environment;
    }
}
