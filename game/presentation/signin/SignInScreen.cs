using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Shows the dialogs of the sign-in process over the running farm, one at a time. Blocks touches to the farm. If the server does not
/// respond quickly, a waiting animation replaces the dialog.
/// </summary>
internal sealed class SignInScreen : Component
{
    /// <summary>Below everything that may open over a dialog, such as the mailbox.</summary>
    private const int Order = 900;
    private const float QuickAnswer = 0.35f;

    private readonly List<SceneObject> _windows = [];
    private SceneObject _shade = null!;
    private SceneObject _waiting = null!;
    private SceneObject _fruits = null!;
    private float _waitingSince;

    public static SignInScreen Open()
    {
        var screen = new SignInScreen();
        Ui.Canvas("sign-in").With<Canvas>(static canvas => canvas.SortingOrder = Order).With(screen).Children(
            Ui.Shade("shade").Hidden().Out(out screen._shade),
            Ui.Box("waiting", Styles.Blocker).Fill().With<Modal>().Out(out screen._waiting).Children(
                Ui.Wait().Hidden().Out(out screen._fruits))).Wake();
        screen.Wait();
        return screen;
    }

    /// <summary>Closes the screen, so that the farm receives touches again.</summary>
    public void Close() => Object.Destroy();

    /// <summary>Shows a dialog in place of the previous one.</summary>
    public SceneObject Enter(UiBuilder window)
    {
        Hide(_windows.LastOrDefault());
        _shade.SetActive(true);
        _windows.Add(window.Wake(Object));
        _waiting.SetActive(false);
        return _windows[^1];
    }

    /// <summary>
    /// Removes a closed dialog. The dialog below it waits for the server, unless a dialog that opened as a result is already shown.
    /// </summary>
    public void Leave(SceneObject window)
    {
        var wasUppermost = _windows[^1] == window;
        _windows.Remove(window);
        if (wasUppermost)
        {
            Wait();
        }
    }

    /// <summary>Blocks input while the server is working.</summary>
    public void Wait()
    {
        _waitingSince = Time.RealTime;
        _fruits.SetActive(false);
        _waiting.SetActive(true);
        _waiting.MoveToLast();
    }

    /// <summary>Shows the top dialog again, so that the player can change their input.</summary>
    public void Return()
    {
        _waiting.SetActive(false);
        _windows[^1].SetActive(true);
    }

    protected override void OnUpdate()
    {
        if (_waiting.ActiveSelf && !_fruits.ActiveSelf && Time.RealTime - _waitingSince > QuickAnswer)
        {
            Hide(_windows.LastOrDefault());
            _shade.SetActive(true);
            _fruits.SetActive(true);
        }
    }

    private static void Hide(SceneObject? window) => window?.SetActive(false);
}
