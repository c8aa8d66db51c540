/*
 * Checks the rules by which pools and entities change their components. The constructor resets the
 * static state and sets up the shared pools before each test, because xUnit creates a new instance
 * of the class for each one. The tests then work on the game pool through its accessors, and
 * compare object identity, event counts and error messages.
 */
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>Tests the members of entities and pools that read and change components, such as "AddFlyingSeed" or "hasSeedBoost".</summary>
public class EntityAccessorTests
{
    private readonly Pool _pool;

    public EntityAccessorTests()
    {
        StaticState.Reset();
        Pools.sharedInstance.SetAllPools();
        _pool = Pools.sharedInstance.game!;
    }

    [Fact]
    public void AUniqueComponentHasOneEntity()
    {
        Assert.False(_pool.hasSeedBoost);
        var boostEntity = _pool.ReplaceSeedBoost(300);
        // The second call changes the existing entity instead of creating another, so the timer
        // goes from 300 to 20.
        Assert.Same(boostEntity, _pool.ReplaceSeedBoost(20));
        Assert.Equal(20, _pool.seedBoost.timer);
    }

    [Fact]
    public void SettingAUniqueComponentTwiceFails()
    {
        _pool.SetTick(0);
        var error = Assert.Throws<EntityException>(() => _pool.SetTick(1));
        Assert.Equal(
            "Could not set tick!\nGame already has an entity with Vrelworks.Orchado.TickComponent!\n" +
            "You should check if the pool already has a tickEntity before setting it or use pool.ReplaceTick().",
            error.Message);
    }

    [Fact]
    public void SettingAFlagToItsCurrentValueRaisesNoEvent()
    {
        var eventCount = 0;
        _pool.GetGroup(GameMatcher.Selected).Added += (_, _, _) => eventCount++;
        // The first call adds the flag and raises the one expected event. The second finds it set,
        // and the later removal does not count as an addition.
        var entity = _pool.CreateEntity().IsSelected(true).IsSelected(true);
        Assert.True(entity.isSelected);

        entity.isSelected = false;
        Assert.False(entity.isSelected);
        Assert.Equal(1, eventCount);
    }

    [Fact]
    public void ComponentsAreReusedButEntitiesAreNot()
    {
        var destroyedSeed = _pool.CreateEntity().AddFlyingSeed(newDirectionRight: true, newRotationDirection: true);
        var component = destroyedSeed.flyingSeed;
        _pool.DestroyEntity(destroyedSeed);
        Assert.False(destroyedSeed.IsEnabled);

        var newSeed = _pool.CreateEntity().AddFlyingSeed(newDirectionRight: false, newRotationDirection: false);
        Assert.NotSame(destroyedSeed, newSeed);
        // Destroying the seed released its component for reuse. A reference kept beyond that point
        // therefore shows the values of the new owner.
        Assert.Same(component, newSeed.flyingSeed);
        Assert.False(component.directionRight);
    }

    [Fact]
    public void EveryComponentHasItsOwnType() =>
        Assert.Equal(GameComponentIds.TotalComponents, GameComponentIds.componentTypes.Distinct().Count());
}
