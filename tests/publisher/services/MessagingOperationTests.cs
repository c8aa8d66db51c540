/*
 * Checks the messaging client without a backend. The table Operations pairs calls with the
 * requests they must produce; one theory compares each entry with what was sent, and another
 * answers the same entries with MalformedResponses. Both pick entries by index, so an operation
 * added to the table is covered by both. The other tests look at calls that fail before anything
 * is sent and at how opt-in statuses and messages are read. Where a response matters, the order is
 * session, call, Respond, result.
 */
using System.Text.Json.Nodes;
using Quenza.Core.Platform;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Messaging;
using Xunit;

namespace Publisher.Tests.Services;

/// <summary>Tests the request that each operation of the messaging service sends, and how unusual responses are read.</summary>
public class MessagingOperationTests : ServiceClientTestBase
{
    /// <summary>
    /// Only the template is set, so the expected bodies also show that unset fields are left out
    /// instead of being written as null.
    /// </summary>
    private static readonly BasicNotificationParameters PlainMessage = new BasicNotificationParameters.Builder(templateId: 7).Build();
    /// <summary>
    /// The options for iOS are present but empty, and the expected body still contains them with
    /// their default values. Options for Android are not set, and the body has no entry for them.
    /// </summary>
    private static readonly PushNotificationParameters PushMessage = new PushNotificationParameters.Builder(templateId: 7)
    {
        Locale = "en_US",
        TemplateParameters = new() { ["crop"] = "corn" },
        ExtraData = new() { ["k"] = "v" },
        AmazonOptions = new() { ConsolidationKey = "c" },
        IOSOptions = new(),
    }.Build();

    /// <summary>The operations, each with the expected method, end of the URL, and body (null if none is sent).</summary>
    /// <remarks>At most 100 messages can be requested at once, even if the caller asks for more.</remarks>
    private static readonly (Func<MessagingServiceBase, Task> Send, string Request, string? Body)[] Operations =
    [
        (s => s.SavePushNotificationContact(PushNotificationPlatform.ApnsSandbox, "p", "t", "en_US"),
            "PUT channel/pn/id/5",
            """{"client_id":3,"platform":"APNS_SANDBOX","product_id":"p","token":"t","locale":"en_US"}"""),
        (s => s.SavePushNotificationContact(PushNotificationPlatform.Gcm, "p", "t", "en_US"),
            "PUT channel/pn/id/5",
            """{"client_id":3,"platform":"GCM","product_id":"p","token":"t","locale":"en_US"}"""),
        (s => s.SendPushNotification(new Pid(8), PushMessage),
            "POST channel/pn/id/8/send",
            """
            {"template_id":7,"params":{"crop":"corn"},"locale":"en_US","extra":{"k":"v"},"ios":{"action_loc_key":null,"badge":0,
            "category":null,"mutable":false,"silent":false,"sound":null},"amazon":{"consolidation_key":"c"}}
            """),
        (s => s.SendBatchEmail([new Pid(8), new Pid(9)], PlainMessage),
            "POST channel/email/batchsend",
            """[{"template_id":7,"qid":"8"},{"template_id":7,"qid":"9"}]"""),
        (s => s.SendBatchA2U(new Dictionary<Pid, BasicNotificationParameters> { [new Pid(8)] = PlainMessage }),
            "POST channel/a2u/batchsend",
            """[{"template_id":7,"qid":"8"}]"""),
        (s => s.SendBatchPushNotification([], PushMessage), "POST channel/pn/batchsend", "[]"),
        (s => s.SaveEmailContact("a@b.example", "en_US", optedIn: true, ipAddress: null, new CategoryOptouts(0)),
            "PUT channel/email/id/5",
            """{"email":"a@b.example","locale":"en_US","opt_out":0,"categories":{"marketing":0}}"""),
        (s => s.SaveEmailContact("a@b.example", "en_US", categoryOptouts: new CategoryOptouts(0)),
            "PUT channel/email/id/5",
            """{"email":"a@b.example","locale":"en_US","player_ip":""}"""),
        (s => s.GetEmailContact(null), "GET channel/email/id/5", null),
        (s => s.ShouldShowConsentPrompt("a@b.example", checkForDoubleOptIn: true),
            "POST channel/email/consent_v2",
            """{"email":"a@b.example","player_ip":""}"""),
        (s => s.SetConsentBackoff("a/b?+%2B@c.example"), "POST channel/email/address/a%2Fb%3F+%252B@c.example/backoff", null),
        (s => s.SetOptInStatus(false, OptOutStatusInputType.GameFlow),
            "POST channel/email/id/5/optouts",
            """{"apps":[{"app_id":"77","opt_out":1}]}"""),
        (s => s.SetOptInStatus(optIn: true, OptOutStatusInputType.GameFlow),
            "POST channel/email/id/5/optouts",
            """{"apps":[{"app_id":"77","opt_out":0}],"global":{"opt_out":0},"origin":{"portal":"marketing_opt_in","type":"game_flow"}}"""),
        (s => s.SetOptInStatusV2(true, OptOutStatusInputType.CreateAccount, null, new CategoryOptouts(0, 1)),
            "POST channel/email/id/5/optouts_v2",
            """
            {"apps":{"77":{"opt_out":0,"categories":{"marketing":0,"vip":1}}},"global":{"opt_out":0},
            "origin":{"portal":"marketing_opt_in","type":"create_account"}}
            """),
        (s => s.GetOptInStatusV2(), "GET channel/email/id/5/optouts_v2", null),
        (s => s.SaveIamContact("en_US", appAuthQid: null), "PUT channel/iam/id/5", """{"locale":"en_US"}"""),
        (s => s.GetIamMessages(startMessageId: 5, startMessageIdGlobal: 0, limit: 500, IamFetchMessageType.NewsFeedItem),
            "GET channel/iam/id/5/messages?start=5&startglobal=0&limit=100&type=newsfeed",
            null),
        (s => s.UpdateIamMetadata(3, true, 1, new DateTime(2024, 3, 5, 17, 4, 9, DateTimeKind.Utc)),
            "PUT channel/iam/id/5/message/3/meta",
            """{"global":true,"count":1,"lastread":"2024-03-05T17:04:09Z"}"""),
        (s => s.GetIamMetadata(0, 1, 20), "GET channel/iam/id/5/metas?start=0&startglobal=1&limit=20", null),
        (s => s.GetCampaignStatus(["a&b", "c"]), "GET campaign/status?ids=a%26b,c", null),
        (s => s.GetEmailVerificationStatus(), "GET channel/email/id/5/verify", null),
        (s => s.ResendEmail(), "POST channel/email/id/5/resend", """{"event":"emailverification"}"""),
    ];

