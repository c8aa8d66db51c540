using Nexo;
using Quenza.Ads.TestConsole;

namespace Publisher.Tests.Ads;

/// <summary>The test console over a running session.</summary>
public abstract class AdConsoleTestBase : AdTestBase
{
    protected static QADEUIManager Console => SceneObject.Find("QADEDebugMenu")!.Get<QADEUIManager>()!;

    protected static string Title => Console.navigationPanel.titleLabel.Text;

    protected static IEnumerable<string> Entries => Console.selectionsPanel.scrollView.Content!.Object.Children.Where(static cell => cell.IsAlive).Select(static cell => cell.Name);

    /// <summary>Opens the console and goes down its list.</summary>
    protected void OpenConsole(params ReadOnlySpan<string> path)
    {
        QADEUIManager.Open();
        Host.Run(0.5);
        foreach (var entry in path)
        {
            SelectEntry(entry);
        }
    }

    protected void SelectEntry(string entry)
    {
        Scene.FindAll<QADECell>().Single(cell => cell.id == entry).OnCellSelectionButtonPushed();
        Host.Run(0.5);
    }

    /// <summary>Presses the button with that caption that can be seen.</summary>
    protected void PressButton(string caption)
    {
        Host.Tap(FindButton(caption).Object);
        Host.RunFrames(4);
    }

    protected static Button FindButton(string caption) => Scene.FindAll<Button>().Last(button => button.Object.GetInChildren<Label>()?.Text == caption);
}
