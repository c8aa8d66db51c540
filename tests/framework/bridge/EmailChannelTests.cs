using Backend;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Qdk;
using Xunit;

namespace Framework.Tests.Bridge;

public sealed class EmailChannelTests : BridgeTest
{
    private const string Address = "ada@farm.example";

    private static QApiService Api => (QApiService)ServiceUtils.LoadDependency<IQApiService, QApiService>();

    [Fact]
    public void WhoSaysWhatLettersHeWantsIsHeard()
    {
        var token = Await(ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>().GetQJwtTokenAsync())!;
        var qid = Await(ServiceUtils.LoadDependency<IQidService, QidService>().GetAsync())!;
        var kept = Await(Api.PutMessagingChannelEmailAsync(App, qid, new(Address), token)).Data!;
        Assert.Equal((Address, qid), (kept.Email, $"{kept.Qid}"));
        Assert.NotNull(Await(Api.PostMessagingChannelEmailConsentV2Async(App, qid, new(Address), token)).Data);
        var choice = Assert.Single(Await(Api.PostMessagingChannelEmailOptOutsAsync(App, qid, new(App, true), token)).Data!.Apps!);
        Assert.Equal("1", $"{choice["opt_out"]}");
    }

    [Theory]
    [InlineData("7", """{"status_code":1,"error_data":{"code":7,"msg":"Full."}}""", "Response could not be validated. Message='Response validation failed because Server rejected the request.'")]
    [InlineData("", null, "Request cannot be validated.")]
    public void ARejectionIsAFailure(string qid, string? answer, string message)
    {
        World.Faults.Add(new Fault(FaultKind.Refusing) { Status = 200, Body = answer ?? "" });
        var failure = Assert.Throws<URApiException>(
            () => Await(Api.PutMessagingChannelEmailAsync(App, qid, new(Address), new QJwtToken("t", Vrelworks.Framework.Core.Chrono.VDateTime.UtcNow))));
        Assert.Equal(message, failure.ApiError!.Value.ErrorMessage);
        Assert.Equal(answer == null ? 0 : 1, Paths.Length);
    }
}
