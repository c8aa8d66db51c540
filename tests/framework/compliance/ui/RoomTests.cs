/*
 * Opens the compliance dialogs one after another in each supported language and checks that their
 * sheets fit into windows of different shapes. All supplies the actions that open them, with
 * arguments chosen to show optional parts or long content. Each dialog is measured after a few
 * frames and dismissed before the next one opens.
 */
using Nexo;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Compliance.UI;
using Xunit;

namespace Framework.Tests.Compliance.UI;

public sealed class RoomTests : DialogTest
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
            Phone.Speak(language);
            foreach (var open in All)
            {
                open();
                Host.Frame(6);
                var sheet = SceneObject.Find("Compliance")!.GetAllInChildren<Rectangle>().First(static part => part.Object.Name == "sheet");
                // Sheet and window are both converted to screen coordinates, since their own areas
                // are not directly comparable. Only the lower and upper edges are checked.
                var place = sheet.OnScreen(sheet.Area);
                var window = sheet.Canvas!.Rectangle.OnScreen(sheet.Canvas.Rectangle.Area);
                Assert.True(place.Y >= window.Y && place.Top <= window.Top, $"{Told[^1]} in {language} lies at {place} in a window of {window}.");
                Dialogs.Dismiss();
                // Lets the dismissed dialog go, so that the next search for a sheet does not find
                // the old one.
                Host.Frame(3);
            }
        }
    }

    /// <summary>
    /// The same dialog can appear with different arguments, because they change its content. A new
    /// dialog needs an entry here to be measured.
    /// </summary>
    private Action[] All =>
    [
        () => Dialogs.EnqueueTOSDialog(true, null),
        () => Dialogs.EnqueueVPPADialog(null),
        () => Dialogs.EnqueueGDPRDialog(ConsentStatus.NoResponse, null, true),
        () => Dialogs.EnqueueGDPRDialog(ConsentStatus.Accept, null, false),
        () => Dialogs.EnqueueCCPAConsentDialog(ConsentStatus.Deny, null),
        () => Dialogs.EnqueueAgeSelectionDialog(["0-12", "13-15", "16-17", "18+"], null, false),
        () => Dialogs.EnqueueHardAgeGateDialog(null, null, false),
        () => Dialogs.EnqueuePrivacySettingsDialog(true, true, null, false),
        WriteAddress,
        () => Dialogs.EnqueueShowPersonalDataConfirmationDialog("", null, null, showEmailError: true),
        () => Dialogs.EnqueueShowPersonalDataSuccessDialog(null),
        () => Dialogs.EnqueueDeletePersonalDataDialog(null, null),
        () => Dialogs.EnqueueDeletePersonalDataConfirmationDialog(null, null),
        () => Dialogs.Enqueue<SunsetDialog, Result>(new SunsetDialogOptions(
            key => key == SunsetDialogLocalizationKeys.Body ? Texts.GetDefault(LocalizationKeys.Sunset_Phase1_Body, null, "30.06.2027") : $"{key}")),
    ];

    /// <summary>
    /// Fills the input field with a long address, so that the layout is measured with content and
    /// not only when empty.
    /// </summary>
    private void WriteAddress()
    {
        Dialogs.EnqueueShowPersonalDataDialog(null, null);
        Host.Frame(3);
        Host.Type("a.very.long.name.of.a.farmer@a.very.long.farm.example");
    }
}
