using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <inheritdoc cref="IDialogRootViewController"/>
public sealed class DialogRootViewController : Component, IDialogRootViewController
{
    private Canvas _canvas = null!;
    private SceneObject? _window;

    /// <summary>Where the dialogs lie among all that lies over the game.</summary>
    public short SortingOrder
    {
        set => _canvas.SortingOrder = value;
    }

    /// <summary>A new root, hidden until it has something to show.</summary>
    public static DialogRootViewController Load()
    {
        var root = new DialogRootViewController();
        Ui.Canvas("Compliance").Out(out root._canvas).With(root).Wake();
        root.Object.KeepAcrossScenes();
        root.Object.SetActive(false);
        return root;
    }

    public void Show(Func<UiPart> build)
    {
        var isNew = !_window.Exists();
        Clear();
        Object.SetActive(true);
        _window = build().Wake(Object);
        if (isNew)
        {
            Sounds.Play("uiwindowopen");
        }
    }

    public void Clear()
    {
        _window?.Destroy();
        _window = null;
        Object.SetActive(false);
    }

    public void SetIsPrototype(bool value)
    {
    }

    public void DestroyAll() => Object.Destroy();
}
