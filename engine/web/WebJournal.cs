namespace Nexo;

/// <summary>Stores the latest requests and their responses for the developer console. Can be called from any thread.</summary>
public static class WebJournal
{
    private const int Capacity = 50;
    private static readonly Queue<WebRecord> Records = new();

    static WebJournal() => StaticState.OnReset(Clear);

    /// <summary>Returns the latest requests, the oldest first.</summary>
    public static WebRecord[] Read()
    {
        lock (Records)
        {
            return [.. Records];
        }
    }

    public static void Clear()
    {
        lock (Records)
        {
            Records.Clear();
        }
    }

    internal static void Add(WebRecord record)
    {
        lock (Records)
        {
            if (Records.Count == Capacity)
            {
                Records.Dequeue();
            }

            Records.Enqueue(record);
        }
    }
}
