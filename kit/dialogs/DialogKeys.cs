using Nexo;

namespace Kit;

/// <summary>Hears the keys that nothing in a dialog uses.</summary>
/// <param name="refuse">What Escape does; nothing where only an answer closes the dialog.</param>
/// <param name="beginsWithField">Whether the first field has the keyboard from the start.</param>
public sealed class DialogKeys(Action? refuse, bool beginsWithField = true) : Component, IKeyHandler
{
    /// <summary>Escape never accepts. Enter does, but only behind what the player has written.</summary>
    public bool OnKey(KeyPress press)
    {
        if (press.Key == Key.Back)
        {
            refuse?.Invoke();
        }
        else if (press.Key == Key.Enter && Focus.Owner is TextField { Text.Length: > 0 })
        {
            Object.GetAllInChildren<DialogButtons>().LastOrDefault()?.Main?.Click();
        }

        return press.Key is Key.Back or Key.Enter;
    }

    protected override void OnStart()
    {
        if (beginsWithField && Object.GetInChildren<TextField>() is { } field)
        {
            Focus.Give(field);
        }
    }
}
