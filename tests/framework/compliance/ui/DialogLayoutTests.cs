/*
 * Checks the geometry of dialogs while they are open in a simulated window.
 * CheckEveryDialogInEveryLanguage sets a language and hands over to CheckEveryDialog, which opens
 * the entries of AllDialogs in turn, runs the given check and dismisses the dialog. A check
 * receives no dialog, so it reads the scene and takes the dialog's name for its message from the
 * newest entry of RecordedEvents. The window size must be set before the loop starts.
 */
using Nexo;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Compliance.UI;
using Xunit;

namespace Framework.Tests.Compliance.UI;

/// <summary>Tests the position and the text size of all dialogs.</summary>
public sealed class DialogLayoutTests : DialogTest
{
    [Theory]
    [InlineData(1080, 1920)]
    [InlineData(1280, 720)]
    [InlineData(800, 600)]
    public void EveryDialogFitsTheWindowInEveryLanguage(int width, int height)
    {
        Rendering.SetWindow(width, height);
        CheckEveryDialogInEveryLanguage(language =>
        {
            var dialogs = SceneObject.Find("Compliance")!;
            var sheet = dialogs.GetAllInChildren<UiTransform>().First(static transform => transform.Object.Name == "sheet");
            // Both rectangles are converted to screen coordinates, because the sheet and the
            // canvas each have their own local area. Touching an edge still counts as fitting.
            var sheetArea = sheet.ToScreen(sheet.Area);
            var window = sheet.Canvas!.UiTransform.ToScreen(sheet.Canvas.UiTransform.Area);
            var fitsWidth = sheetArea.X >= window.X && sheetArea.Right <= window.Right;
            var fitsHeight = sheetArea.Y >= window.Y && sheetArea.Top <= window.Top;
            Assert.True(fitsWidth && fitsHeight, $"{RecordedEvents[^1]} in {language} lies at {sheetArea} in a window of {window}.");
        });
    }

    [Fact]
    public void EveryTextIsReadableInAWideWindow()
    {
        Rendering.SetWindow(1280, 800);
        CheckEveryDialogInEveryLanguage(language =>
        {
            // This query is lazy and IsReadable changes the labels it measures. It must run once
            // per dialog: in a second pass, a shrunk label would be compared with its own new size
            // and would seem to fit.
            var unreadableLabels = GetVisibleLabels().Where(static label => !IsReadable(label));
            Assert.Empty(unreadableLabels.Select(label => $"{RecordedEvents[^1]} in {language}: {label.Text}"));
        });
    }

    /// <summary>Some texts are visible only in a wide window, and must return when the window is wide again.</summary>
    [Fact]
    public void ADialogKeepsItsTextsAfterTheWindowWasNarrow()
    {
        Rendering.SetWindow(1280, 800);
        CheckEveryDialog(() =>
        {
            // The array keeps a copy of the texts. A lazy query would be evaluated after the
            // window has changed twice, and would compare the final texts with themselves.
            var textsBefore = GetVisibleLabels().Select(static label => label.Text).ToArray();
            Rendering.SetWindow(540, 960);
            // Without these frames, the window would be wide again before the dialog could react
            // to the narrow size.
            WaitForDialogs();
            Rendering.SetWindow(1280, 800);
            WaitForDialogs();
            Assert.Equal(textsBefore, GetVisibleLabels().Select(static label => label.Text));
        });
    }

    [Fact]
    public void ADialogBesideTheGameBlocksKeysAndTouches()
    {
        var keysPressedInGame = new List<Key>();
        // The listener takes the place of the game. It is added before the dialog opens, so a key
        // that passes through the dialog lands in the list.
        HostInput.KeyPressed += keysPressedInGame.Add;
        Rendering.SetWindow(1280, 800);
        Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: false, onResult: null);
        // One second is longer than DialogAnimationSeconds (0.5), so the sheet has reached its
        // final position when it is measured.
        Host.Run(1);

        // In a wide window, the dialog is in the right half of the screen.
        var sheet = SceneObject.Find("sheet")!.Get<UiTransform>()!;
        Assert.True(sheet.ToScreen(sheet.Area).X > Screen.Width / 2);

        Host.PressKeys(Key.Escape);
        Assert.Empty(keysPressedInGame);

