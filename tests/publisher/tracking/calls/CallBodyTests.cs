/*
 * Compares the bodies that JsonTrackCallFactory produces for legacy calls with exact expected
 * texts. Static tables, grouped by topic, pair each created call with its type and body, and one
 * test goes through all of them. Further tests cover missing arguments, invalid arguments and JSON
 * text that is read through FromString. Tests that compare a body without passing a timestamp fix
 * the clock first, because the current time is then written into the body.
 */
using Publisher.Tests.Kernel;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Services.Common;
using Xunit;

namespace Publisher.Tests.Tracking.Calls;

/// <summary>Tests the request bodies of the legacy calls.</summary>
/// <remarks>
/// In the examples, the arguments are the names or positions of the parameters, so that each of them is recognisable in the body.
/// </remarks>
public class CallBodyTests : PublisherTestBase
{
    /// <summary>
    /// Static fields are initialized from top to bottom, and the tables below call the factory and
    /// read TestTaxonomy while they are being filled. Both must therefore stay above the tables. If
    /// the factory were moved below them, it would still be null at that point, and the tests would
    /// fail with a type initialization error instead of a readable assertion.
    /// </summary>
    private static readonly JsonTrackCallFactory Factory = new();

    /// <summary>A taxonomy with a missing and an empty element, which are omitted.</summary>
    private static readonly Taxonomy TestTaxonomy = new("k", phylum: null, clazz: "", family: null, "g");

    /// <summary>Example calls that track progress, counters and the device.</summary>
    private static readonly CallExample[] GeneralCalls =
    [
        new(
            "count",
            Factory.CreateCountTrack("counter", 2, TestTaxonomy, "attribute", true, 6.5, FromMilliseconds(7), "overrideAppId"),
            """
            "counter":"counter","clientDeviceTs":7,"value":2,"attribute":"attribute","sampleByUser":true,"sampleRate":6.5,
            "overrideAppId":"overrideAppId","kingdom":"k","genus":"g"
            """),
        new(
            "countDetail",
            Factory.CreateCountDetailTrack(["a", null], [1, 2], sampleByUser: true, 4.5, FromMilliseconds(5)),
            """
            "clientDeviceTs":5,"sampleByUser":true,"sampleRate":4.5,"string1":"a","string2":null,"number1":1,"number2":2
            """),
        new(
            "perf",
            Factory.CreatePerfTrack(PerfMetric.MemUsage, 2, TestTaxonomy, sampleByUser: false, 5.5, FromMilliseconds(6)),
            """
            "clientDeviceTs":6,"metric":"mem_usage","value":2,"sampleByUser":false,"sampleRate":5.5,"kingdom":"k","genus":"g"
            """),
        new(
            "language",
            Factory.CreateLanguageTrack("language", 2, 3, TestTaxonomy, isChanged: true, FromMilliseconds(6)),
            """
            "language":"language","clientDeviceTs":6,"value1":2,"value2":3,"isChanged":true,"kingdom":"k","genus":"g"
            """),
        new(
            "milestone",
            Factory.CreateMilestoneTrack("milestone", "value", FromMilliseconds(3)),
            """
            "milestone":"milestone","value":"value","clientDeviceTs":3
            """),
        new(
            "level",
            Factory.CreateLevelTrack(1, FromMilliseconds(2)),
            """
            "level":1,"clientDeviceTs":2
            """),
        new(
            "userAgent",
            Factory.CreateUserAgentTrack("userAgent", "browser", "version", "os", "locale", FromMilliseconds(6)),
            """
            "userAgent":"userAgent","clientDeviceTs":6,"browser":"browser","version":"version","os":"os","locale":"locale"
            """),
    ];

