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
        var times = new List<float> { 0 };
        for (var count = 0; times.Count <= 20; count = Seeds.Count)
        {
            _farm.Host.RunFrames();
            _system.Execute();
            if (Seeds.Count > count)
            {
                times.Add(Time.GameTime);
            }
        }

        Assert.All(times.Skip(1).Zip(times, (time, last) => time - last), wait => Assert.InRange(wait, 29.9f, 60.2f));
        Assert.All(Seeds.Entities, seed => Assert.Equal(11.6f, seed.position.value.Y, 3));
    }

    [Fact]
    public void ASeedAppearsRightAfterTheFirstLessons()
    {
        var goodbye = new TutorialData { id = Lessons.Goodbye };
        _farm.Config.tutorials = [goodbye];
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
        var seed = Spawn(out var view);
        _farm.Host.Run(3.1);
        Assert.InRange(view.Position.Y, -10.1f, -9.9f);
        Assert.InRange(view.Position.X, -4, -2);
        Assert.InRange(view.LocalAngles.Z, -29, -15);

        _farm.Host.Run(2);
        Assert.InRange(view.Position.X, -2, 2);
        Assert.InRange(view.LocalAngles.Z, 15, 29);

        _farm.Host.Run(2);
        Assert.False(seed.isDestroy);
        _farm.Host.Run(4);
        Assert.True(seed.isDestroy);

        var end = view.Position;
        _farm.Host.Run(5);
        Assert.Equal(end, view.Position);
    }

    [Fact]
    public void ACaughtOrDestroyedSeedStopsMoving()
    {
        var caught = Spawn(out var view);
        var destroyedSeed = Spawn(out _);
        _farm.Host.Run(2);
        caught.RemoveFlyingSeed();
        _farm.Pool.DestroyEntity(destroyedSeed);
        _farm.Host.Run(2);
        var end = view.Position;
        _farm.Host.Run(5);
        Assert.Equal(end, view.Position);
        Assert.False(caught.isDestroy);
    }

    private Entity Spawn(out SceneObject view)
    {
        var seed = _system.spawnSeed(new(0, -9, 0));
        view = SceneObject.Create("seed");
        view.Position = seed.position.value;
        view.Link(seed, _farm.Pool);
        return seed.AddView(view.Add<ViewController>());
    }
}
