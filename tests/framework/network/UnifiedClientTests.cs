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

public sealed class UnifiedClientTests : NetworkTest
{
    private const string FarmHeaders = "farm=hill secret-of-the-base=egg";
    private readonly EggClient _client;

    // The client must be created after the engine has been reset.
    public UnifiedClientTests() => _client = new EggClient();

    [Theory]
    [InlineData("/${farm}/eggs", "hill", null, "/hill/eggs")]
    [InlineData("/${farm}/eggs", "a b", "light brown", "/a%20b/eggs?colour=light brown")]
    [InlineData("/${farm}/eggs", "../${farm}?#%", "a&b=c#+%", "/..%2F${farm}%3F%23%25/eggs?colour=a%26b=c%23%2B%25")]
    [InlineData("/${farm}/eggs", null, null, "//eggs")]
    [InlineData(":443/eggs?page=2", "hill", "white", "/eggs?page=2&colour=white")]
    [InlineData(":8443/eggs", "hill", null, ":8443/eggs")]
    [InlineData("/$${barn}", "hill", null, "/$${barn}")]
    [InlineData("/${barn}", "hill", null, null)]
    public void ParametersAreEscapedInTheUrl(string path, string? farm, string? colour, string? address)
    {
        var request = new EggRequest { Path = path, Farm = farm, Colour = colour };
        var url = URApiUtils.InjectParametersToUrl(request, request.Url);
        Assert.Equal(address == null ? null : "https://farm.example" + address, url?.Replace("%7B", "{").Replace("%7D", "}"));
    }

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
        var request = new EggRequest { IsFresh = true, Headers = { ["farm"] = "old" } };
        request.SetJwtToken(new EggToken("abc", VDateTime.UtcNow));
        request.SetOptions(URRequestOptionsFlags.IncludeHeadersInResponse);
        ServerResponse = (200, """{"eggs":3,"responseCode":7}""");
        var first = WaitFor(_client.Fetch(request));
        WaitFor(_client.Fetch(request));

