/*
 * Runs the README example as a player would, by typing a name and pressing Enter, and checks that
 * the README still contains the same code. The example reports its result through a callback
 * instead of a return value, because the dialog stays open over several frames.
 */
using Nexo;
using Xunit;

namespace Kit.Tests;

/// <summary>Tests the example in the kit's README, which must be identical to the code here.</summary>
public sealed class ReadmeTests
{
    [Fact]
    public void TheFarmGetsTheNameThatThePlayerEnters()
    {
        using var host = new HeadlessHost();
        string? farmName = null;
        FarmNameDialog.Show(name => farmName = name);
        host.RunFrames(2);

        host.Type("Rosa's orchard");
        host.PressKeys(Key.Enter);
        Assert.Equal("Rosa's orchard", farmName);
    }

    [Fact]
    public void TheReadmeContainsThisExample() => Assert.Empty(ReadmeExamples.FindMissing("../../kit/README.md"));

    /// <summary>Asks the player for the name of the farm.</summary>
    public static class FarmNameDialog
    {
        public static void Show(Action<string?> onNamed)
        {
            // Null tells the caller that no name was chosen.
            var dialog = new Dialog("Your farm") { OnCancel = () => onNamed(null) };
            // The text is read when "Save" is clicked, not when the dialog is built, so the
            // callback gets what the player has typed by then.
            dialog.Show(
                Ui.Text("What is the name of your farm?", Styles.Body),
                Ui.Field("Name of the farm", out var name).FillWidth(),
                Ui.DialogButtons(
                    Ui.Button("No name", Styles.Wood).OnClick(dialog.Cancel),
                    Ui.Button("Save", Styles.Green).OnClick(() => dialog.Close(() => onNamed(name.Text)))));
        }
    }
}
