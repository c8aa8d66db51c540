using MenuSystem;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>Tests that the first merge of a kind is shown without interrupting the player.</summary>
public sealed class DiscoveryTests : IDisposable
{
    private const int Row = 3;
    private readonly PlayedGame _game = new();

    public DiscoveryTests()
    {
        _game.BuyAllTiles();
        foreach (var item in _game.Pool.GetGroup(GameMatcher.Crop).Entities.ToArray())
        {
            BoardItems.Remove(item);
        }

        _game.Host.RunFrames(2);
    }

    private int Middle => _game.Middle;

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(2, 2, true)]
    [InlineData(3, 3, false)]
    [InlineData(6, 6, false)]
    [InlineData(7, 7, true)]
    public void OnlyTheFirstOfAKindAndTheSplendidLevelsAreCelebrated(int known, int merged, bool isCelebrated)
    {
        Merge(known, merged);
        Assert.Equal(MenuType.ItemDiscovered, _game.OpenMenu);
        Assert.Equal(isCelebrated, _game.Texts().Contains("Lovely!"));
        Assert.Contains($"{_game.Config.crops["tomato"].capacity[merged]} from one field", _game.Texts());

        _game.Host.Run(60);
        Assert.Equal(isCelebrated ? MenuType.ItemDiscovered : MenuType.InGame, _game.OpenMenu);
    }

    /// <summary>A player who merges several pairs in a row never has to close a menu.</summary>
    [Fact]
    public void TheNextMoveTakesASmallDiscoveryAway()
    {
        Merge(3, 3);
        Put(Middle + 1, 4);
        _game.Drag((Middle + 1, Row), (Middle, Row));
        _game.Host.RunFrames(3);
        Assert.Equal(5, _game[Middle, Row]?.crop.data.level);

        _game.Host.Run(0.5);
        Assert.Equal(MenuType.ItemDiscovered, _game.OpenMenu);
        _game[Middle, Row]!.crop.data.fruitAmount = 7;
        _game.Sweep(Middle, Row);
        Assert.Equal((MenuType.InGame, 7), (_game.OpenMenu, ProductUtils.GetNumberOfProduct("tomato")));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(2)]
    public void TheNextMoveGoesOnBelowACelebration(double pause)
    {
        Merge(2, 2);
        _game.Host.Run(pause);
        Assert.Contains("Lovely!", _game.Texts());
        Put(Middle + 1, 3);
        _game.Drag((Middle + 1, Row), (Middle, Row));
        _game.Host.RunFrames(3);
        Assert.Equal(4, _game[Middle, Row]?.crop.data.level);
    }

    [Fact]
    public void ACelebrationGoesWithATouchAnywhereWhichDoesNothingElse()
    {
        Merge(2, 2);
        _game.Host.Run(1);
        _game.Tap(Middle, Row);
        _game.Host.Run(0.5);
        Assert.Equal(MenuType.InGame, _game.OpenMenu);
    }

    private void Put(int x, int level) =>
        CropUtils.CreateCropEntity(_game.Pool, new IntVector2(x, Row), CropUtils.CreateCropData("tomato", level, false));

    /// <summary>Merges two plants of the same level in the middle column.</summary>
    private void Merge(int known, int level)
    {
        CropUtils.SetDiscoveredLevel("tomato", known);
        Put(Middle - 1, level);
        Put(Middle, level);
        _game.Host.RunFrames(3);
        _game.Drag((Middle - 1, Row), (Middle, Row));
        _game.Host.Run(0.7);
    }
}
