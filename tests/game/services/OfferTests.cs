using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>Tests when the starter pack and the booster pack are offered.</summary>
public sealed class OfferTests : IDisposable
{
    private readonly ManualFarm _farm = new();
    private readonly OfferProvider _offers = new();

    public OfferTests() => SetProgress(gameIndex: 2, level: 3);

    public void Dispose() => _farm.Dispose();

    [Theory]
    [InlineData(1, 9, false)]
    [InlineData(2, 2, false)]
    [InlineData(2, 3, true)]
    public void TheStarterPackRequiresSomeExperience(int gameIndex, int level, bool expected)
    {
        SetProgress(gameIndex, level);
        Assert.Equal(expected, _offers.GetOfferStatus(OfferProvider.OFFER_STARTER_PACK, canInitiateEvent: true).isActive);
    }

    [Fact]
    public void TheStarterPackIsOfferedForADayAndOnceAgain()
    {
        Assert.Equal("closed", GetStatus(canOpen: false));
        Assert.Equal("new, 24 h", GetStatus(canOpen: true));
        Assert.Equal("1 h", GetStatus(canOpen: true, hoursLater: 23));
        Assert.Equal("closed", GetStatus(canOpen: true, hoursLater: 1));
        Assert.Equal("closed", GetStatus(canOpen: true, hoursLater: 71.9));
        Assert.Equal("closed", GetStatus(canOpen: false, hoursLater: 0.1));
        Assert.Equal("new, last, 24 h", GetStatus(canOpen: true));
        Assert.Equal("last, 23 h", GetStatus(canOpen: false, hoursLater: 1));
        Assert.Equal("closed", GetStatus(canOpen: true, hoursLater: 24));
        Assert.Equal("closed", GetStatus(canOpen: true, hoursLater: 1000));
    }

    [Theory]
    [InlineData(false, 5, 47, false)]
    [InlineData(false, 5, 48, true)]
    [InlineData(false, 4, 48, false)]
    [InlineData(true, 5, 48, true)]
    public void TheBoosterPackIsOfferedAfterTheStarterPack(bool isBoughtAtOnce, int level, double hours, bool expected)
    {
        GetStatus(canOpen: true);
        _farm.Player.hasStarterPack = isBoughtAtOnce;
        if (!isBoughtAtOnce)
        {
            GetStatus(canOpen: true, hoursLater: 96);
        }

        SetProgress(gameIndex: 3, level);
        _farm.Host.Now += TimeSpan.FromHours(hours);
        Assert.Equal(expected, _offers.GetOfferStatus(OfferProvider.OFFER_BOOSTER_PACK, canInitiateEvent: true).isActive);
    }

    [Fact]
    public void CorrectingTheClockDoesNotExtendTheOffer()
    {
        _farm.Host.Now += TimeSpan.FromDays(365);
        GetStatus(canOpen: true);
        Assert.Equal("new, 24 h", GetStatus(canOpen: true, hoursLater: -365 * 24));
        Assert.Equal("closed", GetStatus(canOpen: true, hoursLater: 25));
    }

    /// <summary>The offer buttons show the remaining time in every frame, so reading it must not create garbage.</summary>
    [Fact]
    public void ReadingTheRemainingTimeAllocatesNoMemory()
    {
        GetStatus(canOpen: true);
        Assert.Equal(0, Nexo.Tests.AllocatedMemory.Measure(() =>
        {
            _offers.GetOfferStatus(OfferProvider.OFFER_STARTER_PACK, canInitiateEvent: false);
            _offers.GetOfferStatus(OfferProvider.OFFER_BOOSTER_PACK, canInitiateEvent: false);
        }));
    }

    private void SetProgress(int gameIndex, int level)
    {
        GameServices.GetDB().SetInt("game_index", gameIndex, flush: false);
        _farm.Player.xpLevel = level;
    }

    private string GetStatus(bool canOpen, double hoursLater = 0)
    {
        _farm.Host.Now += TimeSpan.FromHours(hoursLater);
        var status = _offers.GetOfferStatus(OfferProvider.OFFER_STARTER_PACK, canOpen);
        if (!status.isActive)
        {
            return "closed";
        }

        var newMark = status.isNewActivation ? "new, " : "";
        var lastMark = status.isLastChance ? "last, " : "";
        return $"{newMark}{lastMark}{Math.Round(status.timeLeft.TotalHours)} h";
    }
}
