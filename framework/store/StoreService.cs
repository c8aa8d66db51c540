/*
 * Wraps a platform store adapter and passes its events on to handlers that the game registers
 * here. Awake builds the adapter and the purchase journal, Start connects the adapter's events,
 * and Initialize then opens the shop, so they must run in that order. Results come back through
 * the private OnAdapter methods or small lambdas, which raise the stored delegates through
 * SafeInvoker. Without an adapter, before Awake or after Destroy, lookups return placeholders, and
 * Initialize reports a failure instead of throwing.
 */
using Nexo;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Core.Threading;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Persistence;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>
/// Connects the game to the platform's shop. Checks whether the player is allowed to buy before each payment, and completes a purchase in
/// the shop only after the purchased items have been saved.
/// </summary>
public partial class StoreService : AbstractService, IStoreService
{
    /// <summary>The purchases to complete as soon as the platform's shop has opened.</summary>
    private readonly List<StoreProduct> _preInitializationPurchaseCompleteList = [];

    [ServiceDependency(typeof(IAnalyticsService))]
    private readonly IAnalyticsService? _analyticsService = null;

    /// <summary>
    /// Must be set before Awake runs, because Awake passes it to both the journal and the adapter
    /// without a null check.
    /// </summary>
    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _persistencyService = null;

    /// <summary>
    /// Whether the game is shutting down. Revenue can no longer be reported at that point, so new purchases remain pending in the
    /// platform's shop until the next start.
    /// </summary>
    private bool _isQuitting;
    /// <summary>
    /// Null until Awake and again after Destroy. Awake replaces the instance, so handlers connected
    /// to the previous adapter do not carry over and Start has to run again.
    /// </summary>
    private IStoreAdapter? _storeAdapter;
    private IVIAPService? _screeningService;
    private PurchaseJournal? _journal;
    private ISKUGemMappingTransformer? _transformer;

    /// <summary>
    /// These delegates belong to the service and not to the adapter, so handlers added before Awake
    /// survive the adapter's replacement.
    /// </summary>
    private Action<IReadOnlyList<StoreProduct>>? _onInitialized;
    private Action<StoreInitializationFailureReason>? _onInitializeFailed;
    private Action<StoreProduct>? _onPurchaseComplete;
    private Action<string, StorePurchaseFailureReason>? _onPurchaseFailed;
    private Action<bool>? _onRestoreProcessInitialized;
    private Action<StoreProduct>? _onPurchaseDeferred;
    private Action<StoreProduct>? _onPromotionalPurchase;

    public bool Initialized => _storeAdapter?.Initialized == true;

    /// <summary>
    /// Empty rather than null while there is no adapter, so callers can enumerate it at any time.
    /// </summary>
    public IReadOnlyList<StoreProduct> Products => _storeAdapter?.Products ?? [];

    /// <summary>
    /// Resets the service but keeps its handlers. Called when the service awakes, and again when the game's <see cref="IStore"/> awakes.
    /// </summary>
    public void Awake()
    {
        // A missing transformer does not stop the start; the two branches differ only in what they
        // log.
        if (Settings.GetInstance().TryGet("StoreService", "SKUGemMappingTransformer", out _transformer))
        {
            logger.Debug("StoreService will be initialized with SKU-Gem Mapping Transformer...");
        }
        else
        {
            logger.Warn("StoreService will be initialized without SKU-Gem Mapping Transformer...");
        }

        _isQuitting = false;
        _journal = new PurchaseJournal(_persistencyService!);
        _storeAdapter = new NexoStoreAdapter();
        _storeAdapter.SetPersistencyService(_persistencyService!);
        _pendingPurchases.Clear();
        _preInitializationPurchaseCompleteList.Clear();
        _purchaseAttemptsFromEarlierRuns.Clear();
        // Copies the attempts that the journal holds at this moment. Attempts recorded afterwards
        // do not enter the list through this call, which keeps them apart from those that were
        // already stored.
        _purchaseAttemptsFromEarlierRuns.AddRange(_journal.GetPurchaseAttempts());
        _screeningService = ServiceUtils.LoadDependency<IVIAPService, VIAPService>();
    }

    public void Start()
    {
        // The game's IStore also calls this method, but the handler must be added only once.
        AppLifeCycleManager.OnQuit -= HandleQuit;
        AppLifeCycleManager.OnQuit += HandleQuit;
        // Requires Awake to have run, since the adapter is used here without a null check.
        _storeAdapter!.AddInitializedHandler(OnAdapterInitializedHandler);
        _storeAdapter.AddInitializeFailedHandler(OnAdapterInitializeFailedHandler);
        _storeAdapter.AddPurchaseCompleteHandler(OnAdapterPurchaseCompleteHandler);
        _storeAdapter.AddPurchaseFailedHandler(OnAdapterPurchaseFailedHandler);
        // The lambda reads the delegate field when the event arrives, so game handlers added after
        // Start are still called. Passing the field's current value instead would freeze the
        // handlers known at this point.
        _storeAdapter.AddRestoreProcessInitializedHandler(result => SafeInvoker.Raise(_onRestoreProcessInitialized, result));
        _storeAdapter.AddPurchaseDeferredHandler(product => SafeInvoker.Raise(_onPurchaseDeferred, product));
        _storeAdapter.AddPromotionalPurchaseHandler(product => SafeInvoker.Raise(_onPromotionalPurchase, product));
    }