        // With a screen width of 1280, the three positions are -900, 640 and 2180. The outer two
        // lie beyond the screen's own range, where touches must be blocked as well.
        var leftOfGame = -900;
        var insideGame = Screen.Width / 2;
        var rightOfGame = Screen.Width + 900;
        foreach (var x in new[] { leftOfGame, insideGame, rightOfGame })
        {
            // The first hit decides who receives the touch. If nothing is hit, the index throws
            // and the test fails too.
            var topmostHit = EventSystem.RaycastAll(new(x, Screen.Height / 2))[0];
            Assert.Equal("Compliance", topmostHit.UiTransform.Canvas!.Object.Name);
        }
    }

    private void CheckEveryDialogInEveryLanguage(Action<LocalizationNames> checkDialog)
    {
        foreach (var language in Texts.GetAllLocalizations())
        {
            // The language is set while no dialog is open, so the next dialogs are created with
            // it.
            Platform.SetLanguage(language);
            CheckEveryDialog(() => checkDialog(language));
        }
    }

    /// <summary>Opens one dialog after another and calls the function while each is open.</summary>
    private void CheckEveryDialog(Action checkDialog)
    {
        foreach (var openDialog in AllDialogs)
        {
            openDialog();
            WaitForDialogs();
            checkDialog();
            // The dialog must be gone before the next one is added. Otherwise the next one would
            // wait in the queue, and the check would measure the old dialog again.
            Dialogs.Dismiss();
            WaitForDialogs();
        }
    }

    /// <summary>Returns whether the text fits into its area with letters of at least 12 pixels, even if its font has to shrink.</summary>
    private static bool IsReadable(Label label)
    {
        // In this window, 29 canvas units are about 12 pixels.
        const float minimumFontSize = 29;

        // The size has to be read first, because UseSmallestFont resizes the same rectangle.
        var availableSize = label.UiTransform.Size;
        if (label.AdaptsFontSize)
        {
            UseSmallestFont(label);
        }

        // For a label that does not adapt its font, this equals availableSize, so the font size
        // alone decides. For others it is the size of the text at its smallest font. One unit of
        // tolerance is allowed: a text 201 wide still fits into 200.
        var requiredSize = label.UiTransform.Size;
        var hasEnoughSpace = requiredSize.X <= availableSize.X + 1 && requiredSize.Y <= availableSize.Y + 1;
        return label.FontSize >= minimumFontSize && hasEnoughSpace;
    }

    /// <summary>Shows a label with its smallest font, and changes the size of its rectangle to that of the text.</summary>
    private static void UseSmallestFont(Label label)
    {
        label.AdaptsFontSize = false;
        label.FontSize = label.MinFontSize;
        // A label that wraps keeps its width and grows in height, so an overflow shows in Y. A
        // label on a single line grows in width, so its overflow shows in X.
        label.UiTransform.FitsContentWidth = !label.Wraps;
        label.UiTransform.FitsContentHeight = true;
    }

    /// <summary>
    /// The entries do nothing until they are invoked, and each must leave one dialog open. A dialog
    /// type appears twice if its arguments change its content, such as the consent dialog with and
    /// without allowDeny. Results are irrelevant here, so callbacks are null.
    /// </summary>
    private Action[] AllDialogs =>
    [
        () => Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: true, onResult: null),
        () => Dialogs.EnqueueVPPADialog(null),
        () => Dialogs.EnqueueGDPRDialog(ConsentStatus.NoResponse, onResult: null, allowDeny: true),
        () => Dialogs.EnqueueGDPRDialog(ConsentStatus.Accept, onResult: null, allowDeny: false),
        () => Dialogs.EnqueueCCPAConsentDialog(ConsentStatus.Deny, onResult: null),
        () => Dialogs.EnqueueAgeSelectionDialog(AgeRanges, onResult: null, priorityQueue: false),
        () => Dialogs.EnqueueHardAgeGateDialog("anna", cooldownWillExpireAt: null, onResult: null, priorityQueue: false),
        () => Dialogs.EnqueuePrivacySettingsDialog(
            isGDPREnabled: true, isCCPAEnabled: true, ConsentStatus.NoResponse, onResult: null, priorityQueue: false),
        OpenDialogWithLongEmailAddress,
        () => Dialogs.EnqueueShowPersonalDataConfirmationDialog("", showEmailError: true, onResult: null, onDismiss: null),
        () => Dialogs.EnqueueShowPersonalDataSuccessDialog(null),
        () => Dialogs.EnqueueDeletePersonalDataDialog(null, null),
        () => Dialogs.EnqueueDeletePersonalDataConfirmationDialog(onResult: null, onDismiss: null),
        () => Dialogs.Enqueue<SunsetDialog, Result>(new SunsetDialogOptions(
            key => key == SunsetDialogLocalizationKeys.Body
                ? Texts.GetDefault(LocalizationKeys.Sunset_Phase1_Body, null, "30.06.2027")
                : $"{key}")),
    ];

    private void OpenDialogWithLongEmailAddress()
    {
        Dialogs.EnqueueShowPersonalDataDialog(showEmailError: false, onResult: null, onDismiss: null);
        // The dialog must be open before the host types, so that the address reaches its text
        // field.
        WaitForDialogs();
        Host.Type("a.very.long.name.of.a.farmer@a.very.long.farm.example");
    }
}
