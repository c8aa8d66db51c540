namespace Nexo;

/// <summary>A component that handles keys that its focused descendant has not handled.</summary>
public interface IKeyHandler
{
    /// <summary>Handles a key. Returns false to pass the key to the ancestors of the object.</summary>
    bool OnKey(KeyPress press);
}
