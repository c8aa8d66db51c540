/*
 * Follows requests of an example client from their properties to the URL, headers and body, and
 * the simulated server's answers back to a typed response or an error. Most checks compare what
 * the server has recorded in ReceivedRequests with what the task or callback delivers. The cache
 * tests work differently: they change ServerResponse between two equal orders, so the returned
 * number of eggs tells whether the server or the cache has answered. Time comes from Host.Now,
 * which tests move forward to age tokens and cached responses. The last tests cover the tokens
 * themselves, which are decoded, expired and stored without a request.
 */
using System.Text;
using Framework.Tests.Bridge;
using Nexo;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Json;
using Vrelworks.Framework.Core.Network;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Adapter;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Jwt;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Utils;
using Xunit;
using Assert = Xunit.Assert;

namespace Framework.Tests.Network;

/// <summary>
/// Tests the base classes for clients of web services, with <see cref="EggClient"/> as an example. They build requests from the attributes
/// of properties.
/// </summary>
public sealed class UnifiedClientTests : NetworkTest
{
    /// <summary>The headers that each request contains by default.</summary>
    private const string FarmHeaders = "farm=hill secret-of-the-base=egg";

    private readonly EggClient _client;

    // The client must be created after the engine has been reset.
    public UnifiedClientTests() => _client = new EggClient();

    /// <summary>
    /// The expected path is null if the request has no property for a placeholder. With a second dollar sign, such a placeholder is optional
    /// and stays in the URL. The standard port 443 is omitted.
    /// </summary>
    [Theory]
    [InlineData("/${farm}/eggs", "hill", null, "/hill/eggs")]
    [InlineData("/${farm}/eggs", "a b", "light brown", "/a%20b/eggs?colour=light brown")]
    [InlineData("/${farm}/eggs", "../${farm}?#%", "a&b=c#+%", "/..%2F${farm}%3F%23%25/eggs?colour=a%26b=c%23%2B%25")]
    [InlineData("/${farm}/eggs", null, null, "//eggs")]
    [InlineData(":443/eggs?page=2", "hill", "white", "/eggs?page=2&colour=white")]
    [InlineData(":8443/eggs", "hill", null, ":8443/eggs")]
    [InlineData("/$${barn}", "hill", null, "/$${barn}")]
    [InlineData("/${barn}", "hill", null, null)]
    public void ParametersAreEscapedInTheUrl(string path, string? farm, string? colour, string? expectedPath)
    {
        var request = new EggRequest { Path = path, Farm = farm, Colour = colour };
        // A property that exists but is null fills its placeholder with nothing, hence "//eggs",
        // whereas a placeholder without a property makes the whole URL null. Inserted text is not
        // searched for placeholders again: "../${farm}" keeps its placeholder, and its slash
        // becomes %2F, so it remains one path segment. In a query, spaces and equals signs stay,
        // while &, #, + and % are escaped.
        var url = URApiUtils.InjectParametersToUrl(request, request.Url);

        // Braces are escaped too, but the expected paths contain them for readability.
        var readableUrl = url?.Replace("%7B", "{", StringComparison.Ordinal).Replace("%7D", "}", StringComparison.Ordinal);
        Assert.Equal(expectedPath == null ? null : $"https://farm.example{expectedPath}", readableUrl);
    }

    /// <summary>
    /// The first parameter follows a question mark, or an ampersand if the URL already has a query.
    /// The value "1&amp;2" becomes "1%262", as its ampersand would otherwise start a new parameter.
    /// Without parameters, the URL stays unchanged, even with an ampersand at its end.
    /// </summary>
    [Fact]
    public void AQueryIsAppendedToAnExistingOne()
    {
        var parameters = new Dictionary<string, string> { ["a"] = "1&2", ["b"] = "ü" };
        Assert.Equal("https://farm.example/x?a=1%262&b=ü", "https://farm.example/x".AppendQueryParams(parameters));
        Assert.Equal("https://farm.example/x?y=z&a=1%262&b=ü", "https://farm.example/x?y=z".AppendQueryParams(parameters));
        Assert.Equal("https://farm.example/x&", "https://farm.example/x&".AppendQueryParams(new Dictionary<string, string>()));
    }

