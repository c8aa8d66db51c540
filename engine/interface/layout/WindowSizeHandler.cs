namespace Nexo;

/// <summary>Calls an action when the component is added and whenever the window has changed, to adapt the object to the window.</summary>
/// <remarks>The action is called again when the component is first enabled, because it may depend on the canvas.</remarks>
internal sealed class WindowSizeHandler(Action configure) : Component
{
    private Rect _window;

    /// <summary>Calls the action if the window has changed since the last call of this method.</summary>
    internal void AdaptIfChanged()
    {
        if (_window != Rendering.Window)
        {
            _window = Rendering.Window;
            SafeInvoker.Run(configure);
        }
    }

    internal override void OnAttached() => SafeInvoker.Run(configure);

    protected override void OnEnabled()
    {
        Stage.Current.WindowSizeHandlers.Add(this);
        AdaptIfChanged();
    }

    protected override void OnDisabled() => Stage.Current.WindowSizeHandlers.Remove(this);
}
