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
    private const string Device = "3f0c8a52-6d1e-4b7a-9c44-d2e5b8a17f60";
    private static readonly string[] Landings = ["/", "/gold", "/news"];

    private readonly List<string> _heard = [];
    private CatalogProduct[]? _products;
    private string _name = "Rosa";
    private string _cloudId = "";
    private int _landing;
    private int _product;
    private bool _followsAtOnce = true;
    private QWebStoreDeepLinkProcessToken? _link;
    private QWebStoreDeepLinkRetryToken? _retry;

    public override string Name => "Web store";

    private IQWebStoreService Store =>
        ServiceLocator.Instance.HasService<IQWebStoreService>() ? ServiceLocator.Instance.GetService<IQWebStoreService>() : Start();

    private CatalogProduct[] Products => _products ??= ServiceUtils.LoadDependency<ICatalogService, CatalogService>()
        .GetLocalCatalogAndSyncCacheIfNecessary(static name => Resources.ReadText($"Data/{name}"))?.Products ?? [];

    private string Product => Products.ElementAtOrDefault(_product)?.ProductCode ?? "";

    public Customer GetPlayerData() =>
        new(_name, [new PlayerVirtualCurrencyData("gold", PlayerUtils.game.player.softCurrency, "Gold")], null);

    public override IEnumerable<SceneObject?> Build()
    {
        _ = Store;
        yield return Ui.Heading("Who goes there");
        yield return Ui.Setting("His name", _name, written => _name = written);
        yield return Ui.Setting("His id in the cloud", _cloudId, written => Store.SetCloudQid(_cloudId = written));

        yield return Ui.Heading("From the game");
        yield return Ui.Setting("Page", Landings, _landing, chosen => _landing = chosen);
        string[] products = [.. Products.Select(static product => product.ProductName!)];
        yield return Ui.Setting("Product", products, _product, chosen => _product = chosen);
        yield return Ui.Actions(
            3,
            ("Visit", () => Store.DirectAuthentication(Landings[_landing])),
            ("Buy there", () => Store.DirectCheckout(Product, null)),
            ("Buy here", BuyHere));

        yield return Ui.Heading("By a link from outside");
        yield return Ui.Setting("Links are followed at once", () => _followsAtOnce, isOn => _followsAtOnce = isOn);
        yield return Ui.Actions(
            2,
            ("A campaign's link", () => Open($"store-open/{Secrets.Get("publisher-app-id")}?qv=spring-1&duuid={Device}&utm_source=letter")),
            ("Follow it", Follow),
            ("Try again", TryAgain),
            ("The way back", () => Open($"store-return/{Secrets.Get("publisher-app-id")}")));
        yield return Ui.Live(() => string.Join('\n', _heard));
    }

    private static void Open(string path) => DeepLinks.HandleLink(new Uri($"https://{ContextInitializer.WebStoreHost}/{path}"));

    private void Follow()
    {
        var link = _link;
        _link = null;
        link?.Process();
    }

    private void TryAgain()
    {
        var retry = _retry;
        _retry = null;
        retry?.Retry(onlyOnce: false);
    }

    private IQWebStoreService Start()
    {
        // A link with which the game was started comes while the service starts.
        var store = new QWebStoreService(this);
        store.OnDeepLinkReceived += (_, link) =>
        {
            Hear($"A link has come: {SecretMask.MaskUrl(link.Url)}");
            _link = link.ProcessToken;
            if (_followsAtOnce)
            {
                Follow();
            }
        };
        store.OnDeepLinkProcessFailed += (_, link) =>
        {
            Hear($"The link has led nowhere{(link.RetryToken == null ? "" : ", but can be tried again")}.");
            _retry = link.RetryToken;
        };
        store.OnDirectAuthenticationProcessFailed += (_, visit) => Hear($"The visit has failed: {visit}");
        store.OnWebviewClosed += (_, _) => Hear("The checkout in the game is closed.");
        return ServiceUtils.LoadDependency<IQWebStoreService, QWebStoreService>(store);
    }

    private void BuyHere()
    {
        DeveloperPanel.Close();
        var waiting = static SceneObject () => Ui.Box("loading", Styles.Shade).Fill().Children(Ui.WaitingAnimation());
        Store.DirectCheckoutWebview(Product, null, waiting);
    }

    private void Hear(string news)
    {
        _heard.Insert(0, news);
        DeveloperPanel.Say(news);
    }
}
