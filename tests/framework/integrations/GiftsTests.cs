/*
 * Sends requests for codes, gifts and attributes from the CRM service to a simulated backend. A
 * test stores a record, calls the service and waits for a result, which the callbacks OnSuccess
 * and OnFailure add to a shared list. WaitForResult takes that result out again, so each request
 * must be awaited before the next one starts. What the service delivers ends up in the fake game,
 * whose items are compared afterwards. Some tests replace the shared HTTP handler to invent,
 * change or record the traffic.
 */
using System.Text.Json.Nodes;
using Newtonsoft.Json.Linq;
using Nexo;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.CRM;
using Xunit;
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Framework.Tests.Integrations;

/// <summary>Tests promotion codes and gifts, from the studio's servers to their delivery in the game.</summary>
public sealed class GiftsTests : StudioClientTest
{
    private const string Succeeded = "succeeded";
    private const string Failed = "failed";
    private const string Promotion = "MR_PROMO";
    private const string CustomerSupport = "CS_VIP";
    private const string WebStore = "WEB_STORE";

    /// <summary>
    /// The same object receives both codes and gifts, so one list holds all deliveries in their
    /// order.
    /// </summary>
    private readonly FakeGame _game = new();

    /// <summary>The results that the service has reported: "succeeded", "failed" or an error code.</summary>
    private readonly List<string> _results = [];
    private readonly ICRMService _service;

    public GiftsTests()
    {
        // The payload contains data of the player, which the game sends with its requests.
        ContextBuilder.Create().BeginContext("ctx/crmservice")
            .PutData("redeemcodeimpl", new Dictionary<string, ICRMServiceRedeemCode> { ["gold"] = _game })
            .PutData("redeemgiftimpl", _game)
            .PutData("payload", new Dictionary<string, Func<object?>> { ["level"] = static () => 7 });
        // The context above must be complete before the service is loaded. It has a handler for
        // codes of the product "gold" only, while a single handler receives the gifts of all
        // products.
        _service = ServiceUtils.LoadDependency<ICRMService, CRMService>();
    }

    /// <summary>Gifts are delivered again until the game confirms them.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AGiftIsDeliveredUntilItIsConfirmed(bool isOverNetwork)
    {
        // The same steps must give the same results over a network connection, which has to exist
        // before the first request.
        if (isOverNetwork)
        {
            ConnectOverNetwork();
        }

        AddGift("plain", new { product = "gold", amount = 5, sourceType = Promotion });
        CollectGifts(Promotion, WebStore);
        Assert.Equal(Succeeded, WaitForResult());
        AddGift("full", CreateBasket(WebStore));
        CollectGifts(Promotion, WebStore);
        Assert.Equal(Succeeded, WaitForResult());
        // The first collection delivers "plain". The second one delivers it again together with
        // "full", because nothing has been confirmed yet.
        Assert.Equal(["plain", "plain", "full id: hay, amount: 2, target: barn"], _game.ReceivedItems);

        // The unknown ID must not prevent the confirmation of the others. The call has no
        // callback, so the test watches the record in the backend. The next collection could
        // otherwise overtake the confirmation.
        _service.ValidateRedeemGift(["plain", "full", "unknown gift"]);
        WaitFor(() => (string?)Backend.Records<JsonNode>("gifts").Find("full")!["status"] == "REDEEMED");
        _game.ReceivedItems.Clear();
        CollectGifts(Promotion, WebStore);
        Assert.Equal(Succeeded, WaitForResult());
        Assert.Empty(_game.ReceivedItems);
    }

