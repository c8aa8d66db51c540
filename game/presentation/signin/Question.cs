using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A window of the sign-in. It is answered or given up once; what the servers refuse leaves it open, with the reason.</summary>
internal sealed class Question
{
    private static readonly Color Red = Color.Parse("#b3261e");

    private readonly SignInScreen _screen;
    private readonly Dialog _dialog;
    private SceneObject _window = null!;
    private Label _message = null!;

    /// <param name="giveUp">What it means that the player closes the window.</param>
    public Question(SignInScreen screen, string title, Action giveUp)
    {
        _screen = screen;
        _dialog = new Dialog(title)
        {
            OnCancel = () =>
            {
                screen.Leave(_window);
                giveUp();
            },
        };
    }

    /// <summary>Where the servers' answer stands.</summary>
    public UiBuilder Message => Ui.Text("", Styles.Small with { IsBold = true }).Wrap(780).Hidden().StoreIn(out _message);

    public void Ask(params ReadOnlySpan<SceneObject?> parts) => _window = _screen.Enter(_dialog.Build(parts));

    /// <summary>Closes the window for good.</summary>
    public void Answer(Action answer) => _dialog.Close(() =>
    {
        _screen.Leave(_window);
        answer();
    });

    public void GiveUp() => _dialog.Cancel();

    /// <summary>Has the servers judge an answer. More questions may come before they have done so.</summary>
    /// <param name="judge">Ends with the reason of a refusal, which may be empty, or with none.</param>
    public async Task Submit(Func<Task<string?>> judge)
    {
        _screen.Wait();
        if (await judge() is { } refusal)
        {
            Return(refusal, isWrong: refusal.Length > 0);
        }
        else
        {
            Answer(static () => { });
        }
    }

    /// <summary>Has the servers do something that is no answer yet.</summary>
    /// <param name="work">Ends with the reason why they do not, or with none.</param>
    public async Task Request(Func<Task<string?>> work, string done)
    {
        _screen.Wait();
        Return(await work() ?? done, isWrong: false);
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
        if (_window.GetInChildren<TextField>() is { } field)
        {
            field.IsInvalid = isWrong;
        }
    }
}
