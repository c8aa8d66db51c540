/*
 * Drives the web store service through two visits, from a deep link until the service asks the
 * browser to open an address, against a backend whose responses are delayed. The class itself acts
 * as the browser and the player data provider, so a call of Open ends the wait. Run puts the
 * handler, the browser, the context and the services in place before it initializes the store, and
 * then sends the links. The limit of a visit is calculated from the number of requests that it
 * made.
 */
using System.Diagnostics;
using Backend;
using Nexo;
using Outside;
using Outside.Pages;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.CRM;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.QWebStore;
using Vrelworks.Framework.Services.User;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Benchmarks;

/// <summary>
/// Measures how long a player waits from opening a link until the web store opens in the browser, if each request takes 100 ms.
/// </summary>
internal sealed class WebStoreTopic : Topic, IBrowser, IPlayerDataProvider
{
    private const int DelayMilliseconds = 100;
    /// <summary>
    /// A request may take three frames in addition to its delay, so its share of the limit is 100 +
    /// 3 * 16 = 148 ms.
    /// </summary>
    private const int FramesPerRequest = 3;

    /// <summary>The number of frames before the first request and after the last one.</summary>
    private const int AdditionalFrames = 3;
    /// <summary>
    /// Sets both the pause between two frames in the wait loop and the length of a frame in the
    /// limit, so the two stay consistent.
    /// </summary>
    private const int FrameMilliseconds = 16;

    /// <summary>
    /// The additional time that the first visit to the web store may take, in milliseconds, because the JIT compiler has to run first.
    /// </summary>
    private const int FirstVisitMilliseconds = 200;
    private static readonly string[] Hosts = ["store.example"];
    /// <summary>
    /// Links Open to the wait loop: Open sets it, and Measure clears it before each link.
    /// </summary>
    private bool _isOpen;

    public override string Name => "web store: from a link to the browser";

    /// <summary>
    /// Ignores the address and returns the assigned value, so the caller is told that the browser
    /// has opened.
    /// </summary>
    public bool Open(string address) => _isOpen = true;

    public PlayerData GetPlayerData() => new("Rosa", [], storeIso3CountryCode: null);

    public override void Run(ResultTable table)
    {
        using var host = new HeadlessHost();
        using var backend = new BackendState(new BackendSettings { Clock = Clock.Source, AppIds = ["1"], GetSecret = Secrets.Get });
        var slowBackend = new SlowNetworkHandler(backend.CreateHandler(), DelayMilliseconds);
        SharedHttp.Handler = slowBackend;
        PlatformServices.Browser = this;
        ContextBuilder.Create().BeginContext("ctx/common").PutData("appid", "farm");
        ContextBuilder.Create().BeginContext("ctx/qh4").PutData("QuenzaAppId", "1");
        ContextBuilder.Create().BeginContext("ctx/crmservice").PutData("redeemcodeimpl", new Dictionary<string, ICRMServiceRedeemCode>());
        ContextBuilder.Create().BeginContext("ctx/qwebstoreservice").PutData("QuenzaAppId", "1").PutData("Host", Hosts);
        using var store = new QWebStoreServiceInternal(this);
        // The user service has to be registered here, because it is fetched from the service
        // locator a few lines below.
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()));
        store.SetContext(Settings.GetInstance());
        store.SetUserService(ServiceLocator.Instance.GetService<IUserService>());
        store.SetQidService(ServiceUtils.LoadDependency<IQidService, QidService>());
        store.SetQH4ProxyService(ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>());
        store.Initialize();
        // Processes a link as soon as the store reports it, because nobody confirms it in this
        // benchmark.
        store.OnDeepLinkReceived += static (_, link) => link.ProcessToken.Process();

        Measure("the first visit", FirstVisitMilliseconds);
        Measure("each later visit", additionalMilliseconds: 0);

        void Measure(string visit, int additionalMilliseconds)
        {
            var start = Stopwatch.GetTimestamp();
            var requestsBefore = slowBackend.RequestCount;
            // The previous visit left this set. Without the reset, the loop below would end before
            // the store had done anything.
            _isOpen = false;
            DeepLinks.HandleLink(new Uri("https://store.example/store-open/1?qv=1&duuid=2"));
            while (!_isOpen)
            {
                host.RunFrames();
                Thread.Sleep(FrameMilliseconds);
            }

            var time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            var requestCount = slowBackend.RequestCount - requestsBefore;
            var requestMilliseconds = requestCount * (DelayMilliseconds + (FramesPerRequest * FrameMilliseconds));
            // Requests count as if they ran one after the other. With two requests, the limit is 2
            // * 148 + 3 * 16 = 344 ms, and 544 ms for the first visit.
            var limit = additionalMilliseconds + requestMilliseconds + (AdditionalFrames * FrameMilliseconds);
            table.AddRow($"{visit}: {requestCount} consecutive requests of {DelayMilliseconds} ms each", time, limit: limit);
        }
    }
}
