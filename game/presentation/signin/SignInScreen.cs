using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Shows the dialogs of the sign-in process over the running farm, one at a time. Blocks touches to the farm. If the server does not
/// respond quickly, a waiting animation replaces the dialog.
/// </summary>
internal sealed class SignInScreen : Component
{
    /// <summary>
    /// The sorting order of the sign-in screen. It is lower than that of anything that may open over a dialog, such as the mailbox.
    /// </summary>
    private const int SortingOrder = 900;
    private const float WaitAnimationDelay = 0.35f;

    private readonly List<SceneObject> _dialogs = [];
    private SceneObject _background = null!;
    private SceneObject _inputBlocker = null!;
    private SceneObject _waitAnimation = null!;
    private float _waitingSince;

    public static SignInScreen Open()
    {
        var screen = new SignInScreen();
        Ui.Canvas("sign-in").With<Canvas>(static canvas => canvas.SortingOrder = SortingOrder).With(screen).Children(
            Ui.Backdrop("shade").Hidden().StoreIn(out screen._background),
            Ui.Box("waiting", Styles.Blocker).Fill().With<Modal>().StoreIn(out screen._inputBlocker).Children(
                Ui.WaitingAnimation().Hidden().StoreIn(out screen._waitAnimation))).AddToScene();
        screen.StartWaiting();
        return screen;
    }

    /// <summary>Closes the sign-in screen, so that the farm receives touches again.</summary>
    public void Close() => Object.Destroy();

    /// <summary>Shows a dialog in place of the previous one.</summary>
    public SceneObject ShowDialog(UiBuilder dialog)
    {
        HideDialog(_dialogs.LastOrDefault());
        _background.SetActive(true);
        _dialogs.Add(dialog.AddToScene(Object));
        _inputBlocker.SetActive(false);
        return _dialogs[^1];
    }

    /// <summary>
    /// Removes a closed dialog. Also blocks input until the server has responded, unless another dialog has already opened.
    /// </summary>
    public void RemoveDialog(SceneObject dialog)
    {
        var wasOnTop = _dialogs[^1] == dialog;
        _dialogs.Remove(dialog);
        if (wasOnTop)
        {
            StartWaiting();
        }
    }

    /// <summary>Blocks input while the server is working.</summary>
    public void StartWaiting()
    {
        _waitingSince = Time.RealTime;
        _waitAnimation.SetActive(false);
        _inputBlocker.SetActive(true);
        _inputBlocker.MakeLastSibling();
    }

    /// <summary>
    /// Shows the topmost dialog again after the server has responded, so that the player can correct their input or continue.
    /// </summary>
    public void ShowTopDialog()
    {
        _inputBlocker.SetActive(false);
        _dialogs[^1].SetActive(true);
    }

    protected override void OnUpdate()
    {
        var isWaiting = _inputBlocker.ActiveSelf;
        if (isWaiting && !_waitAnimation.ActiveSelf && Time.RealTime - _waitingSince > WaitAnimationDelay)
        {
            HideDialog(_dialogs.LastOrDefault());
            _background.SetActive(true);
            _waitAnimation.SetActive(true);
        }
    }

    private static void HideDialog(SceneObject? dialog) => dialog?.SetActive(false);
}
