using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Regularly creates a seed that floats down across the farm until the player catches it or it leaves the screen.</summary>
public sealed class FlyingSeedSystem : IPoolSystem, IInitializeSystem, IExecuteSystem
{
    private const float SpawnRange = 3;
    private const float SpawnHeight = 2;
    private const float MinimumHeight = -12;
    private const float DestructionDelay = 1;

    /// <summary>The duration of each movement and rotation, in seconds.</summary>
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
        // New players often miss the seeds that fall during the first lessons, so another seed falls as soon as the lessons are done.
        var hasJustFinishedLessons = _isNewPlayer && Lessons.IsDone(Lessons.Goodbye);
        if (Time.GameTime < nextSpawnTime && !hasJustFinishedLessons)
        {
            return;
        }

        if (hasJustFinishedLessons)
        {
            _isNewPlayer = false;
        }

        spawnSeed();
        nextSpawnTime = Time.GameTime + GameRandom.Range(nextSpawnTimeMin, nextSpawnTimeMax);
    }

    /// <summary>Creates a flying seed.</summary>
    /// <param name="atPosition">The position, or null for a random position above the screen.</param>
    public Entity spawnSeed(Vector3? atPosition = null)
    {
        var seed = pool.CreateEntity()
            .AddFlyingSeed(newDirectionRight: true, newRotationDirection: true)
            .AddPrefab("FlyingSeed")
            .AddPosition(atPosition ?? GetRandomSpawnPosition())
            .AddScale(new Vector3(0.45f));
        initSeed(seed, delay: 1);
        SessionUtils.IncreaseLeavesDropped();
        return seed;
    }

    /// <summary>
    /// Starts moving and rotating a flying seed. The animations continue until the seed has been caught or has left the screen.
    /// </summary>
    /// <param name="delay">The delay before the animations start, in seconds.</param>
    public void initSeed(Entity seed, float delay)
    {
        Tweens.CallAfter(delay, () => SlideX(seed));
        Tweens.CallAfter(delay, () => DropY(seed));
        Tweens.CallAfter(delay, () => RotateZ(seed));
    }

    /// <summary>Moves a seed down in steps, until it has been caught or has left the screen.</summary>
    public void DropY(Entity entity)
    {
        if (!passesSanityChecks(entity))
        {
            return;
        }

        var seedObject = entity.view.controller.sceneObject;
        Tweens.MoveY(seedObject, seedObject.Position.Y - 1, animTime).WithEase(Ease.InOutSine).OnComplete(() => DropY(entity));
    }

    /// <summary>Moves a seed alternately to the left and to the right, until it has been caught or has left the screen.</summary>
    public void SlideX(Entity entity)
    {
        if (!passesSanityChecks(entity))
        {
            return;
        }

        var seed = entity.flyingSeed;
        seed.directionRight = !seed.directionRight;
        var distance = GameRandom.Range(2f, 4f);
        var seedObject = entity.view.controller.sceneObject;
        var targetX = seedObject.Position.X + (seed.directionRight ? distance : -distance);
        Tweens.MoveX(seedObject, targetX, animTime).WithEase(Ease.InOutSine).OnComplete(() => SlideX(entity));
    }

    /// <summary>Rotates a seed in alternating directions, until it has been caught or has left the screen.</summary>
    public void RotateZ(Entity entity)
    {
        if (!passesSanityChecks(entity))
        {
            return;
        }

        var seed = entity.flyingSeed;
        seed.rotationDirection = !seed.rotationDirection;
        var angle = GameRandom.Range(15, 30);
        var seedObject = entity.view.controller.sceneObject;
        Tweens.Rotate(seedObject, seed.rotationDirection ? angle : -angle, animTime).OnComplete(() => RotateZ(entity));
    }

    /// <summary>Returns whether the seed still exists and is flying.</summary>
    public bool passesSanityChecks(Entity? entity) => entity is { IsEnabled: true } && !isOut(entity) && entity.hasFlyingSeed;

    /// <summary>
    /// Returns whether a flying seed has no view or has left the screen. If it has left the screen, also destroys it one second later.
    /// </summary>
    public bool isOut(Entity entity)
    {
        if (!entity.hasView)
        {
            return true;
        }

        if (entity.view.controller.sceneObject.Position.Y >= MinimumHeight)
        {
            return false;
        }

        Tweens.CallAfter(DestructionDelay, () => DestroySeed(entity));
        return true;
    }

    private static void DestroySeed(Entity entity)
    {
        if (entity.IsEnabled)
        {
            entity.isDestroy = true;
        }
    }

    private static Vector3 GetRandomSpawnPosition()
    {
        var x = GameRandom.Range(-SpawnRange, SpawnRange);
        var screenTop = Camera.Main.ViewportToWorld(Vector2.One).Y;
        return new Vector3(x, screenTop + SpawnHeight, 0);
    }
}
