using Nexo;
using Quenza.Ads.TestConsole;

namespace Publisher.Tests.Ads;

/// <summary>Opens and operates the test console of the ad SDK.</summary>
public abstract class AdConsoleTestBase : AdTestBase
{
    // The ad slots that the console uses for each type of ad.
    protected const string InterstitialSlot = "TEST_I12";
    protected const string PrestitialSlot = "TEST_PRE";
    protected const string BannerSlot = "TEST_BAN";
    protected const string PlacementSlot = "TEST_DAP";

    protected static QADEUIManager AdConsole => SceneObject.Find("QADEDebugMenu")!.Get<QADEUIManager>()!;

    protected static string Title => AdConsole.navigationPanel.titleLabel.Text;

    protected static IEnumerable<string> Entries =>
        AdConsole.selectionsPanel.scrollView.Content!.Object.Children.Where(static cell => cell.IsAlive).Select(static cell => cell.Name);

    /// <summary>Opens the console, then selects the entries of a path, one menu after another.</summary>
    protected void OpenConsole(params ReadOnlySpan<string> path)
    {
        QADEUIManager.Open();
        WaitForPluginAndAnimations();
        foreach (var entry in path)
        {
            SelectEntry(entry);
        }
    }

    /// <summary>
    /// Opens the console, selects the entries of a path, and then disables dialogs about ad events, which would cover the buttons.
    /// </summary>
    protected void OpenConsoleWithoutDialogs(params ReadOnlySpan<string> path)
    {
        OpenConsole(path);
        Commons.ShowAutomationDialog = false;
    }

    protected void SelectEntry(string entry)
    {
        Scene.FindAll<QADECell>().Single(cell => cell.id == entry).OnCellSelectionButtonPushed();
        WaitForPluginAndAnimations();
    }

    /// <summary>Presses the topmost button with a certain caption.</summary>
    protected void PressButton(string caption)
    {
        Host.Tap(FindButton(caption).Object);
        WaitForPluginAndAnimations();
    }

    protected static Button FindButton(string caption) =>
        Scene.FindAll<Button>().Last(button => button.Object.GetInChildren<Label>()?.Text == caption);
}
