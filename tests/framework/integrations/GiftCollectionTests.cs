using Backend;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.CRM;
using Xunit;

namespace Framework.Tests.Integrations;

/// <summary>Tests the collection of gifts whenever the player returns to the game.</summary>
public sealed class GiftCollectionTests : StudioClientTest
{
    private readonly GiftCounter _counter = new();
    private readonly List<string> _finishedSources = [];
    private readonly CRMStateListenerService _listener;

    public GiftCollectionTests()
    {
        _listener = ServiceUtils.LoadDependency<CRMStateListenerService, CRMStateListenerService>();
        Backend.Records<object>("gifts").Set(
            "gift", new { id = "gift", product = "gold", amount = 1, sourceType = "WEB_STORE", status = "WAITING" }, PlayerId);
    }

    [Fact]
    public void ADisabledSourceDelaysAllCollections()
    {
        EnableGifts();
        var shop = RegisterSource("WEB_STORE");
        var wall = RegisterSource("OFFER_WALL");
        RegisterSource("WEB_STORE", "second");
        shop.Enable();
        ReturnToGame();
        Host.Run(1);
        Assert.Equal(0, _counter.Count);

        wall.Enable();
        ReturnToGame();
        WaitFor(() => _finishedSources.Count == 2);
        Assert.Equal(["WEB_STORE", "OFFER_WALL"], _finishedSources);
        Assert.Equal(1, _counter.Count);

        shop.Disable();
        _listener.UnregisterSourceType("WEB_STORE");
        shop.Enable();
        ReturnToGame();
        WaitFor(() => _finishedSources.Count == 3);
        Assert.Equal("OFFER_WALL", _finishedSources[^1]);
    }

    /// <summary>
    /// The gifts of the first collection are still being delivered, so another request at the same time would deliver them twice.
    /// </summary>
    [Fact]
    public void ReturnsDuringACollectionCauseOneMore()
    {
        EnableGifts();
        RegisterSource("WEB_STORE").Enable();
        ReturnToGame();
        ReturnToGame();
        ReturnToGame();
        WaitFor(() => _finishedSources.Count == 2);
        Host.Run(1);
        Assert.Equal(2, _counter.Count);
        Assert.Equal(2, _finishedSources.Count);
    }

    [Fact]
    public void AFailedCollectionIsReportedAndCanBeRepeated()
    {
        EnableGifts();
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Times = 1, Address = "redeem/gift" });
        _listener.RegisterSourceType("CS_VIP", static () => throw new InvalidOperationException("moo")).Enable();
        RegisterSource("WEB_STORE").Enable();
        ReturnToGame();
        WaitFor(() => _finishedSources.Count == 1);
        Assert.Equal(0, _counter.Count);
        ReturnToGame();
        WaitFor(() => _finishedSources.Count == 2);
        Assert.Equal(1, _counter.Count);
    }

    [Fact]
    public void SourcesAreNotifiedEvenIfGiftsAreUnsupported()
    {
        RegisterSource("WEB_STORE").Enable();
        ReturnToGame();
        ReturnToGame();
        Assert.Equal(["WEB_STORE", "WEB_STORE"], _finishedSources);
        Assert.False(ServiceLocator.Instance.HasService<ICRMService>());
    }

    private CRMStateListenerService.Controller RegisterSource(string source, string? name = null) =>
        _listener.RegisterSourceType(source, () => _finishedSources.Add(name ?? source));

    private void ReturnToGame() => Host.PauseFor(TimeSpan.FromSeconds(1));

    private void EnableGifts() => ContextBuilder.Create().BeginContext("ctx/crmservice")
        .PutData("redeemcodeimpl", new Dictionary<string, ICRMServiceRedeemCode>())
        .PutData("redeemgiftimpl", _counter);

    private sealed class GiftCounter : ICRMServiceRedeemGift
    {
        public int Count { get; private set; }

        public bool CompleteRedeem(List<RedeemGiftData> redeemedGifts)
        {
            Count += redeemedGifts.Count;
            return true;
        }
    }
}
