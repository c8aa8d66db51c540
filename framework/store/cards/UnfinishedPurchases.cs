using Nexo;
using Vrelworks.Framework.Core.File;

namespace Quenza.Nexo.IAP;

/// <summary>A purchase that the player may have paid, or has paid when it has a transaction.</summary>
/// <param name="Begun">When he went to pay.</param>
internal sealed record UnfinishedPurchase(string ProductId, string? RequestId, string? TransactionId, DateTime Begun = default)
{
    private static readonly TimeSpan LongestPayment = TimeSpan.FromDays(1);

    /// <summary>Whether a bank may still be at work on it.</summary>
    public bool IsFresh() => Clock.UtcNow - Begun < LongestPayment;
}

/// <summary>
/// Remembers over a killed process what players may have paid and the game has not confirmed. While another program has the list open, it stays
/// as it is: what it still knows is asked or told again at a later start.
/// </summary>
internal sealed class UnfinishedPurchases
{
    private readonly EncryptedFile _file = new("card-purchases.bin");
    private readonly HashSet<string> _underWay = [];

    /// <summary>What was paid in earlier runs. The purchases of this one are told when they end.</summary>
    public IReadOnlyList<UnfinishedPurchase> Paid => [.. Earlier.Where(static purchase => purchase.TransactionId != null)];

    /// <summary>Purchases of which an earlier run never learned whether they were paid.</summary>
    public IReadOnlyList<UnfinishedPurchase> Unknown => [.. Earlier.Where(static purchase => purchase.TransactionId == null)];

    private IEnumerable<UnfinishedPurchase> Earlier => (TryRead() ?? []).Where(purchase => !_underWay.Contains(purchase.RequestId ?? ""));

    /// <summary>From now on the player can pay.</summary>
    /// <exception cref="IOException">The disk does not take it, or the list is in use, so a payment could be lost.</exception>
    public void Begin(string productId, string requestId)
    {
        _underWay.Add(requestId);
        Write([.. Read(), new UnfinishedPurchase(productId, requestId, null, Clock.UtcNow)]);
        if (!Read().Exists(purchase => purchase.RequestId == requestId))
        {
            throw new IOException("The purchase cannot be written down.");
        }
    }

    public void Pay(string? productId, string? requestId, string transactionId) => Change(list =>
    {
        list.RemoveAll(purchase => purchase.RequestId == requestId || purchase.TransactionId == transactionId);
        if (productId != null)
        {
            list.Add(new UnfinishedPurchase(productId, requestId, transactionId));
        }
    });

    /// <summary>Nothing was paid.</summary>
    public void Drop(string? requestId) => Change(list => list.RemoveAll(purchase => purchase.RequestId == requestId));

    public void Finish(string productId, string? transactionId) =>
        Change(list => list.RemoveAll(purchase => purchase.TransactionId == transactionId && purchase.ProductId == productId));

    /// <summary>A damaged list counts as empty.</summary>
    private List<UnfinishedPurchase> Read()
    {
        try
        {
            return _file.IsExists() && _file.ReadUnlessInUse() is { Length: > 0 } text
                ? RecordJson.Read<List<UnfinishedPurchase>>(text) ?? []
                : [];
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
            EngineConsole.LogWarning($"Another program uses the list of card purchases: {e.Message}");
            return null;
        }
    }

    private void Change(Action<List<UnfinishedPurchase>> change)
    {
        if (TryRead() is { } list)
        {
            var before = list.Count;
            change(list);
            if (list.Count > 0 || before > 0)
            {
                Write(list);
            }
        }
    }

    private void Write(List<UnfinishedPurchase> list) => _file.WriteAllText(RecordJson.Write(list));
}
