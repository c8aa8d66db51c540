/*
 * Checks how crops, boosts and the start counter react to an absence. Each test has its own farm,
 * whose host has a clock that the test can move. Leave carries out an absence in one of three
 * ways: a pause, a restart after some time, or a restart while the game is minimised. The theories
 * repeat the same assertions for several of them, so the different paths must arrive at the same
 * progress.
 */
using Nexo.Tests;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>Tests how the farm changes while the game is minimised or closed, and what happens when the player returns.</summary>
public sealed class LeaveAndReturnTests : IDisposable
{
    private const string Minimised = "minimised";
    private const string Closed = "closed";
    private const string MinimisedThenClosed = "minimised, then closed";
    private readonly RunningFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    /// <summary>
    /// The player is away for 60 seconds. A tomato seed needs 30 seconds to become a plant with six fruits. The seed boost lasts longer
    /// than the absence, and the harvest boost ends during it.
    /// </summary>
    [Theory]
    [InlineData(Minimised)]
    [InlineData(Closed)]
    [InlineData(MinimisedThenClosed)]
    public void TimePassesWhileThePlayerIsAway(string absence)
    {
        _farm.AddCrop("tomato", level: 1, x: 4, y: 4);
        _farm.Pool.ReplaceSeedBoost(300);
        _farm.Pool.ReplaceHarvestAccelerate(30);
        Leave(TimeSpan.FromSeconds(60), absence);
        // The seed uses the first 30 of the 60 seconds to reach level 2, and the plant bears its
        // fruit in the rest.
        Assert.Equal(2, _farm[4, 4]!.crop.data.level);
        Assert.Equal(6, _farm[4, 4]!.crop.data.fruitAmount);
        // 300 - 60 leaves 240 seconds, and the range allows one more second for the frames that
        // run. Counting the absence twice would leave about 180.
        Assert.InRange(_farm.Pool.seedBoost.timer, 239, 240);
        Assert.False(_farm.Pool.hasHarvestAccelerate);
    }

    [Theory]
    [InlineData(Minimised)]
    [InlineData(Closed)]
    public void SettingTheClockBackRemovesNoProgress(string absence)
    {
        _farm.AddCrop("tomato", level: 1, x: 4, y: 4).crop.data.timer = 10;
        _farm.Pool.ReplaceSeedBoost(300);
        // The clock goes back by a year, so the difference is negative. It must count as no time
        // at all: the crop keeps its 10 seconds and the boost its 300, apart from the frames that
        // run.
        Leave(TimeSpan.FromDays(-365), absence);
        Assert.InRange(_farm[4, 4]!.crop.data.timer, 10, 11);
        Assert.InRange(_farm.Pool.seedBoost.timer, 299, 300);
    }

    [Theory]
    [InlineData(Minimised)]
    [InlineData(Closed)]
    public void TheChangeToSummerTimeAddsNoTime(string absence)
    {
        using var berlin = new TemporaryTimeZone("Europe/Berlin");
        // At this moment, clocks in Berlin jump from 02:00 to 03:00. The absence lasts from
        // 01:59:55 to 03:00:05 local time, which looks like 3,610 seconds although only 10 have
        // passed.
        var changeToSummerTime = new DateTimeOffset(2026, 3, 29, 1, 0, 0, TimeSpan.Zero);
        // The clock is set before the crop is added, so the crop does not gain time from this
        // jump.
        _farm.Host.Now = changeToSummerTime.AddSeconds(-5);
        _farm.AddCrop("tomato", level: 1, x: 4, y: 4);
        Leave(TimeSpan.FromSeconds(10), absence);
        Assert.InRange(_farm[4, 4]!.crop.data.timer, 10, 11);
    }

    /// <summary>A seed grows for 30 seconds, and the boost doubles the speed of time.</summary>
    [Fact]
    public void TheTimeBoostAppliesWhileTheGameIsPaused()
    {
        _farm.Player.permanentTimeBoost = 2;
        var plant = _farm.AddCrop("tomato", level: 1, x: 4, y: 4);
        // With the boost, 16 seconds count as 32, which exceeds the 30 that the seed needs.
        // Without it, the seed would not be ready.
        _farm.Host.PauseFor(TimeSpan.FromSeconds(16));
        Assert.Equal(2, plant.crop.data.level);
    }

