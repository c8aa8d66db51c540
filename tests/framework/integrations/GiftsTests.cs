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
    private readonly FakeGame _game = new();
    private readonly List<string> _results = [];
    private readonly ICRMService _service;

    public GiftsTests()
    {
        ContextBuilder.Create().BeginContext("ctx/crmservice")
            .PutData("redeemcodeimpl", new Dictionary<string, ICRMServiceRedeemCode> { ["gold"] = _game })
            .PutData("redeemgiftimpl", _game)
            .PutData("payload", new Dictionary<string, Func<object?>> { ["level"] = static () => 7 });
        _service = ServiceUtils.LoadDependency<ICRMService, CRMService>();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AGiftIsDeliveredUntilItIsConfirmed(bool isOverNetwork)
    {
        if (isOverNetwork)
        {
            ConnectOverNetwork();
        }

        AddGift("plain", new { product = "gold", amount = 5, sourceType = "MR_PROMO" });
        AddGift("elsewhere", new { product = "gold", amount = 6, sourceType = "CS_VIP" });
        CollectGifts("MR_PROMO", "WEB_STORE");
        Assert.Equal("done", WaitForResult());
        AddGift("full", CreateBasket("WEB_STORE"));
        CollectGifts("MR_PROMO", "WEB_STORE");
        Assert.Equal("done", WaitForResult());

        // Gifts are delivered again until the game confirms them.
        Assert.Equal(["plain", "plain", "full id: hay, amount: 2, target: barn"], _game.ReceivedItems);

        _service.ValidateRedeemGift(["plain", "full", "unknown gift"]);
        WaitFor(() => (string?)Backend.Records<JsonNode>("gifts").Find("full")!["status"] == "REDEEMED");
        CollectGifts("MR_PROMO", "WEB_STORE", "CS_VIP");
        Assert.Equal("done", WaitForResult());
        Assert.Equal("elsewhere", _game.ReceivedItems[^1]);
        Assert.Equal(4, _game.ReceivedItems.Count);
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
        AddCode("HAY", new { product = "hay", amount = 5 });
        AddCode("BASKET", new { product = "basket", amount = 1, payload = new[] { new { id = "hay", amount = 2, target = "barn" } } });
        _service.RedeemPromoCode("GOLD", OnSuccess, OnFailure);
        Assert.Equal("done", WaitForResult());
        _service.RedeemPromoCode("GOLD", OnSuccess, OnFailure);
        Assert.Equal("failed", WaitForResult());
        _service.RedeemPromoCode("HAY", OnSuccess, OnFailure);
        Assert.Equal("failed", WaitForResult());
        _service.ClaimPromoCode("BASKET", OnSuccess, OnFailure, "MR_PROMO");
        Assert.Equal("done", WaitForResult());
        Assert.Equal(2, _game.ReceivedItems.Count);
        Assert.StartsWith("GOLD 5", _game.ReceivedItems[0], StringComparison.Ordinal);
    }

    [Theory]
    [InlineData("""{"end":"2020-01-01T00:00:00Z"}""", CRMServiceConsts.ErrorCodes.PromoExpired)]
    [InlineData("""{"start":"2120-01-01T00:00:00Z"}""", CRMServiceConsts.ErrorCodes.PromoNotStarted)]
    [InlineData("""{"isPublished":false}""", CRMServiceConsts.ErrorCodes.PromoNotPublished)]
    [InlineData("""{"appId":"another"}""", CRMServiceConsts.ErrorCodes.WrongApp)]
    [InlineData("""{"limit":1,"used":1}""", CRMServiceConsts.ErrorCodes.PromoMaxed)]
    public void ARejectedCodeReturnsTheReason(string conditions, int error)
    {
        var code = JsonNode.Parse(conditions)!.AsObject();
        code["product"] = "gold";
        code["amount"] = 1;
        AddCode("GOLD", code);
        _service.ClaimPromoCode("GOLD", OnSuccess, OnFailure, "MR_PROMO");
        Assert.Equal($"{error}", WaitForResult());
    }

    [Fact]
    public void GuessingCodesCausesACooldown()
    {
        for (var i = 0; i < 5; i++)
        {
            _service.ClaimPromoCode($"GUESS{i}", OnSuccess, OnFailure, "MR_PROMO");
            Assert.Equal($"{CRMServiceConsts.ErrorCodes.PromoNotExist}", WaitForResult());
        }

        AddCode("GOLD", new { product = "gold", amount = 5 });
        _service.ClaimPromoCode("GOLD", OnSuccess, OnFailure, "MR_PROMO");
        Assert.Equal($"{CRMServiceConsts.ErrorCodes.ClientInCooldown}", WaitForResult());
        Host.Now += TimeSpan.FromMinutes(11);
        _service.ClaimPromoCode("GOLD", OnSuccess, OnFailure, "MR_PROMO");
        Assert.Equal("done", WaitForResult());
    }

    [Fact]
    public void ACodeOrGiftIsNotRedeemedIfTheGameFails()
    {
        _game.Error = new InvalidOperationException("The barn is full.");
        AddCode("GOLD", new { product = "gold", amount = 5 });
        _service.RedeemPromoCode("GOLD", OnSuccess, OnFailure);
        Assert.Equal("failed", WaitForResult());
        CollectGifts("MR_PROMO");
        Assert.Equal("failed", WaitForResult());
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
        WebGateway.Handler = new RecordingHandler(response);
        CollectGifts("MR_PROMO");
        Assert.Equal("failed", WaitForResult());
        Assert.Empty(_game.ReceivedItems);
    }

    [Fact]
    public void AModifiedGiftIsRefused()
    {
        AddGift("full", CreateBasket("MR_PROMO"));
        WebGateway.Handler = new ResponseModifier(Backend.CreateHandler(), "\"amount\":2", "\"amount\":2000");
        CollectGifts("MR_PROMO");
        Assert.Equal("failed", WaitForResult());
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
        var received = new Dictionary<string, object?>();
        _service.GetServerUserAttributes(attributes => received = attributes, OnFailure);
        WaitFor(() => received.Count > 0);
        Assert.Equal("7", $"{received["level"]}");
        Assert.Equal("2026-03-02T09:00:00Z", received["since"]);
    }

    [Fact]
    public void NothingIsSentWithoutCallbacks()
    {
        _service.ClaimPromoCode("GOLD", null!, OnFailure, "MR_PROMO");
        _service.RedeemPromoCode("", OnSuccess, OnFailure);
        Assert.Equal(["1060001", "failed"], _results);
        var error = Assert.Throws<VXException>(() => _service.RedeemPromoCode("", OnSuccess, null!));
        Assert.Contains(
            "CRMService.RedeemPromoCode method cannot be executed! errorCallback cannot be found! [source:CRMService]",
            error.Message,
            StringComparison.Ordinal);
    }

    [Theory]
    [InlineData(Environment.Staging, "https://trial.crm.vrelworks.example/redeem/gift")]
    [InlineData(Environment.Production, "https://crm.vrelworks.example/v1/redeem/gift")]
    public void EachEnvironmentHasItsOwnUrl(Environment environment, string url)
    {
        ApplicationInfo.ReplaceApplicationInfo(new TestApplicationInfo(environment));
        var handler = new RecordingHandler("{}");
        WebGateway.Handler = handler;
        CollectGifts("MR_PROMO");
        WaitForResult();
        Assert.Equal(url, handler.RequestedUrl);
    }

    private static object CreateBasket(string sourceType) => new
    {
        product = "basket",
        amount = 1,
        sourceType,
        payload = new[] { new { id = "hay", amount = 2, target = "barn" } },
    };

    private void AddGift(string id, object gift)
    {
        var record = JObject.FromObject(gift);
        record["id"] = id;
        record["status"] = "WAITING";
        Backend.Records<JsonNode>("gifts").Set(id, JsonNode.Parse(record.ToString())!, PlayerId);
    }

    private void AddCode(string code, object value) => Backend.Records<object>("codes").Set(code, value);

    private void CollectGifts(params string[] sources) => _service.RedeemGift(OnSuccess, OnFailure, [.. sources]);

    private string WaitForResult()
    {
        WaitFor(() => _results.Count > 0);
        var result = Assert.Single(_results);
        _results.Clear();
        return result;
    }

    private void OnSuccess() => _results.Add("done");

    private void OnFailure() => _results.Add("failed");

    private void OnFailure(int code) => _results.Add($"{code}");

    private sealed class TestApplicationInfo(Environment environment) : DefaultApplicationInfo
    {
        public override Environment Environment => environment;
    }

    private sealed class FakeGame : ICRMServiceRedeemGift, ICRMServiceRedeemCode
    {
        public List<string> ReceivedItems { get; } = [];

        public Exception? Error { get; set; }

        public string GetProductType() => "gold";

        public bool CompleteRedeem(RedeemedCodeData redeemedCodeData)
        {
            ThrowError();
            ReceivedItems.Add($"{redeemedCodeData.value} {redeemedCodeData.amount}");
            return true;
        }

        public bool CompleteRedeem(List<RedeemGiftData> redeemedGifts)
        {
            ThrowError();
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

    private sealed class RecordingHandler(string responseBody) : HttpMessageHandler
    {
        public string? RequestedUrl { get; private set; }

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            RequestedUrl = request.RequestUri!.AbsoluteUri;
            return Task.FromResult(new HttpResponseMessage { Content = new StringContent(responseBody), RequestMessage = request });
        }
    }

    private sealed class ResponseModifier(HttpMessageHandler backend, string old, string changed) : DelegatingHandler(backend)
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            var response = await base.SendAsync(request, cancellationToken);
            var text = await response.Content.ReadAsStringAsync(cancellationToken);
            response.Content = new StringContent(text.Replace(old, changed, StringComparison.Ordinal));
            return response;
        }
    }
}
