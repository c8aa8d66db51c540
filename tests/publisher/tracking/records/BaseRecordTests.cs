/*
 * Checks how the general records turn into events: which key each property gets, which empty
 * values are left out, and when no event is created at all. An expected event is written as its
 * name, its version and its data as JSON. Records are mutable, and an event reflects the values
 * that its record has at the time of the conversion. The tests rely on a fixed time of 9 seconds,
 * which appears as 9 where the record supplies it and as 9000 where the event has to fall back to
 * the current time in milliseconds.
 */
using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Records;

/// <summary>Tests the general records, from which all other records are derived.</summary>
/// <remarks>Most values are the names or positions of their properties, so that each of them is recognisable in the event.</remarks>
public class BaseRecordTests : RecordTestBase
{
    /// <summary>
    /// Many keys are the property name with a small first letter, but some are not, and renaming a
    /// property must not change them: MaxAge becomes max_age, LocalAmount local_amount, ServiceTs
    /// service_ts, IP ip, and SNUid keeps its capitals. AgeMax and MaxAge are separate properties
    /// with separate keys, ageMax and max_age. The expected keys are in alphabetical order
    /// regardless of case, so transactionType comes before transId. The false of IsActive is
    /// written, not treated as empty. QTrackSocial sets no time here, so its event has 9000, the
    /// current time in milliseconds.
    /// </summary>
    [Fact]
    public void EachPropertyOfABaseRecordHasItsOwnKey() => AssertEvents(
        [
            (new QTrackAssociate("e", "1")
            {
                AppLoadId = 1, Attribute = "attribute", Class = "class", ClientDeviceTs = 4, ClientId = 5, Family = "family",
                Genus = "genus", Kingdom = "kingdom", OverrideAppId = "overrideAppId", OverrideSnid = "overrideSnid", Phylum = "phylum",
                PlayerId = 12, Value1 = "value1", Value2 = 14, Value3 = 15, Value4 = "value4",
            },
                """
                e 1 {"appLoadId":1,"attribute":"attribute","class":"class","clientDeviceTs":4,"clientId":5,"family":"family",
                "genus":"genus","kingdom":"kingdom","overrideAppId":"overrideAppId","overrideSnid":"overrideSnid",
                "phylum":"phylum","playerId":12,"value1":"value1","value2":14,"value3":15,"value4":"value4"}
                """),
            (new QTrackCount("e", "1")
            {
                AppLoadId = 1, Attribute = "attribute", Class = "class", ClientDeviceTs = 4, ClientId = 5, Counter = "counter",
                Family = "family", Genus = "genus", Kingdom = "kingdom", OverrideAppId = "overrideAppId", OverrideSnid = "overrideSnid",
                Phylum = "phylum", PlayerId = 13, Value = 14,
            },
                """
                e 1 {"appLoadId":1,"attribute":"attribute","class":"class","clientDeviceTs":4,"clientId":5,"counter":"counter",
                "family":"family","genus":"genus","kingdom":"kingdom","overrideAppId":"overrideAppId",
                "overrideSnid":"overrideSnid","phylum":"phylum","playerId":13,"value":14}
                """),
            (new QTrackCountdetail("e", "1")
            {
                AppLoadId = 1, ClientDeviceTs = 2, ClientId = 3, Number1 = 4, Number2 = 5, Number3 = 6, Number4 = 7, Number5 = 8,
                Number6 = 9, Number7 = 10, Number8 = 11, OverrideAppId = "overrideAppId", OverrideSnid = "overrideSnid", PlayerId = 14,
                String1 = "string1", String2 = "string2", String3 = "string3", String4 = "string4", String5 = "string5",
                String6 = "string6", String7 = "string7", String8 = "string8",
            },
                """
                e 1 {"appLoadId":1,"clientDeviceTs":2,"clientId":3,"number1":4,"number2":5,"number3":6,"number4":7,"number5":8,
                "number6":9,"number7":10,"number8":11,"overrideAppId":"overrideAppId","overrideSnid":"overrideSnid","playerId":14,
                "string1":"string1","string2":"string2","string3":"string3","string4":"string4","string5":"string5",
                "string6":"string6","string7":"string7","string8":"string8"}
                """),
            (new QTrackDemographic("e", "1")
            {
                Age = 1, AgeMax = 2, AgeMin = 3, AppLoadId = 4, BirthDate = "birthDate", Channel = "channel", City = "city",
                ClientDeviceTs = 8, ClientId = 9, Country = "country", Education = "education", Email = "email",
                EmailStatus = "emailStatus", FirstName = "firstName", Gender = "gender", IP = "ip", IpCountry = "ipCountry",
                LastName = "lastName", Locale = "locale", MaxAge = 20, MinAge = 21, OverrideAppId = "overrideAppId",
                OverrideSnid = "overrideSnid", Phone = "phone", PictureUrl = "pictureUrl", PlayerId = 26, State = "state",
                Timezone = "timezone", UserName = "userName", Zip = "zip",
            },
                """
                e 1 {"age":1,"ageMax":2,"ageMin":3,"appLoadId":4,"birthDate":"birthDate","channel":"channel","city":"city",
                "clientDeviceTs":8,"clientId":9,"country":"country","education":"education","email":"email",
                "emailStatus":"emailStatus","firstName":"firstName","gender":"gender","ip":"ip","ipCountry":"ipCountry",
                "lastName":"lastName","locale":"locale","max_age":20,"min_age":21,"overrideAppId":"overrideAppId",
                "overrideSnid":"overrideSnid","phone":"phone","pictureUrl":"pictureUrl","playerId":26,"state":"state",
                "timezone":"timezone","userName":"userName","zip":"zip"}
                """),
            (new QTrackEconomy("e", "1")
            {
                Amount1 = 1, Amount2 = 2, Amount3 = 3, Amount4 = 4, AppLoadId = 5, Class = "class", ClientDeviceTs = 7, ClientId = 8,
                Currency1 = "currency1", Currency2 = "currency2", Currency3 = "currency3", Currency4 = "currency4",
                CurrencyFlow = "currencyFlow", Family = "family", Genus = "genus", Kingdom = "kingdom", OverrideAppId = "overrideAppId",
                OverrideSnid = "overrideSnid", Phylum = "phylum", PlayerId = 20, Subdivision = "subdivision", TotalAmount = 22,
            },
                """
                e 1 {"amount1":1,"amount2":2,"amount3":3,"amount4":4,"appLoadId":5,"class":"class","clientDeviceTs":7,
                "clientId":8,"currency1":"currency1","currency2":"currency2","currency3":"currency3","currency4":"currency4",
                "currencyFlow":"currencyFlow","family":"family","genus":"genus","kingdom":"kingdom",
                "overrideAppId":"overrideAppId","overrideSnid":"overrideSnid","phylum":"phylum","playerId":20,
                "subdivision":"subdivision","totalAmount":22}
                """),
            (new QTrackInstall("e", "1")
            {
                AppLoadId = 1, Channel = "channel", Class = "class", ClientDeviceTs = 4, ClientId = 5, ExternalSendId = 6,
                Family = "family", FromPlayerId = 8, FromUid = 9, Genus = "genus", Kingdom = "kingdom", OverrideAppId = "overrideAppId",
                OverrideSnid = "overrideSnid", Phylum = "phylum", PlayerId = 15, SendKey = "sendKey", SendSnid = 17,
            },
                """
                e 1 {"appLoadId":1,"channel":"channel","class":"class","clientDeviceTs":4,"clientId":5,"externalSendId":6,
                "family":"family","fromPlayerId":8,"fromUid":9,"genus":"genus","kingdom":"kingdom",
                "overrideAppId":"overrideAppId","overrideSnid":"overrideSnid","phylum":"phylum","playerId":15,"sendKey":"sendKey",
                "sendSnid":17}
                """),
            (new QTrackMessage("e", "1")
            {
                AppLoadId = 1, Channel = "channel", ClientDeviceTs = 3, ClientId = 4, FromPlayerId = 5, OverrideAppId = "overrideAppId",
                OverrideClass = "overrideClass", OverrideExternalSendId = 8, OverrideFamily = "overrideFamily",
                OverrideGenus = "overrideGenus", OverrideKey1 = "overrideKey1", OverrideKey2 = "overrideKey2",
                OverrideKey3 = "overrideKey3", OverrideKey4 = "overrideKey4", OverrideKey5 = "overrideKey5",
                OverrideKingdom = "overrideKingdom", OverridePhylum = "overridePhylum", OverrideSendTime = 18,
                OverrideSnid = "overrideSnid", OverrideToClientId = 20, OverrideToGameId = 21, OverrideToSnid = 22, SendKey = "sendKey",
                Status = "status", TargetPlayerIds = [25],
            },
                """
                e 1 {"appLoadId":1,"channel":"channel","clientDeviceTs":3,"clientId":4,"fromPlayerId":5,
                "overrideAppId":"overrideAppId","overrideClass":"overrideClass","overrideExternalSendId":8,
                "overrideFamily":"overrideFamily","overrideGenus":"overrideGenus","overrideKey1":"overrideKey1",
                "overrideKey2":"overrideKey2","overrideKey3":"overrideKey3","overrideKey4":"overrideKey4",
                "overrideKey5":"overrideKey5","overrideKingdom":"overrideKingdom","overridePhylum":"overridePhylum",
                "overrideSendTime":18,"overrideSnid":"overrideSnid","overrideToClientId":20,"overrideToGameId":21,
                "overrideToSnid":22,"sendKey":"sendKey","status":"status","targetPlayerIds":[25]}
                """),
            (new QTrackPayment("e", "1")
            {
                Amount1 = 1.5, Amount2 = 2.5, AppLoadId = 3, ClientDeviceTs = 4, ClientId = 5, Currency1 = "currency1", Kingdom = "kingdom",
                LocalAmount = 8.5, LocalCurrencyCode = "local_currency_code", OverrideAppId = "overrideAppId",
                OverrideSnid = "overrideSnid", Phylum = "phylum", PlayerId = 13, Provider = "provider", ReceiptId = 15, ServiceTs = 16,
                Status = "status", TransId = "transId", TransactionType = "transactionType",
            },
                """
                e 1 {"amount1":1.5,"amount2":2.5,"appLoadId":3,"clientDeviceTs":4,"clientId":5,"currency1":"currency1",
                "kingdom":"kingdom","local_amount":8.5,"local_currency_code":"local_currency_code",
                "overrideAppId":"overrideAppId","overrideSnid":"overrideSnid","phylum":"phylum","playerId":13,
                "provider":"provider","receiptId":15,"service_ts":16,"status":"status","transactionType":"transactionType",
                "transId":"transId"}
                """),
            (new QTrackSocial("e", "1")
            {
                Action = "action", ActionObject = "actionObject", Amount = "amount", AppLoadId = 4, Attribute1 = "attribute1",
                Class = "class", ClientId = 7, Family = "family", Genus = "genus", Kingdom = "kingdom", OverrideAppId = "overrideAppId",
                OverrideSnid = "overrideSnid", Phylum = "phylum", PlayerId = 14, TargetClientId = 15, TargetGameId = 16,
                TargetPlayerIds = [17], TargetSnid = 18,
            },
                """
                e 1 {"action":"action","actionObject":"actionObject","amount":"amount","appLoadId":4,"attribute1":"attribute1",
                "class":"class","clientDeviceTs":9000,"clientId":7,"family":"family","genus":"genus","kingdom":"kingdom",
                "overrideAppId":"overrideAppId","overrideSnid":"overrideSnid","phylum":"phylum","playerId":14,"targetClientId":15,
                "targetGameId":16,"targetPlayerIds":[17],"targetSnid":18}
                """),
            (new QTrackVisit("e", "1")
            {
                AppLoadId = 1, Channel = "channel", Class = "class", ClientDeviceTs = 4, ClientId = 5, ExternalSendId = 6,
                Family = "family", FromPlayerId = 8, FromSnid = 9, FromTs = 10, FromQid = 11, Genus = "genus", IsActive = false,
                Kingdom = "kingdom", OverrideAppId = "overrideAppId", OverrideSnid = "overrideSnid", Phylum = "phylum", PlayerId = 18,
                SNUid = "SNUid",
            },
                """
                e 1 {"appLoadId":1,"channel":"channel","class":"class","clientDeviceTs":4,"clientId":5,"externalSendId":6,
                "family":"family","fromPlayerId":8,"fromQid":11,"fromSnid":9,"fromTs":10,"genus":"genus",
                "isActive":false,"kingdom":"kingdom","overrideAppId":"overrideAppId","overrideSnid":"overrideSnid",
                "phylum":"phylum","playerId":18,"SNUid":"SNUid"}
                """),
        ]);

