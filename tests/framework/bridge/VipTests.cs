using System.Text.Json.Nodes;
using Backend;
using Framework.Tests.Analytics;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Qdk;
using Xunit;

namespace Framework.Tests.Bridge;

/// <summary>A player becomes a VIP, which uses the letters and the statistics of the publisher.</summary>
public sealed class VipTests : BridgeTest
{
    private const string Events = "/track/events";
    private const string Confidences = "/track/logEncryptAssociate";

    public VipTests() => ServiceUtils.LoadMissingServices((typeof(IAnalyticsService), static () => new QuietAnalytics()));

    private static IQVipService Vips => ServiceUtils.LoadDependency<IQVipService, QVipService>();

    [Theory]
    [InlineData("ada@farm.example", "123456", null, true, new[] { Events, Confidences, "PUT" })]
    [InlineData("ada@farm.example", null, null, true, new[] { Events, "PUT" })]
    [InlineData("", "123456", null, true, new[] { Events, Confidences })]
    [InlineData("ada@farm.example", "123456", Confidences, false, new[] { Events, Confidences })]
    [InlineData("ada@farm.example", "123456", Events, false, new[] { Events })]
    [InlineData("ada@farm.example", null, "/messaging", false, new[] { Events, "PUT" })]
    public void AProfileIsHandedOverStepByStepUpToTheFirstThatFails(string email, string? phone, string? broken, bool succeeds, string[] steps)
    {
        Await(ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>().GetQJwtTokenAsync());
        var qid = Await(ServiceUtils.LoadDependency<IQidService, QidService>().GetAsync());
        _ = Paths;
        if (broken != null)
        {
            // The statistics say no with a success, too.
            World.Faults.Add(new Fault(FaultKind.Refusing) { Address = broken, Status = broken == Confidences ? 200 : 503, Body = "false" });
        }

        Assert.Equal(succeeds, Await(Vips.SendDataAsync(Profile(email, phone))));
        Assert.Equal(steps.Select(step => step == "PUT" ? $"/messaging/v1/app/{App}/channel/email/id/{qid}" : step), Paths);
    }

    [Fact]
    public void WhatAVipTellsArrivesAndHisNumberIsKeptEncrypted()
    {
        var told = 0;
        Vips.SendData(Profile("ada@farm.example", "123456"), () => told++, () => told--);
        Await(() => told != 0);
        Assert.Equal(1, told);

        var known = Assert.Single(World.Records<JsonObject>("events").All());
        Assert.Equal(
            ("demographic.player_demographics.1.0.0", 1, "Ada", $"{App}_barn_internal"),
            ((string?)known["qtrackEvent"], (int?)known["index"], (string?)known["firstName"], (string?)known["channel"]));
        var number = Assert.Single(World.Records<JsonObject>("confidences").All());
        Assert.Equal(("phone_number_info", "anytime"), ((string?)number["key"], (string?)number["kingdom"]));
        Assert.DoesNotContain("123456", number.ToJsonString());

        Assert.True(Await(Vips.SendVipConsentDataAsync(Consent(QVipConsentStatus.Declined, 3, "NZ").Build())));
        var answer = World.Records<JsonObject>("confidences").All()[1];
        Assert.Equal(("tos_declined", "dialogue_v3", "NZ", "1"), ((string?)answer["kingdom"], (string?)answer["class"], (string?)answer["genus"], (string?)answer["value"]));

        Assert.NotNull(Await(Vips.GetEmailConsentAsync("ada@farm.example")));
        Fail(FaultKind.Refusing, "/messaging");
        Assert.Null(Await(Vips.GetEmailConsentAsync("ada@farm.example")));
    }

    [Fact]
    public void OnlyWhoSaysYesGetsLetters()
    {
        // Nobody has asked him yet.
        Assert.True(Await(Vips.SendDataAsync(Profile("ada@farm.example", null))));
        Assert.Empty(World.Records<JsonObject>("email choices").All());
        foreach (var refuses in (bool[])[true, false])
        {
            Assert.True(Await(Vips.SendEmailOptOutsAsync(refuses)));
            var choice = Assert.Single(World.Records<JsonObject>("email choices").All());
            Assert.Equal(refuses ? 1 : 0, (int?)choice["Apps"]![App]!["OptOut"]);
        }
    }

    [Fact]
    public void GapsAreFoundBeforeAnythingIsSent()
    {
        Assert.Equal("Email", Assert.Throws<ValidationException>(() => Vips.SendData(Profile(null, "123456"), null, null)).FieldName);
        Assert.Throws<ArgumentException>(() => Profile("", null));
        Assert.Throws<ArgumentException>(new QVipConsent.Builder().SetDialogVersion(3).SetCountryCode("NZ").Build);
        Assert.Throws<ArgumentException>(Consent(QVipConsentStatus.Accepted, 0, "NZ").Build);
        Assert.Throws<ArgumentException>(Consent(QVipConsentStatus.Accepted, 3, "").Build);
        Assert.Empty(Paths);
    }

    [Fact]
    public void EventsOfOneCallStayTogetherInTheirOrder()
    {
        var tracking = ServiceUtils.LoadDependency<IQTrackService, QTrackService>();
        Assert.True(Await(tracking.TrackEventsAsync([Event("Ada"), Event("Ben"), Event("Cleo")])));
        Assert.Equal(
            ["1 Ada", "2 Ben", "3 Cleo"], World.Records<JsonObject>("events").All().Select(static known => $"{known["index"]} {known["firstName"]}"));

        static QEvent Event(string name) => new QEventDemographicPlayer.Builder()
            .SetName(name, "").SetEmail("").SetCountry("NZ").SetSurfaceName("barn").SetIsInternal(false).Build();
    }

    private static QVipProfile Profile(string? email, string? phone) => new QVipProfile.Builder()
        .SetName("Ada", "Field").SetCountry("NZ").SetSurfaceName("barn").SetAvailability(QVipAvailability.Anytime).SetEmail(email).SetPhoneNumber(phone).Build();

    private static QVipConsent.Builder Consent(QVipConsentStatus status, int version, string country) =>
        new QVipConsent.Builder().SetStatus(status).SetDialogVersion(version).SetCountryCode(country);
}
