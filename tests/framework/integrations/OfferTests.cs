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

/// <summary>Variants and offers, from the publisher's experiments to the game.</summary>
public sealed class OfferTests : StudioClientTest
{
    private const string App = "5120347";
    private readonly List<string> _seen = [];

    public OfferTests()
    {
        ContextBuilder.Create()
            .BeginContext("ctx/crmservice").PutData("redeemcodeimpl", new Dictionary<string, ICRMServiceRedeemCode>()).PutData("quenzaappid", App).EndContext()
            .BeginContext("ctx/qh4").PutData("QuenzaAppId", App).EndContext()
            .BeginContext("ctx/quenzapallixservice").PutData("shared_secret", Secrets.Get("experiments-secret")).PutData("seed", Secrets.Get("experiments-seed"));
        ServiceUtils.LoadDependency<IQdkService, QdkService>();
        ServiceUtils.LoadDependency<ICRMService, CRMService>();
        Offer("spring_sale", """{"id":"s1","name":"Seeds","price":"12","savings":"0.5","duration":"60","is_one_time":"true","data":"{\"a\":1}"}""");
        Offer("summer_sale", """{"id":"s2","price":"many"}""");
        World.Records<JsonNode>("experiments").Set("spring_broken", JsonNode.Parse("""{"variants":[],"isGamewide":true}""")!);
    }

    /// <summary>With and without the publisher's SDK.</summary>
    [Fact]
    public void BothWaysBringTheSameRecords()
    {
        var answers = new List<string>();
        IQuenzaPallixAdapter[] ways =
        [
            new QdkPallixAdapter(ServiceLocator.Instance.GetService<IQdkService>(), "development"),
            QuenzaPallixFactory.Create(App, "3", "development"),
        ];
        Assert.IsType<QuenzaPallixAdapter>(ways[1]);
        foreach (var way in ways)
        {
            var count = answers.Count;
            var request = new PallixGetAssignmentsRequest
            {
                attributes = new() { ["level"] = 7, ["pet"] = null },
                assignments = [new() { ["experiment"] = "spring_sale" }, new() { ["moo"] = 1 }, new() { ["experiment"] = "summer_sale" }, new() { ["experiment"] = "none" }],
            };
            way.GetAssignments("id", PlayerId(), request, (id, answer, _) => answers.Add(id + Describe(answer)), (_, error, _) => answers.Add($"{error.errorMessage}"));
            Await(() => answers.Count > count);
        }

        Assert.Equal(answers[0], answers[1]);
        Assert.Contains("\"price\":12,\"savings\":0.5,\"duration\":60", answers[0], StringComparison.Ordinal);
        Assert.Contains("\"id\":\"s2\",\"bundle_id\":null,\"name\":null,\"description\":null,\"price\":0", answers[0], StringComparison.Ordinal);
        Assert.Contains(Console.All, static line => line.Contains("'price' cannot be convert to 'Int32'", StringComparison.Ordinal));
    }

    [Theory]
    [InlineData(true, "no number", "UNKNOWN")]
    [InlineData(false, "", "{}")]
    [InlineData(false, "7", "INVALID_JSON")]
    public void WhatCannotBeAskedOrReadEndsInTheFailure(bool isThroughSdk, string player, string expected)
    {
        var way = isThroughSdk
            ? new QdkPallixAdapter(ServiceLocator.Instance.GetService<IQdkService>(), null)
            : QuenzaPallixFactory.Create(App, "3", null);
        if (!isThroughSdk)
        {
            WebGateway.Handler = new Fixed(expected == "{}" ? System.Net.HttpStatusCode.Forbidden : System.Net.HttpStatusCode.OK, expected == "{}" ? "{}" : "moo");
        }

        way.GetAssignments("id", player, new PallixGetAssignmentsRequest(), (_, _, _) => _seen.Add("done"), (_, error, _) => _seen.Add($"{error.errorCode} {error.errorMessage}"));
        Await(() => _seen.Count > 0);
        Host.Run(1);
        Assert.Equal([$"10000 {expected}"], _seen);
    }

    [Theory]
    [InlineData(Environment.Production, "development", "production")]
    [InlineData(Environment.Staging, "development", "development")]
    [InlineData(Environment.Staging, null, "staging")]
    [InlineData(Environment.Test, "moon", "development")]
    public void PlayersGetOnlyWhatIsMeantForThem(Environment environment, string? wanted, string expected)
    {
        ApplicationInfo.ReplaceApplicationInfo(new Program(environment));
        Assert.Equal(expected, QuenzaPallixFactory.Create(App, "3", wanted).GetCurrentEnvironment());
        Assert.Equal(expected, new QdkPallixAdapter(ServiceLocator.Instance.GetService<IQdkService>(), wanted).GetCurrentEnvironment());
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(false, false)]
    [InlineData(false, true)]
    public void EachExperimentIsToldAloneAndInOrder(bool isThroughSdk, bool isFarAway)
    {
        if (isFarAway)
        {
            Connect();
        }

        ContextBuilder.Create().BeginContext("QuenzaPallix").PutData("UseQdkAdapter", isThroughSdk);
        var assignments = LoadAssignments();
        assignments.AssignmentFail += static (_, _) => throw new InvalidOperationException("The barn is full.");
        assignments.RequestAssignment("first", [], [new() { ["experiment"] = "spring_sale" }, new() { ["experiment"] = "none" }]);
        Await(() => _seen.Count == 2);
        Assert.Contains("Exception: InvalidOperationException: The barn is full.", Console.All);
        Assert.Equal(["first offer s1 {\"a\":1}", isThroughSdk ? "first failed ExperimentDoesNotExist" : "first failed EXPERIMENT_DOES_NOT_EXIST"], _seen);
    }

