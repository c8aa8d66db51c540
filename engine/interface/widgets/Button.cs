namespace Nexo;

/// <summary>Raises an event when it is clicked.</summary>
public sealed class Button : Pressable
{
    /// <summary>Raised when the button is clicked. Event handlers are called in the order in which they were added.</summary>
    public event Action? Clicked;

    public void RemoveListeners() => Clicked = null;

    protected override void OnClick() => SafeInvoker.Raise(Clicked);
}
