/*
 * Chains five sample dialogs into a tour. Open shows the page at an index of Pages, and the cancel
 * callback that CreatePage attaches opens the next index, so the tour ends after the last page. A
 * page method creates its dialog first and then passes the elements to Show. Where a control needs
 * a preset state, the method takes it as an out variable and sets the state after Show. The index
 * that a method gives to CreatePage must equal its position in Pages, or the tour skips or repeats
 * pages.
 */
using Nexo;

namespace Kit;

/// <summary>Shows the UI elements of the toolkit in different states, for visual checks and as an example.</summary>
public static class Sampler
{
    /// <summary>
    /// The text holds its own line breaks and three link tags. ShowTerms passes it on together with
    /// a handler for followed links, so keep the tags and their quoted names intact when editing.
    /// </summary>
    private const string Terms =
        "Welcome to the farm! Before you plant your first seed, here is what you and we can expect of each other.<br><br>"
        + "Your farm is stored on this computer and belongs to you. You may share pictures of it, and you may stop playing at any time. "
        + "What you harvest and bake has no value outside the game, however good it looks.<br><br>"
        + "Be kind to your neighbours. They come every day, they pay in gold, and the captain has been waiting for his tomatoes since this morning.<br><br>"
        + "Our <link=\"privacy\">privacy policy</link> says how we use your data. All rules are in the <link=\"terms\">terms of use</link>, "
        + "and our <link=\"support\">support</link> team answers all other questions.<br><br>"
        + "We may change these rules as the game grows. We will then ask you again, in a window like this one.";

    /// <summary>
    /// ShowControls selects an entry by its index, so a country inserted near the front changes
    /// which one is preselected.
    /// </summary>
    private static readonly string[] Countries =
    [
        "Brazil", "France", "Germany", "Italy", "Japan", "Korea", "Spain", "Turkey", "United Kingdom", "United States",
    ];

    /// <summary>The pages of the sampler, with their names.</summary>
    public static IReadOnlyList<(string Name, Action Show)> Pages { get; } =
    [
        ("controls", ShowControls),
        ("answers", ShowButtons),
        ("terms", ShowTerms),
        ("account", ShowAccount),
        ("waiting", ShowWaiting),
    ];

    /// <summary>Shows a page with samples of UI elements. Its close button opens the next page.</summary>
    public static void Open(int page = 0)
    {
        // Ends the tour: cancelling page 4 asks for page 5, which equals the count, so nothing
        // opens. The index must not be negative, as only the upper end is checked.
        if (page < Pages.Count)
        {
            // Show is the delegate stored in the tuple, so this runs a method such as
            // ShowControls.
            Pages[page].Show();
        }
    }

    /// <summary>
    /// The callback keeps pageIndex and runs only on cancelling, so the next dialog is not built
    /// before this one is left.
    /// </summary>
    private static Dialog CreatePage(int pageIndex, string title) => new(title, 960) { OnCancel = () => Open(pageIndex + 1) };

    private static void ShowControls()
    {
        var dialog = CreatePage(pageIndex: 0, "Controls");
        // The out variables are assigned while these arguments are evaluated, so the controls
        // already exist when the lines after Show use them.
        dialog.Show(
            Ui.Field("An empty field", out _).FillWidth(),
            Ui.Field("", out var filledField).FillWidth(),
            Ui.Field("", out var invalidField).FillWidth(),
            Ui.Field("", out var lockedField).FillWidth(),
            Ui.DropDown("Your country", Countries, out _).FillWidth(),
            Ui.DropDown("Your country", Countries, out var countryList).FillWidth(),
            Ui.Switch("Music during the day", out _),
            Ui.Switch("Reminders when the plants are ripe, even while you are away", out var remindersSwitch),
            Ui.Switch("Cannot be changed here", out var fixedSwitch),
            Ui.ProgressBar(out var progressBar));
        filledField.Text = "Rosa's little orchard";
        invalidField.Text = "rosa@farm";
        // The flag is set by hand. The incomplete address in the field does not cause it here.
        invalidField.IsInvalid = true;
        lockedField.Text = "Cannot be changed";
        lockedField.IsInteractable = false;
        // Counted from zero in Countries, 2 is Germany. The list above it stays without a
        // selection, so both states can be compared.
        countryList.SelectedIndex = 2;
        remindersSwitch.IsOn = true;
        fixedSwitch.IsOn = true;
        fixedSwitch.IsInteractable = false;
        progressBar.FillAmount = 0.6f;
    }

    private static void ShowButtons()
    {
        var dialog = CreatePage(pageIndex: 1, "Answers");
        // None of these buttons gets a click handler, so pressing them does not lead on. The next
        // page opens only when the dialog is cancelled.
        dialog.Show(
            Ui.Badge("Only an example: nothing happens"),
            Ui.Text("A headline", Styles.Headline),
            Ui.Text("Short buttons are placed side by side.", Styles.Body).Wrap(800),
            Ui.DialogButtons(Ui.Button("Later", Styles.Wood), Ui.Button("Yes, please", Styles.Green)),
            Ui.Text("Long buttons are placed below each other.", Styles.Body).Wrap(800),
            Ui.DialogButtons(
                Ui.Button("Datenschutzeinstellungen ansehen", Styles.Cream),
                Ui.Button("Einverstanden, weiter zum Bauernhof", Styles.Green)),
            Ui.DialogButtons(
                Ui.Button("Gold", Styles.Orange),
                Ui.IconTextButton("ui/video", "Watch", Styles.Video),
                Ui.Button("Not now", Styles.Grey).With<Button>(static button => button.IsInteractable = false)));
    }

    private static void ShowTerms()
    {
        // The dialog must exist before its content, because the buttons below take its Cancel
        // method as their handler.
        var dialog = CreatePage(pageIndex: 2, "Terms of use");
        // Both answers cancel the dialog and so lead to page 3. The switch is discarded, so its
        // state has no influence on them.
        dialog.Show(
            Ui.ScrollableText(Terms, 760, static link => EngineConsole.Log($"The link '{link}' was followed.")),
            Ui.Switch("I am 16 or older", out _),
            Ui.DialogButtons(
                Ui.Button("No, thanks", Styles.Cream).OnClick(dialog.Cancel),
                Ui.Button("I agree", Styles.Green).OnClick(dialog.Cancel)));
    }

    private static void ShowAccount()
    {
        var dialog = CreatePage(pageIndex: 3, "Your account");
        // Nothing is signed in: both buttons only cancel the dialog, and the entered texts are not
        // read.
        dialog.Show(
            Ui.Text("You can open your farm on any computer.", Styles.Body).Wrap(800),
            Ui.Field("name@example.com", out _).FillWidth(),
            Ui.Field("Password", out var password).FillWidth(),
            Ui.DropDown("Your country", Countries, out _).FillWidth(),
            Ui.DialogButtons(
                Ui.Button("Cancel", Styles.Wood).OnClick(dialog.Cancel),
                Ui.Button("Sign in", Styles.Green).OnClick(dialog.Cancel)));
        password.Text = "strawberry";
        password.IsPassword = true;
    }

    private static void ShowWaiting()
    {
        var dialog = CreatePage(pageIndex: 4, "One moment");
        dialog.Show(
            Ui.WaitingAnimation(),
            Ui.Text("Asking the neighbours ...", Styles.Body),
            Ui.ProgressBar(out var progressBar));
        // Nothing updates the bar afterwards, so it stays at 30 percent until the page is
        // cancelled, which ends the tour.
        progressBar.FillAmount = 0.3f;
    }
}
