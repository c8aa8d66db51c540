namespace Nexo;

/// <summary>A component that hears of the keys that what has the focus below it leaves.</summary>
public interface IKeyHandler
{
    /// <summary>Whether the key is done with; otherwise it goes on to the objects above.</summary>
    bool OnKey(KeyPress press);
}
