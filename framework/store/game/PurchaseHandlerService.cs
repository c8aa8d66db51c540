/*
 * Keeps a list of paid purchases in memory and on disk until the game commits them, and tells
 * callers whether the store has opened. Awake must run first: it creates the journal, registers
 * for the store's events and loads the stored list. Each completed purchase is added and saved,
 * and each commit marks the purchase in the journal, removes it from the list and saves again.
 * Separately, the first caller that waits for the store creates a task, which later callers share
 * until a result arrives.
 */
using Vrelworks.Framework.Core.Json;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Threading;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.IAP;

public class PurchaseHandlerService : AbstractService, IPurchaseHandlerService
{
    /// <summary>
    /// Purchases that are already on disk are found only under this key, so changing it would lose
    /// sight of them.
    /// </summary>
    private const string Key = "PurchaseHandlerPersistencyKey";

    [ServiceDependency(typeof(IStoreService))]
    private readonly IStoreService? _storeService = null;

    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _persistencyService = null;

    /// <summary>
    /// The object itself is not null, but its purchaseInfoList is null after the last purchase has
    /// been committed.
    /// </summary>
    private PurchaseDataRoot _data = new();
    private PurchaseJournal? _journal;
    /// <summary>
    /// Null until the store reports its first result. A later result replaces it: after a failure
    /// callers get false at once, and after a successful retry they get true.
    /// </summary>
    private bool? _storeInitializationResult;
    private TaskCompletionSource<bool>? _initializationCompletion;

    public void Awake()
    {
        _journal = new PurchaseJournal(_persistencyService!);
        _storeService!.AddPurchaseCompleteHandler(OnPurchaseCompleted);
        _storeService.AddInitializedHandler(_ => OnStoreInitializationFinished(true));
        _storeService.AddInitializeFailedHandler(_ => OnStoreInitializationFinished(false));
        // The list must be loaded before a purchase is saved, because saving overwrites the stored
        // value with the list in memory.
        GetPurchaseInfoFromLocalDb();
    }

    public void Start()
    {
    }

    /// <summary>Clears the list of purchases in memory. The purchases on disk are kept.</summary>
    public void Destroy() => _data = new PurchaseDataRoot();

    public void EnsureStoreInitialization(Action<bool>? onInitialization)
    {
        if (_storeInitializationResult is { } hasSucceeded)
        {
            onInitialization?.Invoke(hasSucceeded);
        }
        else
        {
            // Result does not block here, because the continuation runs only once the task has
            // completed.
            WaitForStoreInitialization().ContinueOnMainThread((task, _) => onInitialization?.Invoke(task.Result));
        }
    }

    public Task<bool> WaitForStoreInitialization()
    {
        if (_storeInitializationResult is { } hasSucceeded)
        {
            logger.Debug("WaitForStoreInitialization: Store already initialized.");
            return Task.FromResult(hasSucceeded);
        }

        logger.Debug(_initializationCompletion == null
            ? "WaitForStoreInitialization: Starting Store Initialization listener."
            : "WaitForStoreInitialization: Waiting existing task to resolve.");
        _initializationCompletion ??= new TaskCompletionSource<bool>();
        return _initializationCompletion.Task;
    }

    public bool HasUnhandledPurchaseItem() => _data.purchaseInfoList is { Count: > 0 };

    /// <summary>
    /// The array is new, so a caller can reorder it, or commit purchases while looping over it,
    /// without disturbing the list.
    /// </summary>
    public PurchaseInfo[]? GetPurchaseItemList() => _data.purchaseInfoList?.ToArray();

    /// <summary>Returns the paid products that the game has not granted yet and that are still for sale, or null if there are none.</summary>
    public StoreProduct[]? GetStoreItemList()
    {
        // ToDictionary throws on a duplicate key, so repeated product IDs are dropped first and
        // the first product with each ID is kept.
        var productsById = _storeService!.Products
            .DistinctBy(static product => product.ProductId)
            .ToDictionary(static product => product.ProductId);
        var purchasedProducts = new List<StoreProduct>();
        // Goes through purchases, not products, so a product bought twice is returned twice. With
        // A, B and A stored and only A for sale, the result is A, A.
        foreach (var purchase in _data.purchaseInfoList ?? [])
        {
            if (productsById.TryGetValue(purchase.ProductId, out var product))
            {
                purchasedProducts.Add(product);
            }
        }

        return purchasedProducts.Count > 0 ? [.. purchasedProducts] : null;
    }

    /// <summary>Records that the game has granted all paid products.</summary>
    public void CommitAll()
    {
        if (!HasUnhandledPurchaseItem())
        {
            logger.Debug("CommitAll: Not found any product that is unhandled.");
            return;
        }

        logger.Debug("CommitAll: Committing all products.");
        // The journal needs the transaction IDs, so the purchases are marked before Clear empties
        // the list.
        _data.purchaseInfoList!.ForEach(MarkAsGrantedInJournal);
        _data.purchaseInfoList.Clear();
        SavePurchaseInfoToLocalDb();
    }