    public void Destroy()
    {
        AppLifeCycleManager.OnQuit -= HandleQuit;
        // Has to come before the adapter is set to null, because ClearListeners also clears the
        // adapter's own listeners through that field.
        ClearListeners();
        _storeAdapter = null;
        _pendingPurchases.Clear();
        _preInitializationPurchaseCompleteList.Clear();
    }

    /// <summary>
    /// Falls back to a product that is built from the ID alone, so callers never receive null. For
    /// example, GetProduct("gems") before Awake returns new StoreProduct("gems").
    /// </summary>
    public StoreProduct GetProduct(string productId) => _storeAdapter?.GetProduct(productId) ?? new StoreProduct(productId);

    public StoreProduct GetProductWithId(string productId) => _storeAdapter?.GetProductWithId(productId) ?? new StoreProduct(productId);

    public StoreProduct GetProductWithStoreSpecificId(string productId) =>
        _storeAdapter?.GetProductWithStoreSpecificId(productId) ?? new StoreProduct(productId);

    public StoreSubscriptionInfo GetSubscriptionInfo(string productId) =>
        _storeAdapter?.GetSubscriptionInfo(productId) ?? new StoreSubscriptionInfo(productId);

    /// <summary>
    /// Unlike the product lookups, this has no placeholder: without an adapter the result is null.
    /// </summary>
    public ReceiptObject? ParseReceiptObject(string? storeReceiptData) => _storeAdapter?.ParseReceiptObject(storeReceiptData);

    public void Initialize(IReadOnlyList<StoreProductDefinition> definitions)
    {
        // A repeated call after a successful start returns silently and raises no handler, so
        // callers should check Initialized instead of waiting for an event.
        if (Initialized)
        {
            return;
        }

        if (_storeAdapter == null)
        {
            logger.Error("Store adapter is not ready. Initialize() called before Awake()");
            OnAdapterInitializeFailedHandler(StoreInitializationFailureReason.Unknown);
            return;
        }

        // A successful result is only logged here. The initialized handlers are raised by
        // OnAdapterInitializedHandler, which listens to the adapter's own event.
        _storeAdapter.Initialize(definitions).ContinueOnMainThread(logger, isSuccessful =>
        {
            logger.Debug("Store initialization task has been completed: {0}", isSuccessful);
            if (!isSuccessful)
            {
                // The game only tries again after a reported failure.
                OnAdapterInitializeFailedHandler(StoreInitializationFailureReason.Unknown);
            }
        });
    }

    public void RestorePurchases()
    {
        if (!Initialized)
        {
            logger.Error("Unable to restore purchases, store service is not ready");
            // Answers the request with false, so that a caller waiting for the restore result is
            // not left without one.
            SafeInvoker.Raise(_onRestoreProcessInitialized, false);
            return;
        }

        // Runs before the restore starts, so the clean-up works on the attempts known up to now
        // and not on anything the restore brings in.
        RemoveUnreportedAttempts();
        _storeAdapter!.RestorePurchases();
    }

    public void AddInitializedHandler(Action<IReadOnlyList<StoreProduct>> handler) => _onInitialized += handler;

    public void AddInitializeFailedHandler(Action<StoreInitializationFailureReason> handler) => _onInitializeFailed += handler;

    public void AddPurchaseCompleteHandler(Action<StoreProduct> handler) => _onPurchaseComplete += handler;

    public void AddPurchaseFailedHandler(Action<string, StorePurchaseFailureReason> handler) => _onPurchaseFailed += handler;

    public void AddRestoreProcessInitializedHandler(Action<bool> handler) => _onRestoreProcessInitialized += handler;

    public void AddPurchaseDeferredHandler(Action<StoreProduct> handler) => _onPurchaseDeferred += handler;

    public void AddPromotionalPurchaseHandler(Action<StoreProduct> handler) => _onPromotionalPurchase += handler;

    /// <summary>Removes all handlers except those for deferred and promotional purchases.</summary>
    public void ClearListeners()
    {
        _onInitialized = null;
        _onInitializeFailed = null;
        _onPurchaseComplete = null;
        _onPurchaseFailed = null;
        _onRestoreProcessInitialized = null;
        // Clears the adapter's side too. To receive its events again afterwards, call Start as
        // well as adding the game's handlers.
        _storeAdapter?.ClearListeners();
        logger.Debug("All listeners have been removed");
    }

    private void HandleQuit(object? sender, EventArgs args) => _isQuitting = true;

    private void OnAdapterInitializedHandler()
    {
        // The game hears about the products first, and only then are the held purchases completed.
        // TryClosePurchaseAtPlatform must not add to or remove from this list, because changing a
        // List during foreach throws.
        SafeInvoker.Raise(_onInitialized, Products);
        foreach (var product in _preInitializationPurchaseCompleteList)
        {
            TryClosePurchaseAtPlatform(product);
        }

        // Emptied so that another initialized event does not complete the same purchases twice.
        _preInitializationPurchaseCompleteList.Clear();
        SceneAttachment.AttachCoroutine(RemoveUnreportedAttemptsAfterTimeout());
    }

    /// <summary>
    /// Shared by the adapter's failure event, a missing adapter and an unsuccessful initialization
    /// task, so the game handles them all in one place.
    /// </summary>
    private void OnAdapterInitializeFailedHandler(StoreInitializationFailureReason reason) =>
        SafeInvoker.Raise(_onInitializeFailed, reason);
}
