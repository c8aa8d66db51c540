using Framework.Tests.Integrations;
using Nexo;
using Outside;
using Outside.Pages;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.CRM;
using Vrelworks.Framework.Services.QWebStore;

namespace Framework.Tests.Store.Web;

/// <summary>The service for the web store with a browser that only writes down what it is to open.</summary>
public abstract class WebStoreTest : StudioClientTest
{
    protected const string Link = "https://store.example/store-open/900?qv=spring%201&duuid=d-1";

    protected WebStoreTest()
    {
        PlatformServices.Browser = new Notebook(this);
        ContextBuilder.Create().BeginContext("ctx/qh4").PutData("QuenzaAppId", "5120347");
        ContextBuilder.Create().BeginContext("ctx/crmservice").PutData("redeemcodeimpl", new Dictionary<string, ICRMServiceRedeemCode>());
        Settings
            .PutData("QuenzaAppId", " 900 ")
            .PutData("Host", new[] { "store.example" })
            .PutData("DirectAuthLink", "https://store.example");
    }

    protected static ContextDataBuilder Settings => ContextBuilder.Create().BeginContext("ctx/qwebstoreservice");

    protected static bool AreGiftsCollected =>
        ServiceLocator.Instance.GetService<CRMStateListenerService>().Source.TrueForAll(static source => source.IsEnabled);

    protected List<string> Opened { get; } = [];

    protected bool HasBrowser { get; set; } = true;

    protected List<QWebStoreDeepLinkReceivedEventArgs> Received { get; } = [];

    /// <summary>Links and visits that have led nowhere.</summary>
    protected List<EventArgs> Failed { get; } = [];

    protected IQWebStoreService Start(Action<QWebStoreDeepLinkReceivedEventArgs>? react = null)
    {
        var store = new QWebStoreService(new Rosa());
        store.OnDeepLinkReceived += (_, link) =>
        {
            Received.Add(link);
            react?.Invoke(link);
        };
        store.OnDeepLinkProcessFailed += (_, link) => Failed.Add(link);
        store.OnDirectAuthenticationProcessFailed += (_, visit) => Failed.Add(visit);
        return ServiceUtils.LoadDependency<IQWebStoreService, QWebStoreService>(store);
    }

    protected void Come(string link)
    {
        DeepLinks.HandleLink(new Uri(link, UriKind.RelativeOrAbsolute));
        Host.RunFrames(2);
    }

    private sealed class Notebook(WebStoreTest test) : IBrowser
    {
        public bool Open(string address)
        {
            test.Opened.Add(address);
            return test.HasBrowser;
        }
    }

    protected sealed class Rosa : IPlayerDataProvider
    {
        private int _visits;

        public PlayerData GetPlayerData() => new("Rosa", [new PlayerVipVirtualCurrencyData(++_visits)], "EUR");
    }
}
