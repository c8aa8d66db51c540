using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>When the two packs are offered.</summary>
public sealed class OfferTests : IDisposable
{
    private readonly StillFarm _farm = new();
    private readonly OfferProvider _offers = new();

    public OfferTests() => Become(2, 3);

    public void Dispose() => _farm.Dispose();

    [Theory]
    [InlineData(1, 9, false)]
    [InlineData(2, 2, false)]
    [InlineData(2, 3, true)]
    public void ThePlayerHasToBeSomewhatExperienced(int gameIndex, int level, bool expected)
    {
        Become(gameIndex, level);
        Assert.Equal(expected, _offers.GetOfferStatus(OfferProvider.OFFER_STARTER_PACK, true).isActive);
    }

    [Fact]
    public void ThePackIsOfferedForADayAndOnceMore()
    {
        Assert.Equal("closed", Ask(false));
        Assert.Equal("new, 24 h", Ask(true));
        Assert.Equal("1 h", Ask(true, after: 23));
        Assert.Equal("closed", Ask(true, after: 1));
        Assert.Equal("closed", Ask(true, after: 71.9));
        Assert.Equal("closed", Ask(false, after: 0.1));
        Assert.Equal("new, last, 24 h", Ask(true));
        Assert.Equal("last, 23 h", Ask(false, after: 1));
        Assert.Equal("closed", Ask(true, after: 24));
        Assert.Equal("closed", Ask(true, after: 1000));
    }

    [Theory]
    [InlineData(false, 5, 47, false)]
    [InlineData(false, 5, 48, true)]
    [InlineData(false, 4, 48, false)]
    [InlineData(true, 5, 48, true)]
    public void TheBoosterPackFollowsTheStarterPack(bool isBoughtAtOnce, int level, double hours, bool expected)
    {
        Ask(true);
        _farm.Player.hasStarterPack = isBoughtAtOnce;
        if (!isBoughtAtOnce)
        {
            Ask(true, after: 96);
        }

        Become(3, level);
        _farm.Host.Now += TimeSpan.FromHours(hours);
        Assert.Equal(expected, _offers.GetOfferStatus(OfferProvider.OFFER_BOOSTER_PACK, true).isActive);
    }

    [Fact]
    public void AClockThatWasWrongDoesNotKeepTheOfferOpen()
    {
        _farm.Host.Now += TimeSpan.FromDays(365);
        Ask(true);
        Assert.Equal("new, 24 h", Ask(true, after: -365 * 24));
        Assert.Equal("closed", Ask(true, after: 25));
    }

    /// <summary>The signs of the offers count down in every frame.</summary>
    [Fact]
    public void AskingForTheTimeLeftTakesNoMemory()
    {
        Ask(true);
        Assert.Equal(0, Nexo.Tests.AllocatedMemory.Measure(() =>
        {
            _offers.GetOfferStatus(OfferProvider.OFFER_STARTER_PACK, false);
            _offers.GetOfferStatus(OfferProvider.OFFER_BOOSTER_PACK, false);
        }));
    }

    private void Become(int gameIndex, int level)
    {
        GameServices.GetDB().SetInt("game_index", gameIndex, false);
        _farm.Player.xpLevel = level;
    }

    private string Ask(bool canOpen, double after = 0)
    {
        _farm.Host.Now += TimeSpan.FromHours(after);
        var status = _offers.GetOfferStatus(OfferProvider.OFFER_STARTER_PACK, canOpen);
        return status.isActive
            ? $"{(status.isNewActivation ? "new, " : "")}{(status.isLastChance ? "last, " : "")}{Math.Round(status.timeLeft.TotalHours)} h"
            : "closed";
    }
}
