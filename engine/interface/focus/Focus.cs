namespace Nexo;

/// <summary>Manages the keyboard focus.</summary>
/// <remarks>
/// Tab and the arrow keys move the focus to every element that can be touched, without any code in the menus. A frame marks the focused
/// element until the player uses the mouse or a finger.
/// </remarks>
public static class Focus
{
    /// <summary>The focused element, or null.</summary>
    public static IFocusable? Owner => Own.Present?.Owner;

    /// <summary>The focused text field, or null. The host only activates input methods while there is one.</summary>
    public static ITextReceiver? Writer
    {
        get
        {
            Own.Refresh();
            return Owner as ITextReceiver;
        }
    }

    private static FocusState Own => Stage.Current.Focus;

    /// <summary>Sets the focus to an element, such as the text field of a new dialog.</summary>
    public static void Give(IFocusable owner) => Own.Enter(new FocusStop(owner, 0));

    /// <summary>Transfers the focus from an element to its replacement, such as a rebuilt list entry.</summary>
    public static void Pass(IFocusable from, IFocusable to) => Own.Replace(from, to);

    /// <summary>
    /// Returns whether the element that receives keys was already visible in a frame. If not, the key was not meant for that element.
    /// </summary>
    internal static bool WasIn(int picture)
    {
        Own.Refresh();
        Component? receiver = Own.Present?.Component ?? Modal.Uppermost;
        return receiver == null || receiver.IsIn(picture);
    }

    /// <summary>Returns whether a key is the second half of a double press that was not meant for the focused element.</summary>
    internal static bool IsStray(KeyPress press)
    {
        Own.Refresh();
        return Own.IsStray(press);
    }

    /// <summary>Handles a key. Returns true if the game must not receive the key.</summary>
    internal static bool Take(KeyPress press)
    {
        var state = Own;
        state.Refresh();
        return state.IsStray(press) || state.Offer(press) || state.Move(press) || Modal.IsOpen;
    }

    /// <summary>Clears the focus when the player uses the mouse or a finger, or moves the focus to the pressed text field.</summary>
    internal static void Follow(SceneObject? pressed)
    {
        Own.Forget();
        var textReceiver = EventSystem.Receiver<ITextReceiver>(pressed);
        if (textReceiver != null)
        {
            Give(textReceiver.Get<ITextReceiver>()!);
        }
    }
}
