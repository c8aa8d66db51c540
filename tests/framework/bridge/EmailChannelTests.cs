/*
 * Sends the requests of the e-mail channel through QApiService and checks the parsed answers, the
 * error texts and the number of requests. The first test stores a contact, a consent and an
 * opt-out in turn, with a token and a player ID obtained from the services. The second test makes
 * up both values, so that the request under test is the only one it causes.
 */
using Backend;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Qdk;
using Xunit;

namespace Framework.Tests.Bridge;

/// <summary>Tests how the game sends the player's e-mail address and their choice about e-mails to the publisher.</summary>
public sealed class EmailChannelTests : BackendTest
{
    private const string EmailAddress = "ada@farm.example";

    private static QApiService Api => (QApiService)ServiceUtils.LoadDependency<IQApiService, QApiService>();

    [Fact]
    public void TheEmailAddressAndTheOptOutAreStored()
    {
        var token = WaitFor(ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>().GetQJwtTokenAsync())!;
        var qid = WaitFor(ServiceUtils.LoadDependency<IQidService, QidService>().GetAsync())!;

        var contact = WaitFor(Api.PutMessagingChannelEmailAsync(AppId, qid, new(EmailAddress), token)).Data!;
        Assert.Equal(EmailAddress, contact.Email);
        Assert.Equal(qid, $"{contact.Qid}");
        Assert.NotNull(WaitFor(Api.PostMessagingChannelEmailConsentV2Async(AppId, qid, new(EmailAddress), token)).Data);

        var optOutRequest = new QMessagingChannelEmailOptOutsRequestData(AppId, optOut: true);
        var optOutResponse = WaitFor(Api.PostMessagingChannelEmailOptOutsAsync(AppId, qid, optOutRequest, token));
        // The request's optOut: true comes back as 1. Formatting the value as text keeps the check
        // independent of its JSON type, and Assert.Single also fails if more than one app is
        // returned.
        Assert.Equal("1", $"{Assert.Single(optOutResponse.Data!.Apps!)["opt_out"]}");
    }

    /// <summary>Without a player ID, no request is sent, so there is no response.</summary>
    [Theory]
    [InlineData(
        "7",
        """{"status_code":1,"error_data":{"code":7,"msg":"Full."}}""",
        "Response could not be validated. Message='Response validation failed because Server rejected the request.'")]
    [InlineData("", null, "Request cannot be validated.")]
    public void ARejectedRequestThrows(string qid, string? response, string expectedError)
    {
        // The status is 200, so the rejection has to be read from status_code in the body. In the
        // case without a player ID the fault stays unused.
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Status = 200, Body = response ?? "" });
        var token = new QJwtToken("t", Vrelworks.Framework.Core.Chrono.VDateTime.UtcNow);
        var exception = Assert.Throws<URApiException>(
            () => WaitFor(Api.PutMessagingChannelEmailAsync(AppId, qid, new(EmailAddress), token)));
        Assert.Equal(expectedError, exception.ApiError!.Value.ErrorMessage);
        // A rejection by the server counts one request, whereas a request that fails its own
        // validation counts none.
        Assert.Equal(response == null ? 0 : 1, TakeRequestedPaths().Length);
    }
}
