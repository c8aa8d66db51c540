using Nexo;

namespace Kit;

/// <summary>Handles key presses that no element of the dialog has handled, such as Escape.</summary>
/// <param name="onCancel">Called when Escape is pressed, or null if only a button closes the dialog.</param>
/// <param name="focusesFirstField">Whether the first text field has the focus when the dialog opens.</param>
public sealed class DialogKeyHandler(Action? onCancel, bool focusesFirstField = true) : Component, IKeyHandler
{
    /// <summary>
    /// Cancels the dialog if the player presses Escape. Enter clicks the recommended button, but only if a text field that contains text
    /// has the focus.
    /// </summary>
    public bool OnKey(KeyPress press)
    {
        switch (press.Key)
        {
            case Key.Escape:
                onCancel?.Invoke();
                return true;
            case Key.Enter:
                var isFilledFieldFocused = Focus.Owner is TextField { Text.Length: > 0 };
                if (isFilledFieldFocused)
                {
                    // If the dialog has several rows of buttons, the last one is at its lower end.
                    var buttonRow = Object.GetAllInChildren<DialogButtons>().LastOrDefault();
                    buttonRow?.RecommendedButton?.Click();
                }

                return true;
            default:
                return false;
        }
    }

    protected override void OnStart()
    {
        var field = focusesFirstField ? Object.GetInChildren<TextField>() : null;
        if (field != null)
        {
            Focus.MoveTo(field);
        }
    }
}
