using Backend;
using Nexo;
using Outside;
using Outside.Consent;
using Vrelworks.Framework.Services.Compliance;
using Xunit;

namespace Framework.Tests.Compliance;

/// <summary>Tests how players decide about personalised advertising and the sale of their data.</summary>
public sealed class ConsentTests : ComplianceTest
{
    private IGDPRAdapter GdprAdapter => Compliance.GetAdapter<IGDPRAdapter>()!;

    /// <summary>The choice is sent to the backend and stays valid after restarts, even if the law no longer applies.</summary>
    [Theory]
    [InlineData("Agree", ConsentStatus.Accept, "/v2/consent/accept", "accept")]
    [InlineData("Decline", ConsentStatus.Deny, "/v2/consent/deny", "deny")]
    public void EuropeanPlayersAreAskedOnceForConsent(
        string button, ConsentStatus expectedConsent, string expectedPath, string expectedEventValue)
    {
        RequireConsent(usesConsentPlatform: false);
        StartCompliance();
        AcceptTermsDialog();
        Tap(button);
        Assert.Equal(expectedConsent, GdprAdapter.Consent);
        WaitFor(() => Compliance.IsAllResolved);
        WaitForRequest(expectedPath);
        var dialogEvents = TrackedEvents.Where(static trackedEvent => trackedEvent.Contains("consent_notice", StringComparison.Ordinal));
        Assert.Equal(
            ["consent_funnel consent_notice visible loading_screen", $"gdpr_funnel consent_notice {expectedEventValue}"],
            dialogEvents.Take(2));

        // The choice stays valid if the backend no longer says whether the law applies.
        RestartGame();
        Backend.Records<object>("experiments").Set("cmp_ad_consent", new { variants = Array.Empty<object>() });
        StartCompliance();
        WaitFor(() => Compliance.IsAllResolved);
        Assert.True(GdprAdapter.IsApplicable);
        Assert.True(GdprAdapter.UseLegacyConsent);
        Assert.Equal(expectedConsent, GdprAdapter.Consent);

        // The choice also stays valid if another law applies, because the player may be travelling.
        RestartGame();
        SetExperiment("cmp_ad_consent", "NoCMP", new { cmp_enable = "false" });
        StartCompliance();
        WaitFor(() => Compliance.IsAllResolved);
        Assert.True(GdprAdapter.IsApplicable);
    }

    /// <summary>Two privacy laws share the key that stores whether they apply to the player, so one must not overwrite the other.</summary>
    [Fact]
    public void ProtectionIsKeptIfOnlyTheVideoNoticeHasSettings()
    {
        // In an earlier session, the player was protected by European law.
        Storage.SetBool("us_consent_applicable", true, flush: true);
        SetExperiment("vppa_dialog_trigger", "US_VPPA_DIALOG_OFF", new { ShowDialog = "false" });
        StartCompliance();
        AcceptTermsDialog();
        WaitFor(() => Compliance.IsAllResolved);
        Assert.True(GdprAdapter.IsApplicable);
        Assert.True(Storage.GetBool("us_consent_applicable", false));
    }

    [Fact]
    public void ARepeatedDecisionIsSentAgain()
    {
        RequireConsent(usesConsentPlatform: true, isRequestedAgain: true);
        StartCompliance();
        AcceptTermsDialog();
        RefuseConsentAndWaitUntilItIsSent();

        // The backend stops repeating the question after each decision.
        RestartGame();
        RequireConsent(usesConsentPlatform: true, isRequestedAgain: true);
        StartCompliance();
        RefuseConsentAndWaitUntilItIsSent();

        void RefuseConsentAndWaitUntilItIsSent()
        {
            TapInPlatformWindow("Refuse all");
            WaitFor(() => Compliance.IsAllResolved);
            WaitForRequest("/v2/consent/deny");
            WaitFor(() => Storage.GetBool("us_consent_status_synced", false));
        }
    }

