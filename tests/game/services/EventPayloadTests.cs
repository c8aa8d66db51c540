using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>Tests the values that are added to every event of the running game.</summary>
public sealed class EventPayloadTests
{
    [Fact]
    public void EveryEventContainsThePlayersProgress()
    {
        using var game = new HeadlessGame();
        game.Player.softCurrency = 77;
        PlayerUtils.Save();
        var added = VA.Config.PayloadAdditions.ToDictionary(static addition => addition.Key, static addition => addition.Value());
        Assert.Equal("77", added["gold"]);
        Assert.Equal("1", added["xp_level"]);
        Assert.Equal("1", added["game_index"]);
        Assert.Equal("9", added["board_size"]);
        Assert.Equal(2f / 9, float.Parse(added["capacity"]!, null));
    }

    /// <summary>A pen of level 2 counts as two pens, because it was merged from two.</summary>
    [Fact]
    public void AMergedPenCountsAsTheNumberOfItsParts()
    {
        using var game = new HeadlessGame();
        PlayerUtils.Save();
        AnimalGridData Cow(int level) => new() { id = "cow", level = level };
        PlayerUtils.game.world!.animals.AddRange([Cow(1), Cow(2), Cow(2)]);
        Assert.Equal(5, AnalyticsUtils.getNumberOfAnimalPens("cow"));
        Assert.Equal(0, AnalyticsUtils.getNumberOfAnimalPens("chicken"));
    }
}
