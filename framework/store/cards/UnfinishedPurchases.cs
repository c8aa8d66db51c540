using Nexo;
using Vrelworks.Framework.Core.File;

namespace Quenza.Nexo.IAP;

/// <summary>A purchase that the player may have paid, or has paid when it has a transaction.</summary>
internal sealed record UnfinishedPurchase(string ProductId, string? RequestId, string? TransactionId);

/// <summary>Remembers over a killed process what players may have paid and the game has not confirmed.</summary>
internal sealed class UnfinishedPurchases
{
    private readonly EncryptedFile _file = new("card-purchases.bin");
    private readonly HashSet<string> _underWay = [];

    /// <summary>What was paid in earlier runs. The purchases of this one are told when they end.</summary>
    public IReadOnlyList<UnfinishedPurchase> Paid => [.. Earlier.Where(static purchase => purchase.TransactionId != null)];

    /// <summary>Purchases of which an earlier run never learned whether they were paid.</summary>
    public IReadOnlyList<UnfinishedPurchase> Unknown => [.. Earlier.Where(static purchase => purchase.TransactionId == null)];

    private IEnumerable<UnfinishedPurchase> Earlier => Read().Where(purchase => !_underWay.Contains(purchase.RequestId ?? ""));

    /// <summary>From now on the player can pay.</summary>
    /// <exception cref="IOException">The disk does not take it, so a payment could be lost.</exception>
    public void Begin(string productId, string requestId)
    {
        _underWay.Add(requestId);
        Change(list => list.Add(new UnfinishedPurchase(productId, requestId, null)));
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

    private List<UnfinishedPurchase> Read()
    {
        try
        {
            return _file.IsExists() && _file.ReadAllText() is { Length: > 0 } text
                ? RecordJson.Read<List<UnfinishedPurchase>>(text) ?? []
                : [];
        }
        catch (JsonFormatException)
        {
            return [];
        }
    }

    private void Change(Action<List<UnfinishedPurchase>> change)
    {
        var list = Read();
        var before = list.Count;
        change(list);
        if (list.Count > 0 || before > 0)
        {
            _file.WriteAllText(RecordJson.Write(list));
        }
    }
}
