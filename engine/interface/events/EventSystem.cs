namespace Nexo;

/// <summary>Brings pointer events to the interface.</summary>
public static class EventSystem
{
    internal static void Process()
    {
    }
}