    [Fact]
    public void PropertiesBecomeHeadersAndRequestsCanBeReused()
    {
        // IsFresh ends up in both the query and the headers. The old farm header must lose against
        // the value of the property, and the log must name both values.
        var request = new EggRequest { IsFresh = true, Headers = { ["farm"] = "old" } };
        request.SetJwtToken(new EggToken("abc", VDateTime.UtcNow));
        WaitFor(_client.Fetch(request));
        // Sending the same object again must give an identical request. This would fail if the
        // first call left something behind that doubled the query or a header.
        WaitFor(_client.Fetch(request));

        // The header "secret-of-the-base" comes from a private property of the request's base class.
        const string expectedRequest =
            "GET https://farm.example/hill/eggs?fresh=True|farm=hill fresh=True secret-of-the-base=egg Authorization=Bearer abc|";
        Assert.Equal([expectedRequest, expectedRequest], ReceivedRequests);
        Assert.True(Console.Contains("Header attribute 'farm' already in the header. Overwriting the value. (Old='old' New='hill')"));
    }

    [Fact]
    public void AResponseContainsItsRequestStatusAndHeaders()
    {
        var request = new EggRequest();
        request.SetOptions(URRequestOptionsFlags.IncludeHeadersInResponse);
        // The field responseCode comes from the body, but StatusCode from HTTP. The different
        // values 7 and 200 would reveal a mix-up.
        ServerResponse = (200, """{"eggs":3,"responseCode":7}""");
        var response = WaitFor(_client.Fetch(request));
        Assert.Equal(3, response.Eggs);
        Assert.Equal(7, response.ResponseCode);
        Assert.Equal(200, response.StatusCode);
        Assert.Equal("farm", response.Headers!["From"]);
        Assert.Same(request, response.Request);
    }

    /// <summary>
    /// Null headers count as none, so the request still gets the default headers from its
    /// properties.
    /// </summary>
    [Fact]
    public void TheHeadersOfARequestCanBeNull()
    {
        WaitFor(_client.Fetch(new EggRequest { Headers = null }));
        Assert.Equal([$"GET https://farm.example/hill/eggs|{FarmHeaders}|"], ReceivedRequests);
    }

    /// <summary>
    /// The statuses 201 to 203 are errors here, although HTTP counts them as successes. With status
    /// 200, the body must first be deserialized and then pass the validation of the response, and
    /// each step has its own message. Messages quote the body, but the value of a token is replaced
    /// with "[Redacted]", and the text in the third row with an ellipsis.
    /// </summary>
    [Theory]
    [InlineData(201, "{}", HttpError.InvalidStatusCode, "Server invalid status code returned from server. StatusCode=201, Data={}")]
    [InlineData(202, "Come back later.", HttpError.InvalidStatusCode, "StatusCode=202, Data=Come back later.")]
    [InlineData(203, "s3cr3t-s3cr3t-s3cr3t-s3cr3t", HttpError.InvalidStatusCode, "StatusCode=203, Data=…")]
    [InlineData(500, "{}", HttpError.Network, "500")]
    [InlineData(200, """{"token":"s3cr3t","eggs":[]}""", HttpError.InvalidResponse, "Response could not be deserialized. Data='{\"token\":\"[Redacted]\",\"eggs\":[]}'")]
    [InlineData(200, """{"eggs":-1}""", HttpError.InvalidResponse, "Response could not be validated. Message='Too few.'")]
    public void OnlyAValidResponseIsASuccess(int status, string body, HttpError expectedErrorType, string expectedMessage)
    {
        ServerResponse = (status, body);
        URApiError? error = null;
        _client.Put("A"u8.ToArray(), static _ => Assert.Fail("The response is invalid."), receivedError => error = receivedError);
        WaitFor(() => error != null);

        Assert.Equal([$"PUT https://farm.example/hill/eggs|{FarmHeaders}|A"], ReceivedRequests);
        Assert.Equal(expectedErrorType, error!.Value.ErrorType);
        Assert.Equal(status, error.Value.StatusCode);
        Assert.Contains(expectedMessage, error.Value.ErrorMessage, StringComparison.Ordinal);
        Assert.False(Console.Contains("s3cr3t"));
    }