    /// <summary>
    /// The test framework creates a new instance of the class for each case, so no case sees the
    /// service of another. The static table therefore receives the service as an argument.
    /// </summary>
    private readonly MessagingService _messaging;

    public MessagingOperationTests() => _messaging = new MessagingService(Services, new DeviceInfoDefault());

    /// <summary>
    /// A number can be passed to the test framework as data of a case, which a delegate cannot, so
    /// each operation shows up as a case of its own.
    /// </summary>
    public static TheoryData<int> OperationIndexes => [.. Enumerable.Range(0, Operations.Length)];

    [Theory]
    [MemberData(nameof(OperationIndexes))]
    public void EachOperationSendsItsRequest(int index)
    {
        // The single space after the method marks where the start of the URL is inserted: "PUT
        // channel/pn/id/5" becomes "PUT", a space, the base URL, "messaging/v1/app/77/" and then
        // "channel/pn/id/5". Replace changes every space, so an expected request must not contain
        // another one.
        var (sendRequest, expectedRequest, expectedBody) = Operations[index];
        var session = CreateSession();
        // The id of this player is the one in the expected URLs of calls that name no player, such
        // as id/5. Calls that send to a certain player use the id they are given, such as id/8.
        session.SetPlayerId(new Pid(TestPlayerId));
        Services.SetSession(session);
        // The request goes out during the call itself, so the task can be dropped without a
        // response.
        _ = sendRequest(_messaging);

        // The expected requests contain only the end of the URL.
        Assert.Equal(
            expectedRequest.Replace(" ", $" {BaseUrl}messaging/v1/app/77/", StringComparison.Ordinal),
            $"{LastAttempt.Method} {LastAttempt.Url}");
        // Line breaks in the longer expected bodies only keep them readable and are removed before
        // comparing. A missing body and an empty one count as the same.
        Assert.Equal(expectedBody?.ReplaceLineEndings("") ?? "", LastRequestBody ?? "");
    }

