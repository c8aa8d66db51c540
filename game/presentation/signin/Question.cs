using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// A dialog of the sign-in process. The player completes or cancels it once. If the server rejects their input, the dialog stays open and
/// shows the reason.
/// </summary>
internal sealed class Question
{
    private static readonly Color Red = Color.Parse("#b3261e");

    private readonly SignInScreen _screen;
    private readonly Dialog _dialog;
    private SceneObject _window = null!;
    private Label _message = null!;

    /// <param name="giveUp">Called if the player closes the dialog.</param>
    public Question(SignInScreen screen, string title, Action giveUp)
    {
        _screen = screen;
        _dialog = new Dialog(title)
        {
            Refused = () =>
            {
                screen.Leave(_window);
                giveUp();
            },
        };
    }

    /// <summary>Builds the label that shows the server's response. Hidden until there is one.</summary>
    public UiBuilder Message => Ui.Text("", Styles.Small with { IsBold = true }).Wrap(780).Hidden().Out(out _message);

    public void Ask(params ReadOnlySpan<SceneObject?> parts) => _window = _screen.Enter(_dialog.Build(parts));

    /// <summary>Closes the dialog successfully, then calls <paramref name="answer"/>.</summary>
    public void Answer(Action answer) => _dialog.Close(() =>
    {
        _screen.Leave(_window);
        answer();
    });

    public void GiveUp() => _dialog.Refuse();

    /// <summary>Submits the player's input to the server. The server may open further dialogs before it responds.</summary>
    /// <param name="judge">
    /// Submits the input. Returns null if it was accepted, otherwise the reason for the rejection, which may be empty.
    /// </param>
    public async Task Submit(Func<Task<string?>> judge)
    {
        _screen.Wait();
        var refusal = await judge();
        if (refusal == null)
        {
            Answer(static () => { });
            return;
        }

        Return(refusal, isWrong: refusal.Length > 0);
    }

    /// <summary>Sends a request to the server that does not complete the dialog, such as sending another code.</summary>
    /// <param name="work">Sends the request. Returns null if successful, otherwise an error message.</param>
    /// <param name="done">The message that is shown if the request was successful.</param>
    public async Task Request(Func<Task<string?>> work, string done)
    {
        _screen.Wait();
        var error = await work();
        Return(error ?? done, isWrong: false);
    }

    private void Return(string message, bool isWrong)
    {
        if (!_dialog.IsOpen)
        {
            return;
        }

        _screen.Return();
        _message.Text = message;
        _message.Color = isWrong ? Red : Styles.Small.Color;
        _message.Object.SetActive(message.Length > 0);
        var field = _window.GetInChildren<TextField>();
        if (field != null)
        {
            field.IsWrong = isWrong;
        }
    }
}
