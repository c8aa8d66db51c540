/*
 * Drives the web store service from a developer page, both through direct calls and through links
 * that it makes up itself. The Store getter is the way to the service: when none is registered, it
 * starts one with this page as the provider of player data and attaches the handlers. Those
 * handlers put the tokens of received and failed links into fields, where the buttons pick them
 * up, and they add to the messages that the live text displays. The inputs write to plain fields,
 * which are read when a button is pressed or the service asks for the player.
 */
using Nexo;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.IAP;
using Vrelworks.Framework.Services.QWebStore;
using Customer = Vrelworks.Framework.Services.QWebStore.PlayerData;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Vrelworks.Orchado;

/// <summary>Opens the web store in every possible way: from the game and through external links.</summary>
internal sealed class WebStorePage : DeveloperPage, IPlayerDataProvider
{
    private const string DeviceId = "3f0c8a52-6d1e-4b7a-9c44-d2e5b8a17f60";
    private static readonly string[] StorePages = ["/", "/gold", "/news"];

    /// <summary>
    /// The newest message comes first.
    /// </summary>
    private readonly List<string> _messages = [];
    /// <summary>
    /// Null until the first read. An empty catalog is stored as well, so a failed lookup is not
    /// repeated.
    /// </summary>
    private CatalogProduct[]? _products;
    private string _playerName = "Rosa";
    private string _cloudId = "";
    private int _storePageIndex;
    private int _productIndex;
    private bool _processesLinksImmediately = true;
    /// <summary>
    /// Holds the latest received link until ProcessLink takes it. A newer link replaces one that is
    /// still waiting.
    /// </summary>
    private QWebStoreDeepLinkProcessToken? _pendingLinkToken;
    private QWebStoreDeepLinkRetryToken? _retryToken;

    public override string Name => "Web store";

    /// <summary>
    /// A service that is already registered is returned as it is, with no handlers added here.
    /// </summary>
    private IQWebStoreService Store =>
        ServiceLocator.Instance.HasService<IQWebStoreService>() ? ServiceLocator.Instance.GetService<IQWebStoreService>() : StartService();

    private CatalogProduct[] Products => _products ??= ServiceUtils.LoadDependency<ICatalogService, CatalogService>()
        .GetLocalCatalogAndSyncCacheIfNecessary(static name => Resources.ReadText($"Data/{name}"))?.Products ?? [];

    /// <summary>
    /// An index without a product gives an empty code, for example index 0 in an empty catalog.
    /// </summary>
    private string ProductCode => Products.ElementAtOrDefault(_productIndex)?.ProductCode ?? "";

    /// <summary>
    /// Builds new data at each call, so the service gets the name typed last and the current gold
    /// balance.
    /// </summary>
    public Customer GetPlayerData() =>
        new(_playerName, [new PlayerVirtualCurrencyData("gold", PlayerUtils.game.player.softCurrency, "Gold")], null);

    public override IEnumerable<SceneObject?> Build()
    {
        // Starts the service, so that it reports links even if the developer uses none of the buttons.
        _ = Store;
        yield return Ui.Heading("Player");
        yield return Ui.Setting("Name", _playerName, name => _playerName = name);
        yield return Ui.Setting("Cloud ID", _cloudId, SetCloudId);

        yield return Ui.Heading("From the game");
        yield return Ui.Setting("Page", StorePages, _storePageIndex, index => _storePageIndex = index);
        // Keeps the order of Products, because ProductCode uses the chosen index to look up the
        // product there.
        string[] products = [.. Products.Select(static product => product.ProductName!)];
        yield return Ui.Setting("Product", products, _productIndex, index => _productIndex = index);
        yield return Ui.Buttons(
            columnCount: 3,
            ("Open the page", () => Store.DirectAuthentication(StorePages[_storePageIndex])),
            ("Buy in the browser", () => Store.DirectCheckout(ProductCode, null)),
            ("Buy in the game", OpenCheckout));

        yield return Ui.Heading("From a link outside the game");
        yield return Ui.Setting("Process links at once", () => _processesLinksImmediately, isOn => _processesLinksImmediately = isOn);
        yield return Ui.Buttons(
            columnCount: 2,
            ("Open a campaign link", OpenCampaignLink),
            ("Process the link", ProcessLink),
            ("Retry the link", RetryLink),
            ("Open a return link", static () => OpenLink($"store-return/{Secrets.Get("publisher-app-id")}")));
        yield return Ui.LiveText(() => string.Join('\n', _messages));
    }

    private static void OpenCampaignLink() =>
        OpenLink($"store-open/{Secrets.Get("publisher-app-id")}?qv=spring-1&duuid={DeviceId}&utm_source=letter");

    /// <summary>
    /// Hands the URL straight to the game's link handling, so that no browser is needed.
    /// </summary>
    private static void OpenLink(string path) => DeepLinks.HandleLink(new Uri($"https://{ContextInitializer.WebStoreHost}/{path}"));

    private void SetCloudId(string cloudId)
    {
        _cloudId = cloudId;
        // Runs after each change of the text, so the service also receives partly typed IDs.
        Store.SetCloudQid(cloudId);
    }

    private void ProcessLink()
    {
        // The field is cleared before processing, so a second press does nothing and a token
        // stored meanwhile is not erased.
        var link = _pendingLinkToken;
        _pendingLinkToken = null;
        link?.Process();
    }

    private void RetryLink()
    {
        // Cleared first for the same reason: if the retry fails, the failure handler can store a
        // new token here.
        var retryToken = _retryToken;
        _retryToken = null;
        retryToken?.Retry(onlyOnce: false);
    }

    private IQWebStoreService StartService()
    {
        // Subscribe before the service starts, because it reports the link that launched the game as soon as it starts.
        var store = new QWebStoreService(this);
        store.OnDeepLinkReceived += (_, link) =>
        {
            ShowMessage($"A link was received: {SecretMask.MaskUrl(link.Url)}");
            // Must be stored before ProcessLink is called, which reads it from the field.
            _pendingLinkToken = link.ProcessToken;
            if (_processesLinksImmediately)
            {
                ProcessLink();
            }
        };
        store.OnDeepLinkProcessFailed += (_, link) =>
        {
            ShowMessage(link.RetryToken == null ? "The link could not be processed." : "The link could not be processed, but it can be retried.");
            // A null token also replaces an older one, so the retry button then does nothing.
            _retryToken = link.RetryToken;
        };
        store.OnDirectAuthenticationProcessFailed += (_, error) => ShowMessage($"The web store could not be opened: {error}");
        store.OnWebviewClosed += (_, _) => ShowMessage("The checkout in the game was closed.");
        return ServiceUtils.LoadDependency<IQWebStoreService, QWebStoreService>(store);
    }

    private void OpenCheckout()
    {
        Func<SceneObject> createLoadingScreen = static () => Ui.Box("loading", Styles.Backdrop).Fill().Children(Ui.WaitingAnimation());
        // The product is looked up when the action runs, not when it is handed over.
        CloseConsoleAndRun(() => Store.DirectCheckoutWebview(ProductCode, null, createLoadingScreen));
    }

    private void ShowMessage(string message)
    {
        _messages.Insert(0, message);
        DeveloperPanel.ShowMessage(message);
    }
}
