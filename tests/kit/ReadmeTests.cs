using Nexo;
using Xunit;

namespace Kit.Tests;

/// <summary>The example of the README, word for word.</summary>
public sealed class ReadmeTests
{
    [Fact]
    public void TheGateIsPaintedWithTheNameThatWasWritten()
    {
        using var host = new HeadlessHost();
        var gate = "no name";
        FarmGate.Ask(name => gate = name);
        host.Frame(2);

        host.Type("Rosa's orchard");
        host.PressKeys(Key.Enter);
        Assert.Equal("Rosa's orchard", gate);
    }

    [Fact]
    public void TheReadmeShowsThisVeryExample() => Assert.Empty(ReadmeExamples.Missing("../../kit/README.md"));

    /// <summary>Asks what shall stand on the gate of the farm.</summary>
    public static class FarmGate
    {
        public static void Ask(Action<string> paint)
        {
            var dialog = new Dialog("Your farm") { Refused = () => paint("") };
            dialog.Show(
                Ui.Text("What shall stand on the gate?", Styles.Body),
                Ui.Field("Name of the farm", out var name).Wide(),
                Ui.Answers(
                    Ui.Button("Nothing", Styles.Wood).OnClick(dialog.Refuse),
                    Ui.Button("Paint it", Styles.Green).OnClick(() => dialog.Close(() => paint(name.Text)))));
        }
    }
}
