/*
 * Plays whole purchases in the web store against a backend that runs inside the test, and checks
 * that the gold reaches the game exactly once. Start builds the host, backend, settings and
 * services, and End disposes of the host and backend; calling both in the middle of a test
 * imitates a killed game. Only the folder and the list of requested addresses survive that, so
 * saved gold and purchases must come from the folder. Tests act through See and Tap, which rely on
 * Await to run frames until something appears.
 */
using System.Collections.Concurrent;
using Backend;
using Framework.Tests.Analytics;
using Nexo;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.CRM;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Framework.Services.QWebStore;
using Vrelworks.Framework.Services.User;
using Xunit;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Store.Web;

/// <summary>A visit to the web store from the first request to the goods in the game, all pages tapped as a player does.</summary>
public sealed class WebStoreRoadTests : IDisposable
{
    private const string App = "5120347";
    /// <summary>
    /// The tests depend on these values: they tap "$4.99" and expect 3000 gold.
    /// </summary>
    private const string Goods = """
        { "version": 1, "products": [ { "productCode": "sack", "productName": "Sack", "description": "3000 gold", "price": 4.99,
            "stores": ["QUENZA_STORE"], "adjustments": { "gold": 3000 }, "iconPrefab": "ui/coin" } ] }
        """;

    /// <summary>
    /// Holds the game's data and the backend's "world.db". It is created once per test case and not
    /// by Start, so a restart finds the earlier state.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("orchado-store-").FullName;
    private readonly ConcurrentQueue<Uri> _asked = new();
    private HeadlessHost _host = null!;
    private BackendState _world = null!;
    private ConsoleLines _console = null!;
    private Purse _purse = null!;

    public WebStoreRoadTests() => Start();

    private static IQWebStoreService Store => ServiceLocator.Instance.GetService<IQWebStoreService>();

