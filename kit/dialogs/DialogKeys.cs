using Nexo;

namespace Kit;

/// <summary>Handles the keys that no element of a dialog has handled.</summary>
/// <param name="refuse">Called when Escape is pressed, or null if only a button closes the dialog.</param>
/// <param name="beginsWithField">Whether the first text field has the focus when the dialog opens.</param>
public sealed class DialogKeys(Action? refuse, bool beginsWithField = true) : Component, IKeyHandler
{
    /// <summary>Cancels the dialog on Escape. Enter clicks the recommended button, but only if the focused text field is not empty.</summary>
    public bool OnKey(KeyPress press)
    {
        if (press.Key == Key.Back)
        {
            refuse?.Invoke();
        }
        else if (press.Key == Key.Enter && Focus.Owner is TextField { Text.Length: > 0 })
        {
            Object.GetAllInChildren<Answers>().LastOrDefault()?.Main?.Click();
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