    public bool Commit(StoreProduct storeProduct) => Commit(storeProduct.ProductId);

    /// <summary>Records that the game has granted a paid product. Returns false if there is no such purchase.</summary>
    public bool Commit(string storeProductId)
    {
        if (!HasUnhandledPurchaseItem())
        {
            return false;
        }

        logger.Debug("Commit: Committing following product id {0}", storeProductId);
        // Finds the oldest purchase of the product. If the product is stored twice, one call
        // commits one of them and the other stays until the next call.
        if (_data.purchaseInfoList!.Find(purchase => purchase.ProductId == storeProductId) is not { } storedPurchase)
        {
            return false;
        }

        MarkAsGrantedInJournal(storedPurchase);
        _data.purchaseInfoList.Remove(storedPurchase);
        SavePurchaseInfoToLocalDb();
        return true;
    }

    /// <summary>Stores a paid purchase until the game has granted the product.</summary>
    private void OnPurchaseCompleted(StoreProduct storeProduct)
    {
        logger.Debug("OnPurchaseCompleted: new purchase completed received: {0}", storeProduct.ProductId);
        _data.purchaseInfoList ??= [];
        var transactionId = storeProduct.TransactionId;
        // Only a transaction ID that is not empty can identify a repeated report. The same ID
        // reported twice gives one entry, while two purchases with empty IDs give two.
        var isAlreadyStored = transactionId.Length > 0 && _data.purchaseInfoList.Exists(purchase => purchase.TransactionId == transactionId);
        if (!isAlreadyStored)
        {
            _data.purchaseInfoList.Add(new PurchaseInfo(storeProduct));
        }

        // The platform's shop reports a payment again until the purchase has been confirmed. The list is saved each time, because an
        // earlier attempt may have failed.
        if (!SavePurchaseInfoToLocalDb())
        {
            // The entry stays in memory after a failed save, so a repeated report with the same
            // transaction ID adds nothing and only tries the save again.
            throw new IOException("The purchase could not be saved: " + storeProduct.ProductId);
        }
    }

    private void OnStoreInitializationFinished(bool hasSucceeded)
    {
        logger.Debug(hasSucceeded
            ? "OnStoreInitializationSuccess: Store initialization success."
            : "OnStoreInitializationFail: Store initialization failed.");
        // The result is stored and the field cleared before SetResult, because code that waits may
        // run inside that call and must see the final state. Clearing also keeps a second result
        // from completing the same task again, which would throw.
        _storeInitializationResult = hasSucceeded;
        var initialization = _initializationCompletion;
        _initializationCompletion = null;
        initialization?.SetResult(hasSucceeded);
    }

    private void MarkAsGrantedInJournal(PurchaseInfo purchase) => _journal!.MarkAsGranted(purchase.TransactionId ?? "");

    /// <summary>Loads the paid purchases that the game has not granted yet.</summary>
    private void GetPurchaseInfoFromLocalDb()
    {
        // Starting with an empty object leaves the service usable if nothing is stored or if
        // reading or parsing throws.
        _data = new PurchaseDataRoot();
        try
        {
            var json = _persistencyService!.GetString(Key, null);
            var storedData = string.IsNullOrEmpty(json) ? null : json.Deserialize<PurchaseDataRoot>();
            if (storedData == null)
            {
                logger.Debug("GetPurchaseInfoFromLocalDb: No data retrieved from db.");
                return;
            }

            logger.Debug("GetPurchaseInfoFromLocalDb: Found data and parsed securely.");
            _data = storedData;
        }
        catch (Exception e)
        {
            logger.Error("GetPurchaseInfoFromLocalDb: There is an exception while getting data: {0}", e.Message, e);
        }
    }

    /// <summary>Stores the paid purchases that the game has not granted yet. Returns false if this fails.</summary>
    private bool SavePurchaseInfoToLocalDb()
    {
        try
        {
            // An empty list is not written. Its key is removed instead, so committing the last
            // purchase leaves no entry under Key.
            if (HasUnhandledPurchaseItem())
            {
                logger.Debug("SavePurchaseInfoToLocalDb: saving all unhandled data.");
                _persistencyService!.SetString(Key, _data.Serialize(), flush: false);
            }
            else
            {
                logger.Debug("SavePurchaseInfoToLocalDb: no data left. So clearing all data.");
                _persistencyService!.Remove(Key);
                _data.purchaseInfoList = null;
            }

            // Runs after both branches, so that a removal is persisted as well as a new value.
            // This is why SetString is called without a flush.
            _persistencyService.PersistData();
            return true;
        }
        catch (Exception e)
        {
            // The exception ends here and becomes false, which OnPurchaseCompleted turns into an
            // IOException for whoever raised the event.
            logger.Error("SavePurchaseInfoToLocalDb: There is an exception while setting data: {0}", e.Message, e);
            return false;
        }
    }
}
