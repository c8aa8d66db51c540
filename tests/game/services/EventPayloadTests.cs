using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>Tests the values that the running game adds to every analytics event.</summary>
public sealed class EventPayloadTests
{
    [Fact]
    public void EveryEventContainsThePlayersProgress()
    {
        using var game = new HeadlessGame();
        game.Player.softCurrency = 77;
        PlayerUtils.Save();
        var payload = VA.Config.PayloadAdditions.ToDictionary(static addition => addition.Key, static addition => addition.Value());
        Assert.Equal("77", payload["gold"]);
        Assert.Equal("1", payload["xp_level"]);
        Assert.Equal("1", payload["game_index"]);

        // A new farm has plants on two of its nine tiles.
        Assert.Equal("9", payload["board_size"]);
        Assert.Equal(2f / 9, float.Parse(payload["capacity"]!, null));
    }

    /// <summary>A pen of level 2 counts as two pens, because it was merged from two.</summary>
    [Fact]
    public void AMergedPenCountsAsTheNumberOfItsParts()
    {
        using var game = new HeadlessGame();
        PlayerUtils.Save();
        AnimalGridData CreateCow(int level) => new() { id = "cow", level = level };
        PlayerUtils.game.world!.animals.AddRange([CreateCow(1), CreateCow(2), CreateCow(2)]);
        Assert.Equal(5, AnalyticsUtils.getNumberOfAnimalPens("cow"));
        Assert.Equal(0, AnalyticsUtils.getNumberOfAnimalPens("chicken"));
    }
}