    /// <summary>
    /// Whether an empty value is written depends on both the record type and the property, so there
    /// is no common rule to rely on. QTrackCount keeps an empty Kingdom but drops an empty Counter,
    /// and QTrackVisit drops the same Kingdom that QTrackCount keeps. QTrackMessage writes an empty
    /// list as []. Properties that are not set at all, such as AppLoadId, do not appear. The time
    /// is the exception: none of the three records sets ClientDeviceTs, yet each event has a
    /// clientDeviceTs of 9.
    /// </summary>
    [Fact]
    public void OnlySomeEmptyValuesAreIncluded() => AssertEvents(
        [
            (new QTrackCount("e", "1") { Kingdom = "", Counter = "" }, """e 1 {"clientDeviceTs":9,"kingdom":""}"""),
            (new QTrackVisit("e", "1") { Kingdom = "" }, """e 1 {"clientDeviceTs":9}"""),
            (new QTrackMessage("e", "1") { TargetPlayerIds = [] }, """e 1 {"clientDeviceTs":9,"targetPlayerIds":[]}"""),
        ]);

    /// <summary>
    /// Converts the same record twice, with changes in between. The second text must show the new
    /// state in full, so a conversion may not keep its result in the record and hand it out again.
    /// </summary>
    [Fact]
    public void AChangedRecordCreatesANewEvent()
    {
        // Only MemberCount is set. The kingdom leave_guild, which the second event shows, comes
        // from the record type itself, as do the name and the version.
        var record = new QTrackGuildsLeaveGuild { MemberCount = -5 };
        // MemberCount is a number, but the genus is text, so -5 is written in quotation marks,
        // with its minus sign. This check has to precede the changes below, because they remove
        // the genus.
        Assert.Contains("\"genus\":\"-5\"", DescribeEvent(record));

        // A record without a time creates an event with the current time in milliseconds instead of seconds.
        record.MemberCount = null;
        // A new record supplies its own time in seconds, as the 9 in other tests shows. Null is
        // therefore not the same as leaving the property alone: it removes that time, and the
        // event supplies 9 × 1000 = 9000.
        record.ClientDeviceTs = null;
        // The whole text is compared, unlike above, because it also matters what is missing: with
        // MemberCount set to null, there is no genus key, rather than an empty one.
        Assert.Equal("""count.guilds_leave_guild 1.0.0 {"clientDeviceTs":9000,"kingdom":"leave_guild"}""", DescribeEvent(record));
    }

