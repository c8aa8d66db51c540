using Nexo;

namespace Kit;

/// <summary>
/// A dialog above the running game. It receives all touches and key presses, but does not pause the game, its requests or their timeouts.
/// </summary>
/// <param name="title">The title on the ribbon.</param>
/// <param name="width">The width, in units of a screen that is 1080 units wide.</param>
public sealed class Dialog(string title, float width = Dialog.Width)
{
    /// <summary>The default width of dialogs. Menus that ask a question have the same width in wide windows.</summary>
    public const float Width = 920;

    /// <summary>The sorting order of the dialog's canvas. Only the developer console is above dialogs.</summary>
    private const int Order = 40_000;
    private SceneObject? _window;

    /// <summary>Called when the player cancels the dialog, or null if they must click a button.</summary>
    /// <remarks>If this is set, the dialog has a close button and closes with Escape. Cancelling must never accept anything.</remarks>
    public Action? OnCancel { get; init; }

    /// <summary>
    /// Whether the first text field has the focus when the dialog opens. Set this to false if the field is less important than the rest of
    /// the dialog.
    /// </summary>
    public bool FocusesFirstField { get; init; } = true;

    public bool IsOpen => _window.Exists();

    /// <summary>Opens the dialog above all menus and other dialogs.</summary>
    /// <param name="content">The content, from top to bottom.</param>
    public void Show(params ReadOnlySpan<SceneObject?> content)
    {
        _window = Ui.Canvas(title)
            .With<Canvas>(static canvas => canvas.SortingOrder = Order)
            .Children(Build(content))
            .AddToScene();
        Sounds.Play("uiwindowopen");
    }

    /// <summary>Builds the dialog for an existing canvas, such as that of an overlay.</summary>
    public UiBuilder Build(params ReadOnlySpan<SceneObject?> content)
    {
        UiBuilder window;
        if (OnCancel == null)
        {
            window = Ui.Window(title, width);
        }
        else
        {
            window = Ui.Window(title, width, out var closeButton);
            closeButton.Clicked += Cancel;
        }

        return window
            .With<BesideImagePositioner>()
            .With<Modal>()
            .With(new DialogKeyHandler(Cancel, FocusesFirstField))
            .Children(content)
            .StoreIn(out _window);
    }

    /// <summary>Closes the dialog without calling <see cref="OnCancel"/>, for example after a button was clicked.</summary>
    /// <param name="onClosed">Called after the dialog has closed. If the dialog is already closed, the action is not called.</param>
    public void Close(Action? onClosed = null)
    {
        if (!IsOpen)
        {
            return;
        }

        _window!.Destroy();
        Sounds.Play("uiclose");
        onClosed?.Invoke();
    }

    /// <summary>Cancels the dialog if <see cref="OnCancel"/> is set.</summary>
    public void Cancel()
    {
        if (OnCancel != null)
        {
            Close(OnCancel);
        }
    }
}
