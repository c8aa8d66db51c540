/*
 * Builds a settings window with three toggles and a column of buttons, and ties it to a component
 * that closes it. Build creates the component first, because the builder calls write each finished
 * control straight into its fields through out arguments. It returns the scene object that carries
 * the component, and OnStart then connects the close button.
 */
namespace Nexo.Tests.Samples;

/// <summary>A sample settings menu with toggles and buttons.</summary>
internal sealed class SettingsMenu : Component
{
    /// <summary>
    /// Build fills these fields. A menu created with new alone keeps nulls here, and its OnStart
    /// would fail on CloseButton.
    /// </summary>
    public Button CloseButton = null!;
    public Button CreditsButton = null!;
    public Button PrivacyButton = null!;
    public Button ContactButton = null!;
    public Button RateButton = null!;
    public Toggle Sound = null!;
    public Toggle Music = null!;
    public Toggle News = null!;

    public static SceneObject Build()
    {
        var menu = new SettingsMenu();
        return Ui.Window("Settings", 860, out menu.CloseButton).With(menu).Children(
            Ui.Row(gap: 40).Children(
                CreateToggle("Sound", out menu.Sound),
                CreateToggle("Music", out menu.Music),
                CreateToggle("News", out menu.News)),
            Ui.Column(gap: 24).Width(620).StretchChildren().Children(
                Ui.Button("Credits", SampleStyles.Cream).StoreIn(out menu.CreditsButton),
                Ui.Button("Privacy settings", SampleStyles.Cream).StoreIn(out menu.PrivacyButton),
                Ui.Button("Write to us", SampleStyles.Cream).StoreIn(out menu.ContactButton),
                Ui.Button("Rate us", SampleStyles.Green).StoreIn(out menu.RateButton)));
    }

    /// <summary>
    /// Closing only deactivates the object, so the same menu can be activated again later.
    /// </summary>
    protected override void OnStart() => CloseButton.Clicked += () => Object.SetActive(false);

    /// <summary>
    /// The image is stored in mark while the arguments of Children are evaluated, so mark is
    /// assigned before With receives the callback that reads it.
    /// </summary>
    private static UiBuilder CreateToggle(string name, out Toggle toggle) =>
        Ui.Column(gap: 16).Children(
            Ui.Box(name, SampleStyles.Dent).Size(170, 170).Children(
                Ui.Image("ui/check").Size(110, 110).StoreIn(out SceneObject mark))
                .With<Toggle>(checkBox => checkBox.CheckMark = mark).StoreIn(out toggle),
            Ui.Text(name, SampleStyles.Small));
}
