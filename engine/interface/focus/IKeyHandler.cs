namespace Nexo;

/// <summary>A component that handles keys that its focused descendant has not handled.</summary>
public interface IKeyHandler
{
    /// <summary>Called when a key is pressed. If this returns false, the key is passed to the object's ancestors.</summary>
    bool OnKey(KeyPress press);
}
