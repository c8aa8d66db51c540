using Nexo;
using Vrelworks.Framework.Services.Compliance;
using Xunit;

namespace Framework.Tests.Compliance;

public sealed class ConsentTests : ComplianceTest
{
    [Theory]
    [InlineData("Agree", ConsentStatus.Accept, "/v2/consent/accept")]
    [InlineData("Decline", ConsentStatus.Deny, "/v2/consent/deny")]
    public void EuropeansAreAskedOnceForTheirConsent(string answer, ConsentStatus consent, string path)
    {
        Set("cmp_ad_consent", "CMPInit", new { cmp_enable = "false", cmp_reprompt = "false", cmp_last_updated_ts = "0" });
        Begin();
        Tap("ACCEPT");
        Tap(answer);
        Assert.Equal(consent, Compliance.GetAdapter<IGDPRAdapter>()!.Consent);
        Await(() => Compliance.IsAllResolved);
        Await(() => Paths.Contains(path));
        Assert.Equal(
            ["consent_funnel consent_notice visible loading_screen", $"gdpr_funnel consent_notice {(answer == "Agree" ? "accept" : "deny")}"],
            Events.Where(static line => line.Contains("consent_notice")).Take(2));

        // What he has said holds where nobody says any more whether the law applies.
        Restart();
        World.Records<object>("experiments").Set("cmp_ad_consent", new { variants = Array.Empty<object>() });
        Begin();
        Await(() => Compliance.IsAllResolved);
        Assert.Equal((true, true, consent), (
            Compliance.GetAdapter<IGDPRAdapter>()!.IsApplicable,
            Compliance.GetAdapter<IGDPRAdapter>()!.UseLegacyConsent,
            Compliance.GetAdapter<IGDPRAdapter>()!.Consent));

        // So it does where another law applies: he may be on a journey.
        Restart();
        Set("cmp_ad_consent", "NoCMP", new { cmp_enable = "false" });
        Begin();
        Await(() => Compliance.IsAllResolved);
        Assert.True(Compliance.GetAdapter<IGDPRAdapter>()!.IsApplicable);
    }

    /// <summary>Both policies keep under the same key whether they apply.</summary>
    [Fact]
    public void WhoWasProtectedStaysSoWhenOnlyTheNoticeAboutVideosHasItsSettings()
    {
        Store.SetBool("us_consent_applicable", true, true);
        Set("vppa_dialog_trigger", "US_VPPA_DIALOG_OFF", new { ShowDialog = "false" });
        Begin();
        Tap("ACCEPT");
        Await(() => Compliance.IsAllResolved);
        Assert.True(Compliance.GetAdapter<IGDPRAdapter>()!.IsApplicable);
        Assert.True(Store.GetBool("us_consent_applicable", false));
    }

    [Fact]
    public void WhoIsAskedAnewIsHeardAlsoWhenHeSaysTheSame()
    {
        AskAnew();
        Begin();
        Tap("ACCEPT");
        Refuse();
        Restart();
        AskAnew();
        Begin();
        Refuse();

        void AskAnew() => Set("cmp_ad_consent", "CMPInitRePop", new { cmp_enable = "true", cmp_reprompt = "true", cmp_last_updated_ts = "0" });

        void Refuse()
        {
            Touch("Refuse all");
            Await(() => Compliance.IsAllResolved);
            Await(() => Paths.Contains("/v2/consent/deny"));
            Await(() => Store.GetBool("us_consent_status_synced", false));
        }
    }

    [Fact]
    public void WhoAllowsOneCompanyHasNotAgreedToAll()
    {
        AskByPlatform();
        Touch("Let me choose");
        Touch("Firebase");
        Touch("Save my choice");
        Await(() => Compliance.IsAllResolved);
        Assert.Equal(ConsentStatus.Deny, Compliance.GetAdapter<IGDPRAdapter>()!.Consent);
        Await(() => Paths.Contains("/v2/consent/deny"));
    }

    [Fact]
    public void AConsentThatIsTakenBackIsToldAtOnce()
    {
        AskByPlatform();
        Touch("Allow all");
        Await(() => Compliance.IsAllResolved);
        Await(() => Store.GetBool("us_consent_status_synced", false));
        Compliance.ShowPrivacySettingsDialog();
        Tap("CHANGE CONSENT STATUS");
        Touch("Firebase");
        Touch("Save my choice");
        Await(() => Paths.Contains("/v2/consent/deny"));
    }

    [Fact]
    public void TheVideoNoticeEndsWithItsAnswer()
    {
        Set("vppa_dialog_trigger", "US_VPPA_DIALOG_ON", new { ShowDialog = "true" });
        Begin();
        Tap("ACCEPT");
        Await(() => Sees("video"));
        Tap("ACCEPT");
        Await(() => Compliance.IsAllResolved);
        var attributes = new Dictionary<string, string>();
        VPPAAdapter.SetPallixAttributes(attributes, Store);
        Assert.Equal([$"{Store.GetLong("vppa_accepted_time", 0)}"], attributes.Values);
        Await(() => Store.GetBool("vppa_status_synced", false));
    }

    [Fact]
    public void AnOptOutThatIsTakenBackOnItsWayDoesNotStay()
    {
        Set("all_games_ua_compliance", "CMP_CCPA_NOT_SET", new { isCcpaUser = "true" });
        Begin();
        Tap("ACCEPT");
        Await(() => Compliance.IsAllResolved);
        var gate = new TaskCompletionSource();
        Delay = path => path == "/v2/ccpa/deny" ? gate.Task : Task.CompletedTask;
        Choose();
        Await(() => Paths.Contains("/v2/ccpa/deny"));
        Choose();
        Assert.Equal(ConsentStatus.Accept, Compliance.GetAdapter<ICCPAAdapter>()!.Consent);
        gate.SetResult();
        Await(() => Paths.Contains("/v2/ccpa/accept"));
        Await(() => Store.GetBool("ccpa_status_synced", false));

        void Choose()
        {
            Compliance.ShowPrivacySettingsDialog();
            Tap("DO NOT SELL");
            Tap("Do not sell");
            Host.PressKeys(Key.Back);
            Host.Run(0.2);
            Host.PressKeys(Key.Back);
            Host.Run(0.2);
        }
    }

    private void AskByPlatform()
    {
        Set("cmp_ad_consent", "CMPInit", new { cmp_enable = "true", cmp_reprompt = "false", cmp_last_updated_ts = "0" });
        Begin();
        Tap("ACCEPT");
    }

    /// <summary>Taps something of the consent platform, which has its own window.</summary>
    private void Touch(string name)
    {
        Await(() => SceneObject.Find(name) != null);
        Host.Run(0.5);
        Host.Tap(SceneObject.Find(name)!);
    }
}
