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
        Assert.Equal("closed", GetStatusAfter(hours: 0, canOpen: false));
        Assert.Equal("new, 24 h", GetStatusAfter(hours: 0, canOpen: true));
        Assert.Equal("1 h", GetStatusAfter(hours: 23, canOpen: true));
        Assert.Equal("closed", GetStatusAfter(hours: 1, canOpen: true));

        // The second and last offer begins three days after the end of the first one.
        Assert.Equal("closed", GetStatusAfter(hours: 71.9, canOpen: true));
        Assert.Equal("closed", GetStatusAfter(hours: 0.1, canOpen: false));
        Assert.Equal("new, last, 24 h", GetStatusAfter(hours: 0, canOpen: true));
        Assert.Equal("last, 23 h", GetStatusAfter(hours: 1, canOpen: false));
        Assert.Equal("closed", GetStatusAfter(hours: 24, canOpen: true));
        Assert.Equal("closed", GetStatusAfter(hours: 1000, canOpen: true));
    }

    /// <summary>The player needs level 5, and two days must have passed since the last offer of the starter pack began.</summary>
    [Theory]
    [InlineData(false, 5, 47, false)]
    [InlineData(false, 5, 48, true)]
    [InlineData(false, 4, 48, false)]
    [InlineData(true, 5, 48, true)]
    public void TheBoosterPackIsOfferedAfterTheStarterPack(
        bool hasBoughtStarterPack, int level, double hoursAfterStarterPack, bool isOffered)
    {
        GetStatusAfter(hours: 0, canOpen: true);
        _farm.Player.hasStarterPack = hasBoughtStarterPack;
        if (!hasBoughtStarterPack)
        {
            // The last offer begins.
            GetStatusAfter(hours: 96, canOpen: true);
        }

        SetProgress(gameIndex: 3, level);
        _farm.Host.Now += TimeSpan.FromHours(hoursAfterStarterPack);
        Assert.Equal(isOffered, _offers.GetOfferStatus(OfferProvider.OFFER_BOOSTER_PACK, canInitiateEvent: true).isActive);
    }

    [Fact]
    public void CorrectingTheClockDoesNotExtendTheOffer()
    {
        _farm.Host.Now += TimeSpan.FromDays(365);
        GetStatusAfter(hours: 0, canOpen: true);
        Assert.Equal("new, 24 h", GetStatusAfter(hours: -365 * 24, canOpen: true));
        Assert.Equal("closed", GetStatusAfter(hours: 25, canOpen: true));
    }

    /// <summary>The offer buttons show the remaining time in every frame, so reading it must not create garbage.</summary>
    [Fact]
    public void ReadingTheRemainingTimeAllocatesNoMemory()
    {
        GetStatusAfter(hours: 0, canOpen: true);
        var allocatedBytes = Nexo.Tests.AllocatedMemory.Measure(() =>
        {
            _offers.GetOfferStatus(OfferProvider.OFFER_STARTER_PACK, canInitiateEvent: false);
            _offers.GetOfferStatus(OfferProvider.OFFER_BOOSTER_PACK, canInitiateEvent: false);
        });
        Assert.Equal(0, allocatedBytes);
    }

    private void SetProgress(int gameIndex, int level)
    {
        GameServices.GetDB().SetInt("game_index", gameIndex, flush: false);
        _farm.Player.xpLevel = level;
    }

    /// <summary>Advances the clock, and then returns the status of the starter pack.</summary>
    /// <param name="canOpen">Whether a new offer may begin.</param>
    private string GetStatusAfter(double hours, bool canOpen)
    {
        _farm.Host.Now += TimeSpan.FromHours(hours);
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
