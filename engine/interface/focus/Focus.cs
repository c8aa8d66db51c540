namespace Nexo;

/// <summary>
/// What the keyboard speaks to. Tab and the arrows move it over everything that a finger can reach, without the menus doing anything;
/// a frame shows where it is until the player goes back to mouse or finger.
/// </summary>
public static class Focus
{
    /// <summary>What has the focus, if anything.</summary>
    public static IFocusable? Owner => Own.Present?.Owner;

    /// <summary>What takes typed text now; the host opens input methods only then.</summary>
    public static ITextReceiver? Writer
    {
        get
        {
            Own.Refresh();
            return Owner as ITextReceiver;
        }
    }

    private static FocusState Own => Stage.Current.Focus;

    /// <summary>Gives the focus to something that will be used next, such as the text field of a window that opens.</summary>
    public static void Give(IFocusable owner) => Own.Enter(new FocusStop(owner, 0));

    /// <summary>Lets something take the place of what it replaces, such as a line of a list that is written anew.</summary>
    public static void Pass(IFocusable from, IFocusable to) => Own.Replace(from, to);

    /// <summary>Whether what would hear of a key was there in a picture of that number; otherwise the key was meant for something else.</summary>
    internal static bool WasIn(int picture)
    {
        Own.Refresh();
        return (Own.Present?.Component ?? Modal.Uppermost)?.IsIn(picture) != false;
    }

    /// <summary>Whether a key comes too soon to be meant for what has the focus now.</summary>
    internal static bool IsStray(KeyPress press)
    {
        Own.Refresh();
        return Own.IsStray(press);
    }

    /// <summary>Whether a key is used, or kept from the game, by what has the focus or lies over the game.</summary>
    internal static bool Take(KeyPress press)
    {
        var own = Own;
        own.Refresh();
        return own.IsStray(press) || own.Offer(press) || own.Move(press) || Modal.IsOpen;
    }

    /// <summary>A finger or the mouse takes over. The focus goes with it where one writes.</summary>
    internal static void Follow(SceneObject? pressed)
    {
        Own.Forget();
        if (EventSystem.Receiver<ITextReceiver>(pressed) is { } receiver)
        {
            Give(receiver.Get<ITextReceiver>()!);
        }
    }
}
