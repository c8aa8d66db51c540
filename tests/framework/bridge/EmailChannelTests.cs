using Backend;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Qdk;
using Xunit;

namespace Framework.Tests.Bridge;

public sealed class EmailChannelTests : BackendTest
{
    private const string EmailAddress = "ada@farm.example";

    private static QApiService Api => (QApiService)ServiceUtils.LoadDependency<IQApiService, QApiService>();

    [Fact]
    public void TheEmailAddressAndTheChoiceAreStored()
    {
        var token = WaitFor(ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>().GetQJwtTokenAsync())!;
        var qid = WaitFor(ServiceUtils.LoadDependency<IQidService, QidService>().GetAsync())!;
        var stored = WaitFor(Api.PutMessagingChannelEmailAsync(AppId, qid, new(EmailAddress), token)).Data!;
        Assert.Equal(EmailAddress, stored.Email);
        Assert.Equal(qid, $"{stored.Qid}");
        Assert.NotNull(WaitFor(Api.PostMessagingChannelEmailConsentV2Async(AppId, qid, new(EmailAddress), token)).Data);
        var choice = Assert.Single(WaitFor(Api.PostMessagingChannelEmailOptOutsAsync(AppId, qid, new(AppId, true), token)).Data!.Apps!);
        Assert.Equal("1", $"{choice["opt_out"]}");
    }

    [Theory]
    [InlineData("7", """{"status_code":1,"error_data":{"code":7,"msg":"Full."}}""", "Response could not be validated. Message='Response validation failed because Server rejected the request.'")]
    [InlineData("", null, "Request cannot be validated.")]
    public void ARejectedRequestThrows(string qid, string? response, string message)
    {
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Status = 200, Body = response ?? "" });
        var token = new QJwtToken("t", Vrelworks.Framework.Core.Chrono.VDateTime.UtcNow);
        var failure = Assert.Throws<URApiException>(
            () => WaitFor(Api.PutMessagingChannelEmailAsync(AppId, qid, new(EmailAddress), token)));
        Assert.Equal(message, failure.ApiError!.Value.ErrorMessage);
        Assert.Equal(response == null ? 0 : 1, TakeRequestedPaths().Length);
    }
}
