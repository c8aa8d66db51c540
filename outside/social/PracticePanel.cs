using Kit;
using Nexo;

namespace Outside.Social;

/// <summary>The network's own sign-in, over the paused game: the player chooses who he wants to be.</summary>
internal sealed class PracticePanel
{
    private readonly IReadOnlyList<string> _permissions;
    private readonly Action<SocialToken?> _end;
    private readonly Dialog _dialog;
    private SceneObject _room = null!;

    private PracticePanel(IReadOnlyList<string> permissions, Action<SocialToken?> end)
    {
        (_permissions, _end) = (permissions, end);
        _dialog = new Dialog("Who are you?") { Refused = () => end(null) };
    }

    /// <param name="onEnd">Gets the token, or none when the player gives up.</param>
    public static void Open(IReadOnlyList<string> permissions, Action<SocialToken?> onEnd) =>
        Cover.Show(cover => new PracticePanel(permissions, token => cover.Close(() => onEnd(token))).Build());

    private UiPart Build()
    {
        var window = _dialog.Build(
            Ui.Badge("Practice network: no real account"),
            Ui.Column(gap: 22).Wide().Out(out _room).Children(Ui.Wait()));
        _ = ShowPeople();
        return window;
    }

    private async Task ShowPeople()
    {
        if (await PracticePeople.List() is { } people)
        {
            Show([.. people.Select(Card)]);
        }
        else
        {
            ShowSilence();
        }
    }

    private UiPart Card(PracticePerson person) =>
        Ui.Box(person.Name, Looks.Cream with { Padding = new Insets(40, 8, 30, 32) }).Wide().Row(gap: 34).Align(Anchor.Left)
            .OnClick(() => _ = SignIn(person)).Children(
                Ui.Image(Face(person)).Size(134, 146),
                Ui.Text(person.Name, Looks.Headline).Grow().With<Label>(static label => label.Alignment = TextAlignment.Left).Shrinks());

    /// <summary>Whoever is new there has no picture yet.</summary>
    private static string Face(PracticePerson person) =>
        Resources.Sprite($"people/{person.Id}") == null ? "people/somebody" : $"people/{person.Id}";

    private async Task SignIn(PracticePerson person)
    {
        Show(Ui.Wait());
        if (await PracticePeople.SignIn(person.Id, _permissions) is { } token)
        {
            _dialog.Close(() => _end(token));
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
            _ = ShowPeople();
        })));

    private void Show(params ReadOnlySpan<SceneObject?> parts)
    {
        if (_dialog.IsOpen)
        {
            _room.Refill(parts);
        }
    }
}