    /// <summary>
    /// The exceptions are read without waiting, so each task must already have failed when the
    /// client returns it. The queue is checked at the end to show that none of these requests has
    /// reached the server.
    /// </summary>
    [Fact]
    public void InvalidRequestsAreNotSent()
    {
        // The token takes its creation time from the game's clock, so it must be created before
        // the clock moves. One day and one second later, it has just expired.
        var expiredToken = new EggToken("abc", VDateTime.UtcNow);
        Host.Now += TimeSpan.FromDays(1) + TimeSpan.FromSeconds(1);
        AssertFails(_client.Order(0), "No eggs.");
        AssertFails(_client.Order(1, token: expiredToken), "Request cannot be validated.");
        AssertFails(
            _client.Fetch(new EggRequest { Path = "/${barn}" }),
            "URL variable injection has failed. No need to make a request at this point.");
        AssertFails(
            _client.Fetch(new EggRequest { ServiceUrl = "farm:////ü" }),
            "Invalid URL. Cannot make a request: Invalid URI: The hostname could not be parsed.");
        // The text after the colon is not a valid port. This error reaches the caller as a plain
        // UriFormatException, unlike the ones above, which are wrapped in a URApiException.
        Assert.IsType<UriFormatException>(_client.Fetch(new EggRequest { Path = ":eggs" }).Exception!.InnerException);
        Assert.Empty(ReceivedRequests);

        static void AssertFails(Task<EggResponse> request, string expectedMessage)
        {
            var exception = Assert.IsType<URApiException>(request.Exception!.InnerException);
            Assert.Equal($"InvalidRequest - {expectedMessage}", exception.Message);
            // No server has answered, so there is no status.
            Assert.Null(exception.ApiError!.Value.StatusCode);
        }
    }

    /// <summary>The server changes its response before each order, so an old response must come from the cache.</summary>
    [Fact]
    public void ResponsesAreCachedForEachRequest()
    {
        // The second order repeats the count 12 and gets the cached 1, although the server would
        // now send 2. The count 13 has no cached response yet. The last order lacks the cache
        // option, so it reaches the server although a response for 12 is cached.
        Assert.Equal(1, OrderEggs(count: 12, serverResponse: 1));
        Assert.Equal(1, OrderEggs(count: 12, serverResponse: 2));
        Assert.Equal(3, OrderEggs(count: 13, serverResponse: 3));
        Assert.Equal(4, OrderEggs(count: 12, serverResponse: 4, URRequestOptionsFlags.None));
    }

    /// <summary>A pending response for the previous player must not be used for the next one.</summary>
    [Fact]
    public void AResponseIsNotCachedIfTheCacheWasClearedInTheMeantime()
    {
        ServerResponse = (200, """{"eggs":5}""");
        var pendingOrder = _client.Order(14, URRequestOptionsFlags.CacheInMemory);
        // The order is still pending here, as no frame has run since it was made. Its caller must
        // still get the 5, but that response must not enter the cache, or the next order for 14
        // eggs would return 5 instead of 6.
        _client.FlushInMemoryCache();
        Assert.Equal(5, WaitFor(pendingOrder).Eggs);
        Assert.Equal(6, OrderEggs(count: 14, serverResponse: 6));
    }

    [Fact]
    public void SigningInClearsTheCache()
    {
        ServerResponse = (200, """{"eggs":1}""");
        WaitFor(_client.Order(1, URRequestOptionsFlags.CacheInMemory));
        var session = new ServiceSession("", new Qid(7), Snid.QisGameAccount, new Snuid("7"));
        session.SetToken("abc", Clock.UtcNow);
        // The test does not flush the cache itself, so this step has to do it. Otherwise the
        // second order, which equals the first, would return the cached 1.
        QdkServiceTests.StartService().Qdk!.Get<ServiceClientBase>().SetSession(session);

        ServerResponse = (200, """{"eggs":2}""");
        Assert.Equal(2, WaitFor(_client.Order(1, URRequestOptionsFlags.CacheInMemory)).Eggs);
    }

