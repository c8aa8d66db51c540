using Nexo;
using Vrelworks.Framework.Services.Compliance;
using Xunit;

namespace Framework.Tests.Compliance;

public sealed class ConsentTests : ComplianceTest
{
    [Theory]
    [InlineData("Agree", ConsentStatus.Accept, "/v2/consent/accept")]
    [InlineData("Decline", ConsentStatus.Deny, "/v2/consent/deny")]
    public void EuropeanPlayersAreAskedOnceForConsent(string button, ConsentStatus consent, string path)
    {
        SetExperiment("cmp_ad_consent", "CMPInit", new { cmp_enable = "false", cmp_reprompt = "false", cmp_last_updated_ts = "0" });
        StartCompliance();
        AcceptTermsDialog();
        Tap(button);
        Assert.Equal(consent, Compliance.GetAdapter<IGDPRAdapter>()!.Consent);
        WaitFor(() => Compliance.IsAllResolved);
        WaitFor(() => TakeRequestedPaths().Contains(path));
        Assert.Equal(
            ["consent_funnel consent_notice visible loading_screen", $"gdpr_funnel consent_notice {(button == "Agree" ? "accept" : "deny")}"],
            TrackedEvents.Where(static line => line.Contains("consent_notice")).Take(2));

        // The choice stays valid if the backend no longer says whether the law applies.
        RestartGame();
        Backend.Records<object>("experiments").Set("cmp_ad_consent", new { variants = Array.Empty<object>() });
        StartCompliance();
        WaitFor(() => Compliance.IsAllResolved);
        Assert.Equal((true, true, consent), (
            Compliance.GetAdapter<IGDPRAdapter>()!.IsApplicable,
            Compliance.GetAdapter<IGDPRAdapter>()!.UseLegacyConsent,
            Compliance.GetAdapter<IGDPRAdapter>()!.Consent));

        // The choice also stays valid if another law applies, because the player may be travelling.
        RestartGame();
        SetExperiment("cmp_ad_consent", "NoCMP", new { cmp_enable = "false" });
        StartCompliance();
        WaitFor(() => Compliance.IsAllResolved);
        Assert.True(Compliance.GetAdapter<IGDPRAdapter>()!.IsApplicable);
    }

    /// <summary>Two privacy laws share the key that stores whether they apply to the player, so one must not overwrite the other.</summary>
    [Fact]
    public void ProtectionIsKeptIfOnlyTheVideoNoticeHasSettings()
    {
        Storage.SetBool("us_consent_applicable", true, flush: true);
        SetExperiment("vppa_dialog_trigger", "US_VPPA_DIALOG_OFF", new { ShowDialog = "false" });
        StartCompliance();
        AcceptTermsDialog();
        WaitFor(() => Compliance.IsAllResolved);
        Assert.True(Compliance.GetAdapter<IGDPRAdapter>()!.IsApplicable);
        Assert.True(Storage.GetBool("us_consent_applicable", false));
    }

    [Fact]
    public void ARepeatedDecisionIsSentAgain()
    {
        RequestConsentAgain();
        StartCompliance();
        AcceptTermsDialog();
        RefuseConsent();
        RestartGame();
        RequestConsentAgain();
        StartCompliance();
        RefuseConsent();

        void RequestConsentAgain() => SetExperiment(
            "cmp_ad_consent", "CMPInitRePop", new { cmp_enable = "true", cmp_reprompt = "true", cmp_last_updated_ts = "0" });

        void RefuseConsent()
        {
            TapInPlatformWindow("Refuse all");
            WaitFor(() => Compliance.IsAllResolved);
            WaitFor(() => TakeRequestedPaths().Contains("/v2/consent/deny"));
            WaitFor(() => Storage.GetBool("us_consent_status_synced", false));
        }
    }

    [Fact]
    public void ConsentForOneCompanyIsNotConsentForAll()
    {
        ShowConsentPlatform();
        TapInPlatformWindow("Let me choose");
        TapInPlatformWindow("Firebase");
        TapInPlatformWindow("Save my choice");
        WaitFor(() => Compliance.IsAllResolved);
        Assert.Equal(ConsentStatus.Deny, Compliance.GetAdapter<IGDPRAdapter>()!.Consent);
        WaitFor(() => TakeRequestedPaths().Contains("/v2/consent/deny"));
    }

    [Fact]
    public void WithdrawnConsentIsReportedAtOnce()
    {
        ShowConsentPlatform();
        TapInPlatformWindow("Allow all");
        WaitFor(() => Compliance.IsAllResolved);
        WaitFor(() => Storage.GetBool("us_consent_status_synced", false));
        Compliance.ShowPrivacySettingsDialog();
        Tap("CHANGE CONSENT STATUS");
        TapInPlatformWindow("Firebase");
        TapInPlatformWindow("Save my choice");
        WaitFor(() => TakeRequestedPaths().Contains("/v2/consent/deny"));
    }

    [Fact]
    public void AcceptingTheVideoNoticeStoresAndSendsTheTime()
    {
        SetExperiment("vppa_dialog_trigger", "US_VPPA_DIALOG_ON", new { ShowDialog = "true" });
        StartCompliance();
        AcceptTermsDialog();
        WaitFor(() => IsTextVisible("video"));
        Tap("ACCEPT"); // The video notice has the same button as the terms.
        WaitFor(() => Compliance.IsAllResolved);
        var acceptedTime = Storage.GetLong("vppa_accepted_time", 0);
        Assert.NotEqual(0, acceptedTime);

        var attributes = new Dictionary<string, string>();
        VPPAAdapter.SetPallixAttributes(attributes, Storage);
        Assert.Equal([$"{acceptedTime}"], attributes.Values);
        WaitFor(() => Storage.GetBool("vppa_status_synced", false));
    }

    [Fact]
    public void AnOptOutWithdrawnDuringItsRequestIsNotKept()
    {
        SetExperiment("all_games_ua_compliance", "CMP_CCPA_NOT_SET", new { isCcpaUser = "true" });
        StartCompliance();
        AcceptTermsDialog();
        WaitFor(() => Compliance.IsAllResolved);
        var response = new TaskCompletionSource();
        DelayRequest = path => path == "/v2/ccpa/deny" ? response.Task : Task.CompletedTask;
        ToggleDataSale();
        WaitFor(() => TakeRequestedPaths().Contains("/v2/ccpa/deny"));
        ToggleDataSale();
        Assert.Equal(ConsentStatus.Accept, Compliance.GetAdapter<ICCPAAdapter>()!.Consent);
        response.SetResult();
        WaitFor(() => TakeRequestedPaths().Contains("/v2/ccpa/accept"));
        WaitFor(() => Storage.GetBool("ccpa_status_synced", false));

        void ToggleDataSale()
        {
            Compliance.ShowPrivacySettingsDialog();
            Tap("DO NOT SELL");
            Tap("Do not sell");
            Host.PressKeys(Key.Escape);
            Host.Run(0.2);
            Host.PressKeys(Key.Escape);
            Host.Run(0.2);
        }
    }

    private void ShowConsentPlatform()
    {
        SetExperiment("cmp_ad_consent", "CMPInit", new { cmp_enable = "true", cmp_reprompt = "false", cmp_last_updated_ts = "0" });
        StartCompliance();
        AcceptTermsDialog();
    }

    /// <summary>Taps an element of the consent platform, which has its own window.</summary>
    private void TapInPlatformWindow(string name)
    {
        WaitFor(() => SceneObject.Find(name) != null);
        Host.Run(0.5);
        Host.Tap(SceneObject.Find(name)!);
    }
}
