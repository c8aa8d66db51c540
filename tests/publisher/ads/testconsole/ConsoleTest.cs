using Nexo;
using Quenza.Ads.TestConsole;

namespace Publisher.Tests.Ads;

/// <summary>The test console over a running session.</summary>
public abstract class ConsoleTest : AdEngineTest
{
    protected static QADEUIManager Console => SceneObject.Find("QADEDebugMenu")!.Get<QADEUIManager>()!;

    protected static string Title => Console.navigationPanel.titleLabel.Text;

    protected static IEnumerable<string> Entries => Console.selectionsPanel.scrollView.Content!.Object.Children.Where(static cell => cell.IsAlive).Select(static cell => cell.Name);

    /// <summary>Opens the console and goes down its list.</summary>
    protected void Open(params ReadOnlySpan<string> path)
    {
        QADEUIManager.Open();
        Host.Run(0.5);
        foreach (var entry in path)
        {
            Choose(entry);
        }
    }

    protected void Choose(string entry)
    {
        Scene.FindAll<QADECell>().Single(cell => cell.id == entry).OnCellSelectionButtonPushed();
        Host.Run(0.5);
    }

    /// <summary>Presses the button with that caption that can be seen.</summary>
    protected void Press(string caption)
    {
        Host.Tap(Find(caption).Object);
        Host.RunFrames(4);
    }

    protected static Button Find(string caption) => Scene.FindAll<Button>().Last(button => button.Object.GetInChildren<Label>()?.Text == caption);
}
