using System.Collections.Concurrent;
using System.Text.Json.Nodes;
using Backend;
using Framework.Tests.Network;
using Nexo;
using Nexo.Tests;
using Outside.Shop;
using Quenza.Nexo.IAP;
using static Quenza.Nexo.IAP.IStripeStoreConfiguration;

namespace Framework.Tests.Store.Cards;

/// <summary>Base class for tests of a game that sells products through the card store, using the embedded backend.</summary>
public abstract class CardTest : NetworkTest, IShopListener
{
    protected const string AppId = "5120347";
    protected const string CornProductId = "com.farm.corn";

    /// <summary>The network of the players who have an account of the publisher.</summary>
    protected const int PublisherNetwork = 47;

    /// <summary>The time that a payment sheet needs to open.</summary>
    private const double SheetOpeningSeconds = 0.5;

    private readonly RequestRecorder _requestRecorder;
    private readonly PendingRequestTracker _requestTracker;

    protected CardTest()
    {
        Backend = new BackendState(new BackendSettings { AppIds = [AppId], Clock = Clock.Source, GetSecret = static name => $"the {name}" });
        Token = Backend.Sessions.SignIn(playerId: 7, PublisherNetwork, TimeSpan.FromDays(90));
        _requestRecorder = new RequestRecorder(Backend.CreateHandler());
        _requestTracker = new PendingRequestTracker(_requestRecorder);
        SharedHttp.Handler = _requestTracker;
        AddProduct("corn", CornProductId, price: 4.99m);
        AddProduct("leaf", "leaf", price: 0);
    }

    protected BackendState Backend { get; }

    /// <summary>The token of the player who is signed in.</summary>
    protected string Token { get; }

    /// <summary>Whether the game is waiting for a response or still reading it.</summary>
    protected bool HasPendingRequests => _requestTracker.IsBusy;

    protected CustomShop Shop { get; private set; } = null!;

    /// <summary>The events that the game has received from the shop since the last purchase or opening.</summary>
    protected List<string> ShopEvents { get; } = [];

    /// <summary>The transaction IDs of all reported payments, in order.</summary>
    protected List<string?> TransactionIds { get; } = [];

    /// <summary>The failures that were passed to the configured callback.</summary>
    protected List<string> ReportedFailures { get; } = [];

    /// <summary>Each tracked event as "phylum family genus".</summary>
    protected IEnumerable<string> TrackedEvents => GetSentBodies("/track/events")
        .Select(static body => body["batches"]![0]!["records"]![0]!)
        .Select(static record => $"{record["phylum"]} {record["family"]} {record["genus"]}".TrimEnd());

    /// <summary>Returns the bodies of all requests whose path ends with the given text.</summary>
    protected IEnumerable<JsonNode> GetSentBodies(string path) => _requestRecorder.Requests
        .Where(request => request.Path.EndsWith(path, StringComparison.Ordinal))
        .Select(static request => JsonNode.Parse(request.Body)!);

    public override void Dispose()
    {
        base.Dispose();
        Backend.Dispose();
    }

    void IShopListener.OnOpened(IShopConnection shop) => ShopEvents.Add("open");

    void IShopListener.OnUnavailable(ShopUnavailableReason reason, string? message) => ShopEvents.Add($"closed: {message}");

    PurchaseProcessingResult IShopListener.OnPurchase(ShopProduct product)
    {
        ShopEvents.Add($"paid {product.Id}");
        TransactionIds.Add(product.TransactionId);
        return PurchaseProcessingResult.Pending;
    }

    void IShopListener.OnPurchaseFailed(ShopProduct product, PurchaseFailureReason reason, string? message) =>
        ShopEvents.Add($"{product.Id} {reason}: {message}");

    void IShopListener.OnDeferred(ShopProduct product) => ShopEvents.Add("deferred");

    void IShopListener.OnPromotedPurchase(ShopProduct product) => ShopEvents.Add("promotion");

    protected StripeConfigurationParams.Builder CreateSettings() => new StripeConfigurationParams.Builder().SetToken(Token)
        .SetOnPurchaseFailed(failure => ReportedFailures.Add($"{failure.errorCode} {failure.productId}: {failure.errorMessage}"));

    /// <summary>Opens the store as the game does at startup. An earlier store is disposed without an event.</summary>
    protected void OpenShop(StripeConfigurationParams? settings = null)
    {
        Shop?.Dispose();
        ShopEvents.Clear();
        Shop = new CustomShop(new StripeStoreModule());
        Shop.GetConfiguration<IStripeStoreConfiguration>().SetConfigurationParams(settings ?? CreateSettings().Build());
        Shop.Open(
            [
                new("corn", default, new Dictionary<string, string> { ["StripeStore"] = CornProductId }),
                new("leaf", default, new Dictionary<string, string>()),
            ],
            this);
        WaitFor(() => ShopEvents.Count > 0);
    }

    /// <summary>Buys a product, taps the given elements of the payment sheet and waits for the result.</summary>
    protected void Buy(string productId, params string[] tappedElements)
    {
        ShopEvents.Clear();
        Shop.Buy(productId);
        if (tappedElements.Length > 0)
        {
            WaitForPaymentSheet();
        }

        foreach (var element in tappedElements)
        {
            Host.Tap(SceneObject.Find(element) ?? throw new InvalidOperationException($"There is no '{element}'."));
        }

        WaitFor(() => ShopEvents.Count > 0);
        Host.RunFrames(5);
    }

    protected void WaitForPaymentSheet()
    {
        WaitFor(static () => SceneObject.Find("Cancel") != null);
        Host.Run(SheetOpeningSeconds);
    }

    private void AddProduct(string code, string storeProductId, decimal price) => Backend.Records<object>("products").Set(code, new
    {
        productCode = code,
        productName = $"A sack of {code}",
        description = "Fresh from the field.",
        price,
        stores = new[] { "DIRECT_PAY_ANDROID" },
        storeProductIds = new Dictionary<string, string> { ["DIRECT_PAY_ANDROID"] = storeProductId },
    });

    private sealed class RequestRecorder(HttpMessageHandler backend) : DelegatingHandler(backend)
    {
        public ConcurrentQueue<(string Path, string Body)> Requests { get; } = new();

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            var body = request.Content == null ? "" : await request.Content.ReadAsStringAsync(cancellationToken);
            Requests.Enqueue((request.RequestUri!.AbsolutePath, body));
            return await base.SendAsync(request, cancellationToken);
        }
    }
}