    /// <summary>Example calls that track the player's profile, accounts and friends.</summary>
    private static readonly CallExample[] PeopleCalls =
    [
        new(
            "numFriends",
            Factory.CreateNumFriendsTrack(NumFriendsMetric.NumSnFriends, 2, "experimentName", FromMilliseconds(4)),
            """
            "metric":"num_sn_friends","numFriends":2,"clientDeviceTs":4,"experimentName":"experimentName"
            """),
        new(
            "appFriend",
            Factory.CreateAppFriendTrack(
                AppFriendAction.Remove, TestTaxonomy, [new Qid(3), new Qid(30)], 4, FromMilliseconds(5), [new Pid(6), new Pid(60)]),
            """
            "action":"remove","clientDeviceTs":5,"friendGameId":4,"friendPlayerIds":["6","60"],"friendQidList":["3","30"],
            "kingdom":"k","genus":"g"
            """),
        new(
            "demographic",
            Factory.CreateDemographicTrack(
                1, "firstName", "lastName", "userName", Gender.Female, "email", "locale", "timezone", 9, 10, FromMilliseconds(11), "city",
                "state", "country", "zip", "ip", "ipCountry", "phone", "pictureUrl", emailStatus: false, "education", FromMilliseconds(22)),
            """
            "age":1,"firstName":"firstName","lastName":"lastName","userName":"userName","gender":"female","email":"email",
            "locale":"locale","timezone":"timezone","clientDeviceTs":22,"ageMax":"9","ageMin":"10","city":"city","state":"state",
            "country":"country","zip":"zip","ip":"ip","ipCountry":"ipCountry","phone":"phone","pictureUrl":"pictureUrl",
            "emailStatus":false,"education":"education","birthdate":"1970-01-01"
            """),
        new(
            "auth",
            Factory.CreateAuthTrack(
                "authFlow", FromMilliseconds(2), "ip", false, new Snuid("sn"), Snid.Facebook, new Qid(7), "sessionId", FromMilliseconds(9)),
            """
            "clientDeviceTs":9,"authFlow":"authFlow","authTime":2,"ssoStatus":"false","ip":"ip","connectedSnUid":"sn",
            "connectedSnid":1,"connectedQid":"7","sessionId":"sessionId"
            """),
        new(
            "associate",
            Factory.CreateAssociateTrack("attribute", "value1", TestTaxonomy, 4, 5, "value4", FromMilliseconds(7), Snid.Quenza, new Qid(9)),
            """
            "attribute":"attribute","value1":"value1","clientDeviceTs":7,"kingdom":"k","genus":"g","value2":4,"value3":5,
            "value4":"value4","overrideSnid":"18","qid":9
            """),
        new(
            "encryptAssociate",
            Factory.CreateEncryptAssociateTrack(
                ["value", "genus"], "key", "value", TestTaxonomy, 5, "value4", FromMilliseconds(7), Snid.Quenza, new Qid(9)),
            """
            "encryptFields":["value","genus"],"key":"key","value":"value","clientDeviceTs":7,"kingdom":"k","genus":"g","value3":5,
            "value4":"value4","overrideSnid":"18","qid":9
            """),
        new(
            "social",
            Factory.CreateSocialTrack(
                "action", [new Qid(2), new Qid(20)], TestTaxonomy, "actionObject", 5, "attribute1", true, 8.5, ClientId.iPhone, 10,
                Snid.Quenza, FromMilliseconds(12), [new Pid(13), new Pid(130)]),
            """
            "action":"action","clientDeviceTs":12,"amount":5,"actionObject":"actionObject","attribute1":"attribute1",
            "sampleByUser":true,"sampleRate":8.5,"targetClientId":2,"targetGameId":10,"targetSnid":18,
            "targetPlayerIds":["13","130"],"targetQidList":["2","20"],"kingdom":"k","genus":"g"
            """),
        new(
            "socialNetworkTransition",
            Factory.CreateSocialNetworkTransitionTrack(Snid.GooglePlus, new Qid(2), FromMilliseconds(3)),
            """
            "clientDeviceTs":3,"value2":21,"value3":"2"
            """),
    ];

