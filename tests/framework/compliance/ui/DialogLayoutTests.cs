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
                Assert.True(
                    sheetArea.Y >= window.Y && sheetArea.Top <= window.Top,
                    $"{RecordedEvents[^1]} in {language} lies at {sheetArea} in a window of {window}.");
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
                Assert.Empty(GetVisibleLabels().Where(static text => !IsReadable(text)).Select(text => $"{RecordedEvents[^1]} in {language}: {text.Text}"));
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
        Dialogs.EnqueueTOSDialog(false, null);
        Host.Run(1);
        var sheet = SceneObject.Find("sheet")!.Get<Rectangle>()!;
        Assert.True(sheet.ToScreen(sheet.Area).X > Screen.Width / 2);

        Host.PressKeys(Key.Back);
        Assert.Empty(keys);
        foreach (var x in new[] { -900, Screen.Width / 2, Screen.Width + 900 })
        {
            Assert.Equal("Compliance", EventSystem.RaycastAll(new(x, 900))[0].Rectangle.Canvas!.Object.Name);
        }
    }

    /// <summary>Returns whether the text fits its area with letters of at least 12 pixels, even if its font had to shrink.</summary>
    private static bool IsReadable(Label text)
    {
        // In canvas units, about 12 pixels in this window.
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
        () => Dialogs.EnqueueTOSDialog(true, null),
        () => Dialogs.EnqueueVPPADialog(null),
        () => Dialogs.EnqueueGDPRDialog(ConsentStatus.NoResponse, null, true),
        () => Dialogs.EnqueueGDPRDialog(ConsentStatus.Accept, null, false),
        () => Dialogs.EnqueueCCPAConsentDialog(ConsentStatus.Deny, null),
        () => Dialogs.EnqueueAgeSelectionDialog(AgeRanges, null, false),
        () => Dialogs.EnqueueHardAgeGateDialog("anna", null, null, false),
        () => Dialogs.EnqueuePrivacySettingsDialog(true, true, ConsentStatus.NoResponse, null, false),
        OpenDialogWithLongEmailAddress,
        () => Dialogs.EnqueueShowPersonalDataConfirmationDialog("", showEmailError: true, null, null),
        () => Dialogs.EnqueueShowPersonalDataSuccessDialog(null),
        () => Dialogs.EnqueueDeletePersonalDataDialog(null, null),
        () => Dialogs.EnqueueDeletePersonalDataConfirmationDialog(null, null),
        () => Dialogs.Enqueue<SunsetDialog, Result>(new SunsetDialogOptions(
            key => key == SunsetDialogLocalizationKeys.Body ? Texts.GetDefault(LocalizationKeys.Sunset_Phase1_Body, null, "30.06.2027") : $"{key}")),
    ];

    private void OpenDialogWithLongEmailAddress()
    {
        Dialogs.EnqueueShowPersonalDataDialog(false, null, null);
        Host.RunFrames(3);
        Host.Type("a.very.long.name.of.a.farmer@a.very.long.farm.example");
    }
}
