using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Shows the plug-in's summary of its start, and who the player is to it.</summary>
public sealed class QADEUIAdNetworksInfoManager : Component
{
    public Label mediator = null!;
    public Label initializationDuration = null!;
    public Label networks = null!;
    public Label pallixAssignments = null!;
    public Label aqEnabled = null!;
    private Label _playerId = null!;
    private Label _anonymousId = null!;

    public void OnClose() => Object.SetActive(false);

    internal static UiBuilder Build()
    {
        var view = new QADEUIAdNetworksInfoManager();
        return Ui.Sheet("ad networks").With(view).Children(
            Ui.Heading("Ad networks"),
            Ui.Shown("Mediator", out view.mediator),
            Ui.Shown("Start took", out view.initializationDuration),
            Ui.Shown("Networks", out view.networks),
            Ui.Shown("Assignments", out view.pallixAssignments),
            Ui.Shown("AQ enabled", out view.aqEnabled),
            Ui.Shown("Player", out view._playerId),
            Ui.Shown("Anonymous id", out view._anonymousId),
            Ui.Answers(Ui.Button("Close", Styles.Wood).OnClick(view.OnClose)));
    }

    protected override void OnEnabled()
    {
        // It reads the ids once, and somebody may have signed in since the last look.
        Object.Get<QADEPlayerIdManager>()?.Remove();
        Object.Add(new QADEPlayerIdManager { PlayerId = _playerId, AnonymousId = _anonymousId });
        if (QADEManager.Instance?.InitializedResult is { } result)
        {
            (mediator.Text, initializationDuration.Text) = (result.Mediator, result.InitializationDuration);
            networks.Text = string.Join('\n', result.NetworkDict.Select(static network => network.Value.Length > 0 ? $"{network.Key}:{network.Value}" : network.Key));
            pallixAssignments.Text = result.PallixAssignments.Replace(';', '\n');
            aqEnabled.Text = $"{result.AqEnabled}";
        }
    }
}