    /// <summary>Example calls that track visits, sessions, installations and uninstallations.</summary>
    private static readonly CallExample[] VisitCalls =
    [
        new(
            "visit",
            Factory.CreateVisitTrack(
                true, TestTaxonomy, "channel", new Qid(4), Snid.Quenza, FromMilliseconds(6), 7, FromMilliseconds(8), new Pid(9)),
            """
            "clientDeviceTs":8,"channel":"channel","isActive":true,"fromQid":"4","fromSnid":18,"fromTs":6,"externalSendId":7,
            "fromPlayerId":"9","kingdom":"k","genus":"g"
            """),
        new(
            "visitSendKey",
            Factory.CreateVisitSendKeyTrack("sendKey", isActive: false, "overrideAppId", FromMilliseconds(4)),
            """
            "clientDeviceTs":4,"sendKey":"sendKey","isActive":false,"overrideAppId":"overrideAppId"
            """),
        new(
            "session",
            Factory.CreateSessionTrack(
                FromMilliseconds(1), FromMilliseconds(2), FromMilliseconds(3), TestTaxonomy, "attribute1", FromMilliseconds(6)),
            """
            "startTs":1,"endTs":2,"clientDeviceTs":6,"attribute1":"attribute1","activeTime":3,"kingdom":"k","genus":"g"
            """),
        new(
            "install",
            Factory.CreateInstallTrack("channel", "sendKey", TestTaxonomy, 4, FromMilliseconds(5), new Pid(6)),
            """
            "channel":"channel","clientDeviceTs":5,"kingdom":"k","genus":"g","externalSendId":4,"sendKey":"sendKey",
            "fromPlayerId":"6"
            """),
        new(
            "installSendKey",
            Factory.CreateInstallSendKeyTrack("sendKey", 2, FromMilliseconds(3)),
            """
            "sendKey":"sendKey","clientDeviceTs":3,"externalSendId":2
            """),
        new(
            "preInstall",
            Factory.CreatePreInstallTrack(TestTaxonomy, FromMilliseconds(2), new Pid(3)),
            """
            "clientDeviceTs":2,"fromPlayerId":"3","kingdom":"k","genus":"g"
            """),
        new(
            "preinstallSendkey",
            Factory.CreatePreinstallSendkeyTrack("sendKey", 2, FromMilliseconds(3)),
            """
            "sendKey":"sendKey","clientDeviceTs":3,"externalSendId":2
            """),
        new(
            "uninstall",
            Factory.CreateUninstallTrack(FromMilliseconds(1)),
            """
            "clientDeviceTs":1
            """),
    ];

    /// <summary>Example calls that track what players buy, earn and use.</summary>
    private static readonly CallExample[] GoodsCalls =
    [
        new(
            "goodsPurchase",
            Factory.CreateGoodsPurchaseTrack(
                "goodsName", GoodsType.Durable, GoodsSubtype.Null, TestTaxonomy, 5.5, 6.5, "currency1", "currency2", "currency3",
                "currency4", "currencyFlow", 12.5, 13.5, 14.5, 15.5, 16.5, 17.5, 18.5, 19.5, 20.5, "itemCode", "imageUrl",
                FromMilliseconds(23)),
            """
            "goodsName":"goodsName","goodsType":"durable","goodsSubType":"null","clientDeviceTs":23,"amount1":5.5,
            "totalAmount":6.5,"currency1":"currency1","currency2":"currency2","currency3":"currency3","currency4":"currency4",
            "currencyFlow":"currencyFlow","sampleRate":20.5,"value1":12.5,"value2":13.5,"value3":14.5,"value4":15.5,
            "paidAmount":16.5,"paidBalance":17.5,"freeAmount":18.5,"freeBalance":19.5,"kingdom":"k","genus":"g",
            "itemCode":"itemCode","image_url":"imageUrl"
            """),
        new(
            "goodsUse",
            Factory.CreateGoodsUseTrack(
                "goodsName", GoodsType.Durable, GoodsSubtype.Null, TestTaxonomy, 5.5, 6.5, "currency1", "currency2", "currency3",
                "currency4", "currencyFlow", 12.5, 13.5, 14.5, 15.5, 16.5, 17.5, 18.5, 19.5, 20.5, "useType", FromMilliseconds(22)),
            """
            "goodsName":"goodsName","goodsType":"durable","goodsSubType":"null","clientDeviceTs":22,"amount1":5.5,
            "totalAmount":6.5,"currency1":"currency1","currency2":"currency2","currency3":"currency3","currency4":"currency4",
            "currencyFlow":"currencyFlow","sampleRate":20.5,"value1":12.5,"value2":13.5,"value3":14.5,"value4":15.5,
            "paidAmount":16.5,"paidBalance":17.5,"freeAmount":18.5,"freeBalance":19.5,"kingdom":"k","genus":"g",
            "useType":"useType"
            """),
        new(
            "economy",
            Factory.CreateEconomyTrack(
                1.5, "currency1", TestTaxonomy, "currency2", "currency3", "currency4", "currencyFlow", 8.5, 9.5, 10.5, 11.5,
                FromMilliseconds(12)),
            """
            "amount1":1.5,"currency1":"currency1","clientDeviceTs":12,"totalAmount":11.5,"currency2":"currency2",
            "currency3":"currency3","currency4":"currency4","currencyFlow":"currencyFlow","amount2":8.5,"amount3":9.5,
            "amount4":10.5,"kingdom":"k","genus":"g"
            """),
        new(
            "payment",
            Factory.CreatePaymentTrack(
                1, "currency1", Provider.FbCredits, "transId", "status", "kingdom", "phylum", 8, FromMilliseconds(9)),
            """
            "amount1":1,"currency1":"currency1","provider":"fb_credits","clientDeviceTs":9,"transId":"transId","status":"status",
            "kingdom":"kingdom","phylum":"phylum","amount2":8
            """),
    ];

