using Nexo;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.IAP;
using Vrelworks.Framework.Services.QWebStore;
using Customer = Vrelworks.Framework.Services.QWebStore.PlayerData;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Vrelworks.Orchado;

/// <summary>Opens the web store in every possible way: from the game and by links from outside.</summary>
internal sealed class WebStorePage : DeveloperPage, IPlayerDataProvider
{
    private const string DeviceId = "3f0c8a52-6d1e-4b7a-9c44-d2e5b8a17f60";
    private static readonly string[] StorePages = ["/", "/gold", "/news"];

    private readonly List<string> _messages = [];
    private CatalogProduct[]? _products;
    private string _name = "Rosa";
    private string _cloudId = "";
    private int _storePage;
    private int _productIndex;
    private bool _opensLinksAtOnce = true;
    private QWebStoreDeepLinkProcessToken? _pendingLink;
    private QWebStoreDeepLinkRetryToken? _retryToken;

    public override string Name => "Web store";

    private IQWebStoreService Store =>
        ServiceLocator.Instance.HasService<IQWebStoreService>() ? ServiceLocator.Instance.GetService<IQWebStoreService>() : StartService();

    private CatalogProduct[] Products => _products ??= ServiceUtils.LoadDependency<ICatalogService, CatalogService>()
        .GetLocalCatalogAndSyncCacheIfNecessary(static name => Resources.ReadText($"Data/{name}"))?.Products ?? [];

    private string ProductCode => Products.ElementAtOrDefault(_productIndex)?.ProductCode ?? "";

    public Customer GetPlayerData() =>
        new(_name, [new PlayerVirtualCurrencyData("gold", PlayerUtils.game.player.softCurrency, "Gold")], null);

    public override IEnumerable<SceneObject?> Build()
    {
        _ = Store;
        yield return Ui.Heading("Who goes there");
        yield return Ui.Setting("His name", _name, written => _name = written);
        yield return Ui.Setting("His id in the cloud", _cloudId, written => Store.SetCloudQid(_cloudId = written));

        yield return Ui.Heading("From the game");
        yield return Ui.Setting("Page", StorePages, _storePage, chosen => _storePage = chosen);
        string[] products = [.. Products.Select(static product => product.ProductName!)];
        yield return Ui.Setting("Product", products, _productIndex, chosen => _productIndex = chosen);
        yield return Ui.Buttons(
            3,
            ("Visit", () => Store.DirectAuthentication(StorePages[_storePage])),
            ("Buy there", () => Store.DirectCheckout(ProductCode, null)),
            ("Buy here", OpenCheckout));

        yield return Ui.Heading("By a link from outside");
        yield return Ui.Setting("Links are followed at once", () => _opensLinksAtOnce, isOn => _opensLinksAtOnce = isOn);
        yield return Ui.Buttons(
            2,
            ("A campaign's link", () => OpenLink($"store-open/{Secrets.Get("publisher-app-id")}?qv=spring-1&duuid={DeviceId}&utm_source=letter")),
            ("Follow it", ProcessLink),
            ("Try again", RetryLink),
            ("The way back", () => OpenLink($"store-return/{Secrets.Get("publisher-app-id")}")));
        yield return Ui.LiveText(() => string.Join('\n', _messages));
    }

    private static void OpenLink(string path) => DeepLinks.HandleLink(new Uri($"https://{ContextInitializer.WebStoreHost}/{path}"));

    private void ProcessLink()
    {
        var link = _pendingLink;
        _pendingLink = null;
        link?.Process();
    }

    private void RetryLink()
    {
        var retry = _retryToken;
        _retryToken = null;
        retry?.Retry(onlyOnce: false);
    }

    private IQWebStoreService StartService()
    {
        // A link with which the game was started comes while the service starts.
        var store = new QWebStoreService(this);
        store.OnDeepLinkReceived += (_, link) =>
        {
            ShowMessage($"A link has come: {SecretMask.MaskUrl(link.Url)}");
            _pendingLink = link.ProcessToken;
            if (_opensLinksAtOnce)
            {
                ProcessLink();
            }
        };
        store.OnDeepLinkProcessFailed += (_, link) =>
        {
            ShowMessage($"The link has led nowhere{(link.RetryToken == null ? "" : ", but can be tried again")}.");
            _retryToken = link.RetryToken;
        };
        store.OnDirectAuthenticationProcessFailed += (_, visit) => ShowMessage($"The visit has failed: {visit}");
        store.OnWebviewClosed += (_, _) => ShowMessage("The checkout in the game is closed.");
        return ServiceUtils.LoadDependency<IQWebStoreService, QWebStoreService>(store);
    }

    private void OpenCheckout()
    {
        DeveloperPanel.Close();
        var waiting = static SceneObject () => Ui.Box("loading", Styles.Shade).Fill().Children(Ui.WaitingAnimation());
        Store.DirectCheckoutWebview(ProductCode, null, waiting);
    }

    private void ShowMessage(string message)
    {
        _messages.Insert(0, message);
        DeveloperPanel.ShowMessage(message);
    }
}
