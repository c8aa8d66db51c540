using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// A dialog of the sign-in process. The player completes or cancels it once. If the server rejects their input, the dialog stays open and
/// shows the reason.
/// </summary>
internal sealed class SignInDialog
{
    private static readonly Color ErrorColor = Color.Parse("#b3261e");

    private readonly SignInScreen _screen;
    private readonly Dialog _dialog;
    private SceneObject _dialogObject = null!;
    private Label _messageLabel = null!;

    /// <param name="onCancel">Called if the player closes the dialog.</param>
    public SignInDialog(SignInScreen screen, string title, Action onCancel)
    {
        _screen = screen;
        _dialog = new Dialog(title)
        {
            OnCancel = () =>
            {
                screen.RemoveDialog(_dialogObject);
                onCancel();
            },
        };
    }

    /// <summary>Builds the label that shows the server's response. The label is hidden until the server has responded.</summary>
    public UiBuilder BuildMessageLabel() => Ui.Text("", Styles.Small with { IsBold = true }).Wrap(780).Hidden().StoreIn(out _messageLabel);

    public void Show(params ReadOnlySpan<SceneObject?> elements) => _dialogObject = _screen.ShowDialog(_dialog.Build(elements));

    /// <summary>Closes the dialog because the player has completed it, then calls <paramref name="onCompleted"/>.</summary>
    public void Complete(Action? onCompleted = null) => _dialog.Close(() =>
    {
        _screen.RemoveDialog(_dialogObject);
        onCompleted?.Invoke();
    });

    public void Cancel() => _dialog.Cancel();

    /// <summary>Submits the player's input to the server. The server may open further dialogs before it responds.</summary>
    /// <param name="submit">
    /// Submits the input. Returns null if it was accepted, otherwise the reason for the rejection, which may be empty.
    /// </param>
    public async Task Submit(Func<Task<string?>> submit)
    {
        _screen.StartWaiting();
        var error = await submit();
        if (error == null)
        {
            Complete();
            return;
        }

        // An empty reason means that the player has cancelled a further dialog, so the input is not wrong.
        ShowMessage(error, isInputInvalid: error.Length > 0);
    }

    /// <summary>Sends a request that does not complete the dialog, for example to send another code.</summary>
    /// <param name="send">Sends the request. Returns null if successful, otherwise an error message.</param>
    /// <param name="successMessage">The message that is shown if the request was successful.</param>
    public async Task Request(Func<Task<string?>> send, string successMessage)
    {
        _screen.StartWaiting();
        var error = await send();
        ShowMessage(error ?? successMessage, isInputInvalid: false);
    }

    private void ShowMessage(string message, bool isInputInvalid)
    {
        if (!_dialog.IsOpen)
        {
            return;
        }

        _screen.ShowTopDialog();
        _messageLabel.Text = message;
        _messageLabel.Color = isInputInvalid ? ErrorColor : Styles.Small.Color;
        _messageLabel.Object.SetActive(message.Length > 0);
        var field = _dialogObject.GetInChildren<TextField>();
        if (field != null)
        {
            field.IsInvalid = isInputInvalid;

            // Further dialogs may have taken the focus.
            Focus.MoveTo(field);
        }
    }
}
