using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>Tests what a new farm contains, and what is restored after a restart.</summary>
public sealed class FarmTests
{
    [Fact]
    public void AFarmIsRestoredAfterARestart()
    {
        using var farm = new RunningFarm();

        // The player merges the two tomatoes of a new farm, and moves the merged one.
        var tomato = farm[3, 3]!;
        farm.Drop(farm[2, 2]!, 3, 3);
        farm.Drop(tomato, 4, 2);

        // The tile costs 100 gold.
        farm.Player.softCurrency = 150;
        GridUtils.PurchaseTile(farm.Pool.grid.tiles[5, 3]);

        // The tomato bears fruit during this time.
        farm.Host.Run(25);
        var fruitAmount = tomato.crop.data.fruitAmount;
        Assert.InRange(fruitAmount, 1, 9);

        farm.Restart();
        var restoredTomato = Assert.Single(farm.Pool.GetGroup(GameMatcher.Crop).Entities);
        Assert.Same(restoredTomato, farm[4, 2]);
        Assert.Equal("tomato", restoredTomato.crop.data.id);
        Assert.Equal(3, restoredTomato.crop.data.level);
        Assert.Equal(fruitAmount, restoredTomato.crop.data.fruitAmount);
        Assert.Equal(50, farm.Player.softCurrency);
        Assert.True(farm.Pool.grid.tiles[5, 3].tile.data.isBought);
        Assert.True(farm.Pool.grid.tiles[6, 3].tile.data.isUnlocked);
    }

    [Fact]
    public void ANewFarmHasTwoTomatoesThatCanBeMerged()
    {
        using var farm = new RunningFarm();
        var targetTomato = farm[3, 3]!;
        var droppedTomato = farm[2, 2]!;
        Assert.Equal([targetTomato, droppedTomato], farm.Pool.GetGroup(GameMatcher.Crop).Entities);

        farm.Drop(droppedTomato, 3, 3);
        Assert.Equal(3, targetTomato.crop.data.level);
        Assert.False(droppedTomato.IsEnabled);
        Assert.Null(farm[2, 2]);
    }

    [Fact]
    public void CompletedLessonsStayCompletedAfterARestart()
    {
        using var game = new HeadlessGame(hasTutorial: true);
        game.Config.tutorials![0].isCompleted = true;
        game.Config.tutorials[2].isCompleted = true;

        // Older versions of the game may have had lessons that no longer exist.
        game.Player.tutorialData!["removed lesson"] = true;
        game.Restart();
        Assert.Equal([true, false, true, false], Lessons.All.Take(4).Select(Lessons.IsDone));
        Assert.Empty(game.Errors);
    }
}