    [Theory]
    [MemberData(nameof(OperationIndexes))]
    public void EachOperationEndsAfterAMalformedResponse(int index)
    {
        Services.SetSession(CreateSession());
        // All responses go through the same service and session, so an operation must also keep
        // working after the malformed response before it.
        foreach (var (status, text) in MalformedResponses.All)
        {
            var task = Operations[index].Send(_messaging);
            Respond(status, text);
            // The result may hold an error, but the task must neither fault nor stay pending.
            // Nothing waits here, so the task has to be finished when Respond returns. The message
            // names the response, because the case itself shows only the index of the operation.
            Assert.True(task.IsCompletedSuccessfully, $"{status} {text}: {task.Exception?.InnerException}");
        }
    }

    [Fact]
    public void ABatchThatCannotBeSerializedIsNotSent()
    {
        // With a session in place, the failure can only come from the message and not from missing
        // authentication.
        Services.SetSession(CreateSession());
        var circularParameters = new Dictionary<string, object?>();
        // The dictionary contains itself, so writing it as JSON would never end. The serializer's
        // failure has to become an error value instead of an exception from the call.
        circularParameters["self"] = circularParameters;
        var message = new BasicNotificationParameters.Builder(templateId: 7) { TemplateParameters = circularParameters }.Build();
        Assert.Equal(SendBatchEmailError.InternalError, _messaging.SendBatchEmail([new Pid(8)], message).Result.ErrorValue);
        Assert.Empty(Attempts);
    }

    /// <summary>The service client has signed in as an application, so it has no current player.</summary>
    [Fact]
    public void NothingIsSentWithoutAPlayer()
    {
        Services.SetInternalAuth();
        // These operations have error types of their own, so the missing player must be translated
        // to PreconditionFailure separately in each.
        Assert.Equal(ResendEmailError.PreconditionFailure, _messaging.ResendEmail().Result.ErrorValue);
        Assert.Equal(OptInStatusError.PreconditionFailure, _messaging.GetOptInStatus().Result.ErrorValue);
        Assert.Equal(
            IamApiError.PreconditionFailure, _messaging.GetIamMessages(startMessageId: 0, startMessageIdGlobal: 0).Result.ErrorValue);
        Assert.Empty(Attempts);
    }

    [Fact]
    public void AnUnknownPushNotificationPlatformIsRejected()
    {
        Services.SetInternalAuth();
        // This session has no player either, yet the error that is reported is the one about the
        // platform.
        var task = _messaging.SavePushNotificationContact(PushNotificationPlatform.Unknown, "p", "t", "l");
        Assert.Contains("Unknown push notification platform", task.Result.ErrorInfo!.Message, StringComparison.Ordinal);
        Assert.Empty(Attempts);
    }

    [Fact]
    public void ARequestWithoutAnySessionReportsTheMissingSession()
    {
        // GetEmailContact and SaveEmailContact also lack a player here, but report the missing
        // session. The session is thus checked before the player, whose message appears in the
        // next test.
        const string ExpectedMessage = "Precondition Failed! Statement is not true. serviceClient has user or internal auth.";
        Assert.Equal(ExpectedMessage, _messaging.GetEmailContact(null).Result.ErrorInfo!.Message);
        Assert.Equal(ExpectedMessage, _messaging.SaveEmailContact("a@b.example", "en_US").Result.ErrorInfo!.Message);
        Assert.Equal(ExpectedMessage, _messaging.ResendEmail().Result.ErrorInfo!.Message);
    }

