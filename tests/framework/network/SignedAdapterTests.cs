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

/// <summary>Tests signed requests with the backend's lookup service, which signs and verifies with its own code.</summary>
public sealed class SignedAdapterTests : NetworkTest
{
    private const int RestApiUrlUndefinedError = 60400018;
    private const int RestApiInvalidPathError = 60400019;
    private const string PlayerId = "hen&cock #1+50%";
    private readonly BackendState _backend;
    private BackendServer? _server;

    public SignedAdapterTests()
    {
        ContextBuilder.Create().BeginContext("ctx/common").PutData("appid", "orchadoa");
        _backend = new BackendState(
            new BackendSettings { Clock = Clock.Source, GetSecret = static name => $"the {name}", HasDeveloperAccess = true });
        _backend.Records<object>("lookup").Set("farm/a b/hay?", new { text = "Grüße", token = "s3cr3t" });
        WebGateway.Handler = _backend.CreateHandler();
    }

    public override void Dispose()
    {
        _server?.DisposeAsync().AsTask().Wait(TimeSpan.FromSeconds(20));
        base.Dispose();
        _backend.Dispose();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void OnlyCorrectlySignedResponsesAreAccepted(bool isOverNetwork)
    {
        if (isOverNetwork)
        {
            _server = BackendServer.Start(_backend).Result;
            WebGateway.Handler = new RemoteBackendHandler(_server.Address, new SocketsHttpHandler());
        }

        foreach (var isSignedAddress in new[] { false, true })
        {
            var receivedResponse = SendLookup("the lookup-secret", isSignedAddress).LookupResponse!;
            Assert.Equal("ok", receivedResponse.status);
            Assert.Equal("Grüße", (string?)receivedResponse.value["text"]);
            Assert.Contains("\"header\":", receivedResponse.rawResponse, StringComparison.Ordinal);
        }

        var (rejectedResponse, error) = SendLookup("another secret", isSignedAddress: false);
        Assert.Null(rejectedResponse);
        Assert.Equal(10000, error!.errorCode);
        Assert.Equal("response validation has failed", error.errorMessage);
        Assert.Equal(HttpError.Unknown, error.errorType);

        // With a signed URL, the backend itself refuses the request.
        error = SendLookup("another secret", isSignedAddress: true).Error;
        Assert.Equal(10006, error!.errorCode);
        Assert.Equal("The signature is wrong.", error.errorMessage);
        Assert.Equal(HttpError.Network, error.errorType);
        Assert.NotNull(SendLookup("another secret", isSignedAddress: false, skipValidation: true).LookupResponse);
    }

    [Theory]
    [InlineData(FaultKind.Expired, 10006, HttpError.Network)]
    [InlineData(FaultKind.Refusing, 10000, HttpError.Unknown)]
    [InlineData(FaultKind.Broken, 10000, HttpError.Unknown)]
    [InlineData(FaultKind.Lost, 10000, HttpError.Unknown)]
    public void EveryFailureReturnsAnErrorRecord(FaultKind fault, int code, HttpError type)
    {
        _backend.Faults.Add(new Fault(fault));
        var (response, error) = SendLookup("the lookup-secret", isSignedAddress: false);
        Assert.Null(response);
        Assert.Equal(code, error!.errorCode);
        Assert.Equal(type, error.errorType);
        Assert.Equal("error", error.status);
        Assert.NotEmpty(error.errorMessage!);
    }

    [Fact]
    public void MissingSettingsThrowAtOnce()
    {
        var adapter = new LookupAdapter(
            new RestAdapterData("LOOKUP", "4.3.0", "x", new Dictionary<Environment, string> { [Environment.Test] = "x" }));
        Assert.Equal(RestApiUrlUndefinedError, GetErrorCode("/get"));
        Assert.Equal(RestApiInvalidPathError, GetErrorCode(""));
        Assert.Null(RestUtils.CreateHeaderHash("secret"));

        int GetErrorCode(string path)
        {
            var error = Assert.Throws<VXException>(() => adapter.SendPost(new LookupRequest(), path, null!, null!, skipValidation: false));
            return error.ErrorCode;
        }
    }

    [Fact]
    public void TheDebugLogContainsNoSecrets()
    {
        Logger.GlobalSettings.Level = LogLevel.Debug;
        SendLookup("the lookup-secret", isSignedAddress: false);
        Assert.Contains(Console.Lines, static line => line.Contains("-- ResponseData : {\"status\":\"ok\"", StringComparison.Ordinal));
        Assert.DoesNotContain(Console.Lines, static line => line.Contains("s3cr3t", StringComparison.Ordinal));
        Assert.DoesNotContain(Console.Lines, static line => line.Contains("the lookup-secret", StringComparison.Ordinal));
    }

    private (LookupResponse? LookupResponse, RestErrorResponse? Error) SendLookup(
        string secret, bool isSignedAddress, bool skipValidation = false)
    {
        var adapter = new LookupAdapter(new RestAdapterData(
            "LOOKUP", "4.3.0", secret, new Dictionary<Environment, string> { [Environment.Production] = "https://lookup.vrelworks.example" }));
        var results = new List<(LookupResponse?, RestErrorResponse?)>();
        var request = new LookupRequest();
        Assert.True(request.Validate());
        if (isSignedAddress)
        {
            request.header = RestUtils.CreateHeaderHash(secret, request.userId, request.@namespace, request.key, request.variantKey);
            adapter.SendGet(request, found => results.Add((found, null)), error => results.Add((null, error)), skipValidation);
        }
        else
        {
            adapter.SendPost(request, "/get", found => results.Add((found, null)), error => results.Add((null, error)), skipValidation);
        }

        Assert.Empty(results);
        WaitFor(() => results.Count > 0);
        return Assert.Single(results);
    }

    private sealed class LookupRequest() : RestBaseRequest(PlayerId, "4.3.0", null)
    {
        public string @namespace = "farm";
        public string variantKey = "a b";
        public string key = "hay?";
    }

    private sealed class LookupResponse : RestBaseResponse
    {
        public JObject value = [];

        public override string CreateValidationString(string sharedSecret) => $"{responseTimestamp}-{sharedSecret}";
    }

    private sealed class LookupAdapter(RestAdapterData data) : AbstractApiAdapter(data)
    {
        public void SendPost(
            LookupRequest request,
            string path,
            RestConsts.InternalSuccessHandler<LookupResponse> onFound,
            RestConsts.InternalErrorHandler onError,
            bool skipValidation) => Post(request, path, onFound, onError, skipValidation);

        public void SendGet(
            LookupRequest request,
            RestConsts.InternalSuccessHandler<LookupResponse> onFound,
            RestConsts.InternalErrorHandler onError,
            bool skipValidation)
        {
            var path = $"/get/{request.@namespace.ToPathValue()}/{request.key.ToPathValue()}/{request.variantKey.ToPathValue()}";
            var query = new Dictionary<string, string> { ["h"] = request.header!, ["u"] = request.userId! };
            Get(path, query, onFound, onError, skipValidation);
        }
    }
}