    public void Dispose()
    {
        // The host and the backend work with files in the folder, so they are stopped before it is
        // deleted.
        End();
        Directory.Delete(_folder, true);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhatIsBoughtThereComesOnceIntoTheGame(bool diesBeforeReturn)
    {
        Store.DirectAuthentication("/");
        See("Hello, Rosa!");
        // This is the amount of 1240 that Rosa reports as the player's gold, formatted by the
        // page.
        See("1,240");
        Tap("$4.99");
        Tap("Pay $4.99");
        See("Thank you, Rosa!");
        if (diesBeforeReturn)
        {
            // The game is killed after the payment but before the delivery. The new game therefore
            // starts without gold and collects it only after the pause.
            End();
            Start();
            Assert.Equal(0, _purse.Gold);
            _host.PauseFor(TimeSpan.FromMinutes(1));
        }
        else
        {
            Tap("Back to the farm");
        }

        Await(() => _purse.Gold > 0);
        // A second collection must not add the gold again.
        _host.PauseFor(TimeSpan.FromMinutes(1));
        Await(() => _purse.Collections > 1);
        End();
        Start();
        _host.PauseFor(TimeSpan.FromMinutes(1));
        // The restart has created a new Purse whose counter begins at 0, so one collection is
        // enough here, whereas two were needed above.
        Await(() => _purse.Collections > 0);
        Assert.Equal(3000, _purse.Gold);

        // The list is kept over restarts, so its first five entries belong to the first visit: the
        // requests that lead up to the store, then the store itself.
        Assert.Equal(
            ["/qids/map", "/get-auth-token", "/users", "/get-integration-auth-token", "/connect/gateway"],
            _asked.Select(static address => address.AbsolutePath).Take(5));
        Assert.All(_asked.Where(static address => address.Query.Contains("JWT", StringComparison.Ordinal)), static address =>
            Assert.Equal("https://store.vrelworks.example", address.GetLeftPart(UriPartial.Authority)));
        Assert.DoesNotContain(_console.All, static line => line.Contains("JWT.", StringComparison.Ordinal));
    }

    [Fact]
    public void APurchaseInsideTheGameBringsItsGoodsWithoutAPause()
    {
        var closed = 0;
        Store.OnWebviewClosed += (_, _) => closed++;
        Store.DirectCheckoutWebview("sack", null, null);
        Tap("Pay $4.99");
        See("Thank you, Rosa!");
        // The page still shows its thanks at this point. It closes during the three seconds that
        // follow, without a tap.
        Assert.Equal(0, closed);
        _host.Run(3);
        Await(() => _purse.Gold == 3000);
        Assert.Equal(1, closed);
    }

    [Fact]
    public void AWrongTokenIsRefusedAndAPaymentThatIsSentAgainCountsOnce()
    {
        Outside.PlatformServices.Browser.Open("https://store.vrelworks.example/connect/gateway?token=JWT.a.b.c");
        See("Please open the store in the game");
        Tap("Back to the farm");

        Store.DirectCheckout("sack", null);
        See("Pay $4.99");
        // The fault is added once the payment page is visible and applies a single time, so it
        // hits the first payment and lets the second one through.
        _world.Faults.Add(new Fault(FaultKind.Lost) { Address = "/goods/sack/", Times = 1 });
        Tap("Pay $4.99");
        Tap("Try again");
        Tap("Back to the farm");
        // The player has returned to the game twice, first from the refused page and now from the
        // shop, so the test waits for the second collection.
        Await(() => _purse.Collections > 1);
        Assert.Equal(3000, _purse.Gold);
    }

    private void Start()
    {
        _host = new HeadlessHost(dataFolder: _folder);
        _console = new ConsoleLines();
        Vrelworks.Framework.Logging.Logger.GlobalSettings.Level = Vrelworks.Framework.Logging.LogLevel.Debug;
        _world = new BackendState(new BackendSettings
        {
            File = Path.Combine(_folder, "world.db"), Clock = Clock.Source, AppIds = [App], Secret = Secrets.Get, Products = Goods,
        });
        // Each request is recorded first and then answered by the backend in this process.
        WebGateway.Handler = new Witness(_asked, _world.CreateHandler());
        _purse = new Purse();
        ContextBuilder.Create().BeginContext("ctx/common").PutData("appid", "orchadoa");
        ContextBuilder.Create().BeginContext("ctx/qh4").PutData("QuenzaAppId", App);
        ContextBuilder.Create().BeginContext("ctx/crmservice")
            .PutData("redeemcodeimpl", new Dictionary<string, ICRMServiceRedeemCode>())
            .PutData("redeemgiftimpl", _purse);
        ContextBuilder.Create().BeginContext("ctx/qwebstoreservice")
            .PutData("QuenzaAppId", App)
            .PutData("Host", new[] { "store.vrelworks.example" })
            .PutData("DirectAuthLink", "https://store.vrelworks.example");
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()),
            (typeof(IAnalyticsService), static () => new QuietAnalytics()),
            (typeof(IQWebStoreService), static () => new QWebStoreService(new Rosa())));
    }

    private void End()
    {
        // The game stops first, so that it no longer runs when its backend goes away.
        _host.Dispose();
        _world.Dispose();
    }

    private void See(string text)
    {
        Await(() => SceneObject.Find(text) != null);
        // An element can be found before its page has finished opening. The half second lets the
        // page settle before a tap.
        _host.Run(0.5);
    }

    private void Tap(string text)
    {
        See(text);
        _host.Tap(SceneObject.Find(text)!);
    }

    private void Await(Func<bool> hasHappened)
    {
        // Frames are made tiny so that waiting hardly moves the game's clock: even 100,000 frames
        // add only 0.1 seconds. The limit of 20 seconds below is real time. Timed steps therefore
        // need an explicit Run or PauseFor.
        _host.FrameDuration = 1e-6;
        Assert.True(SpinWait.SpinUntil(
            () =>
            {
                _host.RunFrames();
                return hasHappened();
            },
            TimeSpan.FromSeconds(20)));
        // Restores the normal frame length, on which the calls to Run that follow rely.
        _host.FrameDuration = 1 / 60.0;
    }

    private sealed class Witness(ConcurrentQueue<Uri> asked, HttpMessageHandler world) : DelegatingHandler(world)
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            asked.Enqueue(request.RequestUri!);
            return base.SendAsync(request, cancellationToken);
        }
    }

    private sealed class Rosa : IPlayerDataProvider
    {
        public PlayerData GetPlayerData() => new("Rosa", [new PlayerVirtualCurrencyData("gold", 1240, "Gold")], null);
    }

    /// <summary>A game that remembers over restarts which gifts it has given, and confirms them late.</summary>
    private sealed class Purse : ICRMServiceRedeemGift
    {
        /// <summary>
        /// Read from the saved preferences each time, so a new Purse sees the gold from before a
        /// restart.
        /// </summary>
        public int Gold => Preferences.GetInt("gold");

        /// <summary>
        /// Counts calls, even those that bring no new gift, which lets tests wait for a collection
        /// that should change nothing.
        /// </summary>
        public int Collections { get; private set; }

        public bool CompleteRedeem(List<RedeemGiftData> redeemedGifts)
        {
            Collections++;
            // The filter is evaluated gift by gift during the loop. An ID that occurs twice in one
            // list is thus already marked when its second entry is checked, and is skipped.
            foreach (var gift in redeemedGifts.Where(static gift => Preferences.GetInt(gift.id!) == 0))
            {
                Preferences.SetInt(gift.id!, 1);
                // Single demands exactly one item per gift and throws otherwise. The first sack
                // raises the gold from 0 to 3000.
                Preferences.SetInt("gold", Gold + gift.payload!.Single().amount);
            }

            return true;
        }
    }
}