    /// <summary>
    /// Null is a regular result of ToTrackEvent, so callers have to expect it. Each line breaks one
    /// requirement and meets the other, so that the two reasons for null are tested apart.
    /// </summary>
    [Fact]
    public void ARecordWithoutDataOrANameCreatesNoEvent()
    {
        // The name is valid, but no property is set. QTrackSocial brings no time of its own,
        // unlike QTrackCount, so there is nothing to write. The time that the event would add does
        // not count as data.
        Assert.Null(new QTrackSocial("e", "1").ToTrackEvent());
        // This record would have data, since a new QTrackCount supplies a time. The empty name
        // alone is what prevents the event.
        Assert.Null(new QTrackCount("", "1").ToTrackEvent());
    }

    [Fact]
    public void AnEconomyRecordCanContainCustomData()
    {
        // Both values are set as numbers, but only Amount stays one, under the key amount1. Family
        // is converted to the text "42".
        var record = new QTrackGameEconomy { Amount = 1, Family = 42 };
        // The first argument is a namespace, and the second is the data. They part ways in the
        // event: the dictionary is nested as an object under eventData, while "farm" does not
        // appear in the data at all.
        record.SetCustomData("farm", new Dictionary<string, object?> { ["crop"] = "wheat" });
        Assert.Equal(
            """economy.game_economy 1.0.2 {"amount1":1,"clientDeviceTs":9,"eventData":{"crop":"wheat"},"family":"42"}""",
            DescribeEvent(record));
        // The described text has no place for the namespace, so it is checked on the event itself.
        // The event cannot be null here, because the record has both a name and data.
        Assert.Equal("farm", record.ToTrackEvent()!.EventNamespace);
    }
}
