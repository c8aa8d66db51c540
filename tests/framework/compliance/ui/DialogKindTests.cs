/*
 * Opens compliance dialogs, plays the taps, keys and typing of a player, and checks what the
 * dialogs report. The callbacks add their results to Told, which also holds entries that begin
 * with "opened". These are no results, so tests start at index 1 or filter them out. Dialogs wait
 * in a queue, so a test that needs the next one closes the current one and lets the host run some
 * frames. Postman and Platform take the place of the mailbox and the consent platform.
 */
using Nexo;
using Outside;
using Outside.Mail;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Compliance.UI;
using Xunit;

namespace Framework.Tests.Compliance.UI;

public sealed class DialogKindTests : DialogTest
{
    [Fact]
    public void NewTermsAreAnnouncedBeforeTheyAreToBeAccepted()
    {
        Dialogs.EnqueueTOSDialog(true, null);
        Assert.True(Sees("We have updated our terms of service and our privacy policy. To play, please accept"));
    }

    /// <summary>
    /// The first dialog has a button for each answer, a later one has a switch and "Ok". The switch
    /// is tapped by the label of its present state: from Deny, "OFF" turns it on and "ON" turns it
    /// off again, so "OFF,ON,Ok" ends with Deny. "Ok" alone changes nothing, and NoResponse stays
    /// NoResponse.
    /// </summary>
    [Theory]
    [InlineData(ConsentStatus.NoResponse, true, "Agree", ConsentStatus.Accept)]
    [InlineData(ConsentStatus.Accept, true, "Decline", ConsentStatus.Deny)]
    [InlineData(ConsentStatus.NoResponse, false, "Ok", ConsentStatus.NoResponse)]
    [InlineData(ConsentStatus.Accept, false, "ON,Ok", ConsentStatus.Deny)]
    [InlineData(ConsentStatus.Deny, false, "OFF,Ok", ConsentStatus.Accept)]
    [InlineData(ConsentStatus.Deny, false, "OFF,ON,Ok", ConsentStatus.Deny)]
    public void ConsentIsWhatThePlayerHasSaid(ConsentStatus before, bool isFirst, string taps, ConsentStatus after)
    {
        Dialogs.EnqueueGDPRDialog(before, result => Told.Add($"{result.ResultType} {result.Consent}"), isFirst);
        Array.ForEach(taps.Split(','), Tap);
        Assert.Contains($"Success {after}", Told);
    }

    /// <summary>
    /// The result type tells where the switch ends, not how the dialog was closed: Success if the
    /// sale is allowed, Dismissed if it is forbidden. From Deny, one tap on the switch allows the
    /// sale, so Back reports Success.
    /// </summary>
    [Theory]
    [InlineData(ConsentStatus.NoResponse, false, ResultType.Success)]
    [InlineData(ConsentStatus.NoResponse, true, ResultType.Dismissed)]
    [InlineData(ConsentStatus.Deny, false, ResultType.Dismissed)]
    [InlineData(ConsentStatus.Deny, true, ResultType.Success)]
    public void TheSaleOfDataIsDecidedByItsSwitch(ConsentStatus before, bool isMoved, ResultType after)
    {
        Dialogs.EnqueueCCPAConsentDialog(before, result => Told.Add($"{result.ResultType}"));
        if (isMoved)
        {
            Tap("Do not sell");
        }

        Host.PressKeys(Key.Back);
        Host.RunFrames(2);
        Assert.Contains($"{after}", Told);
    }

    [Fact]
    public void AnAgeIsToldWhenItIsChosenAndCountsWhenThePlayerGoesOn()
    {
        Dialogs.EnqueueAgeSelectionDialog(Ages, result => Told.Add($"{result.ResultType} {result.SelectedOption}"), true);
        // No age is chosen yet, so this tap reports nothing.
        Tap("CONTINUE");
        // The second tap on "0-12" changes nothing and is not reported again. Each new choice is
        // Deferred, and only "CONTINUE" makes the last one count.
        Array.ForEach(["0-12", "0-12", "18+", "CONTINUE"], Tap);
        Assert.Equal(["Deferred 0-12", "Deferred 18+", "Success 18+"], Told[1..]);
    }

    [Fact]
    public void WhoIsTooYoungCanCorrectHisAgeWhenTheTimeHasComeHoweverItWasSpent()
    {
        // The end is given in Unix seconds, here one hour from now.
        var end = new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds() + 3600;
        Dialogs.EnqueueHardAgeGateDialog("anna", end, result => Told.Add($"{result.ResultType} {result.IsExpired}"), true);
        Assert.Equal("hard_age_gate", Dialogs.Current!.TrackEventName);
        Host.Run(5);
        Assert.False(Sees("UPDATE AGE"));

        // The pause alone covers the 3600 seconds, so the dialog has to notice an end that passed
        // while the game was paused.
        Host.PauseFor(TimeSpan.FromHours(1));
        Host.RunFrames(3);
        Assert.Equal("age_gate_expired", Dialogs.Current!.TrackEventName);
        Tap("UPDATE AGE");
        // Expiry itself is reported as Deferred with IsExpired set. The tap that follows gives
        // Success without it.
        Assert.Equal(["Deferred True", "Success False"], Told[1..]);
    }

