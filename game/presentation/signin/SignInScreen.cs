using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Where the player is asked things while he signs in: over the running farm, which loses its touches, one window at a time. While the servers
/// work on an answer, its window stands back; nothing moves when they are quick.
/// </summary>
internal sealed class SignInScreen : Component
{
    /// <summary>Below all that opens over it, such as the letter box.</summary>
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
            Ui.Shade("shade").Hidden().StoreIn(out screen._shade),
            Ui.Box("waiting", Styles.Blocker).Fill().With<Modal>().StoreIn(out screen._waiting).Children(
                Ui.WaitingAnimation().Hidden().StoreIn(out screen._fruits))).AddToScene();
        screen.Wait();
        return screen;
    }

    /// <summary>Gives the farm back to the player.</summary>
    public void Close() => Object.Destroy();

    /// <summary>Shows a window in place of the one before it.</summary>
    public SceneObject Enter(UiBuilder window)
    {
        Hide(_windows.LastOrDefault());
        _shade.SetActive(true);
        _windows.Add(window.AddToScene(Object));
        _waiting.SetActive(false);
        return _windows[^1];
    }

    /// <summary>A window has closed. What lies below it waits for the servers; but what its answer has led to may be open already.</summary>
    public void Leave(SceneObject window)
    {
        var wasUppermost = _windows[^1] == window;
        _windows.Remove(window);
        if (wasUppermost)
        {
            Wait();
        }
    }

    /// <summary>Nothing can be answered now.</summary>
    public void Wait()
    {
        _waitingSince = Time.RealTime;
        _fruits.SetActive(false);
        _waiting.SetActive(true);
        _waiting.MoveToLast();
    }

    /// <summary>The uppermost window asks again.</summary>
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
