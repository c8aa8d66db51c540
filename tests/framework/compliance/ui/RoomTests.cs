using Nexo;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Compliance.UI;
using Xunit;

namespace Framework.Tests.Compliance.UI;

public sealed class RoomTests : DialogTest
{
    private static readonly WrittenTexts Written = new() { Email = "a.very.long.name.of.a.farmer@a.very.long.farm.example" };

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
            foreach (var dialog in All())
            {
                Dialogs.Enqueue(dialog);
                Host.Frame(6);
                var sheet = SceneObject.Find("Compliance")!.GetAllInChildren<Rectangle>().First(static part => part.Object.Name == "sheet");
                var place = sheet.OnScreen(sheet.Area);
                var window = sheet.Canvas!.Rectangle.OnScreen(sheet.Canvas.Rectangle.Area);
                Assert.True(place.Y >= window.Y && place.Top <= window.Top, $"{dialog.Name} in {language} lies at {place} in a window of {window}.");
                Dialogs.Dismiss();
                Host.Frame(3);
            }
        }
    }

    private DialogBaseAbstract[] All() =>
    [
        new TOSDialog(true),
        new VPPADialog(),
        new GDPRDialog(ConsentStatus.NoResponse, true),
        new GDPRDialog(ConsentStatus.Accept, false),
        new CCPAConsentDialog(ConsentStatus.Deny),
        new AgeSelectionDialog(["0-12", "13-15", "16-17", "18+"]),
        new HardAgeGateDialog(null),
        new PrivacySettingsDialog(true, true),
        new ShowPersonalDataDialog(Written),
        new ShowPersonalDataConfirmationDialog("", Written),
        new DeletePersonalDataDialog(),
        new DeletePersonalDataConfirmationDialog(),
        new SunsetDialog(key => key == SunsetDialogLocalizationKeys.Body ? Texts.GetDefault(LocalizationKeys.Sunset_Phase1_Body, null, "30.06.2027") : $"{key}"),
    ];
}