    /// <summary>The flag that forces caching works only together with the one that enables the cache.</summary>
    [Theory]
    [InlineData(URRequestOptionsFlags.CacheInMemory, 2)]
    [InlineData(URRequestOptionsFlags.CacheInMemory | URRequestOptionsFlags.ForcedCache, 1)]
    [InlineData(URRequestOptionsFlags.ForcedCache, 2)]
    public void ErrorResponsesAreCachedOnlyIfForced(URRequestOptionsFlags options, int expectedRequestCount)
    {
        // Both orders fail in the same way, so only the number of received requests shows where
        // the second error came from. It is 2 if the server was asked again, and 1 if the error
        // was cached.
        ServerResponse = (204, "");
        for (var i = 0; i < 2; i++)
        {
            var exception = Assert.Throws<URApiException>(() => WaitFor(_client.Order(1, options)));
            Assert.Equal(HttpError.InvalidStatusCode, exception.ApiError!.Value.ErrorType);
        }

        Assert.Equal(expectedRequestCount, ReceivedRequests.Count);
    }

    /// <summary>
    /// Both bodies arrive with status 200 and fail only later: the first is not JSON, and the
    /// second has an invalid number of eggs. The same order must then reach the server again and
    /// succeed.
    /// </summary>
    [Theory]
    [InlineData("<html>Please pay for this network.</html>")]
    [InlineData("""{"eggs":-1}""")]
    public void UnusableResponsesAreNotCached(string body)
    {
        ServerResponse = (200, body);
        Assert.Throws<URApiException>(() => WaitFor(_client.Order(1, URRequestOptionsFlags.CacheInMemory)));

        ServerResponse = (200, """{"eggs":2}""");
        Assert.Equal(2, WaitFor(_client.Order(1, URRequestOptionsFlags.CacheInMemory)).Eggs);
    }

    [Fact]
    public void ALifecycleHandlerSignsRequestsAndValidatesResponses()
    {
        var handler = new SigningHandler();
        ServerResponse = (200, """{"eggs":1}""");
        Assert.Equal(1, WaitFor(_client.Order(1, lifecycle: handler)).Eggs);
        Assert.Contains("\"header\":\"signed\"", ReceivedRequests.Single(), StringComparison.Ordinal);
        // The list also proves the order of the calls. It must be compared before the second
        // order, which uses the same handler and adds further entries.
        Assert.Equal(["body set", "request sent", "response received", "response validated"], handler.Calls);

        // The response itself is still valid, so it is the handler alone that rejects it now.
        handler.ValidationError = "A duck's.";
        var exception = Assert.Throws<URApiException>(() => WaitFor(_client.Order(1, lifecycle: handler)));
        Assert.Equal("InvalidResponse - Response could not be validated trough the Lifecycle. Message='A duck's.'", exception.Message);
    }

    [Theory]
    [InlineData("{\"iss\":\"orchadoa\",\"exp\":9}", "orchadoa", 9L)]
    [InlineData("s3cr3t", null, null)]
    [InlineData("", null, null)]
    public void ATokenContainsItsIssuer(string claims, string? expectedIssuer, long? expectedExpiry)
    {
        const string header = "e30";
        const string signature = "x";
        // Removes the padding, which the decoder must then do without. The claims in the first row
        // have 26 bytes, which gives 36 Base64 characters including one equals sign, so 35 remain.
        var payload = Convert.ToBase64String(Encoding.UTF8.GetBytes(claims)).TrimEnd('=');
        var token = $"{header}.{payload}.{signature}";
        Assert.Equal(expectedIssuer != null, JwtUtil.TryDecode<JwtPayload>(token, out var decodedPayload));
        Assert.Equal(expectedIssuer, decodedPayload?.iss);
        Assert.Equal(expectedExpiry, decodedPayload?.exp);
        Assert.False(Console.Contains("s3cr3t"));
    }