    [Fact]
    public void WhoHasNoPublishersIdGetsNothing()
    {
        World.Faults.Add(new Fault(FaultKind.Refusing) { Address = "qids/map" });
        LoadAssignments().RequestAssignment("first", [], [new() { ["experiment"] = "spring_sale" }]);
        Await(() => _seen.Count == 1);
        LoadOffers().RequestOffer("second", [], [new() { ["experiment"] = "spring_sale" }]);
        Await(() => _seen.Count == 2);
        LoadOffers().RequestGameWideOffer("third", "", [], []);
        Await(() => _seen.Count > 2);
        Assert.Equal(["first failed ", "failed "], _seen.Take(2));
        Assert.Contains(Console.All, static line => line.Contains("QID retrieval failed", StringComparison.Ordinal));
    }

    /// <summary>The map of the first request comes again with what was added to it.</summary>
    [Fact]
    public void TheStudiosAttributesComeAlongWithEachRequest()
    {
        World.Records<object>("attributes").Set(Player, new { level = 7, pets = 2 });
        ServiceLocator.Instance.GetService<ICRMService>().SetUserAttributesEnabled(true);
        var assignments = LoadAssignments();
        var attributes = new Dictionary<string, object?> { ["pets"] = 3 };
        for (var i = 1; i <= 2; i++)
        {
            assignments.RequestAssignment("id", attributes, [new() { ["experiment"] = "spring_sale" }]);
            Await(() => _seen.Count == i);
        }

        Assert.Equal(["level 7", "pets 3"], attributes.Select(static attribute => $"{attribute.Key} {attribute.Value}".Replace("request.custom.", "", StringComparison.Ordinal)).Order());
        World.Faults.Add(new Fault(FaultKind.Refusing) { Address = "user-attributes" });
        assignments.RequestAssignment("id", [], [new() { ["experiment"] = "spring_sale" }]);
        Await(() => _seen.Count == 3);
        Assert.All(_seen, static seen => Assert.StartsWith("id offer", seen, StringComparison.Ordinal));
    }

    [Theory]
    [InlineData("spring", "Seeds 12 00:01:00 True")]
    [InlineData("_sale", "Seeds 12 00:01:00 True,  0 00:00:00 False")]
    [InlineData("broken", "failed VARIANT_NOT_FOUND")]
    [InlineData("winter", "failed ")]
    public void OffersToAllPlayersComeInOneEvent(string filter, string expected)
    {
        LoadOffers().RequestGameWideOffer("id", filter, [], []);
        Await(() => _seen.Count > 0);
        Assert.Equal([expected], _seen);
    }

    private static string Describe(PallixGetAssignmentsResponse answer)
    {
        foreach (var result in answer.data!)
        {
            // Both name the error, each in its own way.
            result.error?.code = result.error.code!.Replace("_", "", StringComparison.Ordinal).ToUpperInvariant();
        }

        return JsonConvert.SerializeObject(answer);
    }

    private string PlayerId()
    {
        string? player = null;
        ServiceUtils.LoadDependency<IQidService, QidService>().Get(found => player = found, null);
        Await(() => player != null);
        return player!;
    }

    private ICRMAssignmentService LoadAssignments()
    {
        ServiceUtils.LoadDependency<IQidService, QidService>();
        var service = ServiceUtils.LoadDependency<ICRMAssignmentService, QuenzaCRMAssignmentService>();
        service.AssignmentSuccess += (_, answer) => _seen.Add($"{answer.RequestId} {answer.Variant} {answer.VariableId} {answer.VariableData}");
        service.AssignmentFail += (_, answer) => _seen.Add($"{answer.RequestId} failed {answer.ErrorCode}");
        return service;
    }

    private ICRMOfferService LoadOffers()
    {
        ServiceUtils.LoadDependency<IQidService, QidService>();
        var service = ServiceUtils.LoadDependency<ICRMOfferService, QuenzaCRMOfferService>();
        service.OfferRequestSuccess += (_, answer) => _seen.Add(string.Join(", ", answer.Offers.Select(
            static offer => $"{offer.Name} {offer.Price} {offer.Duration} {new CRMOffer(offer).IsOneTime}")));
        service.OfferRequestFail += (_, answer) => _seen.Add($"failed {answer.ErrorCode}");
        return service;
    }

    private void Offer(string name, string variables) => World.Records<JsonNode>("experiments").Set(
        name, JsonNode.Parse($$"""{"isGamewide":true,"variants":[{"name":"offer","variables":{{variables}}}]}""")!);

    private sealed class Program(Environment environment) : DefaultApplicationInfo
    {
        public override Environment Environment => environment;
    }
}
