/*
 * Sends lookups through a small adapter to an embedded backend and checks what the client accepts,
 * rejects, throws and logs. The constructor prepares the game context, a stored record and the
 * HTTP handler, so a test only has to choose a secret, a fault or a transport. SendLookup then
 * builds the request, sends it by POST or by signed GET, and runs frames until a callback has
 * delivered a response or an error. The secret and the order of the hashed values must match on
 * both sides, so they can only be changed together.
 */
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
    private const int GenericError = 10000;
    private const int InvalidRequestError = 10006;
    private const int RestApiUrlUndefinedError = 60400018;
    private const int RestApiInvalidPathError = 60400019;
    /// <summary>
    /// GetSecret in the constructor puts "the " before the requested name, and this text has to
    /// keep that form. Otherwise client and backend would use different secrets, and correctly
    /// signed lookups would fail.
    /// </summary>
    private const string LookupSecret = "the lookup-secret";

    /// <summary>An ID with characters that must be escaped in a URL.</summary>
    private const string PlayerId = "hen&cock #1+50%";

    private readonly BackendState _backend;
    private BackendServer? _server;

    public SignedAdapterTests()
    {
        ContextBuilder.Create().BeginContext("ctx/common").PutData("appid", "orchadoa");
        _backend = new BackendState(
            new BackendSettings { Clock = Clock.Source, GetSecret = static name => $"the {name}", HasDeveloperAccess = true });
        // The record's name is the namespace, the variant key and the key, whereas the URL and the
        // hash put the key before the variant key. The umlauts reveal encoding errors, and the log
        // test searches for the token.
        _backend.Records<object>("lookup").Set("farm/a b/hay?", new { text = "Grüße", token = "s3cr3t" });
        // The base constructor has already installed its own recording server, which this
        // replaces. ReceivedRequests therefore stays empty in these tests.
        SharedHttp.Handler = _backend.CreateHandler();
    }

    public override void Dispose()
    {
        // The server stops first because it works with the backend, which is disposed last. If no
        // test has started a server, the whole chain is skipped, including the wait.
        _server?.DisposeAsync().AsTask().Wait(TimeSpan.FromSeconds(20));
        base.Dispose();
        _backend.Dispose();
    }

    /// <summary>Clients send a POST request, or a GET request with a signed URL.</summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(false, true)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void ACorrectlySignedResponseIsAccepted(bool isUrlSigned, bool isOverNetwork)
    {
        if (isOverNetwork)
        {
            _server = BackendServer.Start(_backend).Result;
            SharedHttp.Handler = new RemoteBackendHandler(_server.Address, new SocketsHttpHandler());
        }

        var response = SendLookup(LookupSecret, isUrlSigned).Response!;
        Assert.Equal("ok", response.status);
        Assert.Equal("Grüße", (string?)response.value["text"]);
        Assert.Contains("\"header\":", response.rawResponse, StringComparison.Ordinal);
    }

    /// <summary>The backend checks the signature of a URL, but not that of this POST request.</summary>
    [Theory]
    [InlineData(false, GenericError, "response validation has failed", HttpError.Unknown)]
    [InlineData(true, InvalidRequestError, "The signature is wrong.", HttpError.Network)]
    public void AWronglySignedResponseIsRejected(
        bool isUrlSigned, int expectedErrorCode, string expectedMessage, HttpError expectedErrorType)
    {
        // Only the client's secret is wrong. A POST request is answered, and the client then
        // discards the response with its generic error. A GET request is already refused by the
        // backend, whose more specific error comes back.
        var (response, error) = SendLookup("another secret", isUrlSigned);
        Assert.Null(response);
        Assert.Equal(expectedErrorCode, error!.errorCode);
        Assert.Equal(expectedMessage, error.errorMessage);
        Assert.Equal(expectedErrorType, error.errorType);
    }

    /// <summary>
    /// Uses the same wrong secret as the rejected POST request above, so the flag alone makes the
    /// difference.
    /// </summary>
    [Fact]
    public void TheValidationOfAResponseCanBeSkipped() =>
        Assert.NotNull(SendLookup("another secret", isUrlSigned: false, skipValidation: true).Response);

    /// <summary>
    /// An expired request yields the specific code 10006 and a network error, while the other three
    /// faults end in the generic code 10000.
    /// </summary>
    [Theory]
    [InlineData(FaultKind.Expired, InvalidRequestError, HttpError.Network)]
    [InlineData(FaultKind.Refusing, GenericError, HttpError.Unknown)]
    [InlineData(FaultKind.Broken, GenericError, HttpError.Unknown)]
    [InlineData(FaultKind.Lost, GenericError, HttpError.Unknown)]
    public void EveryFailureReturnsAnErrorRecord(FaultKind fault, int expectedErrorCode, HttpError expectedErrorType)
    {
        _backend.Faults.Add(new Fault(fault));
        var (response, error) = SendLookup(LookupSecret, isUrlSigned: false);
        Assert.Null(response);
        Assert.Equal(expectedErrorCode, error!.errorCode);
        Assert.Equal(expectedErrorType, error.errorType);
        Assert.Equal("error", error.status);
        Assert.NotEmpty(error.errorMessage!);
    }

    /// <summary>
    /// Both mistakes throw from the call itself, which is why null callbacks suffice. The empty
    /// path is reported as such although the URL is missing too, so the path is checked first.
    /// </summary>
    [Fact]
    public void AMissingUrlOrPathThrowsAtOnce()
    {
        // The game runs in the production environment, which has no URL here.
        var urls = new Dictionary<Environment, string> { [Environment.Test] = "x" };
        var adapter = new LookupAdapter(new RestAdapterData("LOOKUP", "4.3.0", "x", urls));
        Assert.Equal(RestApiUrlUndefinedError, GetErrorCode("/get"));
        Assert.Equal(RestApiInvalidPathError, GetErrorCode(""));

        int GetErrorCode(string path)
        {
            var exception = Assert.Throws<VXException>(
                () => adapter.SendPost(new LookupRequest(), path, null!, null!, skipValidation: false));
            return exception.ErrorCode;
        }
    }

    [Fact]
    public void AHashNeedsAtLeastOneValue() => Assert.Null(RestUtils.CreateHeaderHash("secret"));

    [Fact]
    public void TheDebugLogContainsNoSecrets()
    {
        Logger.GlobalSettings.Level = LogLevel.Debug;
        SendLookup(LookupSecret, isUrlSigned: false);
        // Shows that the response was logged at all. Without this, the two negative assertions
        // would also pass on an empty log.
        Assert.True(Console.Contains("-- ResponseData : {\"status\":\"ok\""));
        Assert.False(Console.Contains("s3cr3t"));
        Assert.False(Console.Contains(LookupSecret));
    }

    /// <summary>Looks up a value and returns either the response or the error.</summary>
    /// <param name="secret">The secret with which the client signs requests and verifies responses.</param>
    /// <param name="isUrlSigned">Whether to send a GET request with a signed URL instead of a POST request.</param>
    /// <param name="skipValidation">Whether to accept any response.</param>
    private (LookupResponse? Response, RestErrorResponse? Error) SendLookup(string secret, bool isUrlSigned, bool skipValidation = false)
    {
        var urls = new Dictionary<Environment, string> { [Environment.Production] = "https://lookup.vrelworks.example" };
        var adapter = new LookupAdapter(new RestAdapterData("LOOKUP", "4.3.0", secret, urls));
        var results = new List<(LookupResponse?, RestErrorResponse?)>();
        var request = new LookupRequest();
        Assert.True(request.Validate());
        if (isUrlSigned)
        {
            // The hash covers the raw values, not the escaped ones that SendGet puts into the
            // path. Another order of the values would give another hash, which the backend would
            // refuse.
            request.header = RestUtils.CreateHeaderHash(secret, request.userId, request.@namespace, request.key, request.variantKey);
            adapter.SendGet(request, OnSuccess, OnError, skipValidation);
        }
        else
        {
            adapter.SendPost(request, "/get", OnSuccess, OnError, skipValidation);
        }

        // The callbacks must not run inside the call that sends the request. They arrive while
        // WaitFor runs frames, and Assert.Single then fails if there has been more than one.
        Assert.Empty(results);
        WaitFor(() => results.Count > 0);
        return Assert.Single(results);

        void OnSuccess(LookupResponse response) => results.Add((response, null));

        void OnError(RestErrorResponse error) => results.Add((null, error));
    }

    /// <summary>Requests the value that the backend stores as "farm/a b/hay?".</summary>
    private sealed class LookupRequest() : RestBaseRequest(PlayerId, "4.3.0", null)
    {
        public string @namespace = "farm";
        public string variantKey = "a b";
        public string key = "hay?";
    }

    private sealed class LookupResponse : RestBaseResponse
    {
        public JObject value = [];

        /// <summary>
        /// For the timestamp 5 and the secret "abc", this gives "5-abc". A client with another
        /// secret gets another text, so its validation fails.
        /// </summary>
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
            // Each value is escaped on its own, so the slashes between them remain separators.
            // Unescaped, the question mark of "hay?" would end the path and start the query.
            var path = $"/get/{request.@namespace.ToPathValue()}/{request.key.ToPathValue()}/{request.variantKey.ToPathValue()}";
            var query = new Dictionary<string, string> { ["h"] = request.header!, ["u"] = request.userId! };
            Get(path, query, onFound, onError, skipValidation);
        }
    }
}
