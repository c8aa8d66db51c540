using Vrelworks.Framework.Core.Json;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Stores the progress of purchases on disk, so that they can be continued after a crash.</summary>
internal sealed class PurchaseJournal(IPersistencyService persistence)
{
    private const string Key = "store_purchase_journal";

    /// <summary>The maximum number of completed purchases to store.</summary>
    private const int MaxClosedTransactions = 100;

    /// <summary>
    /// Records that the player is buying a product. Without this entry, the purchase would later count as restored instead of new.
    /// </summary>
    public void AddPurchaseAttempt(string productId) => Update(entries => entries.Begun.Add(productId), isUrgent: true);

    public bool HasPurchaseAttempt(string productId) => Read().Begun.Contains(productId);

    public IReadOnlyList<string> GetPurchaseAttempts() => Read().Begun;

    /// <summary>Records that a payment has arrived. The entry is written to disk with the next save.</summary>
    public void AddPayment(string transactionId) => Update(entries => entries.Open.TryAdd(transactionId, false));

    /// <summary>Records that the player has received the product. The entry is written to disk with the next save.</summary>
    /// <remarks>The same save writes the list of purchases that the game still has to grant.</remarks>
    public void MarkAsGranted(string transactionId)
    {
        if (Read().Open.ContainsKey(transactionId))
        {
            Update(entries => entries.Open[transactionId] = true);
        }
    }

    public bool IsPurchaseGranted(string transactionId) => Read().Open.GetValueOrDefault(transactionId);

    /// <summary>
    /// Returns whether the purchase of a consumable has already been completed in the platform's shop. The shop may still report it again.
    /// </summary>
    public bool IsPurchaseClosed(string transactionId) => Read().Closed.Contains(transactionId);

    /// <summary>Records that a purchase has been completed in the platform's shop.</summary>
    public void MarkAsClosed(string productId, string transactionId) => Update(entries =>
    {
        entries.Begun.Remove(productId);
        if (entries.Open.Remove(transactionId))
        {
            entries.Closed.Add(transactionId);
            var surplusCount = Math.Max(0, entries.Closed.Count - MaxClosedTransactions);
            entries.Closed.RemoveRange(0, surplusCount);
        }
    });

    /// <summary>Removes one unfinished attempt to buy the product.</summary>
    public void RemovePurchaseAttempt(string productId) => Update(entries => entries.Begun.Remove(productId));

    /// <summary>Removes all unfinished attempts to buy the product.</summary>
    public void RemoveAllPurchaseAttempts(string productId) => Update(entries => entries.Begun.RemoveAll(startedProductId => startedProductId == productId));

    private Entries Read()
    {
        var json = persistence.GetString(Key, null);
        var entries = string.IsNullOrEmpty(json) ? null : json.Deserialize<Entries>();
        return entries ?? new Entries();
    }

    private void Update(Action<Entries> change, bool isUrgent = false)
    {
        var entries = Read();
        change(entries);
        persistence.SetString(Key, entries.Serialize(), isUrgent);
    }

    private sealed class Entries
    {
        /// <summary>The IDs of products that are being bought.</summary>
        public List<string> Begun { get; set; } = [];

        /// <summary>
        /// The payments for consumables that have not been completed in the platform's shop, keyed by transaction ID. The value is true if
        /// the player has received the product.
        /// </summary>
        public Dictionary<string, bool> Open { get; set; } = [];

        /// <summary>The transaction IDs of completed purchases of consumables, oldest first.</summary>
        public List<string> Closed { get; set; } = [];
    }
}
