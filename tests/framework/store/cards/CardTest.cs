using System.Collections.Concurrent;
using System.Text.Json.Nodes;
using Backend;
using Framework.Tests.Network;
using Nexo;
using Outside.Shop;
using Quenza.Nexo.IAP;
using static Quenza.Nexo.IAP.IStripeStoreConfiguration;

namespace Framework.Tests.Store.Cards;

/// <summary>A game that sells in the card store, before the embedded backend.</summary>
public abstract class CardTest : NetworkTest, IShopListener
{
    protected const string App = "5120347";
    protected const string Corn = "com.farm.corn";
    private readonly Listener _listener;

    protected CardTest()
    {
        World = new BackendState(new BackendSettings { AppIds = [App], Clock = Clock.Source, Secret = static name => $"the {name}" });
        Token = World.Sessions.SignIn(7, 47, TimeSpan.FromDays(90));
        WebGateway.Handler = _listener = new Listener(World.CreateHandler());
        Sell("corn", Corn, 4.99m);
        Sell("leaf", "leaf", 0);
    }

    protected BackendState World { get; }

    protected string Token { get; }

    protected CustomShop Shop { get; private set; } = null!;

    /// <summary>What the game has heard of its purchases, and which transactions it was told.</summary>
    protected List<string> Heard { get; } = [];

    protected List<string?> Transactions { get; } = [];

    /// <summary>What the action for failed purchases was told.</summary>
    protected List<string> Failures { get; } = [];

    /// <summary>Each tracked event as "phylum family genus".</summary>
    protected IEnumerable<string> Events => Sent("/track/events").Select(static body => body["batches"]![0]!["records"]![0]!)
        .Select(static record => $"{record["phylum"]} {record["family"]} {record["genus"]}".TrimEnd());

    protected IEnumerable<JsonNode> Sent(string path) =>
        _listener.Bodies.Where(sent => sent.Path.EndsWith(path, StringComparison.Ordinal))
            .Select(static sent => JsonNode.Parse(sent.Body)!);

    public override void Dispose()
    {
        base.Dispose();
        World.Dispose();
    }

    void IShopListener.OnOpened(IOpenShop counter) => Heard.Add("open");

    void IShopListener.OnUnavailable(ShopUnavailableReason reason, string? message) => Heard.Add($"closed: {message}");

    PurchaseProcessing IShopListener.OnPurchase(ShopProduct product)
    {
        Heard.Add($"paid {product.Id}");
        Transactions.Add(product.TransactionId);
        return PurchaseProcessing.Pending;
    }

    void IShopListener.OnPurchaseFailed(ShopProduct product, PurchaseFailureReason reason, string? message) =>
        Heard.Add($"{product.Id} {reason}: {message}");

    void IShopListener.OnDeferred(ShopProduct product) => Heard.Add("deferred");

    void IShopListener.OnPromotedPurchase(ShopProduct product) => Heard.Add("promotion");

    protected StripeConfigurationParams.Builder Settings() => new StripeConfigurationParams.Builder().SetToken(Token)
        .SetOnPurchaseFailed(failure => Failures.Add($"{failure.errorCode} {failure.productId}: {failure.errorMessage}"));

    /// <summary>As a start of the game does. The earlier store, if there is one, dies without a word.</summary>
    protected void Open(StripeConfigurationParams? settings = null)
    {
        Shop?.Dispose();
        Heard.Clear();
        Shop = new CustomShop(new StripeStoreModule());
        Shop.GetConfiguration<IStripeStoreConfiguration>().SetConfigurationParams(settings ?? Settings().Build());
        Shop.Open(
            [
                new("corn", default, new Dictionary<string, string> { ["StripeStore"] = Corn }),
                new("leaf", default, new Dictionary<string, string>()),
            ],
            this);
        Await(() => Heard.Count > 0);
    }

    /// <summary>Buys, and does something on the sheet of the payment plug-in.</summary>
    protected void Buy(string product, params string[] taps)
    {
        Heard.Clear();
        Shop.Buy(product);
        if (taps.Length > 0)
        {
            Await(() => SceneObject.Find("Cancel") != null);
            Host.Run(0.5);
        }

        foreach (var tap in taps)
        {
            Host.Tap(SceneObject.Find(tap) ?? throw new InvalidOperationException($"There is no '{tap}'."));
        }

        Await(() => Heard.Count > 0);
        Host.RunFrames(5);
    }

    private void Sell(string code, string id, decimal price) => World.Records<object>("products").Set(code, new
    {
        productCode = code,
        productName = $"A sack of {code}",
        description = "Fresh from the field.",
        price,
        stores = new[] { "DIRECT_PAY_ANDROID" },
        storeProductIds = new Dictionary<string, string> { ["DIRECT_PAY_ANDROID"] = id },
    });

    private sealed class Listener(HttpMessageHandler servers) : DelegatingHandler(servers)
    {
        public ConcurrentQueue<(string Path, string Body)> Bodies { get; } = new();

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            var body = request.Content == null ? "" : await request.Content.ReadAsStringAsync(cancellationToken);
            Bodies.Enqueue((request.RequestUri!.AbsolutePath, body));
            return await base.SendAsync(request, cancellationToken);
        }
    }
}