        const string Sent = "GET https://farm.example/hill/eggs?fresh=True|farm=hill fresh=True secret-of-the-base=egg Authorization=Bearer abc|";
        Assert.Equal([Sent, Sent], ReceivedRequests);
        Assert.Equal(3, first.Eggs);
        Assert.Equal(7, first.ResponseCode);
        Assert.Equal(200, first.StatusCode);
        Assert.Equal("farm", first.Headers!["From"]);
        Assert.Same(request, first.Request);
        Assert.Contains(
            Console.Lines,
            static line => line.Contains("Header attribute 'farm' already in the header. Overwriting the value. (Old='old' New='hill')"));
    }

    [Fact]
    public void TheHeadersOfARequestCanBeNull()
    {
        WaitFor(_client.Fetch(new EggRequest { Headers = null }));
        Assert.Equal([$"GET https://farm.example/hill/eggs|{FarmHeaders}|"], ReceivedRequests);
    }

    [Theory]
    [InlineData(201, "{}", HttpError.InvalidStatusCode, "Server invalid status code returned from server. StatusCode=201, Data={}")]
    [InlineData(202, "Come back later.", HttpError.InvalidStatusCode, "StatusCode=202, Data=Come back later.")]
    [InlineData(203, "s3cr3t-s3cr3t-s3cr3t-s3cr3t", HttpError.InvalidStatusCode, "StatusCode=203, Data=…")]
    [InlineData(500, "{}", HttpError.Network, "500")]
    [InlineData(200, """{"token":"s3cr3t","eggs":[]}""", HttpError.InvalidResponse, "Response could not be deserialized. Data='{\"token\":\"[Redacted]\",\"eggs\":[]}'")]
    [InlineData(200, """{"eggs":-1}""", HttpError.InvalidResponse, "Response could not be validated. Message='Too few.'")]
    public void OnlyAValidResponseIsASuccess(int status, string body, HttpError error, string message)
    {
        ServerResponse = (status, body);
        URApiError? failure = null;
        _client.Put([65], static _ => Assert.Fail("no success"), receivedError => failure = receivedError);
        WaitFor(() => failure != null);

        Assert.Equal([$"PUT https://farm.example/hill/eggs|{FarmHeaders}|A"], ReceivedRequests);
        Assert.Equal(error, failure!.Value.ErrorType);
        Assert.Equal(status, failure.Value.StatusCode);
        Assert.Contains(message, failure.Value.ErrorMessage, StringComparison.Ordinal);
        Assert.DoesNotContain(Console.Lines, static line => line.Contains("s3cr3t", StringComparison.Ordinal));
    }

    [Fact]
    public void InvalidRequestsAreNotSent()
    {
        var expiredToken = new EggToken("abc", VDateTime.UtcNow);
        Host.Now += TimeSpan.FromDays(1) + TimeSpan.FromSeconds(1);
        foreach (var (call, message) in new (Task<EggResponse> Call, string Message)[]
        {
            (_client.Order(0), "No eggs."),
            (_client.Order(1, token: expiredToken), "Request cannot be validated."),
            (
                _client.Fetch(new EggRequest { Path = "/${barn}" }),
                "URL variable injection has failed. No need to make a request at this point."),
            (
                _client.Fetch(new EggRequest { ServiceUrl = "farm:////ü" }),
                "Invalid URL. Cannot make a request: Invalid URI: The hostname could not be parsed."),
        })
        {
            var failure = Assert.IsType<URApiException>(call.Exception!.InnerException);
            Assert.Equal("InvalidRequest - " + message, failure.Message);
            Assert.Null(failure.ApiError!.Value.StatusCode);
        }

        Assert.IsType<UriFormatException>(_client.Fetch(new EggRequest { Path = ":eggs" }).Exception!.InnerException);
        Assert.Empty(ReceivedRequests);
    }

    [Fact]
    public void ResponsesAreCachedPerRequestAndPlayer()
    {
        int Order(int count, int eggs, URRequestOptionsFlags options = URRequestOptionsFlags.CacheInMemory)
        {
            ServerResponse = (200, $$"""{"eggs":{{eggs}}}""");
            Host.Now += TimeSpan.FromMinutes(1);
            return WaitFor(_client.Order(count, options)).Eggs;
        }

        Assert.Equal([1, 1, 3, 4], [Order(12, 1), Order(12, 2), Order(13, 3), Order(12, 4, URRequestOptionsFlags.None)]);

        // A pending response for the previous player must not be used for the next one.
        ServerResponse = (200, """{"eggs":5}""");
        var pendingOrder = _client.Order(14, URRequestOptionsFlags.CacheInMemory);
        _client.FlushInMemoryCache();
        Assert.Equal([5, 6, 7], [WaitFor(pendingOrder).Eggs, Order(14, 6), Order(12, 7)]);
    }

    [Fact]
    public void SigningInClearsTheCache()
    {
        ServerResponse = (200, """{"eggs":1}""");
        WaitFor(_client.Order(1, URRequestOptionsFlags.CacheInMemory));
        var session = new ServiceSession("", new Qid(7), Snid.QisGameAccount, new Snuid("7"));
        session.SetToken("abc", Clock.UtcNow);
        QdkServiceTests.StartService().Qdk!.Get<ServiceClientBase>().SetSession(session);

        ServerResponse = (200, """{"eggs":2}""");
        Assert.Equal(2, WaitFor(_client.Order(1, URRequestOptionsFlags.CacheInMemory)).Eggs);
    }

    [Theory]
    [InlineData(URRequestOptionsFlags.CacheInMemory, 2)]
    [InlineData(URRequestOptionsFlags.CacheInMemory | URRequestOptionsFlags.ForcedCache, 1)]
    [InlineData(URRequestOptionsFlags.ForcedCache, 2)]
    public void ErrorResponsesAreCachedOnlyIfForced(URRequestOptionsFlags options, int requests)
    {
        ServerResponse = (204, "");
        for (var i = 0; i < 2; i++)
        {
            Assert.Equal(
                HttpError.InvalidStatusCode,
                Assert.Throws<URApiException>(() => WaitFor(_client.Order(1, options))).ApiError!.Value.ErrorType);
        }

        Assert.Equal(requests, ReceivedRequests.Count);
    }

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
    public void ALifecycleHandlerSignsAndValidates()
    {
        var signer = new SigningHandler();
        ServerResponse = (200, """{"eggs":1}""");
        Assert.Equal(1, WaitFor(_client.Order(1, lifecycle: signer)).Eggs);
        Assert.Contains("\"header\":\"signed\"", ReceivedRequests.Single(), StringComparison.Ordinal);

        signer.ValidationError = "A duck's.";
        var exception = Assert.Throws<URApiException>(() => WaitFor(_client.Order(1, lifecycle: signer)));
        Assert.Equal("InvalidResponse - Response could not be validated trough the Lifecycle. Message='A duck's.'", exception.Message);
        Assert.Equal(["body", "sent", "received", "judged", "body", "sent", "received", "judged"], signer.Calls);
    }

    [Theory]
    [InlineData("{\"iss\":\"orchadoa\",\"exp\":9}", true)]
    [InlineData("s3cr3t", false)]
    [InlineData("", false)]
    public void ATokenContainsItsIssuer(string claims, bool isReadable)
    {
        var payload = Convert.ToBase64String(Encoding.UTF8.GetBytes(claims)).TrimEnd('=');
        Assert.Equal(isReadable, JwtUtil.TryDecode<JwtPayload>($"e30.{payload}.x", out var decoded));
        Assert.Equal(isReadable ? ("orchadoa", 9) : default, (decoded?.iss, decoded?.exp ?? 0));
        Assert.DoesNotContain(Console.Lines, static line => line.Contains("s3cr3t", StringComparison.Ordinal));
    }

    [Theory]
    [InlineData(null)]
    [InlineData("a.b")]
    [InlineData("a.b.c.d")]
    [InlineData("a.bbbbb.c")]
    [InlineData("a.!!!!.c")]
    public void InvalidTokensAreNotDecoded(string? token) => Assert.False(JwtUtil.TryDecode(token, out _));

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
        Assert.Matches("""^{"tokenString":"abc","createdAt":{"originalUtcValue":"[^"]+"}}$""", json);

        Host.Now += TimeSpan.FromDays(1) + TimeSpan.FromSeconds(1);
        var storedToken = json.Deserialize<EggToken>()!;
        Assert.Equal("Bearer abc", storedToken.GetAuthorizationHeaderValue());
        Assert.Equal(token.CreatedAt.OriginalUtcValue, storedToken.CreatedAt.OriginalUtcValue);
        Assert.True(storedToken.IsExpired);
    }

    private sealed class SigningHandler : IURApiLifecycle
    {
        public List<string> Calls { get; } = [];

        public string? ValidationError { get; set; }

        public void OnSetBody(URBaseRequest request, SerializableBaseObject body)
        {
            Calls.Add("body");
            ((EggOrder)body).Signature = "signed";
        }

        public void OnSentRequest(URBaseRequest request) => Calls.Add("sent");

        public void OnReceiveResponse(URBaseResponse response) => Calls.Add("received");

        public bool ValidateResponse(URBaseResponse response, out string? errorMessage)
        {
            Calls.Add("judged");
            errorMessage = ValidationError;
            return ValidationError == null;
        }
    }
}
