using System.Text;
using Nexo;

namespace Outside.Shop;

/// <summary>How far a purchase has come.</summary>
public enum ShopPurchaseState
{
    /// <summary>Somebody else has to approve it.</summary>
    Deferred,

    /// <summary>Paid, and told to the program until that confirms it.</summary>
    Open,
    Closed,
}

/// <summary>A purchase as the shop has written it down.</summary>
public sealed class ShopPurchase
{
    public string OrderId { get; init; } = "";

    public string Token { get; init; } = "";

    public string ProductId { get; init; } = "";

    public ShopArticleKind Kind { get; init; }

    public DateTime Date { get; init; }

    /// <summary>A subscription ends after its running period.</summary>
    public DateTime? CancelDate { get; set; }

    public ShopPurchaseState State { get; set; }
}

/// <summary>
/// The books of the practice shop: who has paid what. They belong to the shop, not to the game, and stay when the player's data go, or nothing
/// could ever be restored.
/// </summary>
internal sealed class ShopLedger
{
    private string _file = "";

    public bool IsShopClosed { get; set; }

    public List<ShopPurchase> Purchases { get; init; } = [];

    /// <summary>Books that cannot be read are put aside, not thrown away. While another program keeps them to itself, the shop is closed.</summary>
    public static ShopLedger Open(string file)
    {
        ShopLedger? ledger = null;
        try
        {
            ledger = File.Exists(file) ? RecordJson.Read<ShopLedger>(AtomicFile.ReadText(file)) : null;
        }
        catch (IOException e) when (LockedFile.IsInUse(e))
        {
            EngineConsole.LogError($"The practice shop is closed, because another program uses its books: {e.Message}");
            return new ShopLedger { IsShopClosed = true };
        }
        catch (Exception e) when (e is JsonFormatException or IOException or UnauthorizedAccessException)
        {
            EngineConsole.LogError($"The books of the practice shop cannot be read and are kept as {file}.unreadable. {e.Message}");
            Guard.Run(() => File.Move(file, file + ".unreadable", overwrite: true));
        }

        ledger ??= new ShopLedger();
        ledger._file = file;
        return ledger;
    }

    /// <summary>The disk has all when this returns; false when it refuses, and then still has what it had.</summary>
    public bool Save()
    {
        if (_file.Length == 0)
        {
            return false;
        }

        var fresh = _file + ".tmp";
        try
        {
            using (var stream = File.Create(fresh))
            {
                stream.Write(Encoding.UTF8.GetBytes(RecordJson.Write(this)));
                stream.Flush();
                DiskFlush.Flush(stream.SafeFileHandle);
            }

            AtomicFile.Replace(fresh, _file);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineConsole.LogError($"The practice shop cannot write its books: {e.Message}");
            return false;
        }
    }
}
