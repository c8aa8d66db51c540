/*
 * Drives the VIP service against the test backend and checks both the order of its requests and
 * the records they leave behind. Tests build their input with the two helpers at the end, hand it
 * to the service and use WaitFor until the result is there. They then compare the paths from
 * TakeRequestedPaths, or read the backend's "events", "confidences" and "email choices" records.
 * The constructor supplies fake analytics before a test first resolves the service.
 */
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
    /// <summary>
    /// Only the start of the real path, which also contains the app and the player's ID. The theory
    /// below uses it as a marker for the e-mail step.
    /// </summary>
    private const string EmailPath = "/messaging";
    private const string EmailAddress = "ada@farm.example";
    private const string PhoneNumber = "123456";

    public VipTests() => ServiceUtils.LoadMissingServices((typeof(IAnalyticsService), static () => new FakeAnalytics()));

    /// <summary>
    /// Resolved on access instead of in a static field, which could be initialised before the
    /// constructor has registered the analytics.
    /// </summary>
    private static IQVipService VipService => ServiceUtils.LoadDependency<IQVipService, QVipService>();

    /// <summary>
    /// The steps run in the order events, confidential data, e-mail. Without a phone number the
    /// second is skipped, and with an empty e-mail address the third. A failing step is still
    /// expected, because its request was made, but nothing follows it: if the confidential data
    /// fails, the e-mail path is missing and the result is false.
    /// </summary>
    [Theory]
    [InlineData(EmailAddress, PhoneNumber, null, true, new[] { EventsPath, ConfidentialDataPath, EmailPath })]
    [InlineData(EmailAddress, null, null, true, new[] { EventsPath, EmailPath })]
    [InlineData("", PhoneNumber, null, true, new[] { EventsPath, ConfidentialDataPath })]
    [InlineData(EmailAddress, PhoneNumber, ConfidentialDataPath, false, new[] { EventsPath, ConfidentialDataPath })]
    [InlineData(EmailAddress, PhoneNumber, EventsPath, false, new[] { EventsPath })]
    [InlineData(EmailAddress, null, EmailPath, false, new[] { EventsPath, EmailPath })]
    public void AProfileIsSentInStepsUntilOneFails(
        string email, string? phoneNumber, string? failingPath, bool isSuccessful, string[] expectedSteps)
    {
        // Fetch the token and the player's ID first, so that only the requests of the VIP service remain.
        WaitFor(ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>().GetQJwtTokenAsync());
        var qid = WaitFor(ServiceUtils.LoadDependency<IQidService, QidService>().GetAsync());
        // Drops the paths of the two preparing calls, which would otherwise precede the expected
        // steps in the comparison.
        _ = TakeRequestedPaths();
        if (failingPath != null)
        {
            // The tracking service may also report a failure in a response with status 200.
            var status = failingPath == ConfidentialDataPath ? 200 : DefaultFaultStatus;
            // With status 200, only the body "false" tells the service that the step has failed.
            Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = failingPath, Status = status, Body = "false" });
        }

        Assert.Equal(isSuccessful, WaitFor(VipService.SendDataAsync(CreateProfile(email, phoneNumber))));
        var emailContactPath = $"{EmailPath}/v1/app/{AppId}/channel/email/id/{qid}";
        // Compares whole sequences, so an additional, missing or reordered request fails the test.
        Assert.Equal(expectedSteps.Select(step => step == EmailPath ? emailContactPath : step), TakeRequestedPaths());
    }

    [Fact]
    public void AVipProfileIsStoredWithAnEncryptedNumber()
    {
        // Stays null until one of the callbacks runs, which keeps "not finished" apart from
        // "failed".
        bool? isSuccessful = null;
        VipService.SendData(CreateProfile(EmailAddress, PhoneNumber), () => isSuccessful = true, () => isSuccessful = false);
        WaitFor(() => isSuccessful != null);
        Assert.True(isSuccessful);

        var profileEvent = Assert.Single(Backend.Records<JsonObject>("events").All());
        Assert.Equal("demographic.player_demographics.1.0.0", (string?)profileEvent["qtrackEvent"]);
        Assert.Equal(1, (int?)profileEvent["index"]);
        Assert.Equal("Ada", (string?)profileEvent["firstName"]);
        Assert.Equal($"{AppId}_barn_internal", (string?)profileEvent["channel"]);

        // The field "kingdom" contains the time at which the player can be called.
        var phoneEvent = Assert.Single(Backend.Records<JsonObject>("confidences").All());
        Assert.Equal("phone_number_info", (string?)phoneEvent["key"]);
        Assert.Equal("anytime", (string?)phoneEvent["kingdom"]);
        // Searches the whole record, so the plain number must not appear in any field.
        Assert.DoesNotContain(PhoneNumber, phoneEvent.ToJsonString(), StringComparison.Ordinal);
    }

    [Fact]
    public void ADeclinedConsentIsStoredWithItsDialog()
    {
        var consent = CreateConsent(QVipConsentStatus.Declined, dialogVersion: 3, "NZ").Build();
        Assert.True(WaitFor(VipService.SendVipConsentDataAsync(consent)));

        // The event has general field names. Here they contain the choice, the dialog and the country.
        var consentEvent = Assert.Single(Backend.Records<JsonObject>("confidences").All());
        Assert.Equal("tos_declined", (string?)consentEvent["kingdom"]);
        Assert.Equal("dialogue_v3", (string?)consentEvent["class"]);
        Assert.Equal("NZ", (string?)consentEvent["genus"]);
        Assert.Equal("1", (string?)consentEvent["value"]);
    }

    [Fact]
    public void TheEmailConsentIsNullIfTheRequestFails()
    {
        Assert.True(WaitFor(VipService.SendDataAsync(CreateProfile(EmailAddress, phoneNumber: null))));
        // This result shows that the null below comes from the refused request and not from an
        // unknown address.
        Assert.NotNull(WaitFor(VipService.GetEmailConsentAsync(EmailAddress)));
        AddFault(FaultKind.Refusing, EmailPath);
        Assert.Null(WaitFor(VipService.GetEmailConsentAsync(EmailAddress)));
    }

    [Fact]
    public void OnlyPlayersWhoAgreeGetEmails()
    {
        // Sending the profile stores no choice, because the player has not been asked yet.
        Assert.True(WaitFor(VipService.SendDataAsync(CreateProfile(EmailAddress, phoneNumber: null))));
        Assert.Empty(Backend.Records<JsonObject>("email choices").All());

        AssertStoredOptOut(hasOptedOut: true, expectedValue: 1);
        // Runs second on purpose: the value must change from 1 to 0, which a missing record or an
        // ignored call could not produce.
        AssertStoredOptOut(hasOptedOut: false, expectedValue: 0);

        void AssertStoredOptOut(bool hasOptedOut, int expectedValue)
        {
            Assert.True(WaitFor(VipService.SendEmailOptOutsAsync(hasOptedOut)));
            // Also requires that the second choice replaces the first instead of adding a record.
            var choice = Assert.Single(Backend.Records<JsonObject>("email choices").All());
            Assert.Equal(expectedValue, (int?)choice["Apps"]![AppId]!["OptOut"]);
        }
    }

    [Fact]
    public void MissingDataIsReportedBeforeAnythingIsSent()
    {
        // Null is rejected even with a phone number, whereas the theory above sends a profile with
        // an empty address and a number.
        var exception = Assert.Throws<ValidationException>(
            () => VipService.SendData(CreateProfile(email: null, PhoneNumber), null, null));
        Assert.Equal("Email", exception.FieldName);
        // Here both ways to contact the player are missing, so building the profile already fails.
        Assert.Throws<ArgumentException>(() => CreateProfile(email: "", phoneNumber: null));

        // The first consent has no status.
        Assert.Throws<ArgumentException>(new QVipConsent.Builder().SetDialogVersion(3).SetCountryCode("NZ").Build);
        // Build is passed without being called, so only its own exception can satisfy the
        // assertion.
        Assert.Throws<ArgumentException>(CreateConsent(QVipConsentStatus.Accepted, dialogVersion: 0, "NZ").Build);
        Assert.Throws<ArgumentException>(CreateConsent(QVipConsentStatus.Accepted, dialogVersion: 3, countryCode: "").Build);
        Assert.Empty(TakeRequestedPaths());
    }

    [Fact]
    public void EventsOfOneCallKeepTheirOrder()
    {
        var trackingService = ServiceUtils.LoadDependency<IQTrackService, QTrackService>();
        QEvent[] events = [CreateEvent("Ada"), CreateEvent("Ben"), CreateEvent("Cleo")];
        Assert.True(WaitFor(trackingService.TrackEventsAsync(events)));
        var storedEvents = Backend.Records<JsonObject>("events").All();
        // The index starts at 1 and follows the array, so "Ben", the second element, is stored as
        // "2 Ben".
        Assert.Equal(
            ["1 Ada", "2 Ben", "3 Cleo"], storedEvents.Select(static storedEvent => $"{storedEvent["index"]} {storedEvent["firstName"]}"));

        static QEvent CreateEvent(string firstName) => new QEventDemographicPlayer.Builder()
            .SetName(firstName, "").SetEmail("").SetCountry("NZ").SetSurfaceName("barn").SetIsInternal(false).Build();
    }

    /// <summary>
    /// Other tests rely on the fixed values, such as "Ada" and "barn" in the stored event.
    /// </summary>
    private static QVipProfile CreateProfile(string? email, string? phoneNumber) => new QVipProfile.Builder()
        .SetName("Ada", "Field")
        .SetCountry("NZ")
        .SetSurfaceName("barn")
        .SetAvailability(QVipAvailability.Anytime)
        .SetEmail(email)
        .SetPhoneNumber(phoneNumber)
        .Build();

    /// <summary>
    /// Returns the builder so that a test can expect Build itself to throw.
    /// </summary>
    private static QVipConsent.Builder CreateConsent(QVipConsentStatus status, int dialogVersion, string countryCode) =>
        new QVipConsent.Builder().SetStatus(status).SetDialogVersion(dialogVersion).SetCountryCode(countryCode);
}
