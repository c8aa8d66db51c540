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

/// <summary>
/// Tests visits to the web store, from the first request to the delivery in the game. The tests tap the pages as a player would.
/// </summary>
public sealed class WebStorePurchaseTests : IDisposable
{
    private const string AppId = "5120347";
    private const string ProductCatalogue = """
        { "version": 1, "products": [ { "productCode": "sack", "productName": "Sack", "description": "3000 gold", "price": 4.99,
            "stores": ["QUENZA_STORE"], "adjustments": { "gold": 3000 }, "iconPrefab": "ui/coin" } ] }
        """;

    private const int SackOfGold = 3000;

    /// <summary>The time that a page needs to open.</summary>
    private const double PageOpeningSeconds = 0.5;

    private readonly string _folder = Directory.CreateTempSubdirectory("orchado-store-").FullName;
    private readonly ConcurrentQueue<Uri> _requestedUrls = new();
    private HeadlessHost _host = null!;
    private BackendState _backend = null!;
    private ConsoleLog _console = null!;
    private FakeGame _game = null!;

    public WebStorePurchaseTests() => StartGame();

    private static IQWebStoreService Store => ServiceLocator.Instance.GetService<IQWebStoreService>();

    public void Dispose()
    {
        StopGame();
        Directory.Delete(_folder, recursive: true);
    }

    /// <summary>
    /// The game collects the gold when the player returns. The purchase remains in the store's records, but is delivered once.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void APurchaseIsDeliveredToTheGameOnce(bool isKilledBeforeReturn)
    {
        Store.DirectAuthentication("/");

        // The store greets the player and shows their gold.
        WaitForText("Hello, Rosa!");
        WaitForText("1,240");
        Tap("$4.99");
        Tap("Pay $4.99");
        WaitForText("Thank you, Rosa!");
        if (isKilledBeforeReturn)
        {
            RestartGame();
            Assert.Equal(0, _game.Gold);
            LeaveAndReturnToGame();
        }
        else
        {
            Tap("Back to the farm");
        }

        WaitFor(() => _game.Gold > 0);

        // Neither another collection nor a restart delivers the gold again.
        LeaveAndReturnToGame();
        WaitFor(() => _game.CollectionCount > 1);
        RestartGame();
        LeaveAndReturnToGame();
        WaitFor(() => _game.CollectionCount > 0);
        Assert.Equal(SackOfGold, _game.Gold);
    }

    [Fact]
    public void OnlyTheStoreReceivesThePlayersTokenInAUrl()
    {
        Store.DirectAuthentication("/");
        WaitForText("Hello, Rosa!");

        // The last of these requests opens the store.
        Assert.Equal(
            ["/qids/map", "/get-auth-token", "/users", "/get-integration-auth-token", "/connect/gateway"],
            _requestedUrls.Select(static url => url.AbsolutePath).Take(5));
        Uri[] urlsWithToken = [.. _requestedUrls.Where(static url => url.Query.Contains("JWT", StringComparison.Ordinal))];
        Assert.NotEmpty(urlsWithToken);
        Assert.All(urlsWithToken, static url => Assert.Equal("https://store.vrelworks.example", url.GetLeftPart(UriPartial.Authority)));
        Assert.False(_console.Contains("JWT."));
    }

    /// <summary>The store is shown inside the game, which does not pause. It closes by itself after the payment.</summary>
    [Fact]
    public void AnInGameCheckoutDeliversWithoutAPause()
    {
        var closedCount = 0;
        Store.OnWebviewClosed += (_, _) => closedCount++;
        Store.DirectCheckoutWebview("sack", checkoutKey: null, loadingPrefab: null);
        Tap("Pay $4.99");
        WaitForText("Thank you, Rosa!");
        Assert.Equal(0, closedCount);
        _host.Run(3);
        WaitFor(() => _game.Gold == SackOfGold);
        Assert.Equal(1, closedCount);
    }

    [Fact]
    public void TheStoreRejectsAnInvalidToken()
    {
        Outside.PlatformServices.Browser.Open("https://store.vrelworks.example/connect/gateway?token=JWT.a.b.c");
        WaitForText("Please open the store in the game");
    }

