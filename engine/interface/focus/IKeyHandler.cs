namespace Nexo;

/// <summary>A component that handles keys that its focused descendant has not handled.</summary>
/// <remarks>If nothing has the focus, keys are passed to the object of the topmost <see cref="Modal"/> and its ancestors.</remarks>
public interface IKeyHandler
{
    /// <summary>Called when a key is pressed. If this returns false, the key is passed to the object's ancestors.</summary>
    bool OnKey(KeyPress press);
}
