/*
 * Shows the people of the practice network as cards and hands the session of the chosen one to the
 * caller. The content column moves between three states: waiting, the list of cards, and a message
 * with a retry button. ShowPeople and SignIn both start from the waiting state and fall back to
 * the message when SimulatedPeople returns null. A retry starts over with the list, even after a
 * failed sign-in.
 */
using Kit;
using Nexo;

namespace Outside.Social;

/// <summary>The network's own sign-in, over the paused game: the player chooses who he wants to be.</summary>
internal sealed class SimulatedNetworkPanel
{
    private readonly LoginRequest _wish;
    private readonly Action<SimulatedSession?> _end;
    private readonly Dialog _dialog;
    private SceneObject _room = null!;

    private SimulatedNetworkPanel(LoginRequest wish, Action<SimulatedSession?> end)
    {
        (_wish, _end) = (wish, end);
        _dialog = new Dialog("Who are you?") { OnCancel = () => end(null) };
    }

    /// <param name="onEnd">Gets the session, or none when the player gives up.</param>
    public static void Open(LoginRequest wish, Action<SimulatedSession?> onEnd) =>
        Overlay.Show(overlay => new SimulatedNetworkPanel(wish, session => overlay.Close(() => onEnd(session))).Build());

    private UiBuilder Build()
    {
        var window = _dialog.Build(
            Ui.Badge("Practice network: no real account"),
            Ui.Column(gap: 22).FillWidth().StoreIn(out _room).Children(Ui.WaitingAnimation()));
        // Runs without being awaited, so the window can be returned at once and shows the waiting
        // animation until the list arrives.
        Guard.FireAndForget(ShowPeople());
        return window;
    }

    private async Task ShowPeople()
    {
        if (await SimulatedPeople.List() is { } people)
        {
            Show([.. people.Select(person => SimulatedNetworkCards.Of(person).OnClick(() => Guard.FireAndForget(SignIn(person))))]);
        }
        else
        {
            ShowSilence();
        }
    }

    private async Task SignIn(SimulatedPerson person)
    {
        Show(Ui.WaitingAnimation());
        if (await SimulatedPeople.SignIn(person.Id, _wish) is { } session)
        {
            // Only a successful sign-in ends the panel from here; after a failure it stays open
            // for another try.
            _dialog.Close(() => _end(session));
        }
        else
        {
            ShowSilence();
        }
    }

    private void ShowSilence() => Show(
        Ui.Text(SimulatedPeople.Silence, Styles.Body).Wrap(760),
        Ui.DialogButtons(Ui.Button("Try again", Styles.Green).OnClick(() =>
        {
            Show(Ui.WaitingAnimation());
            Guard.FireAndForget(ShowPeople());
        })));

    /// <summary>
    /// Replaces the whole content, and does nothing once the dialog is closed, since answers can
    /// arrive after the player has cancelled.
    /// </summary>
    private void Show(params ReadOnlySpan<SceneObject?> parts)
    {
        if (_dialog.IsOpen)
        {
            _room.ReplaceChildren(parts);
        }
    }
}