    /// <summary>The response to the first payment is lost, so the player tries again.</summary>
    [Fact]
    public void ARepeatedPaymentIsDeliveredOnce()
    {
        Store.DirectCheckout("sack", checkoutKey: null);
        WaitForText("Pay $4.99");
        _backend.Faults.Add(new Fault(FaultKind.Lost) { Address = "/goods/sack/", Times = 1 });
        Tap("Pay $4.99");
        Tap("Try again");
        Tap("Back to the farm");
        WaitFor(() => _game.CollectionCount > 0);
        LeaveAndReturnToGame();
        WaitFor(() => _game.CollectionCount > 1);
        Assert.Equal(SackOfGold, _game.Gold);
    }

    private void RestartGame()
    {
        StopGame();
        StartGame();
    }

    /// <summary>Leaves the game and returns to it, so that it collects the player's gifts.</summary>
    private void LeaveAndReturnToGame() => _host.PauseFor(TimeSpan.FromMinutes(1));

    private void StartGame()
    {
        _host = new HeadlessHost(dataFolder: _folder);
        _console = new ConsoleLog();
        Vrelworks.Framework.Logging.Logger.GlobalSettings.Level = Vrelworks.Framework.Logging.LogLevel.Debug;
        _backend = new BackendState(new BackendSettings
        {
            File = Path.Combine(_folder, "world.db"),
            Clock = Clock.Source,
            AppIds = [AppId],
            GetSecret = Secrets.Get,
            Products = ProductCatalogue,
        });
        SharedHttp.Handler = new RequestRecorder(_requestedUrls, _backend.CreateHandler());
        _game = new FakeGame();
        ContextBuilder.Create().BeginContext("ctx/common").PutData("appid", "orchadoa");
        ContextBuilder.Create().BeginContext("ctx/qh4").PutData("QuenzaAppId", AppId);
        ContextBuilder.Create().BeginContext("ctx/crmservice")
            .PutData("redeemcodeimpl", new Dictionary<string, ICRMServiceRedeemCode>())
            .PutData("redeemgiftimpl", _game);
        ContextBuilder.Create().BeginContext("ctx/qwebstoreservice")
            .PutData("QuenzaAppId", AppId)
            .PutData("Host", new[] { "store.vrelworks.example" })
            .PutData("DirectAuthLink", "https://store.vrelworks.example");
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()),
            (typeof(IAnalyticsService), static () => new FakeAnalytics()),
            (typeof(IQWebStoreService), static () => new QWebStoreService(new FakePlayerDataProvider())));
    }

    private void StopGame()
    {
        _host.Dispose();
        _backend.Dispose();
    }

    /// <summary>Waits until a page shows an element with the given text.</summary>
    private void WaitForText(string text)
    {
        WaitFor(() => SceneObject.Find(text) != null);
        _host.Run(PageOpeningSeconds);
    }

    private void Tap(string text)
    {
        WaitForText(text);
        _host.Tap(SceneObject.Find(text)!);
    }

    /// <summary>Runs frames until the condition is met. The game's clock barely advances.</summary>
    private void WaitFor(Func<bool> condition)
    {
        _host.FrameDuration = 1e-6;
        Assert.True(SpinWait.SpinUntil(
            () =>
            {
                _host.RunFrames();
                return condition();
            },
            TimeSpan.FromSeconds(20)));
        _host.FrameDuration = 1 / 60.0;
    }

    private sealed class RequestRecorder(ConcurrentQueue<Uri> requestedUrls, HttpMessageHandler backend) : DelegatingHandler(backend)
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            requestedUrls.Enqueue(request.RequestUri!);
            return base.SendAsync(request, cancellationToken);
        }
    }

    private sealed class FakePlayerDataProvider : IPlayerDataProvider
    {
        public PlayerData GetPlayerData() => new("Rosa", [new PlayerVirtualCurrencyData("gold", 1240, "Gold")], null);
    }

    /// <summary>Remembers which gifts it has delivered, because it never confirms them and therefore receives them again.</summary>
    private sealed class FakeGame : ICRMServiceRedeemGift
    {
        public int Gold => Preferences.GetInt("gold");

        /// <summary>How often the game has collected gifts.</summary>
        public int CollectionCount { get; private set; }

        public bool CompleteRedeem(List<RedeemGiftData> redeemedGifts)
        {
            CollectionCount++;
            foreach (var gift in redeemedGifts.Where(static gift => Preferences.GetInt(gift.id!) == 0))
            {
                Preferences.SetInt(gift.id!, 1);
                Preferences.SetInt("gold", Gold + gift.payload!.Single().amount);
            }

            return true;
        }
    }
}
