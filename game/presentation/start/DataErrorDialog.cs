using System.Diagnostics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Checks the data files, and shows their errors to game designers in a dialog and in the log.</summary>
internal static class DataErrorDialog
{
    /// <summary>Shows the errors if this is a debug build. Players never see errors in data with which the game can start.</summary>
    [Conditional("DEBUG")]
    public static void ShowInDebugBuilds() => SafeInvoker.Run(Show);

    /// <summary>Shows the errors. If there are none, does nothing.</summary>
    public static void Show()
    {
        var errors = ConfigCheck.FindErrors();
        if (errors.Count == 0)
        {
            return;
        }

        const string Advice = """
            Correct these errors in the folder assets/data, then start the game again.
            For example, crop 'wheat' is the entry 'wheat' in crop.json.
            """;
        errors.ForEach(EngineConsole.LogError);
        var dialog = new Dialog("Invalid data");
        dialog.Show(
            Ui.ScrollableText(string.Join("\n\n", errors.Prepend(Advice)), maxHeight: 1100),
            Ui.DialogButtons(Ui.Button("Close", Styles.Green).OnClick(() => dialog.Close())));
    }
}
