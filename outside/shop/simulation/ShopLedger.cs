using System.Text;
using Nexo;

namespace Outside.Shop;

/// <summary>The state of a purchase. Stored as a number.</summary>
public enum ShopPurchaseState
{
    /// <summary>The purchase is not paid yet, because another person, such as a parent, must approve it first.</summary>
    Deferred,

    /// <summary>
    /// The purchase is paid, but the program has not confirmed it. It is reported again each time the program opens the shop.
    /// </summary>
    Unconfirmed,
    Confirmed,
}

/// <summary>A purchase in the ledger of the simulated shop.</summary>
public sealed class ShopPurchase
{
    public string OrderId { get; init; } = "";

    public string Token { get; init; } = "";

    public string ProductId { get; init; } = "";

    public ShopProductKind Kind { get; init; }

    public DateTime Date { get; init; }

    /// <summary>
    /// When the player cancelled the subscription, or null if they have not. A cancelled subscription remains valid until the end of its
    /// period.
    /// </summary>
    public DateTime? CancelDate { get; set; }

    public ShopPurchaseState State { get; set; }
}

/// <summary>The stored list of all purchases in the simulated shop.</summary>
/// <remarks>
/// The ledger belongs to the shop and not to the player's data. Purchases can therefore still be restored after that data is deleted.
/// </remarks>
internal sealed class ShopLedger
{
    private string _path = "";

    public bool IsShopClosed { get; set; }

    public List<ShopPurchase> Purchases { get; init; } = [];

    /// <summary>
    /// Opens the ledger. A damaged file is renamed and replaced by an empty ledger. If another program is using the file or the user may
    /// not read it, the returned ledger is empty and the shop is closed.
    /// </summary>
    public static ShopLedger Load(string file)
    {
        ShopLedger? ledger = null;
        try
        {
            ledger = File.Exists(file) ? RecordJson.Read<ShopLedger>(AtomicFile.ReadText(file)) : null;
        }
        catch (Exception e) when (LockedFile.IsInUse(e) || e is UnauthorizedAccessException)
        {
            EngineConsole.LogError($"The simulated shop is closed, because its ledger cannot be used at the moment: {e.Message}");
            return new ShopLedger { IsShopClosed = true };
        }
        catch (Exception e) when (e is JsonFormatException or IOException)
        {
            EngineConsole.LogError($"The ledger of the simulated shop cannot be read and is kept as {file}.unreadable. {e.Message}");
            SafeInvoker.Run(() => File.Move(file, file + ".unreadable", overwrite: true));
        }

        ledger ??= new ShopLedger();
        ledger._path = file;
        return ledger;
    }

    /// <summary>Writes the ledger to disk and returns whether that worked. After a failure, the previous file still exists.</summary>
    public bool Save()
    {
        // The path is empty if the ledger was inaccessible at startup. In this case, the stored purchases must not be overwritten.
        if (_path.Length == 0)
        {
            return false;
        }

        var newPath = _path + ".tmp";
        try
        {
            using (var stream = File.Create(newPath))
            {
                stream.Write(Encoding.UTF8.GetBytes(RecordJson.Write(this)));
                stream.Flush();
                DiskFlush.Flush(stream.SafeFileHandle);
            }

            AtomicFile.Replace(newPath, _path);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineConsole.LogError($"The ledger of the simulated shop cannot be written: {e.Message}");
            return false;
        }
    }
}
