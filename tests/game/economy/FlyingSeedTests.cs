/*
 * Checks when flying seeds spawn and how they move. Each test gets its own farm and an initialised
 * system from the constructor. The spawn tests call Execute by hand and count the entities in the
 * Seeds group. The movement tests never call it: they spawn a seed directly, attach a view and let
 * the host's clock move it.
 */
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Economy;

public sealed class FlyingSeedTests : IDisposable
{
    private readonly ManualFarm _farm = new();
    private readonly FlyingSeedSystem _system;

    public FlyingSeedTests()
    {
        _system = _farm.CreateSystem<FlyingSeedSystem>();
        _farm.Host.FrameDuration = 0.1;
        _system.Initialize();
    }

    private Group Seeds => _farm.Pool.GetGroup(GameMatcher.FlyingSeed);

    public void Dispose() => _farm.Dispose();

    [Fact]
    public void ASeedAppearsEvery30To60Seconds()
    {
        // The leading 0 stands for the start of the game, so the first wait is checked too; 21
        // entries give 20 intervals.
        var spawnTimes = new List<float> { 0 };
        while (spawnTimes.Count <= 20)
        {
            var previousCount = Seeds.Count;
            _farm.Host.RunFrames();
            _system.Execute();
            if (Seeds.Count > previousCount)
            {
                spawnTimes.Add(Time.GameTime);
            }
        }

        // A frame takes 0.1 seconds.
        var intervals = spawnTimes.Skip(1).Zip(spawnTimes, static (time, previousTime) => time - previousTime);
        Assert.All(intervals, static seconds => Assert.InRange(seconds, 29.9f, 60.2f));

        // Seeds appear two units above the screen.
        const float ScreenTop = 9.6f;
        Assert.All(Seeds.Entities, static seed => Assert.Equal(ScreenTop + 2, seed.position.value.Y, 3));
    }

    [Fact]
    public void ASeedAppearsRightAfterTheFirstLessons()
    {
        var goodbye = new TutorialData { id = Lessons.Goodbye };
        _farm.Config.tutorials = [goodbye];
        // The constructor initialised the system before this lesson existed, so it is initialised
        // again with the new configuration.
        _system.Initialize();
        _system.Execute();
        Assert.Equal(0, Seeds.Count);

        goodbye.isCompleted = true;
        _system.Execute();
        _system.Execute();
        Assert.Equal(1, Seeds.Count);
    }

    [Fact]
    public void ASeedSwingsDownUntilItHasLeftTheScreen()
    {
        // After one second, the seed begins to sink by one unit every two seconds.
        var seed = SpawnAboveTheLowerEdge(out var view);
        // One second of waiting and two of sinking take the seed from -9 to about -10.
        _farm.Host.Run(3.1);
        Assert.InRange(view.Position.Y, -10.1f, -9.9f);
        Assert.InRange(view.Position.X, -4, -2);
        Assert.InRange(view.LocalAngles.Z, -29, -15);

        // It swings to the other side.
        _farm.Host.Run(2);
        Assert.InRange(view.Position.X, -2, 2);
        Assert.InRange(view.LocalAngles.Z, 15, 29);

        // After 7.1 seconds in total the seed must still exist, and after 11.1 seconds it must be
        // marked for destruction.
        _farm.Host.Run(2);
        Assert.False(seed.isDestroy);
        _farm.Host.Run(4);
        Assert.True(seed.isDestroy);

        var finalPosition = view.Position;
        _farm.Host.Run(5);
        Assert.Equal(finalPosition, view.Position);
    }

    [Fact]
    public void ACaughtOrDestroyedSeedStopsMoving()
    {
        var caughtSeed = SpawnAboveTheLowerEdge(out var caughtView);
        var destroyedSeed = SpawnAboveTheLowerEdge(out _);
        _farm.Host.Run(2);
        caughtSeed.RemoveFlyingSeed();
        _farm.Pool.DestroyEntity(destroyedSeed);

        // The movement that has already begun takes up to two more seconds.
        _farm.Host.Run(2);
        var finalPosition = caughtView.Position;
        _farm.Host.Run(5);
        Assert.Equal(finalPosition, caughtView.Position);
        // Unlike a seed that sinks off the screen, a caught one must not be marked for
        // destruction.
        Assert.False(caughtSeed.isDestroy);
    }

    private Entity SpawnAboveTheLowerEdge(out SceneObject view)
    {
        // From the usual height of 11.6, sinking to this point would take about 40 seconds.
        var seed = _system.spawnSeed(atPosition: new(0, -9, 0));
        view = SceneObject.Create("seed");
        view.Position = seed.position.value;
        view.Link(seed, _farm.Pool);
        return seed.AddView(view.Add<ViewController>());
    }
}
