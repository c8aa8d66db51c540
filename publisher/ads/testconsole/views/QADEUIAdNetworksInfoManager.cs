/*
 * Builds a page of labelled rows and refreshes them each time the page is enabled. The network
 * rows come from the session summary of QADEManager, while the two ID labels are handed to a
 * QADEPlayerIdManager that is replaced on every showing. Closing only deactivates the page, so the
 * next opening runs OnEnabled again.
 */
using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Shows the plug-in's summary of the session, and the player's IDs.</summary>
public sealed class QADEUIAdNetworksInfoManager : Component
{
    public Label mediator = null!;
    public Label initializationDuration = null!;
    public Label networks = null!;
    public Label pallixAssignments = null!;
    public Label aqEnabled = null!;
    private Label _playerIdLabel = null!;
    private Label _anonymousIdLabel = null!;

    public void OnClose() => Object.SetActive(false);

    internal static UiBuilder Build()
    {
        // The view has to exist before the rows, because each row stores its label in one of the
        // view's fields.
        var view = new QADEUIAdNetworksInfoManager();
        return Ui.Page("ad networks").With(view).Children(
            Ui.Heading("Ad networks"),
            Ui.ValueRow("Mediator", out view.mediator),
            Ui.ValueRow("Start duration", out view.initializationDuration),
            Ui.ValueRow("Networks", out view.networks),
            Ui.ValueRow("Assignments", out view.pallixAssignments),
            Ui.ValueRow("AQ enabled", out view.aqEnabled),
            Ui.ValueRow("Player", out view._playerIdLabel),
            Ui.ValueRow("Anonymous id", out view._anonymousIdLabel),
            Ui.DialogButtons(Ui.Button("Close", Styles.Wood).OnClick(view.OnClose)));
    }

    protected override void OnEnabled()
    {
        // The component reads the IDs only once, and the player may have changed since the page was last shown.
        Object.Get<QADEPlayerIdManager>()?.Remove();
        Object.Add(new QADEPlayerIdManager { PlayerIdLabel = _playerIdLabel, AnonymousIdLabel = _anonymousIdLabel });
        var sessionSummary = QADEManager.Instance?.InitializedResult;
        // Without a manager or a finished summary, the summary labels keep the text they had; the
        // IDs have been handled already.
        if (sessionSummary == null)
        {
            return;
        }

        // A network with an empty value is listed by its key alone: "a" with "1" gives "a:1", and
        // "a" with "" gives "a".
        var networkStates = sessionSummary.NetworkDict.Select(static network =>
            network.Value.Length > 0 ? $"{network.Key}:{network.Value}" : network.Key);
        mediator.Text = sessionSummary.Mediator;
        initializationDuration.Text = sessionSummary.InitializationDuration;
        networks.Text = string.Join('\n', networkStates);
        // Puts each assignment on its own line: "x;y" becomes two lines.
        pallixAssignments.Text = sessionSummary.PallixAssignments.Replace(';', '\n');
        aqEnabled.Text = $"{sessionSummary.AqEnabled}";
    }
}