    /// <summary>Example calls that track messages between players.</summary>
    private static readonly CallExample[] MessageCalls =
    [
        new(
            "message",
            Factory.CreateMessageTrack(
                [new Qid(1), new Qid(10)], "channel", "sendKey", "abstractKey1", "abstractKey2", "abstractKey3", "abstractKey4",
                "abstractKey5", FromMilliseconds(9), 10, TestTaxonomy, ClientId.iPhone, 13, Snid.Quenza, "status", new Pid(16),
                [new Pid(17), new Pid(170)]),
            """
            "channel":"channel","clientDeviceTs":9,"sendKey":"sendKey","overrideKey1":"abstractKey1",
            "overrideKey2":"abstractKey2","overrideKey3":"abstractKey3","overrideKey4":"abstractKey4",
            "overrideKey5":"abstractKey5","overrideExternalSendId":10,"overrideToClientId":2,"overrideToGameId":13,
            "overrideToSnid":18,"status":"status","fromPlayerId":"16","targetPlayerIds":["17","170"],"toQidList":["1","10"],
            "overrideKingdom":"k","overrideGenus":"g"
            """),
        new(
            "messageClick",
            Factory.CreateMessageClickTrack(
                "sendKey", "abstractChannel", "abstractKey1", "abstractKey2", "abstractKey3", "abstractKey4", "abstractKey5",
                "clickType1", "clickType2", "clickType3", TestTaxonomy, 12, Snid.GooglePlus, new Qid(14), Snid.Facebook, new Qid(16),
                FromMilliseconds(17), new Pid(18), new Pid(19)),
            """
            "clientDeviceTs":17,"sendKey":"sendKey","overrideChannel":"abstractChannel","overrideKey1":"abstractKey1",
            "overrideKey2":"abstractKey2","overrideKey3":"abstractKey3","overrideKey4":"abstractKey4",
            "overrideKey5":"abstractKey5","clickType1":"clickType1","clickType2":"clickType2","clickType3":"clickType3",
            "overrideExternalSendId":12,"overrideFromSnid":21,"overrideFromQid":14,"sendPrimarySn":1,"sendPrimaryQid":16,
            "targetPlayerId":"18","sendPlayerId":"19","overrideKingdom":"k","overrideGenus":"g"
            """),
        new(
            "messageClickSendKey",
            Factory.CreateMessageClickSendKeyTrack(
                "sendKey", "clickType1", "clickType2", "clickType3", Snid.Quenza, new Qid(6), FromMilliseconds(7)),
            """
            "sendKey":"sendKey","clientDeviceTs":7,"clickType1":"clickType1","clickType2":"clickType2","clickType3":"clickType3",
            "sendPrimarySn":18,"sendPrimaryQid":6
            """),
        new(
            "messageSendKey",
            Factory.CreateMessageSendKeyTrack(
                "sendKey", "status", [new Qid(3), new Qid(30)], FromMilliseconds(4), [new Pid(5), new Pid(50)]),
            """
            "sendKey":"sendKey","status":"status","clientDeviceTs":4,"toQidList":["3","30"],"targetPlayerIds":["5","50"]
            """),
    ];

