using Nexo.Tests;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>Tests how the farm changes while the game is minimised or closed, and what happens when the player returns.</summary>
public sealed class LeaveAndReturnTests : IDisposable
{
    private const string Seed = "tomato";
    private readonly RunningFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    [InlineData(true, true)]
    public void TimePassesWhileTheGameIsClosedOrPaused(bool isClosed, bool isMinimisedBefore = false)
    {
        _farm.AddCrop(Seed, level: 1, 4, 4);
        _farm.Pool.ReplaceSeedBoost(300);
        _farm.Pool.ReplaceHarvestAccelerate(30);
        Leave(TimeSpan.FromSeconds(60), isClosed, isMinimisedBefore);
        Assert.Equal(2, _farm[4, 4]!.crop.data.level);
        Assert.Equal(6, _farm[4, 4]!.crop.data.fruitAmount);
        Assert.InRange(_farm.Pool.seedBoost.timer, 239, 240);
        Assert.False(_farm.Pool.hasHarvestAccelerate);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void SettingTheClockBackRemovesNoProgress(bool isClosed)
    {
        _farm.AddCrop(Seed, level: 1, 4, 4).crop.data.timer = 10;
        _farm.Pool.ReplaceSeedBoost(300);
        Leave(TimeSpan.FromDays(-365), isClosed);
        Assert.InRange(_farm[4, 4]!.crop.data.timer, 10, 11);
        Assert.InRange(_farm.Pool.seedBoost.timer, 299, 300);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TheChangeToSummerTimeAddsNoTime(bool isClosed)
    {
        using var berlin = new TemporaryTimeZone("Europe/Berlin");
        _farm.Host.Now = new DateTimeOffset(2026, 3, 29, 0, 59, 55, TimeSpan.Zero);
        _farm.AddCrop(Seed, level: 1, 4, 4);
        Leave(TimeSpan.FromSeconds(10), isClosed);
        Assert.InRange(_farm[4, 4]!.crop.data.timer, 10, 11);
    }

    [Fact]
    public void TheTimeBoostAppliesWhileTheGameIsPaused()
    {
        _farm.Player.permanentTimeBoost = 2;
        var plant = _farm.AddCrop(Seed, level: 1, 4, 4);
        _farm.Host.PauseFor(TimeSpan.FromSeconds(16));
        Assert.Equal(2, plant.crop.data.level);
    }

    [Fact]
    public void EachReturnToTheGameIsCountedOnce()
    {
        var starts = GetStartCount();
        _farm.Host.PauseFor(TimeSpan.FromSeconds(5));
        _farm.Host.PauseFor(TimeSpan.FromSeconds(5));
        Assert.Equal(starts + 2, GetStartCount());

        SessionUtils.sessionData!.endGameType = "rewarded";
        _farm.Host.PauseFor(TimeSpan.FromSeconds(5));
        Assert.Equal(starts + 2, GetStartCount());
    }

    /// <summary>The flag and the timer of the permanent boost may be saved at different times, so the flag alone must suffice.</summary>
    [Fact]
    public void ABoughtSeedBoostIsPermanent()
    {
        _farm.Player.hasPermanentSeedBoost = true;
        _farm.Restart();
        Assert.Equal(-1, _farm.Pool.seedBoost.timer);

        _farm.Host.PauseFor(TimeSpan.FromDays(1));
        Assert.Equal(-1, _farm.Pool.seedBoost.timer);
    }

    [Fact]
    public void AnExpiredSeedBoostAndASelectedTileAreNotRestored()
    {
        _farm.Pool.ReplaceSeedBoost(5);
        PlayerUtils.Save();
        _farm.Host.Run(6);
        _farm.Pool.grid.tiles[1, 3].tile.data.isSelected = true;
        _farm.Restart();
        Assert.False(_farm.Pool.hasSeedBoost);
        Assert.False(_farm.Pool.grid.tiles[1, 3].tile.data.isSelected);
    }

    [Fact]
    public void ANewGameModuleRestoresTheFarm()
    {
        _farm.BuyAllTiles();
        _farm.AddCrop("tomato", level: 3, x: 0, y: 0);
        _farm.Drop(_farm.AddCrop("wheat", level: 2, x: 1, y: 0), 0, 0);
        _farm.Log.Clear();
        _farm.GameModule.Destroy();
        _farm.Host.RunFrames(40 * 60);
        Assert.Equal(0, _farm.Pool.Count);

        _farm.GameModule = _farm.CreateGameModule();
        Assert.Equal(["wheat", "tomato"], [_farm[0, 0]!.crop.data.id, _farm[1, 0]!.crop.data.id]);
        Assert.DoesNotContain(_farm.Log, static message => message.Contains("Exception", StringComparison.Ordinal));
    }

    private static int GetStartCount() => GameServices.GetDB().GetInt("game_index", 0);

    private void Leave(TimeSpan duration, bool isClosed, bool isMinimisedBefore = false)
    {
        if (isMinimisedBefore)
        {
            _farm.Host.Minimize();
            _farm.Host.Now += duration;
            _farm.Restart();
        }
        else if (isClosed)
        {
            _farm.Restart(duration);
        }
        else
        {
            _farm.Host.PauseFor(duration);
            _farm.Host.RunFrames();
        }
    }
}