    /// <summary>A token must have three parts, and the second one must be Base64.</summary>
    [Theory]
    [InlineData(null)]
    [InlineData("a.b")]
    [InlineData("a.b.c.d")]
    [InlineData("a.bbbbb.c")]
    [InlineData("a.!!!!.c")]
    public void InvalidTokensAreNotDecoded(string? token) => Assert.False(JwtUtil.TryDecode(token, out _));

    /// <summary>
    /// The limit itself still counts as valid: after exactly one day the token has not expired, but
    /// one second later it has.
    /// </summary>
    [Fact]
    public void ATokenExpiresAfterOneDay()
    {
        var token = new EggToken("abc", VDateTime.UtcNow);
        Host.Now += TimeSpan.FromDays(1);
        Assert.False(token.IsExpired);
        Assert.True(token.WillExpireWithin(1));

        Host.Now += TimeSpan.FromSeconds(1);
        Assert.True(token.IsExpired);
    }

    [Fact]
    public void AStoredTokenKeepsItsTextAndTime()
    {
        var token = new EggToken("abc", VDateTime.UtcNow);
        var json = token.ToJson();
        // The pattern covers the whole text, so an additional field would fail the test. No expiry
        // is stored, and the restored token must derive it from its creation time, as the last
        // assertion checks.
        Assert.Matches("""^{"tokenString":"abc","createdAt":{"originalUtcValue":"[^"]+"}}$""", json);

        var storedToken = json.Deserialize<EggToken>()!;
        Assert.Equal("Bearer abc", storedToken.GetAuthorizationHeaderValue());
        Assert.Equal(token.CreatedAt.OriginalUtcValue, storedToken.CreatedAt.OriginalUtcValue);
        Host.Now += TimeSpan.FromDays(1) + TimeSpan.FromSeconds(1);
        Assert.True(storedToken.IsExpired);
    }

    /// <summary>Orders eggs with a cacheable request and returns the number of eggs in the response.</summary>
    /// <param name="count">The number of ordered eggs.</param>
    /// <param name="serverResponse">The number of eggs with which the server responds, if it receives the request.</param>
    /// <param name="options">The options of the request.</param>
    private int OrderEggs(int count, int serverResponse, URRequestOptionsFlags options = URRequestOptionsFlags.CacheInMemory)
    {
        // With two dollar signs, only double braces insert a value and single ones remain part of
        // the JSON, so 3 gives {"eggs":3}.
        ServerResponse = (200, $$"""{"eggs":{{serverResponse}}}""");
        // Each order is a minute later than the previous one, so a cached response must stay valid
        // for at least that long.
        Host.Now += TimeSpan.FromMinutes(1);
        return WaitFor(_client.Order(count, options)).Eggs;
    }

    /// <summary>Signs the body of each request, and rejects responses if <see cref="ValidationError"/> is set.</summary>
    private sealed class SigningHandler : IURApiLifecycle
    {
        public List<string> Calls { get; } = [];

        public string? ValidationError { get; set; }

        /// <summary>
        /// Changes the body in place before it is sent, which is how the signature gets into the
        /// request. The cast throws for any body that is not an EggOrder, so this handler only
        /// suits orders.
        /// </summary>
        public void OnSetBody(URBaseRequest request, SerializableBaseObject body)
        {
            Calls.Add("body set");
            ((EggOrder)body).Signature = "signed";
        }

        public void OnSentRequest(URBaseRequest request) => Calls.Add("request sent");

        public void OnReceiveResponse(URBaseResponse response) => Calls.Add("response received");

        /// <summary>
        /// Accepts the response with a null message unless ValidationError is set. The client puts
        /// that text into the message of its exception.
        /// </summary>
        public bool ValidateResponse(URBaseResponse response, out string? errorMessage)
        {
            Calls.Add("response validated");
            errorMessage = ValidationError;
            return ValidationError == null;
        }
    }
}
