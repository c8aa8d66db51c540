using MenuSystem;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>Tests that the first merge of each kind is shown without interrupting the player.</summary>
public sealed class DiscoveryTests : IDisposable
{
    private const int Row = 3;
    private readonly HeadlessGame _game = new();

    public DiscoveryTests()
    {
        _game.BuyAllTiles();
        foreach (var item in _game.Pool.GetGroup(GameMatcher.Crop).Entities.ToArray())
        {
            BoardItems.Remove(item);
        }

        _game.Host.RunFrames(2);
    }

    private int CenterColumn => _game.CenterColumn;

    public void Dispose() => _game.Dispose();

    /// <summary>The first merge of a kind creates a plant of level 3. Plants from level 8 on have golden fruit.</summary>
    [Theory]
    [InlineData(2, true)]
    [InlineData(3, false)]
    [InlineData(6, false)]
    [InlineData(7, true)]
    public void OnlyTheFirstMergeAndHighLevelsAreCelebrated(int mergedLevel, bool isCelebrated)
    {
        Merge(mergedLevel);
        Assert.Equal(MenuType.ItemDiscovered, _game.ActiveMenu);
        Assert.Equal(isCelebrated, _game.GetVisibleTexts().Contains("Lovely!"));

        var capacityOfNextLevel = _game.Config.crops["tomato"].capacity[mergedLevel];
        Assert.Contains($"{capacityOfNextLevel} from one field", _game.GetVisibleTexts());

        // Only a celebration waits until the player closes it.
        _game.Host.Run(60);
        Assert.Equal(isCelebrated ? MenuType.ItemDiscovered : MenuType.InGame, _game.ActiveMenu);
    }

    /// <summary>
    /// A player who merges several pairs in a row or harvests never has to close a menu. Discoveries without a celebration are small.
    /// </summary>
    [Fact]
    public void TheNextMoveClosesASmallDiscovery()
    {
        Merge(level: 3);
        AddTomato(CenterColumn + 1, level: 4);
        _game.Drag((CenterColumn + 1, Row), (CenterColumn, Row));
        _game.Host.RunFrames(3);
        Assert.Equal(5, _game[CenterColumn, Row]?.crop.data.level);

        // The new plant is a discovery as well. Harvesting it closes the menu.
        _game.Host.Run(0.5);
        Assert.Equal(MenuType.ItemDiscovered, _game.ActiveMenu);
        _game[CenterColumn, Row]!.crop.data.fruitAmount = 7;
        _game.DragSickleTo(CenterColumn, Row);
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
        Assert.Equal(7, ProductUtils.GetNumberOfProduct("tomato"));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(2)]
    public void TheFarmCanBePlayedBelowACelebration(double secondsBeforeMove)
    {
        Merge(level: 2);
        _game.Host.Run(secondsBeforeMove);
        Assert.Contains("Lovely!", _game.GetVisibleTexts());

        AddTomato(CenterColumn + 1, level: 3);
        _game.Drag((CenterColumn + 1, Row), (CenterColumn, Row));
        _game.Host.RunFrames(3);
        Assert.Equal(4, _game[CenterColumn, Row]?.crop.data.level);
    }

    /// <summary>Without a celebration, tapping the plant would open its panel.</summary>
    [Fact]
    public void ATapAnywhereOnlyClosesTheCelebration()
    {
        Merge(level: 2);
        _game.Host.Run(1);
        _game.Tap(CenterColumn, Row);
        _game.Host.Run(0.5);
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
    }

    private void AddTomato(int x, int level) =>
        CropUtils.CreateCropEntity(_game.Pool, new IntVector2(x, Row), CropUtils.CreateCropData("tomato", level, hasSeedBoost: false));

    /// <summary>Merges two plants in the middle column. So far, the player has not grown a plant above this level.</summary>
    private void Merge(int level)
    {
        CropUtils.SetDiscoveredLevel("tomato", level);
        AddTomato(CenterColumn - 1, level);
        AddTomato(CenterColumn, level);
        _game.Host.RunFrames(3);
        _game.Drag((CenterColumn - 1, Row), (CenterColumn, Row));
        _game.WaitForMenuAnimation();
    }
}
