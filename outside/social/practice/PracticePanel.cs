using Kit;
using Nexo;

namespace Outside.Social;

/// <summary>The network's own sign-in panel over the paused game, in which the player chooses an account.</summary>
internal sealed class PracticePanel
{
    private readonly PracticeWish _wish;
    private readonly Action<PracticeSession?> _end;
    private readonly Dialog _dialog;
    private SceneObject _room = null!;

    private PracticePanel(PracticeWish wish, Action<PracticeSession?> end)
    {
        _wish = wish;
        _end = end;
        _dialog = new Dialog("Who are you?") { Refused = () => end(null) };
    }

    /// <param name="onEnd">Receives the new session, or null if the player cancels.</param>
    public static void Open(PracticeWish wish, Action<PracticeSession?> onEnd) =>
        Overlay.Show(overlay => new PracticePanel(wish, session => overlay.Close(() => onEnd(session))).Build());

    private UiPart Build()
    {
        var window = _dialog.Build(
            Ui.Badge("Practice network: no real account"),
            Ui.Column(gap: 22).Wide().Out(out _room).Children(Ui.Wait()));
        Guard.FireAndForget(ShowPeople());
        return window;
    }

    private async Task ShowPeople()
    {
        if (await PracticePeople.List() is { } people)
        {
            Show([.. people.Select(person => PracticeCards.Of(person).OnClick(() => Guard.FireAndForget(SignIn(person))))]);
        }
        else
        {
            ShowSilence();
        }
    }

    private async Task SignIn(PracticePerson person)
    {
        Show(Ui.Wait());
        if (await PracticePeople.SignIn(person.Id, _wish) is { } session)
        {
            _dialog.Close(() => _end(session));
        }
        else
        {
            ShowSilence();
        }
    }

    private void ShowSilence() => Show(
        Ui.Text(PracticePeople.Silence, Looks.Body).Wrap(760),
        Ui.Answers(Ui.Button("Try again", Looks.Green).OnClick(() =>
        {
            Show(Ui.Wait());
            Guard.FireAndForget(ShowPeople());
        })));

    private void Show(params ReadOnlySpan<SceneObject?> parts)
    {
        if (_dialog.IsOpen)
        {
            _room.Refill(parts);
        }
    }
}
