/*
 * Plays the part of the player for one type of dialog at a time: it adds the dialog, then taps,
 * types or presses keys, and checks the result and the visible texts. Callbacks turn results into
 * short strings, which go to RecordedEvents or to a local list where analytics events would
 * disturb the comparison. Tap waits for the dialog by itself, whereas typing and keys usually need
 * a WaitForDialogs before them. Fakes for the mailbox and the consent screens let a test decide
 * when the outside world answers.
 */
using System.Numerics;
using Nexo;
using Outside;
using Outside.Mail;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Compliance.UI;
using Xunit;

namespace Framework.Tests.Compliance.UI;

/// <summary>Tests the behaviour of each type of dialog.</summary>
public sealed class DialogTypeTests : DialogTest
{
    [Fact]
    public void ChangedTermsAreAnnouncedInTheDialog()
    {
        Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: true, onResult: null);
        // The text is expected in English, the language with which the fake platform starts.
        Assert.True(IsTextVisible("We have updated our terms of service and our privacy policy. To play, please accept"));
    }

    /// <summary>In the first dialog, the player has to agree or decline. Later dialogs have a switch with the text "ON" or "OFF".</summary>
    [Theory]
    [InlineData(ConsentStatus.NoResponse, true, "Agree", ConsentStatus.Accept)]
    [InlineData(ConsentStatus.Accept, true, "Decline", ConsentStatus.Deny)]
    [InlineData(ConsentStatus.NoResponse, false, "Ok", ConsentStatus.NoResponse)]
    [InlineData(ConsentStatus.Accept, false, "ON,Ok", ConsentStatus.Deny)]
    [InlineData(ConsentStatus.Deny, false, "OFF,Ok", ConsentStatus.Accept)]
    [InlineData(ConsentStatus.Deny, false, "OFF,ON,Ok", ConsentStatus.Deny)]
    public void TheConsentDialogReturnsThePlayersChoice(
        ConsentStatus initialConsent, bool isFirstDialog, string tappedCaptions, ConsentStatus expectedConsent)
    {
        // The parameter allowDeny selects the form of the dialog: with it there are two buttons,
        // without it a switch and "Ok".
        Dialogs.EnqueueGDPRDialog(
            initialConsent, result => RecordedEvents.Add($"{result.ResultType} {result.Consent}"), allowDeny: isFirstDialog);
        // The captions are tapped from left to right, and each must be visible when its turn
        // comes. With "OFF,ON,Ok" and an initial Deny, the first tap turns the switch on, the
        // second turns it off again, and "Ok" returns Deny.
        Array.ForEach(tappedCaptions.Split(','), Tap);
        // The unchanged case matters too: "Ok" without a tap on the switch leaves NoResponse as it
        // is and does not turn it into a consent.
        Assert.Contains($"Success {expectedConsent}", RecordedEvents);
    }

    /// <summary>The dialog returns "Success" if the sale is allowed, and "Dismissed" if it is forbidden.</summary>
    [Theory]
    [InlineData(ConsentStatus.NoResponse, false, ResultType.Success)]
    [InlineData(ConsentStatus.NoResponse, true, ResultType.Dismissed)]
    [InlineData(ConsentStatus.Deny, false, ResultType.Dismissed)]
    [InlineData(ConsentStatus.Deny, true, ResultType.Success)]
    public void TheSwitchDecidesAboutTheSaleOfData(ConsentStatus initialConsent, bool isSwitchTapped, ResultType expectedResult)
    {
        // The switch forbids the sale, so it starts on for Deny and off for NoResponse. One tap
        // reverses the result: Deny gives Dismissed without a tap, and Success with one.
        Dialogs.EnqueueCCPAConsentDialog(initialConsent, result => RecordedEvents.Add($"{result.ResultType}"));
        if (isSwitchTapped)
        {
            Tap("Do not sell");
        }

        // Escape does not discard the choice here. It closes the dialog with the current state of
        // the switch.
        Host.PressKeys(Key.Escape);
        WaitForDialogs();
        Assert.Contains($"{expectedResult}", RecordedEvents);
    }

    [Fact]
    public void TheAgeIsFinalOnlyAfterContinue()
    {
        // Each new selection is reported as a deferred result while the dialog stays open. The
        // final result comes with the button.
        Dialogs.EnqueueAgeSelectionDialog(
            AgeRanges, result => RecordedEvents.Add($"{result.ResultType} {result.SelectedOption}"), priorityQueue: true);

        // The button does nothing before the player has selected an age.
        Tap("CONTINUE");

        // Tapping the same age again is not reported.
        Array.ForEach(["0-12", "0-12", "18+", "CONTINUE"], Tap);
        // The five taps give three events. The complete list is compared, so the first "CONTINUE"
        // and the second "0-12" are proved to report nothing.
        Assert.Equal(["Deferred 0-12", "Deferred 18+", "Success 18+"], EventsAfterOpening);
    }

    [Fact]
    public void TheAgeCanBeCorrectedAfterTheCooldown()
    {
        // The end of the cooldown is passed in whole Unix seconds and is one hour ahead of the
        // clock that the host controls.
        var cooldownEnd = new DateTimeOffset(Clock.UtcNow.AddHours(1)).ToUnixTimeSeconds();
        Dialogs.EnqueueHardAgeGateDialog(
            "anna", cooldownEnd, result => RecordedEvents.Add($"{result.ResultType}, expired: {result.IsExpired}"), priorityQueue: true);
        // The name of the tracked event depends on the state of the dialog, and changes once the
        // cooldown is over.
        Assert.Equal("hard_age_gate", Dialogs.Current!.TrackEventName);
        Host.Run(5);
        Assert.False(IsTextVisible("UPDATE AGE"));

        // Together with the five seconds before it, the pause takes the clock past the end of the
        // cooldown. The dialog must notice this although it was not running in between.
        Host.PauseFor(TimeSpan.FromHours(1));
        WaitForDialogs();
        Assert.Equal("age_gate_expired", Dialogs.Current!.TrackEventName);
        // The button exists only after the cooldown. Tapping it gives the final result, whose
        // IsExpired is false, unlike that of the deferred one.
        Tap("UPDATE AGE");

        // The dialog stays open at the end of the cooldown, so it reports a deferred result first.
        Assert.Equal(["Deferred, expired: True", "Success, expired: False"], EventsAfterOpening);
    }

    /// <summary>The dialog becomes lower if it has fewer options.</summary>
    [Theory]
    [InlineData(true, true, 760)]
    [InlineData(true, false, 660)]
    [InlineData(false, true, 660)]
    [InlineData(false, false, 560)]
    public void TheSettingsShowTheOptionsRequiredByLaw(bool hasConsentOption, bool hasSaleOption, float expectedHeight)
    {
        OpenPrivacySettings(hasConsentOption, hasSaleOption);
        Assert.Equal(hasConsentOption, IsTextVisible("CHANGE CONSENT STATUS"));
        Assert.Equal(hasSaleOption, IsTextVisible("DO NOT SELL"));
        // Each option adds 100 to a basic height of 560, so two options give 760.
        Assert.Equal(expectedHeight, SceneObject.Find("sheet")!.Get<UiTransform>()!.Size.Y);
    }

    [Fact]
    public void TheSettingsReturnTheSelectedOption()
    {
        OpenPrivacySettings();
        Tap("DELETE MY DATA");
        Assert.Contains("Success DeletePersonalData", RecordedEvents);

        // The first dialog has closed with its result, so this one opens at once and does not wait
        // in the queue.
        OpenPrivacySettings();
        Host.PressKeys(Key.Escape);
        // Leaving with Escape selects no entry, so the route is None. Exactly one such event may
        // exist, which shows that the first dialog was not reported as dismissed as well.
        Assert.Single(RecordedEvents, "Dismissed None");
    }

    /// <summary>The settings open again when the player returns from one of their entries, such as the page with the terms.</summary>
    [Fact]
    public void TheKeyboardFocusReturnsToTheOpenedEntryOfTheSettings()
    {
        OpenPrivacySettings(hasConsentOption: false, hasSaleOption: false);
        // The optional entries are hidden, so two tab keys reach the entry whose route is
        // PrivacySettings, and Enter opens it.
        Host.PressKeys(Key.Tab, Key.Tab, Key.Enter);
        WaitForDialogs();
        Assert.Contains("Success PrivacySettings", RecordedEvents);

        OpenPrivacySettings(hasConsentOption: false, hasSaleOption: false);
        // No key has been pressed since the dialog opened, so the focus was set by the dialog
        // itself. If nothing has the focus, the name is null and the comparison fails.
        Assert.Equal("PrivacySettings_PrivacySettings", (Focus.Owner as Component)?.Object.Name);

        // Settings that the player has closed open without a focused entry.
        Host.PressKeys(Key.Escape);
        // Closing with Escape must also forget the remembered entry, or the next dialog would
        // focus it again.
        WaitForDialogs();
        OpenPrivacySettings(hasConsentOption: false, hasSaleOption: false);
        Assert.Null(Focus.Owner);
    }

    /// <summary>
    /// The expected result is null if the dialog shows an error instead. Players who already have a code can continue without an address.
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
    public void OnlyValidEmailAddressesAreAccepted(string input, string button, string? expectedResult)
    {
        // A separate list keeps analytics events out, so that the results can be compared as a
        // whole.
        var results = new List<string>();
        Dialogs.EnqueueShowPersonalDataDialog(
            showEmailError: false, result => results.Add($"{result.State} {result.Email}"), onDismiss: null);
        // The text field must exist before the host types into it.
        WaitForDialogs();
        Host.Type(input);
        Tap(button);
        // Null stands for an empty list: the dialog has reported nothing and stays open. An
        // invalid address with "ENTER CODE" is dropped and not refused, which is why "EnterCode "
        // ends with a space and no address.
        Assert.Equal(expectedResult == null ? [] : [expectedResult], results);
        // The same expectation decides about the message, so an error and a result exclude each
        // other.
        Assert.Equal(expectedResult == null, IsTextVisible("Please enter a valid e-mail"));

        // The error disappears when the player continues to type.
        Host.Type("a");
        // In the cases with a result, the dialog has already closed and the message was not shown
        // before either. The check matters for the refused addresses.
        Assert.False(IsTextVisible("Please enter a valid e-mail"));
    }

    [Fact]
    public void TheCodeIsSubmittedWithItsEmailAddress()
    {
        Dialogs.EnqueueShowPersonalDataConfirmationDialog(
            "anna@farm.example",
            showEmailError: false,
            result => RecordedEvents.Add($"{result.State} {result.Email} {result.Code}"),
            onDismiss: null);
        // Nothing has been typed yet, so the first attempt must show the error and report no
        // result.
        Tap("SUBMIT");
        Assert.True(IsTextVisible("Please enter a valid code"));

        // The spaces around the code are removed.
        Host.Type(" 7 ");
        Tap("SUBMIT");
        // The first event after the opening is already the valid code, which proves that the empty
        // attempt was not reported. The address is the one passed to the dialog.
        Assert.Equal("SubmitCode anna@farm.example 7", EventsAfterOpening[0]);
    }

    [Fact]
    public void ACodeFromTheEmailClearsTheErrorAndIsSubmittedWithEnter()
    {
        // The fake answers with its code as soon as it is opened, so no mail has to arrive.
        PlatformServices.Mailbox = new FakeMailbox();
        Dialogs.EnqueueShowPersonalDataConfirmationDialog(
            "anna@farm.example", showEmailError: true, result => RecordedEvents.Add($"{result.State} {result.Code}"), onDismiss: null);
        // Host.Tap does not wait, unlike the Tap helper, so the time for opening has to pass here.
        Host.Run(DialogAnimationSeconds);
        Assert.True(IsTextVisible("Please enter a valid code"));
        // The button is found by the name of its scene object, because Tap can find only captions.
        Host.Tap(SceneObject.Find("ui/mail")!);
        WaitForDialogs();
        Assert.True(IsTextVisible(FakeMailbox.Code));
        Assert.False(IsTextVisible("Please enter a valid code"));

        // The code has been filled in without typing, and Enter must submit it without a tap on
        // the button.
        Host.PressKeys(Key.Enter);
        Assert.Equal($"SubmitCode {FakeMailbox.Code}", EventsAfterOpening[0]);
    }

    [Fact]
    public void TheNextConsentScreenOpensAfterTheCallbackOfTheFirst()
    {
        var consentScreens = new FakeConsentScreens();
        var callbacks = new List<string>();
        // Both screens are added together. The second must not be requested until the first has
        // reported its end.
        Dialogs.EnqueueCMPDialog(consentScreens, () => callbacks.Add("consent dismissed"));
        Dialogs.EnqueueCMPSettingsDialog(
            consentScreens, () => callbacks.Add("settings dismissed"), () => callbacks.Add("settings failed"));
        Host.Run(1);
        Assert.Equal("consent", consentScreens.VisibleScreen);
        // The test takes the role of the player and ends the screen through the callback that the
        // dialog handed to the fake.
        consentScreens.Dismiss!();
        WaitForDialogs();
        Assert.Equal("settings", consentScreens.VisibleScreen);
        // The failure must call just the failure callback. The list below would show an additional
        // "settings dismissed".
        consentScreens.Fail!();
        WaitForDialogs();
        Assert.Equal(["consent dismissed", "settings failed"], callbacks);
    }

    [Fact]
    public void TheLinkOfANoticeIsReported()
    {
        var callbacks = new List<string>();

        // Each text is named after its key. The notice has no subheader.
        var notice = new TestNotice(static key => key == PolicyChangeDialogLocalizationKeys.Subheader ? null : $"the {key}");
        // The second notice waits in the queue, so its "opened" must come after the "closed" of
        // the first.
        EnqueueNotice();
        EnqueueNotice();

        // The first notice closes when its link is tapped.
        Tap("the LinkText");
        // Tap has already let the first notice close and the second open, so Escape reaches the
        // second one. It closes without "link tapped".
        Host.PressKeys(Key.Escape);
        WaitForDialogs();
        Assert.Equal(["opened", "link tapped", "closed", "opened", "closed"], callbacks);

        void EnqueueNotice() => Dialogs.EnqueuePolicyChangeDialog(
            notice, () => callbacks.Add("link tapped"), () => callbacks.Add("opened"), () => callbacks.Add("closed"));
    }

    [Fact]
    public void DialogsCanBeUsedByKeyboardAndEscapeAcceptsNothing()
    {
        // Both links write their ID to the list of events, so their order can be compared with the
        // result of the dialog.
        DialogLinkHandler.OnTOSLinkRequested += (_, link) => RecordedEvents.Add(link.LinkId);
        DialogLinkHandler.OnPrivacyPolicyLinkRequested += (_, link) => RecordedEvents.Add(link.LinkId);
        Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: false, result => RecordedEvents.Add($"terms {result.ResultType}"));
        WaitForDialogs();

        // Each tab key selects the next element: the two links and the button.
        Host.PressKeys(Key.Escape, Key.Escape, Key.Tab, Key.Enter, Key.Tab, Key.Space, Key.Tab);
        // The two escape keys leave no trace. The first tab and Enter open the terms, the second
        // tab and the space key open the privacy policy, and the third tab moves to the button
        // without activating it.
        Assert.Equal(["tosLink", "privacyPolicyLink"], EventsAfterOpening);
        Host.PressKeys(Key.Enter);
        Assert.Equal("terms Success", RecordedEvents[^1]);
    }

    /// <summary>The player releases their finger where the new dialog has its button.</summary>
    [Fact]
    public void ATouchThatStartedBeforeTheDialogOpenedAcceptsNothing()
    {
        // The position is measured in advance with the same dialog, because the press has to
        // happen while no dialog is open.
        var buttonPosition = FindAcceptButton();
        Host.Press(buttonPosition);
        // The press must be processed before the dialog is added. Otherwise press and release
        // would both fall on the new button and count as a tap.
        Host.RunFrames();
        Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: false, result => RecordedEvents.Add($"terms {result.ResultType}"));
        WaitForDialogs();
        Host.Release(buttonPosition);
        WaitForDialogs();
        Assert.DoesNotContain("terms Success", RecordedEvents);

        Vector2 FindAcceptButton()
        {
            // This dialog has no result callback, so measuring it cannot add the event that the
            // test looks for.
            Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: false, onResult: null);
            WaitForDialogs();

            // The last text of the dialog is the caption of its button.
            var caption = GetVisibleLabels().Last().UiTransform;
            var position = caption.ToScreen(caption.Area).Center;
            // The dialog must have closed before the position is returned, or the press would hit
            // it.
            Dialogs.Dismiss();
            WaitForDialogs();
            return position;
        }
    }

    [Fact]
    public void ChangingTheLanguageKeepsEnteredText()
    {
        Dialogs.EnqueueShowPersonalDataDialog(showEmailError: false, onResult: null, onDismiss: null);
        WaitForDialogs();
        // An unfinished address is enough, as it is neither submitted nor checked here.
        Host.Type("anna@");
        Platform.SetLanguage(LocalizationNames.DE);
        WaitForDialogs();
        // The German caption proves that the open dialog has been translated. Without this check,
        // the test would also pass if the change of language were ignored.
        Assert.True(IsTextVisible("Code eingeben"));
        Assert.True(IsTextVisible("anna@"));
    }

    /// <summary>Unknown links and links without a listener are ignored.</summary>
    [Fact]
    public void LinksReachOnlyTheirOwnListeners()
    {
        // One listener serves three events, because the ID in the link already tells which of them
        // was raised.
        EventHandler<DialogLinkInfo> listener = (_, link) => RecordedEvents.Add(link.LinkId);
        DialogLinkHandler.OnLegalAdsLinkRequested += listener;
        DialogLinkHandler.OnQuenzaCustomerSupportLinkRequested += listener;
        DialogLinkHandler.OnAgeGateDeleteAccountRequested += listener;

        // "LegalAds" is unknown, because the IDs are case-sensitive. The last link has no listener.
        string[] openedLinks = ["legalAds", "quenzaCustomerSupport", "ageGateDeleteAccountLink", "LegalAds", "tosLink"];
        foreach (var linkId in openedLinks)
        {
            DialogLinkHandler.ProcessLinkId(linkId, sender: null);
        }

        // No dialog has been opened, so the list holds nothing but links. It must contain the
        // first three IDs, once each and in order.
        Assert.Equal(["legalAds", "quenzaCustomerSupport", "ageGateDeleteAccountLink"], RecordedEvents);
    }

    /// <summary>
    /// By default both optional entries are shown. The result is recorded as its type and route,
    /// such as "Success DeletePersonalData", and the method returns when the dialog is ready for
    /// keys.
    /// </summary>
    private void OpenPrivacySettings(bool hasConsentOption = true, bool hasSaleOption = true)
    {
        Dialogs.EnqueuePrivacySettingsDialog(
            hasConsentOption,
            hasSaleOption,
            ConsentStatus.NoResponse,
            result => RecordedEvents.Add($"{result.ResultType} {result.DialogRouteName}"),
            priorityQueue: true);
        WaitForDialogs();
    }

    /// <summary>
    /// Delivers the code during the call to Open, and ignores the address. A callback is required,
    /// because it is invoked without a check.
    /// </summary>
    private sealed class FakeMailbox : IMailbox
    {
        public const string Code = "4711";

        public void Open(string? address = null, Action<string>? onCode = null) => onCode!(Code);
    }

    /// <summary>
    /// Shows nothing, but stores the callbacks so that a test can end a screen when it wants to.
    /// VisibleScreen keeps its value after a callback has run, until another screen is requested.
    /// </summary>
    private sealed class FakeConsentScreens : ICMPScreens
    {
        /// <summary>The visible screen ("consent" or "settings"), or null.</summary>
        public string? VisibleScreen { get; private set; }

        public Action? Dismiss { get; private set; }

        public Action? Fail { get; private set; }

        public void ShowConsentDialog(Action? onDismiss, Action? onFailToShow)
        {
            VisibleScreen = "consent";
            // The callbacks belong to the latest screen. The next request replaces them, so a test
            // must use them before that.
            Dismiss = onDismiss;
            Fail = onFailToShow;
        }

        public void ShowSettingsDialog(Action? onDismiss, Action? onFailToShow)
        {
            VisibleScreen = "settings";
            Dismiss = onDismiss;
            Fail = onFailToShow;
        }
    }
}