    /// <summary>If the experiments cannot be fetched, the game uses those from its cache.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AnAnsweredDialogDoesNotOpenAgainIfTheNextFetchFails(bool isVideoNotice)
    {
        if (isVideoNotice)
        {
            var notice = new { name = "on", variables = new { ShowDialog = "true" }, until = "request.custom.vppa_accept_ts" };
            Backend.Records<object>("experiments").Set("vppa_dialog_trigger", new { variants = new[] { notice } });
        }
        else
        {
            RequireConsent(usesConsentPlatform: true, isRequestedAgain: true);
        }

        StartCompliance();
        AcceptTermsDialog();
        if (isVideoNotice)
        {
            WaitFor(() => IsTextVisible("video"));
            Tap("ACCEPT");
        }
        else
        {
            TapInPlatformWindow("Refuse all");
        }

        WaitFor(() => Storage.GetBool(isVideoNotice ? "vppa_status_synced" : "us_consent_status_synced", false));
        WaitFor(() => !GetService<IPallixPrefetchService>().InProgress);

        AddFault(FaultKind.Refusing, "/optimize");
        RestartGame();
        StartCompliance();
        WaitFor(() => Compliance.IsAllResolved);
    }

    /// <summary>The new request may be about other companies, so the earlier decision must not count as its answer.</summary>
    [Fact]
    public void ANewRequestIsShownEvenIfTheEarlierDecisionCouldNotBeSent()
    {
        AddFault(FaultKind.Refusing, "/consent/deny");
        OpenConsentPlatform();
        TapInPlatformWindow("Refuse all");
        WaitFor(() => Compliance.IsAllResolved);

        RestartGame();
        RequireConsent(usesConsentPlatform: true, isRequestedAgain: true);
        StartCompliance();
        WaitFor(() => SceneObject.Find("Refuse all") != null);
    }

    /// <summary>The remote configuration selects the dialog, for example by the country that the player is travelling in.</summary>
    [Fact]
    public void ConsentWithdrawnInTheStudiosDialogStaysWithdrawn()
    {
        OpenConsentPlatform();
        TapInPlatformWindow("Allow all");
        WaitFor(() => Compliance.IsAllResolved);

        RestartGame();
        RequireConsent(usesConsentPlatform: false);
        StartCompliance();
        WaitFor(() => Compliance.IsAllResolved);
        Compliance.ShowPrivacySettingsDialog();
        Tap("CHANGE CONSENT STATUS");
        Tap("ON");
        Tap("Ok");

        // The consent platform must not use the player's earlier decision.
        RestartGame();
        RequireConsent(usesConsentPlatform: true);
        StartCompliance();
        WaitFor(() => SceneObject.Find("Refuse all") != null);
        Assert.Equal(ConsentStatus.Deny, GdprAdapter.Consent);
    }

    /// <summary>The platform may need a connection to start, which the player did not have.</summary>
    [Fact]
    public void ConsentCanBeWithdrawnIfTheConsentPlatformFailedToStart()
    {
        OpenConsentPlatform();
        TapInPlatformWindow("Allow all");
        WaitFor(() => Compliance.IsAllResolved);

        RestartGame();
        var platform = new SimulatedConsentPlatform { Outcome = ConsentPlatformOutcome.Failed };
        PlatformServices.ConsentPlatform = platform;
        StartCompliance();
        WaitFor(() => Compliance.IsAllResolved);
        platform.Outcome = ConsentPlatformOutcome.Ready;
        Compliance.ShowPrivacySettingsDialog();
        Tap("CHANGE CONSENT STATUS");
        TapInPlatformWindow("Refuse all");
        WaitForRequest("/v2/consent/deny");
    }

    [Fact]
    public void ConsentForOneCompanyIsNotConsentForAll()
    {
        OpenConsentPlatform();
        TapInPlatformWindow("Let me choose");
        TapInPlatformWindow("Firebase");
        TapInPlatformWindow("Save my choice");
        WaitFor(() => Compliance.IsAllResolved);
        Assert.Equal(ConsentStatus.Deny, GdprAdapter.Consent);
        WaitForRequest("/v2/consent/deny");
    }

    [Fact]
    public void WithdrawnConsentIsReportedAtOnce()
    {
        OpenConsentPlatform();
        TapInPlatformWindow("Allow all");
        WaitFor(() => Compliance.IsAllResolved);
        WaitFor(() => Storage.GetBool("us_consent_status_synced", false));

        // Tapping a company withdraws its consent.
        Compliance.ShowPrivacySettingsDialog();
        Tap("CHANGE CONSENT STATUS");
        TapInPlatformWindow("Firebase");
        TapInPlatformWindow("Save my choice");
        WaitForRequest("/v2/consent/deny");
    }

