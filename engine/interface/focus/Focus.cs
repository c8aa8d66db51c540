namespace Nexo;

/// <summary>Manages the keyboard focus.</summary>
/// <remarks>
/// Tab and the arrow keys move the focus to every element that can be touched, without any code in the menus. A frame marks the focused
/// element until the player uses the mouse or a finger.
/// </remarks>
public static class Focus
{
    /// <summary>The focused element, or null.</summary>
    public static IFocusable? Owner => CurrentState.CurrentStop?.Owner;

    /// <summary>The focused text field, or null. The host only activates input methods while a text field has the focus.</summary>
    public static ITextReceiver? TextReceiver
    {
        get
        {
            CurrentState.Refresh();
            return Owner as ITextReceiver;
        }
    }

    private static FocusState CurrentState => Stage.Current.Focus;

    /// <summary>Sets the focus to an element, such as the text field of a new dialog.</summary>
    public static void MoveTo(IFocusable owner) => CurrentState.MoveTo(new FocusStop(owner, 0));

    /// <summary>Transfers the focus from an element to its replacement, such as a rebuilt list entry.</summary>
    public static void Transfer(IFocusable oldOwner, IFocusable newOwner) => CurrentState.ReplaceOwner(oldOwner, newOwner);

    /// <summary>Returns whether the element that receives a key press was already visible when the player pressed the key.</summary>
    /// <param name="frame">The number of the frame that was visible when the player pressed the key.</param>
    internal static bool WasReceiverVisibleIn(int frame)
    {
        CurrentState.Refresh();
        Component? receiver = CurrentState.CurrentStop?.Component ?? Modal.Topmost;
        return receiver == null || receiver.WasVisibleIn(frame);
    }

    /// <summary>
    /// Returns whether a press of Enter or Space is the second half of a double press that was not meant for the focused element.
    /// </summary>
    internal static bool IsAccidental(KeyPress press)
    {
        CurrentState.Refresh();
        return CurrentState.IsAccidental(press);
    }

    /// <summary>Handles a key. Returns true if the game must not receive the key.</summary>
    internal static bool HandleKey(KeyPress press)
    {
        var state = CurrentState;
        state.Refresh();
        return state.IsAccidental(press) || state.HandleKey(press) || state.MoveFocus(press) || Modal.IsOpen;
    }

    /// <summary>
    /// Clears the focus when the player presses the mouse or touches the screen. A pressed text field then receives the focus.
    /// </summary>
    internal static void HandlePress(SceneObject? pressedObject)
    {
        CurrentState.Clear();
        var textReceiver = EventSystem.FindReceiver<ITextReceiver>(pressedObject);
        if (textReceiver != null)
        {
            MoveTo(textReceiver.Get<ITextReceiver>()!);
        }
    }
}
