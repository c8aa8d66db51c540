using Nexo;

namespace Kit;

/// <summary>
/// A window that asks or tells something over the running game. It takes all touches and keys, while the frames, requests and time
/// limits behind it go on.
/// </summary>
/// <param name="title">Stands on the ribbon.</param>
/// <param name="width">In units of a screen that is 1080 wide.</param>
public sealed class Dialog(string title, float width = Dialog.Width)
{
    /// <summary>The width of all windows that ask or tell something. Menus that do so have it in a wide window.</summary>
    public const float Width = 920;

    /// <summary>Above everything else but the developers' panel.</summary>
    private const int Order = 40_000;
    private SceneObject? _window;

    /// <summary>
    /// What it means when the player does not want to answer. With it, the window has a cross and closes with Escape, which never accepts
    /// anything; without it, only an answer closes the window.
    /// </summary>
    public Action? Refused { get; init; }

    /// <summary>Whether the first field has the keyboard from the start. Not where writing matters less than the rest.</summary>
    public bool BeginsWithField { get; init; } = true;

    public bool IsOpen => _window.Exists();

    /// <summary>Shows the window over all that there is.</summary>
    /// <param name="parts">Stand below one another.</param>
    public void Show(params ReadOnlySpan<SceneObject?> parts)
    {
        _window = Ui.Canvas(title).With<Canvas>(static canvas => canvas.SortingOrder = Order).Children(Build(parts)).Wake();
        Sounds.Play("uiwindowopen");
    }

    /// <summary>Builds the window for a canvas that is there, as that of a cover.</summary>
    public UiBuilder Build(params ReadOnlySpan<SceneObject?> parts)
    {
        var window = Ui.Window(title, width);
        if (Refused != null)
        {
            window = Ui.Window(title, width, out var cross);
            cross.Clicked += Refuse;
        }

        return window.With<BesidePicture>().With<Modal>().With(new DialogKeys(Refuse, BeginsWithField)).Children(parts).Out(out _window);
    }

    /// <summary>Closes the window, when an answer is given or the question has lost its meaning.</summary>
    /// <param name="then">What the answer does. Only the first one counts.</param>
    public void Close(Action? then = null)
    {
        if (IsOpen)
        {
            _window!.Destroy();
            Sounds.Play("uiclose");
            then?.Invoke();
        }
    }

    /// <summary>Closes the window without an answer, if that is possible.</summary>
    public void Refuse()
    {
        if (Refused != null)
        {
            Close(Refused);
        }
    }
}
