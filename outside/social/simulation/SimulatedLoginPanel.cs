/*
 * Lets the player pick an invented account and turns that pick into a session. Open shows the
 * dialog with a waiting animation, ShowPeople swaps in one card per person, and a tapped card runs
 * SignIn, which closes the dialog with the new session. A null result from the client, for the
 * list or for the sign-in, leads to a message whose button loads the list again.
 */
using Kit;
using Nexo;

namespace Outside.Social;

/// <summary>
/// The sign-in panel of the simulated social network, in which the player chooses an account. Shown over the paused game.
/// </summary>
internal sealed class SimulatedLoginPanel
{
    private readonly LoginRequest _request;
    private readonly Action<SimulatedSession?> _onFinished;
    private readonly Dialog _dialog;
    private SceneObject _content = null!;

    private SimulatedLoginPanel(LoginRequest request, Action<SimulatedSession?> onFinished)
    {
        _request = request;
        _onFinished = onFinished;
        _dialog = new Dialog("Who are you?") { OnCancel = () => onFinished(null) };
    }

    /// <param name="onFinished">Receives the new session, or null if the player cancels.</param>
    public static void Open(LoginRequest request, Action<SimulatedSession?> onFinished) =>
        Overlay.Show(overlay => new SimulatedLoginPanel(request, session => overlay.Close(() => onFinished(session))).Build());

    private UiBuilder Build()
    {
        var window = _dialog.Build(
            Ui.Badge("Simulated network: no real account"),
            Ui.Column(gap: 22).FillWidth().StoreIn(out _content).Children(Ui.WaitingAnimation()));
        // Comes after the window is built, because StoreIn assigns _content there and ShowPeople
        // writes to that column.
        SafeInvoker.FireAndForget(ShowPeople());
        return window;
    }

    private async Task ShowPeople()
    {
        if (await SimulatedNetworkClient.GetPeople() is { } people)
        {
            SetContent([.. people.Select(person => PersonCards.Create(person).OnClick(() => SafeInvoker.FireAndForget(SignIn(person))))]);
        }
        else
        {
            ShowNoResponse();
        }
    }

    private async Task SignIn(SimulatedPerson person)
    {
        SetContent(Ui.WaitingAnimation());
        if (await SimulatedNetworkClient.SignIn(person.Id, _request) is { } session)
        {
            // _onFinished is the wrapper made in Open, so the session passes through two closes,
            // the dialog's and then the overlay's, before it reaches the caller.
            _dialog.Close(() => _onFinished(session));
        }
        else
        {
            ShowNoResponse();
        }
    }

    private void ShowNoResponse() => SetContent(
        Ui.Text(SimulatedNetworkClient.NoResponseMessage, Styles.Body).Wrap(760),
        Ui.DialogButtons(Ui.Button("Try again", Styles.Green).OnClick(() =>
        {
            SetContent(Ui.WaitingAnimation());
            SafeInvoker.FireAndForget(ShowPeople());
        })));

    private void SetContent(params ReadOnlySpan<SceneObject?> parts)
    {
        // The player can cancel while a request is still awaited, and a late answer must not touch
        // the content of a closed dialog.
        if (_dialog.IsOpen)
        {
            _content.ReplaceChildren(parts);
        }
    }
}
