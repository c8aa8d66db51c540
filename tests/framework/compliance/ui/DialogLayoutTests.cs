using Nexo;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Compliance.UI;
using Xunit;

namespace Framework.Tests.Compliance.UI;

public sealed class DialogLayoutTests : DialogTest
{
    [Theory]
    [InlineData(1080, 1920)]
    [InlineData(1280, 720)]
    [InlineData(800, 600)]
    public void EveryDialogFitsTheWindowInEveryLanguage(int width, int height)
    {
        Drawing.SetWindow(width, height);
        foreach (var language in Texts.GetAllLocalizations())
        {
            Platform.SetLanguage(language);
            foreach (var openDialog in AllDialogs)
            {
                openDialog();
                Host.RunFrames(6);
                var sheet = SceneObject.Find("Compliance")!.GetAllInChildren<Rectangle>().First(static part => part.Object.Name == "sheet");
                var sheetArea = sheet.ToScreen(sheet.Area);
                var window = sheet.Canvas!.Rectangle.ToScreen(sheet.Canvas.Rectangle.Area);
                var fitsWidth = sheetArea.X >= window.X && sheetArea.Right <= window.Right;
                var fitsHeight = sheetArea.Y >= window.Y && sheetArea.Top <= window.Top;
                Assert.True(fitsWidth && fitsHeight, $"{RecordedEvents[^1]} in {language} lies at {sheetArea} in a window of {window}.");
                Dialogs.Dismiss();
                Host.RunFrames(3);
            }
        }
    }

    [Fact]
    public void EveryTextIsReadableInAWideWindow()
    {
        Drawing.SetWindow(1280, 800);
        foreach (var language in Texts.GetAllLocalizations())
        {
            Platform.SetLanguage(language);
            foreach (var openDialog in AllDialogs)
            {
                openDialog();
                Host.RunFrames(6);
                var unreadableLabels = GetVisibleLabels().Where(static label => !IsReadable(label));
                Assert.Empty(unreadableLabels.Select(label => $"{RecordedEvents[^1]} in {language}: {label.Text}"));
                Dialogs.Dismiss();
                Host.RunFrames(3);
            }
        }
    }

    /// <summary>Some texts are visible only in a wide window, and must return when the window is wide again.</summary>
    [Fact]
    public void ADialogKeepsItsTextsAfterTheWindowWasNarrow()
    {
        foreach (var openDialog in AllDialogs)
        {
            Drawing.SetWindow(1280, 800);
            openDialog();
            Host.RunFrames(6);
            var before = GetVisibleLabels().Select(static text => text.Text).ToArray();
            Drawing.SetWindow(540, 960);
            Host.RunFrames(2);
            Drawing.SetWindow(1280, 800);
            Host.RunFrames(2);
            Assert.Equal(before, GetVisibleLabels().Select(static text => text.Text));
            Dialogs.Dismiss();
            Host.RunFrames(3);
        }
    }

    [Fact]
    public void ADialogBesideTheGameBlocksKeysAndTouches()
    {
        var keys = new List<Key>();
        HostInput.KeyPressed += keys.Add;
        Drawing.SetWindow(1280, 800);
        Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: false, onResult: null);
        Host.Run(1);
        var sheet = SceneObject.Find("sheet")!.Get<Rectangle>()!;
        Assert.True(sheet.ToScreen(sheet.Area).X > Screen.Width / 2);

        Host.PressKeys(Key.Escape);
        Assert.Empty(keys);

        // The positions are to the left of the game, in the game and to the right of the game.
        foreach (var x in new[] { -900, Screen.Width / 2, Screen.Width + 900 })
        {
            var topmostHit = EventSystem.RaycastAll(new(x, 900))[0];
            Assert.Equal("Compliance", topmostHit.Rectangle.Canvas!.Object.Name);
        }
    }

    /// <summary>Returns whether the text fits into its area with letters of at least 12 pixels, even if its font had to shrink.</summary>
    private static bool IsReadable(Label text)
    {
        // In this window, 29 canvas units are about 12 pixels.
        const float MinimumFontSize = 29;

        var rectangle = text.Rectangle;
        var availableSize = rectangle.Size;
        if (text.FitsArea)
        {
            text.FitsArea = false;
            text.FontSize = text.MinFontSize;
            rectangle.FitsWidth = !text.Wraps;
            rectangle.FitsHeight = true;
        }

        return text.FontSize >= MinimumFontSize && rectangle.Size.X <= availableSize.X + 1 && rectangle.Size.Y <= availableSize.Y + 1;
    }

    private Action[] AllDialogs =>
    [
        () => Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: true, onResult: null),
        () => Dialogs.EnqueueVPPADialog(null),
        () => Dialogs.EnqueueGDPRDialog(ConsentStatus.NoResponse, onResult: null, allowDeny: true),
        () => Dialogs.EnqueueGDPRDialog(ConsentStatus.Accept, onResult: null, allowDeny: false),
        () => Dialogs.EnqueueCCPAConsentDialog(ConsentStatus.Deny, onResult: null),
        () => Dialogs.EnqueueAgeSelectionDialog(AgeRanges, onResult: null, priorityQueue: false),
        () => Dialogs.EnqueueHardAgeGateDialog("anna", cooldownWillExpireAt: null, onResult: null, priorityQueue: false),
        () => Dialogs.EnqueuePrivacySettingsDialog(true, true, ConsentStatus.NoResponse, onResult: null, priorityQueue: false),
        OpenDialogWithLongEmailAddress,
        () => Dialogs.EnqueueShowPersonalDataConfirmationDialog("", showEmailError: true, onResult: null, onDismiss: null),
        () => Dialogs.EnqueueShowPersonalDataSuccessDialog(null),
        () => Dialogs.EnqueueDeletePersonalDataDialog(null, null),
        () => Dialogs.EnqueueDeletePersonalDataConfirmationDialog(onResult: null, onDismiss: null),
        () => Dialogs.Enqueue<SunsetDialog, Result>(new SunsetDialogOptions(
            key => key == SunsetDialogLocalizationKeys.Body ? Texts.GetDefault(LocalizationKeys.Sunset_Phase1_Body, null, "30.06.2027") : $"{key}")),
    ];

    private void OpenDialogWithLongEmailAddress()
    {
        Dialogs.EnqueueShowPersonalDataDialog(showEmailError: false, onResult: null, onDismiss: null);
        Host.RunFrames(3);
        Host.Type("a.very.long.name.of.a.farmer@a.very.long.farm.example");
    }
}