    /// <summary>
    /// To cover a new call type, add an example with a distinct value for each argument to one of
    /// the tables. Distinct values reveal swapped arguments: in the economy example, 8.5, 9.5 and
    /// 10.5 must end up in "amount2", "amount3" and "amount4", while 11.5 must appear as
    /// "totalAmount". TestTaxonomy contributes only "kingdom" and "genus", since its other elements
    /// are null or empty.
    /// </summary>
    [Fact]
    public void EachCallContainsAllItsArguments()
    {
        // The tables hold 7 + 8 + 8 + 4 + 4 = 31 examples. The comparison at the end of the test
        // therefore expects 33 entries in TrackApis, two of them without a factory method. Adding
        // a type there without an example makes the test fail, which is how a forgotten example is
        // noticed.
        CallExample[] examples = [.. GeneralCalls, .. PeopleCalls, .. VisitCalls, .. GoodsCalls, .. MessageCalls];
        // Assert.All checks the remaining examples after a failure and reports all failures
        // together, so one run shows every body that a change to the factory has affected.
        Assert.All(
            examples,
            static example =>
            {
                // The factory returns null when it refuses its arguments. The null-conditional
                // access turns this into a failed comparison with the expected type, not a
                // NullReferenceException.
                Assert.Equal(example.ExpectedType, example.Call?.TrackType);
                // The expected bodies are wrapped over several lines only for reading. Removing
                // the line breaks restores the single line that the serializer writes, since each
                // wrapped line ends with its comma. The texts are compared character by character,
                // so the order of the members and the quotes matter too: the associate example
                // expects "overrideSnid":"18" as a string but "qid":9 as a number, and parsing the
                // JSON would not be needed to notice a change in either.
                Assert.Equal(example.ExpectedBody.ReplaceLineEndings(""), example.Call?.SerializeData());
            });

        // There are no factory methods for the types "unknown" and "versionTracker".
        Assert.Equal(TrackApi.TrackApis.Count - 2, examples.Length);
    }

    /// <summary>
    /// Null arguments leave no trace in the body, not even a null value. The timestamp is the
    /// exception, because the current time is written if none is given.
    /// SomeMissingArgumentsAreSentAsNull covers the members that behave differently.
    /// </summary>
    [Fact]
    public void MissingArgumentsAreOmitted()
    {
        // Fixes the clock at 5 milliseconds after the Unix epoch, which makes the timestamp
        // predictable: both calls below pass no clientDeviceTs and must contain
        // "clientDeviceTs":5. It has to be set before the calls are created and serialized.
        TimeUtil.OverrideDateTimeUtc = FromMilliseconds(5);
        // A taxonomy object whose elements are all null must have the same effect as no taxonomy
        // at all. The visit uses this object, and the economy call further down passes null, so
        // both ways are covered.
        var emptyTaxonomy = new Taxonomy(kingdom: null, phylum: null, clazz: null, family: null, genus: null);
        var visit = Factory.CreateVisitTrack(
            isActive: null,
            emptyTaxonomy,
            channel: null,
            fromQid: null,
            fromSnid: null,
            fromTs: null,
            externalSendId: null,
            clientDeviceTs: null,
            fromPlayerId: null);
        // The timestamp is the only member left, and there is no leading or trailing comma around
        // the omitted ones.
        Assert.Equal("\"clientDeviceTs\":5", visit?.SerializeData());

        // Only amount1 and currency1 are given, plus amount2 in the middle of the missing
        // arguments. This shows that a value keeps its own member name when its neighbours are
        // omitted, and does not move into the place of a missing one.
        var economy = Factory.CreateEconomyTrack(
            amount1: 3,
            "coins",
            taxonomy: null,
            currency2: null,
            currency3: null,
            currency4: null,
            currencyFlow: null,
            amount2: 4,
            amount3: null,
            amount4: null,
            totalAmount: null,
            clientDeviceTs: null);
        // The members follow the order of the serializer, not that of the parameters: the
        // timestamp is the last argument but comes before "amount2". Whole amounts are written
        // without decimals, so 3 stays 3, although the economy example in the tables also passes
        // 1.5.
        Assert.Equal("\"amount1\":3,\"currency1\":\"coins\",\"clientDeviceTs\":5,\"amount2\":4", economy?.SerializeData());
    }

