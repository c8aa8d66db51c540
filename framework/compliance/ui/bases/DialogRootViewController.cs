using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <inheritdoc cref="IDialogRootViewController"/>
public sealed class DialogRootViewController : Component, IDialogRootViewController
{
    /// <summary>The answer to one dialog often opens the next one, a frame later.</summary>
    private const int FramesUntilNext = 2;
    private Canvas _canvas = null!;
    private SceneObject? _window;
    private int _framesLeft;

    public bool IsPrototype { get; set; }

    public string Logo => IsPrototype ? "fruits/tomato" : "title/logo";

    /// <summary>Where the dialogs lie among all that lies over the game; above all else unless it is said.</summary>
    public short SortingOrder
    {
        set => _canvas.SortingOrder = value;
    }

    /// <summary>A new root, hidden until it has something to show. It fills the whole window, in whatever shape that is.</summary>
    public static DialogRootViewController Load()
    {
        var root = new DialogRootViewController();
        Ui.Canvas("Compliance").Out(out root._canvas).With(root).Wake();
        (root._canvas.Mode, root.SortingOrder) = (CanvasMode.Window, short.MaxValue);
        root.Object.KeepAcrossScenes();
        root.Object.SetActive(false);
        return root;
    }

    public void Show(UiPart window)
    {
        if (_window.Exists())
        {
            // The game behind stays as dim as it is.
            window.Object.Get<FadeIn>()?.Remove();
            _window.Destroy();
        }
        else
        {
            Sounds.Play("uiwindowopen");
        }

        _framesLeft = 0;
        Object.SetActive(true);
        _window = window.Wake(Object);
    }

    public void Clear() => _framesLeft = FramesUntilNext;

    public void DestroyAll() => Object.Destroy();

    protected override void OnLateUpdate()
    {
        if (_framesLeft > 0 && --_framesLeft == 0)
        {
            _window?.Destroy();
            _window = null;
            Object.SetActive(false);
            Sounds.Play("uiclose");
        }
    }
}