    /// <summary>The listeners pass the player's decision to SDKs of other companies, which may fail.</summary>
    [Theory]
    [InlineData(false, "Decline")]
    [InlineData(true, "Refuse all")]
    public void TheGameStartsEvenIfAConsentListenerFails(bool usesConsentPlatform, string button)
    {
        RequireConsent(usesConsentPlatform);
        StartCompliance();
        GdprAdapter.OnConsentChanged += Fail;
        GetService<ICMPService>().OnUpdateFeaturesAvailability += Fail;
        AcceptTermsDialog();
        if (usesConsentPlatform)
        {
            TapInPlatformWindow(button);
        }
        else
        {
            Tap(button);
        }

        WaitFor(() => Compliance.IsAllResolved);

        static void Fail(object? sender, EventArgs args) => throw new InvalidOperationException("The SDK has failed.");
    }

    [Fact]
    public void AcceptingTheVideoNoticeStoresAndSendsTheTime()
    {
        SetExperiment("vppa_dialog_trigger", "US_VPPA_DIALOG_ON", new { ShowDialog = "true" });
        StartCompliance();
        AcceptTermsDialog();
        WaitFor(() => IsTextVisible("video"));

        // The video notice has the same button as the terms.
        Tap("ACCEPT");
        WaitFor(() => Compliance.IsAllResolved);
        var acceptedTime = Storage.GetLong("vppa_accepted_time", 0);
        Assert.NotEqual(0, acceptedTime);

        var attributes = new Dictionary<string, string>();
        VPPAAdapter.SetPallixAttributes(attributes, Storage);
        Assert.Equal([$"{acceptedTime}"], attributes.Values);
        WaitFor(() => Storage.GetBool("vppa_status_synced", false));
    }

    [Fact]
    public void AnOptOutIsKeptIfThePlayerClosesTheGameInsteadOfTheDialog()
    {
        AllowOptOutOfDataSale();
        StartCompliance();
        AcceptTermsDialog();
        WaitFor(() => Compliance.IsAllResolved);
        Compliance.ShowPrivacySettingsDialog();
        TapDataSaleSwitch();

        RestartGame();
        StartCompliance();
        WaitForRequest("/v2/ccpa/deny");
        Assert.Equal(ConsentStatus.Deny, Compliance.GetAdapter<ICCPAAdapter>()!.Consent);
    }

    /// <summary>The player forbids the sale of their data, and allows it again before the backend has responded.</summary>
    [Fact]
    public void AnOptOutWithdrawnDuringItsRequestIsNotKept()
    {
        AllowOptOutOfDataSale();
        StartCompliance();
        AcceptTermsDialog();
        WaitFor(() => Compliance.IsAllResolved);
        var heldRequests = HoldRequests("/v2/ccpa/deny");
        ToggleDataSale();
        WaitFor(() => heldRequests.IsAnySent);
        ToggleDataSale();
        Assert.Equal(ConsentStatus.Accept, Compliance.GetAdapter<ICCPAAdapter>()!.Consent);

        heldRequests.Release();
        WaitForRequest("/v2/ccpa/accept");
        WaitFor(() => Storage.GetBool("ccpa_status_synced", false));

        void ToggleDataSale()
        {
            Compliance.ShowPrivacySettingsDialog();
            TapDataSaleSwitch();

            // Close the dialog and the settings.
            Host.PressKeys(Key.Escape);
            Host.Run(DialogAnimationSeconds);
            Host.PressKeys(Key.Escape);
            Host.Run(DialogAnimationSeconds);
        }
    }

    /// <summary>Starts the game for a player who still has to decide, so that the consent platform opens.</summary>
    private void OpenConsentPlatform()
    {
        RequireConsent(usesConsentPlatform: true);
        StartCompliance();
        AcceptTermsDialog();
    }

    /// <summary>Taps an element of the consent platform, which has its own window.</summary>
    private void TapInPlatformWindow(string name)
    {
        WaitFor(() => SceneObject.Find(name) != null);
        Host.Run(DialogAnimationSeconds);
        Host.Tap(SceneObject.Find(name)!);
    }
}
