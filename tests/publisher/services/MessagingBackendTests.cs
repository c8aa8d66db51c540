/*
 * Drives the messaging client against the test backend to check effects that last between calls,
 * such as a saved contact that changes what later requests return. The constructor signs in one
 * player, and each test then builds the state it needs, through the service or directly in the
 * records of the backend. AssertSuccess is for operations that yield no value, and DownloadText
 * opens pages that a player would see in a browser.
 */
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
    private const long PlayerId = 123;

    private readonly MessagingService _messaging;

    public MessagingBackendTests()
    {
        _messaging = new MessagingService(Services, new DeviceInfoDefault());
        SignIn(PlayerId);
    }

    [Fact]
    public void AnEmailAddressIsVerifiedByALink()
    {
        AssertSuccess(_messaging.SaveEmailContact("a@b.example", "en_US", optedIn: true));
        Assert.True(Await(_messaging.GetOptInStatusV2()).SuccessValue.OptIn);
        // Opting in does not verify the address: the status stays false until the link from the
        // e-mail has been opened.
        Assert.False(Await(_messaging.GetEmailVerificationStatus()).SuccessValue.Verified);

        // This page of the backend shows the e-mails that would have been sent.
        var emails = JsonNode.Parse(DownloadText("https://letters.example/?to=a@b.example"))!;
        var verificationPage = DownloadText($"{emails[0]!["link"]}");
        Assert.StartsWith("Thank you", verificationPage, StringComparison.Ordinal);
        Assert.True(Await(_messaging.GetEmailVerificationStatus()).SuccessValue.Verified);
    }

    /// <summary>
    /// A null player id stands for the signed-in player, who has not saved an address in this test.
    /// </summary>
    [Fact]
    public void AMissingEmailAddressIsAnError() =>
        Assert.Equal(GetEmailContactError.InternalError, Await(_messaging.GetEmailContact(null)).ErrorValue);

    [Fact]
    public void EmailsAreSentOnlyToPlayersWithAnAddress()
    {
        AssertSuccess(_messaging.SaveEmailContact("a@b.example", "en_US", optedIn: true));
        var signedInPlayer = new Pid(PlayerId);
        var unknownPlayer = new Pid(4);
        var email = new BasicNotificationParameters.Builder(templateId: 1).Build();
        var results = Await(_messaging.SendBatchEmail([signedInPlayer, unknownPlayer], email)).SuccessValue;
        // The results follow the order of the players. The batch as a whole succeeds even though
        // one of its e-mails has no address to go to.
        Assert.True(results[0].IsSuccessful);
        Assert.False(results[1].IsSuccessful);
    }

    [Fact]
    public void PlayersCanOptInAndOutAgain()
    {
        const int NotOptedOut = 0;
        // A player who has never chosen anything counts as not opted in, and asking for the status
        // is no error.
        Assert.False(Await(_messaging.GetOptInStatus()).SuccessValue.OptIn);

        AssertSuccess(
            _messaging.SetOptInStatusV2(optIn: true, OptOutStatusInputType.GameFlow, categoryOptouts: new(marketing: NotOptedOut)));
        var status = Await(_messaging.GetOptInStatusV2()).SuccessValue;
        Assert.True(status.OptIn);
        Assert.Equal(NotOptedOut, status.Category!.Marketing);
        // No value was given for this category, so it stays null, which differs from the 0 of a
        // player who has not opted out.
        Assert.Null(status.Category.Vip);

        AssertSuccess(_messaging.SetOptInStatus(optIn: false, OptOutStatusInputType.GameFlow));
        Assert.False(Await(_messaging.GetOptInStatus()).SuccessValue.OptIn);
    }

    [Fact]
    public void PlayersAreAskedForConsentUntilTheyPostponeIt()
    {
        Assert.True(Await(_messaging.ShouldShowConsentPrompt("a@b.de", checkForDoubleOptIn: true)).SuccessValue.ShowDoubleOptInDialog);

        AssertSuccess(_messaging.SetConsentBackoff("a@b.de"));
        Assert.False(Await(_messaging.ShouldShowConsentPrompt("a@b.de")).SuccessValue.ShowConsent);
    }

    [Fact]
    public void MessagesAreDeliveredWithTheirReadCount()
    {
        // A message without an owner is sent to all players.
        Backend.Records<JsonNode>("inboxes").Set(
            "1", JsonNode.Parse($$"""{"Id":3,"Channel":"iam","Owner":"","Message":{{InboxMessages.Message}}}""")!);
        // The channel id joins the channel and the player, here iam-123.
        Assert.Equal($"iam-{PlayerId}", Await(_messaging.SaveIamContact("en_US", appAuthQid: null)).SuccessValue.ChannelId);

        // The message has no owner, so its read count must be stored with isGlobal set. The count
        // is kept for the player and joined to the message when messages are fetched.
        AssertSuccess(_messaging.UpdateIamMetadata(messageId: 3, isGlobal: true, viewCount: 2, TimeUtil.CurrentDateTime()));

        var messages = Await(_messaging.GetIamMessages(startMessageId: 0, startMessageIdGlobal: 0)).SuccessValue;
        var message = Assert.Single(messages.InAppMessagesGlobal);
        Assert.Equal(3, message.Id);
        Assert.Equal(2, message.Metadata!.ReadCount);

        // These are the values in InboxMessages.Message.
        Assert.Equal("Harvest!", message.Title);
        Assert.Equal(24, message.CoolDownHours);
        // The creationTime in the message counts seconds since 1970 in UTC, and its fraction .5
        // becomes the 500 milliseconds.
        Assert.Equal(new DateTime(2023, 11, 14, 22, 13, 20, 500, DateTimeKind.Utc), message.CreatedTime);

        var metadata = Await(_messaging.GetIamMetadata(startMessageId: 0, startMessageIdGlobal: 0)).SuccessValue;
        Assert.Equal(2, Assert.Single(metadata.MetaDataPayloads).Metadata!.ReadCount);

        // The start id is a lower bound: 0 included the message with id 3 above, while 4 leaves it
        // out.
        var newerMessages = Await(_messaging.GetIamMessages(startMessageId: 0, startMessageIdGlobal: 4)).SuccessValue;
        Assert.Empty(newerMessages.InAppMessagesGlobal);
    }

    private void AssertSuccess<TError>(Task<Result<TError>> operation) => Assert.True(Await(operation).IsSuccessful);

    private string DownloadText(string url)
    {
        using var request = new Nexo.WebRequest("GET", url);
        request.Send();
        // Send returns before the response has arrived, so Text may be read only once IsDone is
        // set. Yielding lets other threads run in the meantime.
        while (!request.IsDone)
        {
            Thread.Yield();
        }

        return request.Text;
    }
}
