using Vrelworks.Framework.Core.Json;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Remembers over a killed process how far purchases have come, and which of them are over.</summary>
internal sealed class PurchaseJournal(IPersistencyService persistence)
{
    private const string Key = "store_purchase_journal";

    /// <summary>So many closed purchases are known again.</summary>
    private const int Memory = 100;

    /// <summary>A product goes to the platform. When it comes back, it is a sale, and not restored.</summary>
    public void Begin(string productId) => Change(entries => entries.Begun.Add(productId), isUrgent: true);

    public bool HasBegun(string productId) => Read().Begun.Contains(productId);

    public IReadOnlyList<string> GetBegun() => Read().Begun;

    /// <summary>A payment has arrived. The next one who saves anything saves this as well.</summary>
    public void Open(string transactionId) => Change(entries => entries.Open.TryAdd(transactionId, false));

    /// <summary>The game has given the player what he paid for. Saved together with the list that the purchase leaves.</summary>
    public void Commit(string transactionId)
    {
        if (Read().Open.ContainsKey(transactionId))
        {
            Change(entries => entries.Open[transactionId] = true);
        }
    }

    public bool IsCommitted(string transactionId) => Read().Open.GetValueOrDefault(transactionId);

    /// <summary>Whether a payment was closed before. The platform may deliver it once more.</summary>
    public bool IsClosed(string transactionId) => Read().Closed.Contains(transactionId);

    /// <summary>The purchase is closed, or has failed.</summary>
    public void End(string productId, string transactionId = "") => Change(entries =>
    {
        entries.Begun.Remove(productId);
        if (entries.Open.Remove(transactionId))
        {
            entries.Closed.Add(transactionId);
            entries.Closed.RemoveRange(0, Math.Max(0, entries.Closed.Count - Memory));
        }
    });

    /// <summary>No attempt at this product counts any more.</summary>
    public void EndAll(string productId) => Change(entries => entries.Begun.RemoveAll(begun => begun == productId));

    private Entries Read() => persistence.GetString(Key, null) is { Length: > 0 } text ? text.Deserialize<Entries>() ?? new() : new();

    private void Change(Action<Entries> change, bool isUrgent = false)
    {
        var entries = Read();
        change(entries);
        persistence.SetString(Key, entries.Serialize(), isUrgent);
    }

    private sealed class Entries
    {
        /// <summary>Products.</summary>
        public List<string> Begun { get; set; } = [];

        /// <summary>Transactions, and whether their goods have been given.</summary>
        public Dictionary<string, bool> Open { get; set; } = [];

        /// <summary>Transactions of things that are used up, the latest last.</summary>
        public List<string> Closed { get; set; } = [];
    }
}