    /// <summary>
    /// A few members are always expected in the body, even without a value: "value" of a count and
    /// "status" of a message are written as null. The countDetail example in the tables shows the
    /// same for an element of an array, where a null string becomes "string2":null.
    /// </summary>
    [Fact]
    public void SomeMissingArgumentsAreSentAsNull()
    {
        // As in the previous test, the clock supplies the timestamp 5 that both expected bodies
        // contain.
        TimeUtil.OverrideDateTimeUtc = FromMilliseconds(5);
        var count = Factory.CreateCountTrack(
            "bread",
            value: null,
            taxonomy: null,
            attribute: "",
            sampleByUser: null,
            sampleRate: null,
            overrideFromTime: null,
            overrideAppId: null);
        // Only the value is written as null. The empty attribute is omitted just like the
        // arguments that are null, so an empty text and a missing one give the same body here.
        Assert.Equal("\"counter\":\"bread\",\"clientDeviceTs\":5,\"value\":null", count?.SerializeData());

        // The empty list is kept as [] and not omitted, and the null status is written too. The
        // two lists may differ in length, here 0 and 3, whereas CreateAppFriendTrack refuses lists
        // of 1 and 2 elements in the next test. The player IDs are written as strings, in the
        // order given.
        var message = Factory.CreateMessageSendKeyTrack(
            "key", status: null, toQidList: [], clientDeviceTs: null, targetPlayerIds: [new Pid(1), new Pid(2), new Pid(3)]);
        Assert.Equal(
            "\"sendKey\":\"key\",\"status\":null,\"clientDeviceTs\":5,\"toQidList\":[],\"targetPlayerIds\":[\"1\",\"2\",\"3\"]",
            message?.SerializeData());
    }

    /// <summary>
    /// Refused arguments give a null call and one logged message instead of an exception. Several
    /// cases lie just beyond a limit: 9 strings where 8 are allowed, and 46 characters where 45 are
    /// allowed. An empty targetQidList counts as missing, although the message speaks of null.
    /// "phylum" cannot be encrypted, while the encryptAssociate example in the tables is accepted
    /// with "value" and "genus".
    /// </summary>
    [Fact]
    public void InvalidArgumentsCreateNoCallAndAreLogged()
    {
        (string ExpectedReason, TrackCallBase? Call)[] invalidCalls =
        [
            ("!string.IsNullOrEmpty(counter)", Factory.CreateCountTrack(
                counter: "",
                value: 1,
                taxonomy: null,
                attribute: null,
                sampleByUser: null,
                sampleRate: null,
                overrideFromTime: null,
                overrideAppId: null)),
            ("stringValues length should not exceed 8 if set", Factory.CreateCountDetailTrack(
                stringValues: new string[9], numberValues: null, sampleByUser: null, sampleRate: null, clientDeviceTs: null)),
            ("targetQidList and targetPlayerIds cannot both be null", Factory.CreateSocialTrack(
                "action",
                targetQidList: [],
                taxonomy: null,
                actionObject: null,
                amount: null,
                attribute1: null,
                sampleByUser: null,
                sampleRate: null,
                targetClientId: null,
                targetGameId: null,
                targetSnid: null,
                clientDeviceTs: null)),
            ("Length of friendQidList and friendPlayerIds arrays should be the same", Factory.CreateAppFriendTrack(
                AppFriendAction.Add,
                taxonomy: null,
                friendQidList: [new Qid(1)],
                friendGameId: null,
                clientDeviceTs: null,
                friendPlayerIds: [new Pid(1), new Pid(2)])),
            ("invalid encryptFields array", Factory.CreateEncryptAssociateTrack(
                encryptFields: ["value", "phylum"],
                "key",
                "value",
                taxonomy: null,
                value3: null,
                value4: null,
                clientDeviceTs: null,
                overrideSnid: null,
                qid: null)),
            ("education == null || education.Length <= 45", CreateDemographicCall(education: new string('a', 46))),
        ];
        // The calls were already created while the array was being filled, from top to bottom, so
        // all messages exist by now and are in the order of the cases.
        Assert.All(invalidCalls, static invalidCall => Assert.Null(invalidCall.Call));
        // This check must come before the comparison in pairs. Zip stops at the end of the shorter
        // sequence, so without it a missing or an additional message could go unnoticed.
        Assert.Equal(invalidCalls.Length, LoggedMessages.Length);
        // Matches the n-th case with the n-th message. Only the reason has to occur in the
        // message, so the text around it may change without breaking the test. A new case must log
        // exactly one message, or the later pairs would be shifted.
        Assert.All(invalidCalls.Zip(LoggedMessages), static pair => Assert.Contains(pair.First.ExpectedReason, pair.Second));
    }

