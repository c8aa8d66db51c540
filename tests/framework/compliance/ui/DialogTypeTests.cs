using Nexo;
using Outside;
using Outside.Mail;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Compliance.UI;
using Xunit;

namespace Framework.Tests.Compliance.UI;

public sealed class DialogTypeTests : DialogTest
{
    [Fact]
    public void ChangedTermsAreAnnouncedInTheDialog()
    {
        Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: true, onResult: null);
        Assert.True(IsTextVisible("We have updated our terms of service and our privacy policy. To play, please accept"));
    }

    [Theory]
    [InlineData(ConsentStatus.NoResponse, true, "Agree", ConsentStatus.Accept)]
    [InlineData(ConsentStatus.Accept, true, "Decline", ConsentStatus.Deny)]
    [InlineData(ConsentStatus.NoResponse, false, "Ok", ConsentStatus.NoResponse)]
    [InlineData(ConsentStatus.Accept, false, "ON,Ok", ConsentStatus.Deny)]
    [InlineData(ConsentStatus.Deny, false, "OFF,Ok", ConsentStatus.Accept)]
    [InlineData(ConsentStatus.Deny, false, "OFF,ON,Ok", ConsentStatus.Deny)]
    public void TheConsentDialogReturnsThePlayersChoice(ConsentStatus before, bool isFirst, string taps, ConsentStatus after)
    {
        Dialogs.EnqueueGDPRDialog(before, result => RecordedEvents.Add($"{result.ResultType} {result.Consent}"), isFirst);
        Array.ForEach(taps.Split(','), Tap);
        Assert.Contains($"Success {after}", RecordedEvents);
    }

    [Theory]
    [InlineData(ConsentStatus.NoResponse, false, ResultType.Success)]
    [InlineData(ConsentStatus.NoResponse, true, ResultType.Dismissed)]
    [InlineData(ConsentStatus.Deny, false, ResultType.Dismissed)]
    [InlineData(ConsentStatus.Deny, true, ResultType.Success)]
    public void TheSwitchDecidesAboutTheSaleOfData(ConsentStatus before, bool isMoved, ResultType after)
    {
        Dialogs.EnqueueCCPAConsentDialog(before, result => RecordedEvents.Add($"{result.ResultType}"));
        if (isMoved)
        {
            Tap("Do not sell");
        }

        Host.PressKeys(Key.Escape);
        Host.RunFrames(2);
        Assert.Contains($"{after}", RecordedEvents);
    }

    [Fact]
    public void TheAgeIsFinalOnlyAfterContinue()
    {
        Dialogs.EnqueueAgeSelectionDialog(AgeRanges, result => RecordedEvents.Add($"{result.ResultType} {result.SelectedOption}"), true);
        Tap("CONTINUE");
        Array.ForEach(["0-12", "0-12", "18+", "CONTINUE"], Tap);
        Assert.Equal(["Deferred 0-12", "Deferred 18+", "Success 18+"], RecordedEvents[1..]);
    }

    [Fact]
    public void TheAgeCanBeCorrectedAfterTheWaitingTime()
    {
        var end = new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds() + 3600;
        Dialogs.EnqueueHardAgeGateDialog("anna", end, result => RecordedEvents.Add($"{result.ResultType} {result.IsExpired}"), true);
        Assert.Equal("hard_age_gate", Dialogs.Current!.TrackEventName);
        Host.Run(5);
        Assert.False(IsTextVisible("UPDATE AGE"));

        Host.PauseFor(TimeSpan.FromHours(1));
        Host.RunFrames(3);
        Assert.Equal("age_gate_expired", Dialogs.Current!.TrackEventName);
        Tap("UPDATE AGE");
        Assert.Equal(["Deferred True", "Success False"], RecordedEvents[1..]);
    }

    [Theory]
    [InlineData(true, true, 760)]
    [InlineData(true, false, 660)]
    [InlineData(false, true, 660)]
    [InlineData(false, false, 560)]
    public void TheMenuShowsTheOptionsRequiredByLaw(bool hasConsent, bool hasSale, float height)
    {
        OpenMenu();
        Host.RunFrames(3);
        Assert.Equal(hasConsent, IsTextVisible("CHANGE CONSENT STATUS"));
        Assert.Equal(hasSale, IsTextVisible("DO NOT SELL"));
        Assert.Equal(height, SceneObject.Find("sheet")!.Get<Rectangle>()!.Size.Y);

        Tap("DELETE MY DATA");
        Assert.Contains("Success DeletePersonalData", RecordedEvents);
        OpenMenu();
        Host.RunFrames(3);
        Host.PressKeys(Key.Escape);
        Assert.Single(RecordedEvents, "Dismissed None");

        void OpenMenu() => Dialogs.EnqueuePrivacySettingsDialog(
            hasConsent, hasSale, ConsentStatus.NoResponse, result => RecordedEvents.Add($"{result.ResultType} {result.DialogRouteName}"), true);
    }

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
        Dialogs.EnqueueShowPersonalDataDialog(false, result => RecordedEvents.Add($"{result.State} {result.Email}"), onDismiss: null);
        Host.RunFrames(3);
        Host.Type(input);
        Tap(button);
        Assert.Equal(expectedResult == null, IsTextVisible("Please enter a valid e-mail"));
        Assert.Equal(expectedResult, RecordedEvents.Count > 1 ? RecordedEvents[1] : null);

        Host.Type("a");
        Assert.False(IsTextVisible("Please enter a valid e-mail"));
    }

    [Fact]
    public void TheCodeIsSubmittedWithItsEmailAddress()
    {
        Dialogs.EnqueueShowPersonalDataConfirmationDialog(
            "anna@farm.example", false, result => RecordedEvents.Add($"{result.State} {result.Email} {result.Code}"), onDismiss: null);
        Tap("SUBMIT");
        Assert.True(IsTextVisible("Please enter a valid code"));
        Host.Type(" 7 ");
        Tap("SUBMIT");
        Assert.Equal("SubmitCode anna@farm.example 7", RecordedEvents[1]);
    }

    [Fact]
    public void ACodeFromTheEmailClearsTheError()
    {
        PlatformServices.Mailbox = new FakeMailbox();
        Dialogs.EnqueueShowPersonalDataConfirmationDialog("anna@farm.example", showEmailError: true, onResult: null, onDismiss: null);
        Host.Run(0.5);
        Assert.True(IsTextVisible("Please enter a valid code"));
        Host.Tap(SceneObject.Find("ui/mail")!);
        Host.RunFrames(2);
        Assert.True(IsTextVisible("4711"));
        Assert.False(IsTextVisible("Please enter a valid code"));
    }

    [Fact]
    public void AConsentScreenStaysOpenUntilItsCallback()
    {
        var platform = new FakeConsentScreens();
        Dialogs.EnqueueCMPDialog(platform, () => RecordedEvents.Add("consent dismissed"));
        Dialogs.EnqueueCMPSettingsDialog(
            platform, () => RecordedEvents.Add("settings dismissed"), () => RecordedEvents.Add("settings failed"));
        Host.Run(1);
        Assert.Equal(1, platform.ShownScreen);
        platform.Dismiss!();
        Host.RunFrames(2);
        Assert.Equal(2, platform.ShownScreen);
        platform.Fail!();
        Host.RunFrames(2);
        Assert.Equal(
            ["consent dismissed", "settings failed"],
            RecordedEvents.Where(static text => !text.StartsWith("opened", StringComparison.Ordinal)));
    }

    [Fact]
    public void TheLinkOfANoticeIsReported()
    {
        for (var i = 0; i < 2; i++)
        {
            Dialogs.EnqueuePolicyChangeDialog(
                new TestNotice(static key => key == PolicyChangeDialogLocalizationKeys.Subheader ? null : $"the {key}"),
                () => RecordedEvents.Add("link"),
                () => RecordedEvents.Add("open"),
                () => RecordedEvents.Add("over"));
        }

        Tap("the LinkText");
        Host.PressKeys(Key.Escape);
        Host.RunFrames(2);
        Assert.Equal(
            ["open", "link", "over", "open", "over"],
            RecordedEvents.Where(static text => !text.StartsWith("opened", StringComparison.Ordinal)));
    }

    [Fact]
    public void DialogsCanBeUsedByKeyboardAndEscapeAcceptsNothing()
    {
        DialogLinkHandler.OnTOSLinkRequested += (_, link) => RecordedEvents.Add(link.LinkId);
        DialogLinkHandler.OnPrivacyPolicyLinkRequested += (_, link) => RecordedEvents.Add(link.LinkId);
        Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: false, result => RecordedEvents.Add($"terms {result.ResultType}"));
        Host.RunFrames(3);
        Host.PressKeys(Key.Escape, Key.Escape, Key.Tab, Key.Enter, Key.Tab, Key.Space, Key.Tab);
        Assert.Equal(["tosLink", "privacyPolicyLink"], RecordedEvents[1..]);
        Host.PressKeys(Key.Enter);
        Assert.Equal("terms Success", RecordedEvents[^1]);
    }

    [Fact]
    public void ATouchThatStartedEarlierAcceptsNothing()
    {
        Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: false, onResult: null);
        Host.RunFrames(3);
        var accept = GetVisibleLabels().Last().Rectangle;
        var position = accept.ToScreen(accept.Area).Center;
        Dialogs.Dismiss();
        Host.RunFrames(3);

        Host.Press(position);
        Host.RunFrames();
        Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: false, result => RecordedEvents.Add($"terms {result.ResultType}"));
        Host.RunFrames(3);
        Host.Release(position);
        Host.RunFrames(3);
        Assert.DoesNotContain("terms Success", RecordedEvents);
    }

    [Fact]
    public void ChangingTheLanguageKeepsEnteredText()
    {
        Dialogs.EnqueueShowPersonalDataDialog(showEmailError: false, onResult: null, onDismiss: null);
        Host.RunFrames(3);
        Host.Type("anna@");
        Platform.SetLanguage(LocalizationNames.DE);
        Host.RunFrames(2);
        Assert.True(IsTextVisible("Code eingeben") && IsTextVisible("anna@"));
    }

    [Fact]
    public void LinksReachOnlyTheirOwnListeners()
    {
        EventHandler<DialogLinkInfo> listener = (_, link) => RecordedEvents.Add(link.LinkId);
        DialogLinkHandler.OnLegalAdsLinkRequested += listener;
        DialogLinkHandler.OnQuenzaCustomerSupportLinkRequested += listener;
        DialogLinkHandler.OnAgeGateDeleteAccountRequested += listener;
        Array.ForEach(
            ["legalAds", "quenzaCustomerSupport", "ageGateDeleteAccountLink", "LegalAds", "tosLink"],
            static link => DialogLinkHandler.ProcessLinkId(link, sender: null));
        Assert.Equal(["legalAds", "quenzaCustomerSupport", "ageGateDeleteAccountLink"], RecordedEvents);
    }

    private sealed class FakeMailbox : IMailbox
    {
        public void Open(string? address = null, Action<string>? onCode = null) => onCode!("4711");
    }

    private sealed class FakeConsentScreens : ICMPScreens
    {
        public int ShownScreen { get; private set; }

        public Action? Dismiss { get; private set; }

        public Action? Fail { get; private set; }

        public void ShowConsentDialog(Action? onDismiss, Action? onFailToShow)
        {
            ShownScreen = 1;
            Dismiss = onDismiss;
            Fail = onFailToShow;
        }

        public void ShowSettingsDialog(Action? onDismiss, Action? onFailToShow)
        {
            ShownScreen = 2;
            Dismiss = onDismiss;
            Fail = onFailToShow;
        }
    }
}
