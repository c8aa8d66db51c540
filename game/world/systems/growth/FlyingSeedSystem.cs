using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Lets a seed drift through the farm now and then, swaying and rocking, until it is caught or leaves the screen.</summary>
public sealed class FlyingSeedSystem : IPoolSystem, IInitializeSystem, IExecuteSystem
{
    private const float SpawnRange = 3;
    private const float SpawnHeight = 2;
    private const float LowestHeight = -12;

    private readonly float animTime = 2;
    private readonly float nextSpawnTimeMin = 30;
    private readonly float nextSpawnTimeMax = 60;
    private Pool pool = null!;
    private float nextSpawnTime;
    private bool _isNewPlayer;

    public void SetPool(Pool pool) => this.pool = pool;

    public void Initialize()
    {
        nextSpawnTime = Time.GameTime + GameRandom.Range(nextSpawnTimeMin, nextSpawnTimeMax);
        _isNewPlayer = !Lessons.IsDone(Lessons.Goodbye);
    }

    public void Execute()
    {
        // During the first lessons nobody looks up, so another one comes right after them.
        if (Time.GameTime >= nextSpawnTime || (_isNewPlayer && Lessons.IsDone(Lessons.Goodbye)))
        {
            _isNewPlayer = _isNewPlayer && !Lessons.IsDone(Lessons.Goodbye);
            spawnSeed();
            nextSpawnTime = Time.GameTime + GameRandom.Range(nextSpawnTimeMin, nextSpawnTimeMax);
        }
    }

    /// <summary>Lets a seed come, above the screen unless a place is given.</summary>
    public Entity spawnSeed(Vector3? atPosition = null)
    {
        var seed = pool.CreateEntity()
            .AddFlyingSeed(true, true)
            .AddPrefab("FlyingSeed")
            .AddPosition(atPosition ?? AboveTheScreen())
            .AddScale(new Vector3(0.45f));
        initSeed(seed, 1);
        SessionUtils.IncreaseLeavesDropped();
        return seed;
    }

    /// <summary>Begins the three motions of a seed, which go on independently.</summary>
    public void initSeed(Entity seed, float delay)
    {
        Tweens.CallAfter(delay, () => SlideX(seed));
        Tweens.CallAfter(delay, () => DropY(seed));
        Tweens.CallAfter(delay, () => RotateZ(seed));
    }

    public void DropY(Entity e)
    {
        if (passesSanityChecks(e))
        {
            var view = e.view.controller.sceneObject;
            Tweens.MoveY(view, view.Position.Y - 1, animTime).WithEase(Ease.InOutSine).OnComplete(() => DropY(e));
        }
    }

    public void SlideX(Entity e)
    {
        if (passesSanityChecks(e))
        {
            var seed = e.flyingSeed;
            seed.directionRight = !seed.directionRight;
            var distance = GameRandom.Range(2f, 4f);
            var view = e.view.controller.sceneObject;
            var x = view.Position.X + (seed.directionRight ? distance : -distance);
            Tweens.MoveX(view, x, animTime).WithEase(Ease.InOutSine).OnComplete(() => SlideX(e));
        }
    }

    public void RotateZ(Entity e)
    {
        if (passesSanityChecks(e))
        {
            var seed = e.flyingSeed;
            seed.rotationDirection = !seed.rotationDirection;
            var angle = GameRandom.Range(15, 30);
            Tweens.Rotate(e.view.controller.sceneObject, seed.rotationDirection ? angle : -angle, animTime).OnComplete(() => RotateZ(e));
        }
    }

    /// <summary>Whether the seed still flies.</summary>
    public bool passesSanityChecks(Entity? e) => e is { IsEnabled: true } && !isOut(e) && e.hasFlyingSeed;

    /// <summary>Whether the seed has no view or has left the screen; then it ends a second later.</summary>
    public bool isOut(Entity e)
    {
        if (!e.hasView)
        {
            return true;
        }

        if (e.view.controller.sceneObject.Position.Y >= LowestHeight)
        {
            return false;
        }

        Tweens.CallAfter(1, () => End(e));
        return true;
    }

    private static void End(Entity e)
    {
        if (e.IsEnabled)
        {
            e.isDestroy = true;
        }
    }

    private static Vector3 AboveTheScreen() =>
        new(GameRandom.Range(-SpawnRange, SpawnRange), Camera.Main.ViewportToWorld(Vector2.One).Y + SpawnHeight, 0);
}