    /// <summary>The JSON must consist of the members of an object without its braces. Even an invalid call keeps its batch ID.</summary>
    [Theory]
    [InlineData("", true)]
    [InlineData("\"counter\":\"a\",\"n\":{\"x\":[1]}", true)]
    [InlineData("{\"counter\":\"a\"}", false)]
    [InlineData("\"counter\"", false)]
    [InlineData("\"counter\":{", false)]
    public void InvalidJsonCreatesAnInvalidCallWithoutData(string json, bool isValid)
    {
        // Unlike the Create methods, FromString returns an object even for unusable text, which is
        // why the result is read without a null check. The validity is a property of the call.
        var call = Factory.FromString(
            json, "count", batchUuid: "uuid", batchIndex: 3, TrackCallTag.HeartbeatStat, isAutoCollected: true);
        // Empty text is valid because an object may have no members, and nested objects and arrays
        // are valid as values. The other cases fail because the text brings its own outer braces,
        // because a name has no value, or because a brace is not closed.
        Assert.Equal(isValid, call.IsValid);
        // Valid text comes back unchanged, character for character. Invalid text is discarded
        // completely, so no part of it can reach a request body.
        Assert.Equal(isValid ? json : "", call.SerializeData());
        // The ID, the index and the automatic flag are checked for valid and invalid text alike,
        // so they must not depend on whether the JSON could be parsed.
        Assert.Equal("uuid", call.BatchUuid);
        Assert.Equal(3, call.BatchIndex);
        Assert.True(call.IsAutoCollected);
    }

    /// <summary>
    /// Converts the small numbers of the examples into UTC times. The calls write most times back
    /// as milliseconds since the epoch, so FromMilliseconds(7) appears as 7. A birthdate is written
    /// as a date instead, which is why FromMilliseconds(11) becomes "1970-01-01" in the demographic
    /// example.
    /// </summary>
    private static DateTime FromMilliseconds(long milliseconds) => DateTime.UnixEpoch.AddMilliseconds(milliseconds);

    /// <summary>
    /// Leaves the education as the only argument of interest, with a fixed age and gender and null
    /// for everything else. With 46 characters, the result is null and the logged reason concerns
    /// the education alone. A longer text in another argument would need a parameter of its own
    /// here.
    /// </summary>
    private static TrackCallBase? CreateDemographicCall(string education) => Factory.CreateDemographicTrack(
        age: 1,
        firstName: null,
        lastName: null,
        userName: null,
        Gender.Male,
        email: null,
        locale: null,
        timezone: null,
        ageMax: null,
        ageMin: null,
        birthdate: null,
        city: null,
        state: null,
        country: null,
        zip: null,
        ip: null,
        ipCountry: null,
        phone: null,
        pictureUrl: null,
        emailStatus: null,
        education,
        clientDeviceTs: null);

    /// <summary>A call created by the factory, with its expected type and body.</summary>
    private sealed record CallExample(string ExpectedType, TrackCallBase? Call, string ExpectedBody);
}
