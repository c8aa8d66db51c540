using Backend;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.CRM;
using Xunit;

namespace Framework.Tests.Integrations;

/// <summary>
/// Tests the collection of gifts whenever the player returns to the game. Gifts come from several sources, such as the web store, which the
/// game enables separately.
/// </summary>
public sealed class GiftCollectionTests : StudioClientTest
{
    private const string WebStore = "WEB_STORE";
    private const string OfferWall = "OFFER_WALL";

    private readonly GiftCounter _receivedGifts = new();

    /// <summary>The sources that were notified after a collection, in order.</summary>
    private readonly List<string> _notifiedSources = [];
    private readonly CRMStateListenerService _listener;

    public GiftCollectionTests()
    {
        _listener = ServiceUtils.LoadDependency<CRMStateListenerService, CRMStateListenerService>();
        Backend.Records<object>("gifts").Set(
            "gift", new { id = "gift", product = "gold", amount = 1, sourceType = WebStore, status = "WAITING" }, PlayerId);
    }

    [Fact]
    public void ADisabledSourceDelaysAllCollections()
    {
        EnableGifts();
        var webStore = RegisterSource(WebStore);
        var offerWall = RegisterSource(OfferWall);
        webStore.Enable();
        ReturnToGame();

        // Gifts would be collected within this time.
        Host.Run(1);
        Assert.Equal(0, _receivedGifts.Count);

        offerWall.Enable();
        ReturnToGame();
        WaitFor(() => _notifiedSources.Count == 2);
        Assert.Equal([WebStore, OfferWall], _notifiedSources);
        Assert.Equal(1, _receivedGifts.Count);
    }

    [Fact]
    public void ARemovedSourceIsNotNotified()
    {
        EnableGifts();
        var webStore = RegisterSource(WebStore);
        RegisterSource(OfferWall).Enable();
        _listener.UnregisterSourceType(WebStore);
        webStore.Enable();
        ReturnToGame();
        WaitFor(() => _notifiedSources.Count == 1);
        Assert.Equal([OfferWall], _notifiedSources);
    }

    [Fact]
    public void ASourceCannotBeRegisteredTwice()
    {
        EnableGifts();
        RegisterSource(WebStore).Enable();
        _listener.RegisterSourceType(WebStore, () => _notifiedSources.Add("second registration"));
        ReturnToGame();
        WaitFor(() => _notifiedSources.Count == 1);
        Assert.Equal([WebStore], _notifiedSources);
    }

    /// <summary>
    /// If the player returns to the game while gifts are being collected, the next collection waits until this one has finished. Otherwise,
    /// gifts would be delivered twice.
    /// </summary>
    [Fact]
    public void SeveralReturnsDuringACollectionCauseOneMoreCollection()
    {
        EnableGifts();
        RegisterSource(WebStore).Enable();
        ReturnToGame();
        ReturnToGame();
        ReturnToGame();
        WaitFor(() => _notifiedSources.Count == 2);

        // A third collection would finish within this time. Each collection returns the same gift, because the game does not confirm it.
        Host.Run(1);
        Assert.Equal(2, _receivedGifts.Count);
        Assert.Equal(2, _notifiedSources.Count);
    }

    [Fact]
    public void AFailedCollectionIsReportedAndCanBeRepeated()
    {
        EnableGifts();
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Times = 1, Address = "redeem/gift" });
        RegisterSource(WebStore).Enable();
        ReturnToGame();
        WaitFor(() => _notifiedSources.Count == 1);
        Assert.Equal(0, _receivedGifts.Count);
        ReturnToGame();
        WaitFor(() => _notifiedSources.Count == 2);
        Assert.Equal(1, _receivedGifts.Count);
    }

    [Fact]
    public void AFailingSourceDoesNotStopOthers()
    {
        EnableGifts();
        _listener.RegisterSourceType("CS_VIP", static () => throw new InvalidOperationException("A broken callback.")).Enable();
        RegisterSource(WebStore).Enable();
        ReturnToGame();
        WaitFor(() => _notifiedSources.Count == 1);
        Assert.Equal(1, _receivedGifts.Count);
    }

    [Fact]
    public void SourcesAreNotifiedEvenIfGiftsAreUnsupported()
    {
        RegisterSource(WebStore).Enable();
        ReturnToGame();
        ReturnToGame();
        Assert.Equal([WebStore, WebStore], _notifiedSources);
        Assert.False(ServiceLocator.Instance.HasService<ICRMService>());
    }

    private CRMStateListenerService.Controller RegisterSource(string source) =>
        _listener.RegisterSourceType(source, () => _notifiedSources.Add(source));

    private void ReturnToGame() => Host.PauseFor(TimeSpan.FromSeconds(1));

    private void EnableGifts() => ContextBuilder.Create().BeginContext("ctx/crmservice")
        .PutData("redeemcodeimpl", new Dictionary<string, ICRMServiceRedeemCode>())
        .PutData("redeemgiftimpl", _receivedGifts);

    /// <summary>Counts the received gifts, but does not confirm them. The next collection therefore returns them again.</summary>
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
