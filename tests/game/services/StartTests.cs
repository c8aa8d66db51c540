using MenuSystem;
using Xunit;

namespace Game.Tests.Services;

/// <summary>From the first picture to the farm.</summary>
public sealed class StartTests
{
    [Fact]
    public void ANewPlayerGetsAFarmAtOnce()
    {
        using var game = new PlayedGame();
        Assert.Empty(game.Errors);
        Assert.Equal(MenuType.InGame, game.OpenMenu);
        Assert.InRange(Nexo.Time.RealTime, 0, 1);
    }
}
