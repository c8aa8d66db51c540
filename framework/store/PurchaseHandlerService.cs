/*
 * Keeps a list of paid products until the game commits them. Awake subscribes to completed
 * purchases and loads the list from the persistency service. After that the list in memory answers
 * the queries, and each change writes it out whole as JSON.
 */
using Newtonsoft.Json;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.IAP;

public class PurchaseHandlerService : AbstractService, IPurchaseHandlerService
{
    /// <summary>
    /// Purchases saved by earlier runs are found only under this exact key.
    /// </summary>
    private const string Key = "PurchaseHandlerPersistencyKey";

    [ServiceDependency(typeof(IStoreService))]
    private readonly IStoreService? _storeService = null;

    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _persistencyService = null;

    private List<PurchaseInfo> _purchases = [];

    public void Awake()
    {
        _storeService!.OnPurchaseComplete += Keep;
        _purchases = Read();
    }

    public void Start()
    {
    }

    public void Destroy() => _storeService!.OnPurchaseComplete -= Keep;

    public bool HasUnhandledPurchaseItem() => _purchases.Count > 0;

    /// <summary>
    /// The array is a copy, so the caller can commit purchases while looping over it.
    /// </summary>
    public PurchaseInfo[]? GetPurchaseItemList() => _purchases.Count > 0 ? [.. _purchases] : null;

    public bool Commit(string storeProductId)
    {
        // One entry goes per call: after two purchases of the same product, one Commit leaves the
        // second.
        var place = _purchases.FindIndex(purchase => purchase.ProductId == storeProductId);
        if (place < 0)
        {
            return false;
        }

        _purchases.RemoveAt(place);
        Save();
        return true;
    }

    public void CommitAll()
    {
        if (_purchases.Count > 0)
        {
            _purchases.Clear();
            Save();
        }
    }

    private void Keep(string productId)
    {
        // Duplicates are kept on purpose of counting, as each entry stands for one payment.
        _purchases.Add(new PurchaseInfo { ProductId = productId });
        Save();
    }

    private void Save()
    {
        var text = _purchases.Count > 0 ? JsonConvert.SerializeObject(new Root { purchaseInfoList = _purchases }) : "";
        _persistencyService!.SetString(Key, text, true);
    }

    private List<PurchaseInfo> Read()
    {
        try
        {
            var text = _persistencyService!.GetString(Key, null) ?? "";
            // A null root or a null list both become an empty list, so _purchases is never null.
            return JsonConvert.DeserializeObject<Root>(text)?.purchaseInfoList ?? [];
        }
        catch (JsonException e)
        {
            logger.Error("The kept purchases cannot be read.", e);
            return [];
        }
    }

    private sealed class Root
    {
        /// <summary>
        /// The field name is also the JSON property name, so renaming it would make saved lists
        /// load as empty.
        /// </summary>
        public List<PurchaseInfo>? purchaseInfoList;
    }
}