    [Fact]
    public void EachReturnToTheGameIsCountedOnce()
    {
        var initialCount = GetStartCount();
        _farm.Host.PauseFor(TimeSpan.FromSeconds(5));
        _farm.Host.PauseFor(TimeSpan.FromSeconds(5));
        Assert.Equal(initialCount + 2, GetStartCount());
    }

    [Fact]
    public void TheEndOfARewardedAdIsNotCountedAsAReturn()
    {
        var initialCount = GetStartCount();

        // The game is paused while it shows an ad.
        SessionUtils.SetEndGameType("rewarded");
        // The same pause would add one to the count if the end type had not been set before it.
        _farm.Host.PauseFor(TimeSpan.FromSeconds(5));
        Assert.Equal(initialCount, GetStartCount());
    }

    /// <summary>The flag and the timer of the permanent boost may be saved at different times, so the flag alone must suffice.</summary>
    [Fact]
    public void ABoughtSeedBoostIsPermanent()
    {
        const int Permanent = -1;
        // Only the flag is set here. The restart has to derive the endless timer from it.
        _farm.Player.hasPermanentSeedBoost = true;
        _farm.Restart();
        Assert.Equal(Permanent, _farm.Pool.seedBoost.timer);

        // A timer of -1 must not be counted down, not even by a whole day.
        _farm.Host.PauseFor(TimeSpan.FromDays(1));
        Assert.Equal(Permanent, _farm.Pool.seedBoost.timer);
    }

    [Fact]
    public void AnExpiredSeedBoostIsNotRestored()
    {
        _farm.Pool.ReplaceSeedBoost(5);
        PlayerUtils.Save();
        // The record was saved with 5 seconds left, and the boost ends while these 6 seconds run.
        // The restart must not bring back the saved value.
        _farm.Host.Run(6);
        _farm.Restart();
        Assert.False(_farm.Pool.hasSeedBoost);
    }

    [Fact]
    public void NoTileIsSelectedAfterARestart()
    {
        _farm.Pool.grid.tiles[1, 3].tile.data.isSelected = true;
        _farm.Restart();
        Assert.False(_farm.Pool.grid.tiles[1, 3].tile.data.isSelected);
    }

    [Fact]
    public void ANewGameModuleRestoresTheFarm()
    {
        _farm.BuyAllTiles();
        _farm.AddCrop("tomato", level: 3, x: 0, y: 0);
        // Different crops cannot merge, so they swap places: the wheat goes to (0, 0) and the
        // tomato to (1, 0).
        _farm.Drop(_farm.AddCrop("wheat", level: 2, x: 1, y: 0), 0, 0);
        Assert.Equal(("wheat", "tomato"), GetFirstCrops());

        // Clearing the log limits the last assertion to messages from the destruction of the
        // module onwards.
        _farm.Log.Clear();
        _farm.GameModule.Destroy();
        // The host keeps running without a game module, which must neither fail nor leave entities
        // in the pool.
        _farm.Host.Run(40);
        Assert.Equal(0, _farm.Pool.Count);

        _farm.GameModule = _farm.CreateGameModule();
        Assert.Equal(("wheat", "tomato"), GetFirstCrops());
        Assert.DoesNotContain(_farm.Log, static message => message.Contains("Exception", StringComparison.Ordinal));

        (string, string) GetFirstCrops() => (_farm[0, 0]!.crop.data.id, _farm[1, 0]!.crop.data.id);
    }

    /// <summary>
    /// The counter is read from the storage, where a missing key counts as 0.
    /// </summary>
    private static int GetStartCount() => GameServices.GetDB().GetInt("game_index", 0);

    private void Leave(TimeSpan duration, string absence)
    {
        switch (absence)
        {
            case Minimised:
                _farm.Host.PauseFor(duration);
                _farm.Host.RunFrames();
                break;
            case Closed:
                _farm.Restart(duration);
                break;
            case MinimisedThenClosed:
                _farm.Host.Minimize();
                // The clock is moved while the game is minimised, so the restart gets no duration
                // of its own. The time must be counted exactly once, although the game is both
                // minimised and closed.
                _farm.Host.Now += duration;
                _farm.Restart();
                break;
        }
    }
}
