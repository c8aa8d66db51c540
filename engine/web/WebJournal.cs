namespace Nexo;

/// <summary>Stores the latest requests and their responses for the developer console. Can be called from any thread.</summary>
public static class WebJournal
{
    private const int Capacity = 50;
    private static readonly Queue<WebJournalEntry> Entries = new();

    static WebJournal() => StaticState.OnReset(Clear);

    /// <summary>Returns the latest requests, the oldest first.</summary>
    public static WebJournalEntry[] Read()
    {
        lock (Entries)
        {
            return [.. Entries];
        }
    }

    public static void Clear()
    {
        lock (Entries)
        {
            Entries.Clear();
        }
    }

    internal static void Add(WebJournalEntry entry)
    {
        lock (Entries)
        {
            if (Entries.Count == Capacity)
            {
                Entries.Dequeue();
            }

            Entries.Enqueue(entry);
        }
    }
}
