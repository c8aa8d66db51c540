using Backend;
using Backend.Host;
using Newtonsoft.Json.Linq;
using Nexo;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Network;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.Rest;
using Vrelworks.Framework.Core.Network.Rest.Request;
using Vrelworks.Framework.Core.Network.Rest.Response;
using Vrelworks.Framework.Logging;
using Xunit;
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Framework.Tests.Network;

/// <summary>The signed layer before the backend's lookup service, which signs and checks with code of its own.</summary>
public sealed class SignedAdapterTests : NetworkTest
{
    private const string Player = "hen&cock #1+50%";
    private readonly BackendState _world;
    private BackendServer? _server;

    public SignedAdapterTests()
    {
        ContextBuilder.Create().BeginContext("ctx/common").PutData("appid", "orchadoa");
        _world = new BackendState(new BackendSettings { Clock = Clock.Source, Secret = static name => $"the {name}", HasControls = true });
        _world.Records<object>("lookup").Set("farm/a b/hay?", new { text = "Grüße", token = "s3cr3t" });
        WebGateway.Handler = _world.CreateHandler();
    }

    public override void Dispose()
    {
        _server?.DisposeAsync().AsTask().Wait(TimeSpan.FromSeconds(20));
        base.Dispose();
        _world.Dispose();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AnswersArriveWithTheRightSignatureOnly(bool isConnected)
    {
        if (isConnected)
        {
            _server = BackendServer.Start(_world).Result;
            WebGateway.Handler = new RemoteBackendHandler(_server.Address, new SocketsHttpHandler());
        }

        foreach (var isSignedAddress in new[] { false, true })
        {
            var found = Ask("the lookup-secret", isSignedAddress).Found!;
            Assert.Equal(("ok", "Grüße"), (found.status, (string?)found.value["text"]));
            Assert.Contains("\"header\":", found.rawResponse, StringComparison.Ordinal);
        }

        var (answer, error) = Ask("another secret", isSignedAddress: false);
        Assert.Null(answer);
        Assert.Equal((10000, "response validation has failed", HttpError.Unknown), (error!.errorCode, error.errorMessage, error.errorType));

        // Here the backend is the one who refuses.
        error = Ask("another secret", isSignedAddress: true).Error;
        Assert.Equal((10006, "The signature is wrong.", HttpError.Network), (error!.errorCode, error.errorMessage, error.errorType));
        Assert.NotNull(Ask("another secret", isSignedAddress: false, skipValidation: true).Found);
    }

    [Theory]
    [InlineData(FaultKind.Expired, 10006, HttpError.Network)]
    [InlineData(FaultKind.Refusing, 10000, HttpError.Unknown)]
    [InlineData(FaultKind.Broken, 10000, HttpError.Unknown)]
    [InlineData(FaultKind.Lost, 10000, HttpError.Unknown)]
    public void EveryFailureIsAnErrorRecord(FaultKind fault, int code, HttpError type)
    {
        _world.Faults.Add(new Fault(fault));
        var (found, error) = Ask("the lookup-secret", isSignedAddress: false);
        Assert.Null(found);
        Assert.Equal((code, type, "error"), (error!.errorCode, error.errorType, error.status));
        Assert.NotEmpty(error.errorMessage!);
    }

    [Fact]
    public void WhatIsMissingInTheSettingsIsToldAtOnce()
    {
        var lookup = new Lookup(new RestAdapterData("LOOKUP", "4.3.0", "x", new Dictionary<Environment, string> { [Environment.Test] = "x" }));
        Assert.Equal(60400018, Assert.Throws<VXException>(() => lookup.Ask(new Question(), "/get", null!, null!, false)).ErrorCode);
        Assert.Equal(60400019, Assert.Throws<VXException>(() => lookup.Ask(new Question(), "", null!, null!, false)).ErrorCode);
        Assert.Null(RestUtils.CreateHeaderHash("secret"));
    }

    [Fact]
    public void TheMostTalkativeLogShowsNoSecrets()
    {
        Logger.GlobalSettings.Level = LogLevel.Debug;
        Ask("the lookup-secret", isSignedAddress: false);
        Assert.Contains(Console.All, static line => line.Contains("-- ResponseData : {\"status\":\"ok\"", StringComparison.Ordinal));
        Assert.DoesNotContain(Console.All, static line => line.Contains("s3cr3t", StringComparison.Ordinal) || line.Contains("the lookup-secret", StringComparison.Ordinal));
    }

    private (Found? Found, RestErrorResponse? Error) Ask(string secret, bool isSignedAddress, bool skipValidation = false)
    {
        var lookup = new Lookup(new RestAdapterData(
            "LOOKUP", "4.3.0", secret, new Dictionary<Environment, string> { [Environment.Production] = "https://lookup.vrelworks.example" }));
        var ends = new List<(Found?, RestErrorResponse?)>();
        var question = new Question();
        Assert.True(question.Validate());
        if (isSignedAddress)
        {
            question.header = RestUtils.CreateHeaderHash(secret, question.userId, question.@namespace, question.key, question.variantKey);
            lookup.Fetch(question, found => ends.Add((found, null)), error => ends.Add((null, error)), skipValidation);
        }
        else
        {
            lookup.Ask(question, "/get", found => ends.Add((found, null)), error => ends.Add((null, error)), skipValidation);
        }

        Assert.Empty(ends);
        Await(() => ends.Count > 0);
        return Assert.Single(ends);
    }

    private sealed class Question() : RestBaseRequest(Player, "4.3.0", null)
    {
        public string @namespace = "farm";
        public string variantKey = "a b";
        public string key = "hay?";
    }

    private sealed class Found : RestBaseResponse
    {
        public JObject value = [];

        public override string CreateValidationString(string sharedSecret) => $"{responseTimestamp}-{sharedSecret}";
    }

    private sealed class Lookup(RestAdapterData data) : AbstractApiAdapter(data)
    {
        public void Ask(
            Question question, string path, RestConsts.InternalSuccessHandler<Found> onFound, RestConsts.InternalErrorHandler onError, bool skip) =>
            Post(question, path, onFound, onError, skip);

        public void Fetch(
            Question question, RestConsts.InternalSuccessHandler<Found> onFound, RestConsts.InternalErrorHandler onError, bool skip) => Get(
            $"/get/{question.@namespace.ToPathValue()}/{question.key.ToPathValue()}/{question.variantKey.ToPathValue()}",
            new Dictionary<string, string> { ["h"] = question.header!, ["u"] = question.userId! },
            onFound,
            onError,
            skip);
    }
}
