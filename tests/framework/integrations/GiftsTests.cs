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

/// <summary>Codes and gifts, from the studio's servers to the game that hands them out.</summary>
public sealed class GiftsTests : StudioClientTest
{
    private readonly Hands _hands = new();
    private readonly List<string> _ends = [];
    private readonly ICRMService _service;

    public GiftsTests()
    {
        ContextBuilder.Create().BeginContext("ctx/crmservice")
            .PutData("redeemcodeimpl", new Dictionary<string, ICRMServiceRedeemCode> { ["gold"] = _hands })
            .PutData("redeemgiftimpl", _hands)
            .PutData("payload", new Dictionary<string, Func<object?>> { ["level"] = static () => 7 });
        _service = ServiceUtils.LoadDependency<ICRMService, CRMService>();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AGiftIsHandedOutUntilItIsConfirmed(bool isFarAway)
    {
        if (isFarAway)
        {
            Connect();
        }

        Give("plain", new { product = "gold", amount = 5, sourceType = "MR_PROMO" });
        Give("elsewhere", new { product = "gold", amount = 6, sourceType = "CS_VIP" });
        Collect("MR_PROMO", "WEB_STORE");
        Assert.Equal("done", NextEnd());
        Give("full", new { product = "basket", amount = 1, sourceType = "WEB_STORE", payload = new[] { new { id = "hay", amount = 2, target = "barn" } } });
        Collect("MR_PROMO", "WEB_STORE");
        Assert.Equal("done", NextEnd());
        Assert.Equal(["plain", "plain", "full id: hay, amount: 2, target: barn"], _hands.Taken);

        _service.ValidateRedeemGift(["plain", "full", "elsewhere of nobody"]);
        Await(() => (string?)World.Records<JsonNode>("gifts").Find("full")!["status"] == "REDEEMED");
        Collect("MR_PROMO", "WEB_STORE", "CS_VIP");
        Assert.Equal("done", NextEnd());
        Assert.Equal("elsewhere", _hands.Taken[^1]);
        Assert.Equal(4, _hands.Taken.Count);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ACodeIsGoodOnceForEachPlayer(bool isFarAway)
    {
        if (isFarAway)
        {
            Connect();
        }

        SetCode("GOLD", new { product = "gold", amount = 5 });
        SetCode("HAY", new { product = "hay", amount = 5 });
        SetCode("BASKET", new { product = "basket", amount = 1, payload = new[] { new { id = "hay", amount = 2, target = "barn" } } });
        _service.RedeemPromoCode("GOLD", Succeed, Fail);
        Assert.Equal("done", NextEnd());
        _service.RedeemPromoCode("GOLD", Succeed, Fail);
        Assert.Equal("failed", NextEnd());
        _service.RedeemPromoCode("HAY", Succeed, Fail);
        Assert.Equal("failed", NextEnd());
        _service.ClaimPromoCode("BASKET", Succeed, Fail, "MR_PROMO");
        Assert.Equal("done", NextEnd());
        Assert.Equal(2, _hands.Taken.Count);
        Assert.StartsWith("GOLD 5", _hands.Taken[0], StringComparison.Ordinal);
    }

    [Theory]
    [InlineData("""{"end":"2020-01-01T00:00:00Z"}""", CRMServiceConsts.ErrorCodes.PromoExpired)]
    [InlineData("""{"start":"2120-01-01T00:00:00Z"}""", CRMServiceConsts.ErrorCodes.PromoNotStarted)]
    [InlineData("""{"isPublished":false}""", CRMServiceConsts.ErrorCodes.PromoNotPublished)]
    [InlineData("""{"appId":"another"}""", CRMServiceConsts.ErrorCodes.WrongApp)]
    [InlineData("""{"limit":1,"used":1}""", CRMServiceConsts.ErrorCodes.PromoMaxed)]
    public void ARefusedClaimTellsWhy(string conditions, int error)
    {
        var code = JsonNode.Parse(conditions)!.AsObject();
        (code["product"], code["amount"]) = ("gold", 1);
        SetCode("GOLD", code);
        _service.ClaimPromoCode("GOLD", Succeed, Fail, "MR_PROMO");
        Assert.Equal($"{error}", NextEnd());
    }

    [Fact]
    public void WhoGuessesCodesHasToWait()
    {
        for (var i = 0; i < 5; i++)
        {
            _service.ClaimPromoCode($"GUESS{i}", Succeed, Fail, "MR_PROMO");
            Assert.Equal($"{CRMServiceConsts.ErrorCodes.PromoNotExist}", NextEnd());
        }

        SetCode("GOLD", new { product = "gold", amount = 5 });
        _service.ClaimPromoCode("GOLD", Succeed, Fail, "MR_PROMO");
        Assert.Equal($"{CRMServiceConsts.ErrorCodes.ClientInCooldown}", NextEnd());
        Host.Now += TimeSpan.FromMinutes(11);
        _service.ClaimPromoCode("GOLD", Succeed, Fail, "MR_PROMO");
        Assert.Equal("done", NextEnd());
    }

    [Fact]
    public void AGameThatFailsToHandOutHasHandedOutNothing()
    {
        _hands.Error = new InvalidOperationException("The barn is full.");
        SetCode("GOLD", new { product = "gold", amount = 5 });
        _service.RedeemPromoCode("GOLD", Succeed, Fail);
        Assert.Equal("failed", NextEnd());
        Collect("MR_PROMO");
        Assert.Equal("failed", NextEnd());
    }

    /// <summary>Whatever somebody on the way puts into an answer, or leaves out of it, is no gift.</summary>
    [Theory]
    [InlineData("""{"status":"ok","responseTimestamp":1,"header":"?","gifts":[]}""")]
    [InlineData("""{"status":"ok","responseTimestamp":1,"header":"?","gifts":[null],"isPayloadSignature":true}""")]
    [InlineData("""{"status":"ok","responseTimestamp":1,"header":"?"}""")]
    [InlineData("""{"status":"ok","gifts":{"id":7}}""")]
    [InlineData("""[]""")]
    public void AnAnswerThatTheStudioHasNotSignedIsRefused(string answer)
    {
        WebGateway.Handler = new OneAnswer(answer);
        Collect("MR_PROMO");
        Assert.Equal("failed", NextEnd());
        Assert.Empty(_hands.Taken);
    }

    [Fact]
    public void AChangedGiftDoesNotFitItsSignature()
    {
        Give("full", new { product = "basket", amount = 1, sourceType = "MR_PROMO", payload = new[] { new { id = "hay", amount = 2, target = "barn" } } });
        WebGateway.Handler = new Forger(World.CreateHandler(), "\"amount\":2", "\"amount\":2000");
        Collect("MR_PROMO");
        Assert.Equal("failed", NextEnd());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AttributesOfThePlayerComeFromTheServer(bool isFarAway)
    {
        if (isFarAway)
        {
            Connect();
        }

        World.Records<object>("attributes").Set(Player, new { level = 7, since = "2026-03-02T09:00:00Z" });
        var found = new Dictionary<string, object?>();
        _service.GetServerUserAttributes(attributes => found = attributes, Fail);
        Await(() => found.Count > 0);
        Assert.Equal(("7", "2026-03-02T09:00:00Z"), ($"{found["level"]}", found["since"]));
    }

    [Fact]
    public void WithoutCallbacksNothingIsSent()
    {
        _service.ClaimPromoCode("GOLD", null!, Fail, "MR_PROMO");
        _service.RedeemPromoCode("", Succeed, Fail);
        Assert.Equal(["1060001", "failed"], _ends);
        var error = Assert.Throws<VXException>(() => _service.RedeemPromoCode("", Succeed, null!));
        Assert.Contains("CRMService.RedeemPromoCode method cannot be executed! errorCallback cannot be found! [source:CRMService]", error.Message, StringComparison.Ordinal);
    }

    [Theory]
    [InlineData(Environment.Staging, "https://trial.crm.vrelworks.example/redeem/gift")]
    [InlineData(Environment.Production, "https://crm.vrelworks.example/v1/redeem/gift")]
    public void EachEnvironmentHasItsAddress(Environment environment, string address)
    {
        ApplicationInfo.ReplaceApplicationInfo(new Program(environment));
        var door = new OneAnswer("{}");
        WebGateway.Handler = door;
        Collect("MR_PROMO");
        NextEnd();
        Assert.Equal(address, door.Address);
    }

    private void Give(string id, object gift)
    {
        var record = JObject.FromObject(gift);
        (record["id"], record["status"]) = (id, "WAITING");
        World.Records<JsonNode>("gifts").Set(id, JsonNode.Parse(record.ToString())!, Player);
    }

    private void SetCode(string code, object value) => World.Records<object>("codes").Set(code, value);

    private void Collect(params string[] sources) => _service.RedeemGift(Succeed, Fail, [.. sources]);

    private string NextEnd()
    {
        Await(() => _ends.Count > 0);
        var end = Assert.Single(_ends);
        _ends.Clear();
        return end;
    }

    private void Succeed() => _ends.Add("done");

    private void Fail() => _ends.Add("failed");

    private void Fail(int code) => _ends.Add($"{code}");

    private sealed class Program(Environment environment) : DefaultApplicationInfo
    {
        public override Environment Environment => environment;
    }

    private sealed class Hands : ICRMServiceRedeemGift, ICRMServiceRedeemCode
    {
        public List<string> Taken { get; } = [];

        public Exception? Error { get; set; }

        public string GetProductType() => "gold";

        public bool CompleteRedeem(RedeemedCodeData redeemedCodeData) => Take($"{redeemedCodeData.value} {redeemedCodeData.amount}");

        public bool CompleteRedeem(List<RedeemGiftData> redeemedGifts) =>
            redeemedGifts.Select(static gift => $"{gift.id} {string.Join(' ', gift.payload ?? [])}".Trim()).Append(null).All(Take);

        private bool Take(string? what)
        {
            if (Error != null)
            {
                throw Error;
            }

            if (what != null)
            {
                Taken.Add(what);
            }

            return true;
        }
    }

    private sealed class OneAnswer(string answer) : HttpMessageHandler
    {
        public string? Address { get; private set; }

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            Address = request.RequestUri!.AbsoluteUri;
            return Task.FromResult(new HttpResponseMessage { Content = new StringContent(answer), RequestMessage = request });
        }
    }

    private sealed class Forger(HttpMessageHandler servers, string old, string changed) : DelegatingHandler(servers)
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            var answer = await base.SendAsync(request, cancellationToken);
            var text = await answer.Content.ReadAsStringAsync(cancellationToken);
            answer.Content = new StringContent(text.Replace(old, changed, StringComparison.Ordinal));
            return answer;
        }
    }
}