    [Fact]
    public void OnlyGiftsFromTheGivenSourcesAreCollected()
    {
        AddGift("from the support", new { product = "gold", amount = 6, sourceType = CustomerSupport });
        CollectGifts(Promotion, WebStore);
        // A collection that finds no matching gift is still a success.
        Assert.Equal(Succeeded, WaitForResult());
        Assert.Empty(_game.ReceivedItems);

        // The gift was left waiting by the first collection, so it arrives as soon as its source
        // is included.
        CollectGifts(Promotion, WebStore, CustomerSupport);
        Assert.Equal(Succeeded, WaitForResult());
        Assert.Equal(["from the support"], _game.ReceivedItems);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ACodeCanBeRedeemedOncePerPlayer(bool isOverNetwork)
    {
        if (isOverNetwork)
        {
            ConnectOverNetwork();
        }

        AddCode("GOLD", new { product = "gold", amount = 5 });
        _service.RedeemPromoCode("GOLD", OnSuccess, OnFailure);
        Assert.Equal(Succeeded, WaitForResult());
        _service.RedeemPromoCode("GOLD", OnSuccess, OnFailure);
        Assert.Equal(Failed, WaitForResult());
        // Assert.Single also shows that the second attempt delivered nothing. The text starts with
        // the code and the amount, as the fake game writes them.
        Assert.StartsWith("GOLD 5", Assert.Single(_game.ReceivedItems), StringComparison.Ordinal);
    }

    [Fact]
    public void ACodeForAnUnknownProductFails()
    {
        // The code exists, but the context has no handler for "hay".
        AddCode("HAY", new { product = "hay", amount = 5 });
        _service.RedeemPromoCode("HAY", OnSuccess, OnFailure);
        Assert.Equal(Failed, WaitForResult());
    }

    /// <summary>The backend turns a claimed code into a gift, which can contain any products.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AClaimedCodeIsDeliveredAsAGift(bool isOverNetwork)
    {
        if (isOverNetwork)
        {
            ConnectOverNetwork();
        }

        // The product "basket" has no handler for codes either. That does not matter here, because
        // a claimed code reaches the game through the handler of gifts.
        AddCode("BASKET", CreateBasket(Promotion));
        _service.ClaimPromoCode("BASKET", OnSuccess, OnFailure, Promotion);
        Assert.Equal(Succeeded, WaitForResult());
        // The ID of the new gift is not known to the test, so only the text after it is compared.
        Assert.EndsWith(" id: hay, amount: 2, target: barn", Assert.Single(_game.ReceivedItems), StringComparison.Ordinal);
    }

    [Theory]
    [InlineData("""{"end":"2020-01-01T00:00:00Z"}""", CRMServiceConsts.ErrorCodes.PromoExpired)]
    [InlineData("""{"start":"2120-01-01T00:00:00Z"}""", CRMServiceConsts.ErrorCodes.PromoNotStarted)]
    [InlineData("""{"isPublished":false}""", CRMServiceConsts.ErrorCodes.PromoNotPublished)]
    [InlineData("""{"appId":"another"}""", CRMServiceConsts.ErrorCodes.WrongApp)]
    [InlineData("""{"limit":1,"used":1}""", CRMServiceConsts.ErrorCodes.PromoMaxed)]
    public void ARejectedCodeReturnsTheReason(string conditions, int expectedErrorCode)
    {
        // The product and the amount are added to the conditions of the case, so that the code is
        // complete and only the condition can be the reason for its rejection. A limit of 1 with 1
        // use is the boundary at which a code is used up.
        var code = JsonNode.Parse(conditions)!.AsObject();
        code["product"] = "gold";
        code["amount"] = 1;
        AddCode("GOLD", code);
        _service.ClaimPromoCode("GOLD", OnSuccess, OnFailure, Promotion);
        Assert.Equal($"{expectedErrorCode}", WaitForResult());
    }

    /// <summary>After five wrong codes, the player must wait for ten minutes.</summary>
    [Fact]
    public void GuessingCodesCausesACooldown()
    {
        for (var i = 0; i < 5; i++)
        {
            _service.ClaimPromoCode($"GUESS{i}", OnSuccess, OnFailure, Promotion);
            // Each guess is answered before the next one is sent. The fifth is still rejected as
            // unknown, so the cooldown affects only the request after it.
            Assert.Equal($"{CRMServiceConsts.ErrorCodes.PromoNotExist}", WaitForResult());
        }

        // This code is valid, so only the cooldown can be the reason for the failure.
        AddCode("GOLD", new { product = "gold", amount = 5 });
        _service.ClaimPromoCode("GOLD", OnSuccess, OnFailure, Promotion);
        Assert.Equal($"{CRMServiceConsts.ErrorCodes.ClientInCooldown}", WaitForResult());

        // Moving the clock by eleven minutes passes the cooldown without waiting. The code was not
        // used up by the rejected attempt.
        Host.Now += TimeSpan.FromMinutes(11);
        _service.ClaimPromoCode("GOLD", OnSuccess, OnFailure, Promotion);
        Assert.Equal(Succeeded, WaitForResult());
    }

    [Fact]
    public void RedeemingACodeFailsIfTheGameCannotGrantTheReward()
    {
        // The exception is thrown in the game's callback. The service must turn it into a call of
        // the error callback.
        _game.Error = new InvalidOperationException("The barn is full.");
        AddCode("GOLD", new { product = "gold", amount = 5 });
        _service.RedeemPromoCode("GOLD", OnSuccess, OnFailure);
        Assert.Equal(Failed, WaitForResult());
    }

    [Fact]
    public void CollectingAGiftFailsIfTheGameCannotGrantTheReward()
    {
        // The gift itself is valid and found, so the failure comes from the delivery to the game.
        _game.Error = new InvalidOperationException("The barn is full.");
        AddGift("plain", new { product = "gold", amount = 5, sourceType = Promotion });
        CollectGifts(Promotion);
        Assert.Equal(Failed, WaitForResult());
    }

    /// <summary>An attacker between the game and the server may change a response or remove parts of it.</summary>
    [Theory]
    [InlineData("""{"status":"ok","responseTimestamp":1,"header":"?","gifts":[]}""")]
    [InlineData("""{"status":"ok","responseTimestamp":1,"header":"?","gifts":[null],"isPayloadSignature":true}""")]
    [InlineData("""{"status":"ok","responseTimestamp":1,"header":"?"}""")]
    [InlineData("""{"status":"ok","gifts":{"id":7}}""")]
    [InlineData("""[]""")]
    public void UnsignedResponsesAreRefused(string response)
    {
        // The backend is not asked at all. The bodies differ in how much is missing: the list of
        // gifts can be empty, absent, an object or contain null, and the last body is not even an
        // object. Each must lead to one failure, not to an unhandled exception or a delivery.
        SharedHttp.Handler = new RecordingHandler(response);
        CollectGifts(Promotion);
        Assert.Equal(Failed, WaitForResult());
        Assert.Empty(_game.ReceivedItems);
    }

    [Fact]
    public void AModifiedGiftIsRefused()
    {
        AddGift("full", CreateBasket(Promotion));
        // The basket contains two bales, so this turns "amount":2 into "amount":2000 after the
        // backend has created its response. The text must match the JSON exactly, without a space
        // after the colon. Otherwise, nothing would change, and the collection would succeed.
        SharedHttp.Handler = new ResponseModifier(Backend.CreateHandler(), "\"amount\":2", "\"amount\":2000");
        CollectGifts(Promotion);
        Assert.Equal(Failed, WaitForResult());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void PlayerAttributesComeFromTheServer(bool isOverNetwork)
    {
        if (isOverNetwork)
        {
            ConnectOverNetwork();
        }

        Backend.Records<object>("attributes").Set(PlayerId, new { level = 7, since = "2026-03-02T09:00:00Z" });
        var attributes = new Dictionary<string, object?>();
        _service.GetServerUserAttributes(receivedAttributes => attributes = receivedAttributes, OnFailure);
        // The dictionary is empty until the callback replaces it, so its count shows that the
        // response has arrived.
        WaitFor(() => attributes.Count > 0);
        Assert.Equal("7", $"{attributes["level"]}");
        // The date must remain the text that was stored. A JSON reader that converts such texts to
        // dates would break this comparison.
        Assert.Equal("2026-03-02T09:00:00Z", attributes["since"]);
    }

    [Fact]
    public void InvalidArgumentsFailWithoutARequest()
    {
        // The callback for a success is missing.
        _service.ClaimPromoCode("GOLD", null!, OnFailure, Promotion);
        // The service reports the missing callback through the other one, as an error code and not
        // as an exception.
        Assert.Equal($"{CRMServiceConsts.ErrorCodes.Unknown}", WaitForResult());

        // The code is empty.
        _service.RedeemPromoCode("", OnSuccess, OnFailure);
        Assert.Equal(Failed, WaitForResult());
    }

    [Fact]
    public void AMissingErrorCallbackThrows()
    {
        // The code is empty as well, but without an error callback there is no way to report that.
        // The service must therefore throw.
        var exception = Assert.Throws<VXException>(() => _service.RedeemPromoCode("", OnSuccess, null!));
        Assert.Contains(
            "CRMService.RedeemPromoCode method cannot be executed! errorCallback cannot be found! [source:CRMService]",
            exception.Message,
            StringComparison.Ordinal);
    }

    [Theory]
    [InlineData(Environment.Staging, "https://trial.crm.vrelworks.example/redeem/gift")]
    [InlineData(Environment.Production, "https://crm.vrelworks.example/v1/redeem/gift")]
    public void EachEnvironmentHasItsOwnUrl(Environment environment, string expectedUrl)
    {
        // The service was loaded in the constructor, before this change. The URL must therefore
        // depend on the environment at the time of the request.
        ApplicationInfo.ReplaceApplicationInfo(new TestApplicationInfo(environment));
        var handler = new RecordingHandler("{}");
        SharedHttp.Handler = handler;
        CollectGifts(Promotion);
        // The result does not matter here. Waiting for it ensures that the request has been sent
        // and its URL recorded.
        WaitForResult();
        Assert.Equal(expectedUrl, handler.RequestedUrl);
    }

    /// <summary>Creates a gift or code that contains two bales of hay.</summary>
    private static object CreateBasket(string sourceType) => new
    {
        product = "basket",
        amount = 1,
        sourceType,
        payload = new[] { new { id = "hay", amount = 2, target = "barn" } },
    };

    private void AddGift(string id, object gift)
    {
        // The anonymous object becomes a JSON object first, so that the ID and the status can be
        // added to it. It is then converted through text, because the records use the JSON types
        // of another library. The record belongs to the current player.
        var record = JObject.FromObject(gift);
        record["id"] = id;
        record["status"] = "WAITING";
        Backend.Records<JsonNode>("gifts").Set(id, JsonNode.Parse(record.ToString())!, PlayerId);
    }

    /// <summary>
    /// Unlike a gift, a code is stored without a player.
    /// </summary>
    private void AddCode(string code, object value) => Backend.Records<object>("codes").Set(code, value);

    private void CollectGifts(params string[] sources) => _service.RedeemGift(OnSuccess, OnFailure, [.. sources]);

    /// <summary>Waits for the result of a request, and removes it from the list.</summary>
    private string WaitForResult()
    {
        // Assert.Single fails if a request has called its callbacks more than once. Clearing the
        // list lets the next wait start from zero.
        WaitFor(() => _results.Count > 0);
        var result = Assert.Single(_results);
        _results.Clear();
        return result;
    }

    private void OnSuccess() => _results.Add(Succeeded);

    /// <summary>
    /// The compiler chooses between the two overloads by the type of the callback. Redeeming codes
    /// and collecting gifts use this one, while claiming a code passes the error code to the other.
    /// </summary>
    private void OnFailure() => _results.Add(Failed);

    private void OnFailure(int code) => _results.Add($"{code}");

    private sealed class TestApplicationInfo(Environment environment) : DefaultApplicationInfo
    {
        public override Environment Environment => environment;
    }

    /// <summary>Receives the contents of gifts and codes, or throws an exception if <see cref="Error"/> is set.</summary>
    private sealed class FakeGame : ICRMServiceRedeemGift, ICRMServiceRedeemCode
    {
        public List<string> ReceivedItems { get; } = [];

        public Exception? Error { get; set; }

        public string GetProductType() => "gold";

        /// <summary>
        /// The error is thrown before anything is added, so a failed delivery leaves no item. A
        /// code "GOLD" with an amount of 5 is recorded as "GOLD 5".
        /// </summary>
        public bool CompleteRedeem(RedeemedCodeData redeemedCodeData)
        {
            ThrowError();
            ReceivedItems.Add($"{redeemedCodeData.value} {redeemedCodeData.amount}");
            return true;
        }

        public bool CompleteRedeem(List<RedeemGiftData> redeemedGifts)
        {
            ThrowError();
            // A gift without a payload would leave a space after its ID, as in "plain ", which
            // Trim removes. Returning true does not confirm the gifts, as they are delivered again
            // until ValidateRedeemGift is called.
            ReceivedItems.AddRange(redeemedGifts.Select(static gift => $"{gift.id} {string.Join(' ', gift.payload ?? [])}".Trim()));
            return true;
        }

        private void ThrowError()
        {
            if (Error != null)
            {
                throw Error;
            }
        }
    }

    /// <summary>Responds to each request with the same body.</summary>
    private sealed class RecordingHandler(string responseBody) : HttpMessageHandler
    {
        public string? RequestedUrl { get; private set; }

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            RequestedUrl = request.RequestUri!.AbsoluteUri;
            // No real transport is involved, so the request has to be attached here. Each request
            // gets its own response, because the content may be disposed after it was read.
            return Task.FromResult(new HttpResponseMessage { Content = new StringContent(responseBody), RequestMessage = request });
        }
    }

    /// <summary>Replaces a text in each response.</summary>
    private sealed class ResponseModifier(HttpMessageHandler backend, string originalText, string changedText) : DelegatingHandler(backend)
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            var response = await base.SendAsync(request, cancellationToken);
            var responseBody = await response.Content.ReadAsStringAsync(cancellationToken);
            // Only the content is replaced. The status and the headers of the response stay as the
            // backend sent them, while the content headers become those of a plain text.
            response.Content = new StringContent(responseBody.Replace(originalText, changedText, StringComparison.Ordinal));
            return response;
        }
    }
}