    /// <summary>
    /// The sheet is 560 high without optional entries, and each one adds 100: with both, 560 + 100
    /// + 100 = 760.
    /// </summary>
    [Theory]
    [InlineData(true, true, 760)]
    [InlineData(true, false, 660)]
    [InlineData(false, true, 660)]
    [InlineData(false, false, 560)]
    public void TheMenuHasWhatTheLawGivesThePlayer(bool hasConsent, bool hasSale, float height)
    {
        Open();
        Host.RunFrames(3);
        Assert.Equal((hasConsent, hasSale), (Sees("CHANGE CONSENT STATUS"), Sees("DO NOT SELL")));
        Assert.Equal(height, SceneObject.Find("sheet")!.Get<Rectangle>()!.Size.Y);

        Tap("DELETE MY DATA");
        Assert.Contains("Success DeletePersonalData", Told);
        Open();
        Host.RunFrames(3);
        Host.PressKeys(Key.Back);
        // The first opening ended with a choice, so only the second one may report a dismissal.
        Assert.Single(Told, "Dismissed None");

        void Open() => Dialogs.EnqueuePrivacySettingsDialog(
            hasConsent, hasSale, ConsentStatus.NoResponse, result => Told.Add($"{result.ResultType} {result.DialogRouteName}"), true);
    }

    /// <summary>
    /// "SUBMIT" needs an address whose domain has a dot. Blanks around it are removed, but a
    /// display name is refused. "ENTER CODE" goes on even with an invalid address, and then passes
    /// an empty one without showing an error.
    /// </summary>
    [Theory]
    [InlineData("anna@farm.com", "ENTER CODE", "EnterCode anna@farm.com")]
    [InlineData("anna@farm", "ENTER CODE", "EnterCode ")]
    [InlineData("anna.b-c@my.farm.uk", "SUBMIT", "SubmitEmail anna.b-c@my.farm.uk")]
    [InlineData("anna@farm", "SUBMIT", null)]
    [InlineData("anna+hens@farm.orchard", "SUBMIT", "SubmitEmail anna+hens@farm.orchard")]
    [InlineData(" anna@bücher.example ", "SUBMIT", "SubmitEmail anna@bücher.example")]
    [InlineData("Anna <anna@farm.com>", "SUBMIT", null)]
    [InlineData("", "SUBMIT", null)]
    public void OnlyAnAddressIsTakenForOne(string written, string button, string? told)
    {
        Dialogs.EnqueueShowPersonalDataDialog(false, result => Told.Add($"{result.State} {result.Email}"), null);
        Host.RunFrames(3);
        Host.Type(written);
        Tap(button);
        Assert.Equal(told == null, Sees("Please enter a valid e-mail"));
        // Told holds a second entry only if the dialog has reported something, so null stands for
        // no report.
        Assert.Equal(told, Told.Count > 1 ? Told[1] : null);

        // Any further typing removes the error, even if the address is still invalid.
        Host.Type("a");
        Assert.False(Sees("Please enter a valid e-mail"));
    }

    [Fact]
    public void TheCodeGoesOutWithTheAddressToWhichItWasSent()
    {
        Dialogs.EnqueueShowPersonalDataConfirmationDialog("anna@farm.example", false, result => Told.Add($"{result.State} {result.Email} {result.Code}"), null);
        // Without a code, the dialog shows the error and reports nothing, which is why the later
        // SubmitCode is still at index 1.
        Tap("SUBMIT");
        Assert.True(Sees("Please enter a valid code"));
        Host.Type(" 7 ");
        Tap("SUBMIT");
        Assert.Equal("SubmitCode anna@farm.example 7", Told[1]);
    }

    [Fact]
    public void TheCodeOutOfTheLetterIsNotCalledWrong()
    {
        PlatformServices.Mailbox = new Postman();
        // With showEmailError, the dialog opens with the error already visible, so the test can
        // see the code from the mailbox remove it.
        Dialogs.EnqueueShowPersonalDataConfirmationDialog("anna@farm.example", showEmailError: true, null, null);
        Host.Run(0.5);
        Assert.True(Sees("Please enter a valid code"));
        Host.Tap(SceneObject.Find("ui/mail")!);
        Host.RunFrames(2);
        Assert.True(Sees("4711"));
        Assert.False(Sees("Please enter a valid code"));
    }

    [Fact]
    public void AScreenOfTheConsentPlatformKeepsItsTurnUntilItCallsBack()
    {
        var platform = new Platform();
        Dialogs.EnqueueCMPDialog(platform, () => Told.Add("asked"));
        Dialogs.EnqueueCMPSettingsDialog(platform, () => Told.Add("set"), () => Told.Add("not shown"));
        // However long the first screen stays open, the settings screen must wait, so Shown is
        // still 1.
        Host.Run(1);
        Assert.Equal(1, platform.Shown);
        platform.Dismiss!();
        Host.RunFrames(2);
        Assert.Equal(2, platform.Shown);
        // A failure also ends the turn, but it runs the last callback, "not shown", instead of
        // "set".
        platform.Fail!();
        Host.RunFrames(2);
        Assert.Equal(["asked", "not shown"], Told.Where(static told => !told.StartsWith("opened", StringComparison.Ordinal)));
    }

