using System.Text.Json.Nodes;
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Messaging;
using Xunit;

namespace Publisher.Tests.Services;

/// <summary>Tests message delivery, e-mail verification and opt-outs, using the complete backend.</summary>
public class MessagingBackendTests : BackendTestBase
{
    private readonly MessagingService _messaging;

    public MessagingBackendTests()
    {
        _messaging = new MessagingService(Services, new DeviceInfoDefault());
        SignIn();
    }

    [Fact]
    public void AnEmailAddressIsVerifiedByALink()
    {
        Assert.Equal(GetEmailContactError.InternalError, GetError(_messaging.GetEmailContact(null)));

        ExpectSuccess(_messaging.SaveEmailContact("a@b.example", "en_US", optedIn: true));
        Assert.True(Await(_messaging.GetOptInStatusV2()).SuccessValue.OptIn);
        Assert.False(Await(_messaging.GetEmailVerificationStatus()).SuccessValue.Verified);

        var link = JsonNode.Parse(DownloadText("https://letters.example/?to=a@b.example"))![0]!["link"]!.ToString();
        Assert.StartsWith("Thank you", DownloadText(link), StringComparison.Ordinal);
        Assert.True(Await(_messaging.GetEmailVerificationStatus()).SuccessValue.Verified);

        var batch = Await(
            _messaging.SendBatchEmail([new Pid(123), new Pid(4)], new BasicNotificationParameters.Builder(1).Build())).SuccessValue;
        Assert.Equal([true, false], batch.Select(static result => result.IsSuccessful));

        batch[1].PreventUncheckedError();
    }

    [Fact]
    public void AnOptOutAppliesToOneAppAndAnOptInToAll()
    {
        Assert.False(Await(_messaging.GetOptInStatus()).SuccessValue.OptIn);

        ExpectSuccess(_messaging.SetOptInStatusV2(optIn: true, OptOutStatusInputType.GameFlow, appAuthPid: null, new CategoryOptouts(0)));
        var choice = Await(_messaging.GetOptInStatusV2()).SuccessValue;
        Assert.True(choice.OptIn);
        Assert.Equal(0, choice.Category!.Marketing);
        Assert.Null(choice.Category.Vip);

        ExpectSuccess(_messaging.SetOptInStatus(optIn: false, OptOutStatusInputType.GameFlow));
        Assert.False(Await(_messaging.GetOptInStatus()).SuccessValue.OptIn);

        Assert.True(Await(_messaging.ShouldShowConsentPrompt("a@b.de", "", checkForDoubleOptIn: true)).SuccessValue.ShowDoubleOptInDialog);

        ExpectSuccess(_messaging.SetConsentBackoff("a@b.de"));
        Assert.False(Await(_messaging.ShouldShowConsentPrompt("a@b.de")).SuccessValue.ShowConsent);
    }

    [Fact]
    public void MessagesAreDeliveredWithTheirReadCount()
    {
        Backend.Records<JsonNode>("inboxes").Set(
            "1", JsonNode.Parse($$"""{"Id":3,"Channel":"iam","Owner":"","Message":{{InboxMessages.Message}}}""")!);
        Assert.Equal("iam-123", Await(_messaging.SaveIamContact("en_US", appAuthQid: null)).SuccessValue.ChannelId);

        ExpectSuccess(_messaging.UpdateIamMetadata(3, isGlobal: true, 2, TimeUtil.CurrentDateTime()));

        var message = Assert.Single(Await(_messaging.GetIamMessages(0, 0)).SuccessValue.InAppMessagesGlobal);
        Assert.Equal(3, message.Id);
        Assert.Equal("Harvest!", message.Title);
        Assert.Equal(24, message.CoolDownHours);
        Assert.Equal(2, message.Metadata!.ReadCount);
        Assert.Equal(new DateTime(2023, 11, 14, 22, 13, 20, 500, DateTimeKind.Utc), message.CreatedTime);
        Assert.Empty(Await(_messaging.GetIamMessages(0, 4)).SuccessValue.InAppMessagesGlobal);
        Assert.Equal(2, Assert.Single(Await(_messaging.GetIamMetadata(0, 0)).SuccessValue.MetaDataPayloads).Metadata!.ReadCount);
    }

    private void ExpectSuccess<TError>(Task<Result<TError>> operation) => Assert.True(Await(operation).IsSuccessful);

    private TError GetError<TValue, TError>(Task<Result<TValue, TError>> operation) => Await(operation).ErrorValue;

    private string DownloadText(string url)
    {
        using var request = new Nexo.WebRequest("GET", url);
        request.Send();
        while (!request.IsDone)
        {
            Thread.Yield();
        }

        return request.Text;
    }
}
