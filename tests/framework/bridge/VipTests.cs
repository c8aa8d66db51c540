using System.Text.Json.Nodes;
using Backend;
using Framework.Tests.Analytics;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Qdk;
using Xunit;

namespace Framework.Tests.Bridge;

/// <summary>Tests how a player becomes a VIP, which sends requests to the publisher's e-mail and tracking services.</summary>
public sealed class VipTests : BackendTest
{
    private const string EventsPath = "/track/events";
    private const string ConfidentialDataPath = "/track/logEncryptAssociate";

    public VipTests() => ServiceUtils.LoadMissingServices((typeof(IAnalyticsService), static () => new FakeAnalytics()));

    private static IQVipService VipService => ServiceUtils.LoadDependency<IQVipService, QVipService>();

    [Theory]
    [InlineData("ada@farm.example", "123456", null, true, new[] { EventsPath, ConfidentialDataPath, "PUT" })]
    [InlineData("ada@farm.example", null, null, true, new[] { EventsPath, "PUT" })]
    [InlineData("", "123456", null, true, new[] { EventsPath, ConfidentialDataPath })]
    [InlineData("ada@farm.example", "123456", ConfidentialDataPath, false, new[] { EventsPath, ConfidentialDataPath })]
    [InlineData("ada@farm.example", "123456", EventsPath, false, new[] { EventsPath })]
    [InlineData("ada@farm.example", null, "/messaging", false, new[] { EventsPath, "PUT" })]
    public void AProfileIsSentInStepsUntilOneFails(string email, string? phone, string? failingPath, bool succeeds, string[] steps)
    {
        WaitFor(ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>().GetQJwtTokenAsync());
        var qid = WaitFor(ServiceUtils.LoadDependency<IQidService, QidService>().GetAsync());
        _ = TakeRequestedPaths();
        if (failingPath != null)
        {
            // The tracking service may also report a failure in a response with status 200.
            var status = failingPath == ConfidentialDataPath ? 200 : 503;
            Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = failingPath, Status = status, Body = "false" });
        }

        Assert.Equal(succeeds, WaitFor(VipService.SendDataAsync(CreateProfile(email, phone))));
        Assert.Equal(
            steps.Select(step => step == "PUT" ? $"/messaging/v1/app/{AppId}/channel/email/id/{qid}" : step), TakeRequestedPaths());
    }

    [Fact]
    public void AVipProfileIsStoredWithAnEncryptedNumber()
    {
        var successCount = 0;
        VipService.SendData(CreateProfile("ada@farm.example", "123456"), () => successCount++, () => successCount--);
        WaitFor(() => successCount != 0);
        Assert.Equal(1, successCount);

        var profileEvent = Assert.Single(Backend.Records<JsonObject>("events").All());
        Assert.Equal("demographic.player_demographics.1.0.0", (string?)profileEvent["qtrackEvent"]);
        Assert.Equal(1, (int?)profileEvent["index"]);
        Assert.Equal("Ada", (string?)profileEvent["firstName"]);
        Assert.Equal($"{AppId}_barn_internal", (string?)profileEvent["channel"]);
        var number = Assert.Single(Backend.Records<JsonObject>("confidences").All());
        Assert.Equal("phone_number_info", (string?)number["key"]);
        Assert.Equal("anytime", (string?)number["kingdom"]);
        Assert.DoesNotContain("123456", number.ToJsonString());

        Assert.True(WaitFor(VipService.SendVipConsentDataAsync(CreateConsent(QVipConsentStatus.Declined, 3, "NZ").Build())));
        var consentEvent = Backend.Records<JsonObject>("confidences").All()[1];
        Assert.Equal("tos_declined", (string?)consentEvent["kingdom"]);
        Assert.Equal("dialogue_v3", (string?)consentEvent["class"]);
        Assert.Equal("NZ", (string?)consentEvent["genus"]);
        Assert.Equal("1", (string?)consentEvent["value"]);

        Assert.NotNull(WaitFor(VipService.GetEmailConsentAsync("ada@farm.example")));
        AddFault(FaultKind.Refusing, "/messaging");
        Assert.Null(WaitFor(VipService.GetEmailConsentAsync("ada@farm.example")));
    }

    [Fact]
    public void OnlyPlayersWhoAgreeGetEmails()
    {
        // Sending the profile stores no choice, because the player has not been asked yet.
        Assert.True(WaitFor(VipService.SendDataAsync(CreateProfile("ada@farm.example", phone: null))));
        Assert.Empty(Backend.Records<JsonObject>("email choices").All());
        foreach (var refuses in (bool[])[true, false])
        {
            Assert.True(WaitFor(VipService.SendEmailOptOutsAsync(refuses)));
            var choice = Assert.Single(Backend.Records<JsonObject>("email choices").All());
            Assert.Equal(refuses ? 1 : 0, (int?)choice["Apps"]![AppId]!["OptOut"]);
        }
    }

    [Fact]
    public void MissingDataIsReportedBeforeAnythingIsSent()
    {
        Assert.Equal(
            "Email", Assert.Throws<ValidationException>(() => VipService.SendData(CreateProfile(null, "123456"), null, null)).FieldName);
        Assert.Throws<ArgumentException>(() => CreateProfile("", phone: null));
        Assert.Throws<ArgumentException>(new QVipConsent.Builder().SetDialogVersion(3).SetCountryCode("NZ").Build);
        Assert.Throws<ArgumentException>(CreateConsent(QVipConsentStatus.Accepted, 0, "NZ").Build);
        Assert.Throws<ArgumentException>(CreateConsent(QVipConsentStatus.Accepted, 3, "").Build);
        Assert.Empty(TakeRequestedPaths());
    }

    [Fact]
    public void EventsOfOneCallKeepTheirOrder()
    {
        var tracking = ServiceUtils.LoadDependency<IQTrackService, QTrackService>();
        Assert.True(WaitFor(tracking.TrackEventsAsync([Event("Ada"), Event("Ben"), Event("Cleo")])));
        var storedEvents = Backend.Records<JsonObject>("events").All();
        Assert.Equal(
            ["1 Ada", "2 Ben", "3 Cleo"], storedEvents.Select(static storedEvent => $"{storedEvent["index"]} {storedEvent["firstName"]}"));

        static QEvent Event(string name) => new QEventDemographicPlayer.Builder()
            .SetName(name, "").SetEmail("").SetCountry("NZ").SetSurfaceName("barn").SetIsInternal(false).Build();
    }

    private static QVipProfile CreateProfile(string? email, string? phone) => new QVipProfile.Builder()
        .SetName("Ada", "Field")
        .SetCountry("NZ")
        .SetSurfaceName("barn")
        .SetAvailability(QVipAvailability.Anytime)
        .SetEmail(email)
        .SetPhoneNumber(phone)
        .Build();

    private static QVipConsent.Builder CreateConsent(QVipConsentStatus status, int version, string country) =>
        new QVipConsent.Builder().SetStatus(status).SetDialogVersion(version).SetCountryCode(country);
}
