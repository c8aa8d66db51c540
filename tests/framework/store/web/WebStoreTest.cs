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

/// <summary>Base class for tests of the web store service. The simulated browser only records the URLs.</summary>
public abstract class WebStoreTest : StudioClientTest
{
    protected const string StoreLink = "https://store.example/store-open/900?qv=spring%201&duuid=d-1";

    protected WebStoreTest()
    {
        PlatformServices.Browser = new RecordingBrowser(this);
        ContextBuilder.Create().BeginContext("ctx/qh4").PutData("QuenzaAppId", "5120347");
        ContextBuilder.Create().BeginContext("ctx/crmservice").PutData("redeemcodeimpl", new Dictionary<string, ICRMServiceRedeemCode>());

        // The store has its own app ID, which is part of its links. Spaces around it are ignored.
        Settings
            .PutData("QuenzaAppId", " 900 ")
            .PutData("Host", new[] { "store.example" })
            .PutData("DirectAuthLink", "https://store.example");
    }

    protected static ContextDataBuilder Settings => ContextBuilder.Create().BeginContext("ctx/qwebstoreservice");

    protected static bool IsGiftCollectionEnabled =>
        ServiceLocator.Instance.GetService<CRMStateListenerService>().Source.TrueForAll(static source => source.IsEnabled);

    protected List<string> OpenedUrls { get; } = [];

    protected bool CanOpenBrowser { get; set; } = true;

    protected List<QWebStoreDeepLinkReceivedEventArgs> ReceivedLinks { get; } = [];

    /// <summary>The arguments of all failure events. These are raised if a received link or a requested store visit fails.</summary>
    protected List<EventArgs> FailureEvents { get; } = [];

    protected IQWebStoreService StartStore(Action<QWebStoreDeepLinkReceivedEventArgs>? onLinkReceived = null)
    {
        var store = new QWebStoreService(new FakePlayerDataProvider());
        store.OnDeepLinkReceived += (_, link) =>
        {
            ReceivedLinks.Add(link);
            onLinkReceived?.Invoke(link);
        };
        store.OnDeepLinkProcessFailed += (_, link) => FailureEvents.Add(link);
        store.OnDirectAuthenticationProcessFailed += (_, visit) => FailureEvents.Add(visit);
        return ServiceUtils.LoadDependency<IQWebStoreService, QWebStoreService>(store);
    }

    protected void OpenLink(string link)
    {
        DeepLinks.HandleLink(new Uri(link, UriKind.RelativeOrAbsolute));
        Host.RunFrames(2);
    }

    private sealed class RecordingBrowser(WebStoreTest test) : IBrowser
    {
        public bool Open(string address)
        {
            test.OpenedUrls.Add(address);
            return test.CanOpenBrowser;
        }
    }

    /// <summary>Provides a player who has one more VIP point at each visit.</summary>
    protected sealed class FakePlayerDataProvider : IPlayerDataProvider
    {
        private int _visitCount;

        public PlayerData GetPlayerData() => new("Rosa", [new PlayerVipVirtualCurrencyData(++_visitCount)], "EUR");
    }
}
