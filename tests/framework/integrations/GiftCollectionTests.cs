using Backend;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.CRM;
using Xunit;

namespace Framework.Tests.Integrations;

/// <summary>Gifts that are collected whenever the player comes back.</summary>
public sealed class GiftCollectionTests : StudioClientTest
{
    private readonly Counter _counter = new();
    private readonly List<string> _ends = [];
    private readonly CRMStateListenerService _listener;

    public GiftCollectionTests()
    {
        _listener = ServiceUtils.LoadDependency<CRMStateListenerService, CRMStateListenerService>();
        World.Records<object>("gifts").Set(
            "gift", new { id = "gift", product = "gold", amount = 1, sourceType = "WEB_STORE", status = "WAITING" }, Player);
    }

    [Fact]
    public void OneBusySourceHoldsBackAll()
    {
        LetGameTakeGifts();
        var shop = Register("WEB_STORE");
        var wall = Register("OFFER_WALL");
        Register("WEB_STORE", "second");
        shop.Enable();
        Return();
        Host.Run(1);
        Assert.Equal(0, _counter.Count);

        wall.Enable();
        Return();
        Await(() => _ends.Count == 2);
        Assert.Equal(["WEB_STORE", "OFFER_WALL"], _ends);
        Assert.Equal(1, _counter.Count);

        shop.Disable();
        _listener.UnregisterSourceType("WEB_STORE");
        shop.Enable();
        Return();
        Await(() => _ends.Count == 3);
        Assert.Equal("OFFER_WALL", _ends[^1]);
    }

    /// <summary>The gifts are still on their way, so asking at once would bring them twice.</summary>
    [Fact]
    public void AReturnDuringACollectionIsFollowedByOneMore()
    {
        LetGameTakeGifts();
        Register("WEB_STORE").Enable();
        Return();
        Return();
        Return();
        Await(() => _ends.Count == 2);
        Host.Run(1);
        Assert.Equal((2, 2), (_counter.Count, _ends.Count));
    }

    [Fact]
    public void AFailedCollectionIsToldToEverybodyAndTheNextOneWorks()
    {
        LetGameTakeGifts();
        World.Faults.Add(new Fault(FaultKind.Refusing) { Times = 1, Address = "redeem/gift" });
        _listener.RegisterSourceType("CS_VIP", static () => throw new InvalidOperationException("moo")).Enable();
        Register("WEB_STORE").Enable();
        Return();
        Await(() => _ends.Count == 1);
        Assert.Equal(0, _counter.Count);
        Return();
        Await(() => _ends.Count == 2);
        Assert.Equal(1, _counter.Count);
    }

    [Fact]
    public void AGameThatCannotTakeGiftsComesBackAllTheSame()
    {
        Register("WEB_STORE").Enable();
        Return();
        Return();
        Assert.Equal(["WEB_STORE", "WEB_STORE"], _ends);
        Assert.False(ServiceLocator.Instance.HasService<ICRMService>());
    }

    private CRMStateListenerService.Controller Register(string source, string? name = null) =>
        _listener.RegisterSourceType(source, () => _ends.Add(name ?? source));

    private void Return() => Host.PauseFor(TimeSpan.FromSeconds(1));

    private void LetGameTakeGifts() => ContextBuilder.Create().BeginContext("ctx/crmservice")
        .PutData("redeemcodeimpl", new Dictionary<string, ICRMServiceRedeemCode>())
        .PutData("redeemgiftimpl", _counter);

    private sealed class Counter : ICRMServiceRedeemGift
    {
        public int Count { get; private set; }

        public bool CompleteRedeem(List<RedeemGiftData> redeemedGifts)
        {
            Count += redeemedGifts.Count;
            return true;
        }
    }
}
