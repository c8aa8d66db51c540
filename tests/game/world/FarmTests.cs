using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>Tests playing, closing and loading a complete farm.</summary>
public sealed class FarmTests
{
    [Fact]
    public void AFarmIsRestoredAfterARestart()
    {
        using var farm = new RunningFarm();
        var first = farm[3, 3]!;
        var second = farm[2, 2]!;
        Assert.Equal([first, second], farm.Pool.GetGroup(GameMatcher.Crop).Entities);

        farm.Drop(second, 3, 3);
        Assert.Equal(3, first.crop.data.level);
        Assert.False(second.IsEnabled);
        Assert.Null(farm[2, 2]);

        farm.Drop(first, 4, 2);
        farm.Player.softCurrency = 150;
        GridUtils.PurchaseTile(farm.Pool.grid.tiles[5, 3]);
        farm.Host.Run(25);
        var fruit = first.crop.data.fruitAmount;
        Assert.InRange(fruit, 1, 9);

        farm.Restart();
        var restored = Assert.Single(farm.Pool.GetGroup(GameMatcher.Crop).Entities);
        Assert.Same(restored, farm[4, 2]);
        Assert.Equal("tomato", restored.crop.data.id);
        Assert.Equal(3, restored.crop.data.level);
        Assert.Equal(fruit, restored.crop.data.fruitAmount);
        Assert.Equal(50, farm.Player.softCurrency);
        Assert.True(farm.Pool.grid.tiles[5, 3].tile.data.isBought);
        Assert.True(farm.Pool.grid.tiles[6, 3].tile.data.isUnlocked);
    }

    [Fact]
    public void CompletedLessonsStayCompletedAfterARestart()
    {
        using var game = new HeadlessGame(hasTutorial: true);
        game.Config.tutorials![0].isCompleted = true;
        game.Config.tutorials[2].isCompleted = true;
        game.Player.tutorialData!["a lesson of old"] = true;
        game.Restart();
        Assert.Equal([true, false, true, false], Lessons.All.Take(4).Select(Lessons.IsDone));
        Assert.Empty(game.Errors);
    }
}