    /// <summary>With the session of an application, the caller must specify the player.</summary>
    [Fact]
    public void ARequestOfAnApplicationReportsTheMissingPlayer()
    {
        const string ExpectedMessage = "Precondition Failed! Nullable struct is null when it's supposed to be not null.";
        Services.SetInternalAuth();
        Assert.Equal(ExpectedMessage, _messaging.GetEmailContact(null).Result.ErrorInfo!.Message);
        Assert.Equal(ExpectedMessage, _messaging.SaveEmailContact("a@b.example", "en_US").Result.ErrorInfo!.Message);
        // ResendEmail has no parameter for a player, so it asks for the session of a player
        // instead of complaining about a null id.
        Assert.Equal(
            "Precondition Failed! Statement is not true. The client has a session.", _messaging.ResendEmail().Result.ErrorInfo!.Message);
    }

    /// <summary>
    /// A global opt-out settles the answer, so the first case needs no list of apps. Otherwise the
    /// entry of app 77 decides, whether its id is text or a number, and the opt-out of app 1 is
    /// ignored. Reading stops at an entry without an id, even if the right entry follows it.
    /// </summary>
    [Theory]
    [InlineData("""{"global":{"opt_out":1}}""", false, null)]
    [InlineData("""{"global":{"opt_out":0},"apps":[{"app_id":"1","opt_out":1},{"app_id":77,"opt_out":0}]}""", true, null)]
    [InlineData("""{"global":{"opt_out":0},"apps":[{"opt_out":1},{"app_id":"77","opt_out":0}]}""", false, "unable to parse  in apps")]
    [InlineData("""{"global":{"opt_out":0}}""", false, "Didn't find app_id : 77 in the response.")]
    [InlineData("""{}""", false, "unable to parse opt_out inside global")]
    public void TheOptInStatusIsReadForThisApp(string data, bool isOptedIn, string? expectedError)
    {
        Services.SetSession(CreateSession());
        var task = _messaging.GetOptInStatus(null);
        Respond(200, $$"""{"status":0,"data":{{data}}}""");
        Assert.Equal(expectedError, task.Result.ErrorInfo?.Message);
        // A result with an error has no value, so it counts as not opted in. That is why the cases
        // with an expected error also expect false.
        Assert.Equal(isOptedIn, task.Result.GetValueOrDefaultOnError()?.OptIn ?? false);
    }

    /// <summary>A global opt-out also revokes an opt-in to a single app.</summary>
    [Theory]
    [InlineData(0, 0, true)]
    [InlineData(0, 1, false)]
    [InlineData(1, 0, false)]
    public void AnOptInIsValidOnlyWithoutAnyOptOut(int globalOptOut, int appOptOut, bool isOptedIn)
    {
        Services.SetSession(CreateSession());
        var task = _messaging.GetOptInStatusV2();
        // This version of the response holds the apps in an object with their ids as keys, not in
        // the list that GetOptInStatus reads.
        Respond(
            200, $$"""{"status":0, "data": {"global": {"opt_out": {{globalOptOut}} }, "apps": {"77": {"opt_out": {{appOptOut}} } } } }""");
        Assert.Equal(isOptedIn, task.Result.SuccessValue.OptIn);
    }

    /// <summary>A message that is hidden or not meant for Android is not returned, so no priority is expected.</summary>
    [Theory]
    [InlineData("""{"android":{"priority":4}}""", 4)]
    [InlineData("""{"ios":{"priority":1},"all":{"priority":2}}""", 2)]
    [InlineData("""{"android":{"hide":true},"all":{}}""", null)]
    [InlineData("""{"android":true}""", null)]
    [InlineData("null", null)]
    public void AMessageUsesTheFirstOptionsForItsPlatformOrForAll(string platformOptions, int? expectedPriority)
    {
        // Each case parses the shared message anew and replaces only its platform options, so the
        // cases cannot influence each other.
        var json = JsonNode.Parse(InboxMessages.Message)!;
        json["meta"]!["template"]!["platform"] = JsonNode.Parse(platformOptions);
        // The parser expects the dictionaries of the JSON reader in Quenza.Core, so the changed
        // message is written as text and read again.
        var fields = (Dictionary<string, object?>)Quenza.Core.JsonUtil.Json.Deserialize(json.ToJsonString())!;
        var message = IamMessagePayload.Parse(fields, "android");
        // Options for Android end the search: if they hide the message, those under "all" do not
        // bring it back. Options for iOS are passed over, so the second case yields 2 and not 1.
        Assert.Equal(expectedPriority, message?.Priority);
    }
}
