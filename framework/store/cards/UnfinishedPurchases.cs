using Nexo;
using Vrelworks.Framework.Core.File;

namespace Quenza.Nexo.IAP;

/// <summary>
/// A card purchase that the game has not confirmed yet. If there is no transaction ID, it is unknown whether the player has paid.
/// </summary>
/// <param name="Begun">When the payment started. Not set if the player has paid.</param>
internal sealed record UnfinishedPurchase(string ProductId, string? RequestId, string? TransactionId, DateTime Begun = default)
{
    private static readonly TimeSpan MaxProcessingTime = TimeSpan.FromDays(1);

    /// <summary>Returns whether the bank may still be processing the payment.</summary>
    public bool MayBeProcessing() => Clock.UtcNow - Begun < MaxProcessingTime;
}

/// <summary>Stores card purchases on disk until the game has confirmed them, so that they survive a crash.</summary>
/// <remarks>
/// If another program is using the file or the user may not read it, changes are not saved. The affected purchases are then checked or
/// reported at a later start.
/// </remarks>
internal sealed class UnfinishedPurchases
{
    private readonly EncryptedFile _file = new("card-purchases.bin");
    private readonly HashSet<string> _currentRequestIds = [];

    /// <summary>The paid purchases from earlier runs. Purchases from the current run are reported as soon as they are complete.</summary>
    public IReadOnlyList<UnfinishedPurchase> PaidPurchases => [.. PurchasesFromEarlierRuns.Where(static purchase => purchase.TransactionId != null)];

    /// <summary>The purchases from earlier runs whose result is unknown.</summary>
    public IReadOnlyList<UnfinishedPurchase> UnresolvedPurchases => [.. PurchasesFromEarlierRuns.Where(static purchase => purchase.TransactionId == null)];

    private IEnumerable<UnfinishedPurchase> PurchasesFromEarlierRuns =>
        (TryRead() ?? []).Where(purchase => !_currentRequestIds.Contains(purchase.RequestId ?? ""));

    /// <summary>Stores a purchase before the player can pay.</summary>
    /// <exception cref="IOException">
    /// The list of unfinished purchases cannot be read or saved, so a payment could be lost.
    /// </exception>
    public void Add(string productId, string requestId)
    {
        _currentRequestIds.Add(requestId);
        Write([.. Read(), new UnfinishedPurchase(productId, requestId, TransactionId: null, Clock.UtcNow)]);
        if (!Read().Exists(purchase => purchase.RequestId == requestId))
        {
            throw new IOException("The purchase could not be saved, so the payment was not started.");
        }
    }

    /// <summary>
    /// Records that the player has paid for a purchase. If <paramref name="productId"/> is null because the product is unknown, removes the
    /// purchase instead.
    /// </summary>
    public void MarkAsPaid(string? productId, string? requestId, string transactionId) => Update(purchases =>
    {
        purchases.RemoveAll(purchase => purchase.RequestId == requestId || purchase.TransactionId == transactionId);
        if (productId != null)
        {
            purchases.Add(new UnfinishedPurchase(productId, requestId, transactionId));
        }
    });

    /// <summary>Removes a purchase that was not paid for.</summary>
    public void Remove(string? requestId) => Update(purchases => purchases.RemoveAll(purchase => purchase.RequestId == requestId));

    public void RemoveFinished(string productId, string? transactionId) =>
        Update(purchases => purchases.RemoveAll(purchase => purchase.TransactionId == transactionId && purchase.ProductId == productId));

    /// <summary>Returns the stored list, or an empty list if the file is damaged.</summary>
    private List<UnfinishedPurchase> Read()
    {
        try
        {
            var json = _file.IsExists() ? _file.ReadOrThrowIfInaccessible() : null;
            return string.IsNullOrEmpty(json) ? [] : RecordJson.Read<List<UnfinishedPurchase>>(json) ?? [];
        }
        catch (JsonFormatException)
        {
            return [];
        }
    }

    private List<UnfinishedPurchase>? TryRead()
    {
        try
        {
            return Read();
        }
        catch (IOException e)
        {
            EngineConsole.LogWarning($"The list of card purchases cannot be read at the moment: {e.Message}");
            return null;
        }
    }

    private void Update(Action<List<UnfinishedPurchase>> change)
    {
        if (TryRead() is not { } purchases)
        {
            // TryRead has logged the reason. The stored list stays as it is, and the next start checks its purchases again.
            return;
        }

        var wasEmpty = purchases.Count == 0;
        change(purchases);

        // Avoids creating a file for an empty list.
        var isStillEmpty = wasEmpty && purchases.Count == 0;
        if (!isStillEmpty)
        {
            Write(purchases);
        }
    }

    private void Write(List<UnfinishedPurchase> purchases) => _file.WriteAllText(RecordJson.Write(purchases));
}