    [Fact]
    public void ANoticeLeadsToWhatItIsAbout()
    {
        for (var i = 0; i < 2; i++)
        {
            Dialogs.EnqueuePolicyChangeDialog(
                new Notice(static key => key == PolicyChangeDialogLocalizationKeys.Subheader ? null : $"the {key}"),
                () => Told.Add("link"),
                () => Told.Add("open"),
                () => Told.Add("over"));
        }

        // The link also closes the first notice, which gives "open", "link", "over". The second
        // notice then opens, and Back closes it without following its link.
        Tap("the LinkText");
        Host.PressKeys(Key.Back);
        Host.RunFrames(2);
        Assert.Equal(["open", "link", "over", "open", "over"], Told.Where(static told => !told.StartsWith("opened", StringComparison.Ordinal)));
    }

    [Fact]
    public void TheKeyboardReachesLinksAndAnswersAndEscapeAcceptsNothing()
    {
        DialogLinkHandler.OnTOSLinkRequested += (_, link) => Told.Add(link.LinkId);
        DialogLinkHandler.OnPrivacyPolicyLinkRequested += (_, link) => Told.Add(link.LinkId);
        Dialogs.EnqueueTOSDialog(false, result => Told.Add($"terms {result.ResultType}"));
        Host.RunFrames(3);
        // Back neither accepts the terms nor closes them, even when pressed twice. Tab then
        // reaches the first link, the second link and the accept button in turn, and both Enter
        // and Space follow a link.
        Host.PressKeys(Key.Back, Key.Back, Key.Tab, Key.Enter, Key.Tab, Key.Space, Key.Tab);
        Assert.Equal(["tosLink", "privacyPolicyLink"], Told[1..]);
        Host.PressKeys(Key.Enter);
        Assert.Equal("terms Success", Told[^1]);
    }

    [Fact]
    public void AFingerThatWasDownBeforeAcceptsNothing()
    {
        Dialogs.EnqueueTOSDialog(false, null);
        Host.RunFrames(3);
        // The first dialog is opened only to learn where its accept button is. The finger goes
        // down there while no dialog is open, and is lifted when the second dialog has its button
        // in the same place.
        var accept = Seen().Last().Rectangle;
        var place = accept.ToScreen(accept.Area).Center;
        Dialogs.Dismiss();
        Host.RunFrames(3);

        Host.Press(place);
        Host.RunFrames();
        Dialogs.EnqueueTOSDialog(false, result => Told.Add($"terms {result.ResultType}"));
        Host.RunFrames(3);
        Host.Release(place);
        Host.RunFrames(3);
        Assert.DoesNotContain("terms Success", Told);
    }

    [Fact]
    public void ANewLanguageIsSpokenAtOnceAndNothingWrittenIsLost()
    {
        Dialogs.EnqueueShowPersonalDataDialog(false, null, null);
        Host.RunFrames(3);
        Host.Type("anna@");
        Phone.Speak(LocalizationNames.DE);
        Host.RunFrames(2);
        // The button has its German label, and the unfinished address is still in the field.
        Assert.True(Sees("Code eingeben") && Sees("anna@"));
    }

    [Fact]
    public void EachLinkReachesThoseWhoKnowIt()
    {
        EventHandler<DialogLinkInfo> listener = (_, link) => Told.Add(link.LinkId);
        DialogLinkHandler.OnLegalAdsLinkRequested += listener;
        DialogLinkHandler.OnQuenzaCustomerSupportLinkRequested += listener;
        DialogLinkHandler.OnAgeGateDeleteAccountRequested += listener;
        // The last two add nothing: "LegalAds" differs in case from the known link, and "tosLink"
        // has no listener here.
        Array.ForEach(
            ["legalAds", "quenzaCustomerSupport", "ageGateDeleteAccountLink", "LegalAds", "tosLink"],
            static link => DialogLinkHandler.ProcessLinkId(link, null));
        Assert.Equal(["legalAds", "quenzaCustomerSupport", "ageGateDeleteAccountLink"], Told);
    }

    private sealed class Postman : IMailbox
    {
        /// <summary>
        /// Delivers the code before Open returns, and needs a callback to deliver it to.
        /// </summary>
        public void Open(string? address = null, Action<string>? onCode = null) => onCode!("4711");
    }

    private sealed class Platform : ICMPScreens
    {
        /// <summary>
        /// The number of the screen shown last, not a count: 1 for consent, 2 for settings.
        /// </summary>
        public int Shown { get; private set; }

        public Action? Dismiss { get; private set; }

        public Action? Fail { get; private set; }

        public void ShowConsentDialog(Action? onDismiss, Action? onFailToShow) => (Shown, Dismiss, Fail) = (1, onDismiss, onFailToShow);

        public void ShowSettingsDialog(Action? onDismiss, Action? onFailToShow) => (Shown, Dismiss, Fail) = (2, onDismiss, onFailToShow);
    }
}
