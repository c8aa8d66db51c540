using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

public class EntityAccessorTests
{
    private readonly Pool _pool;

    public EntityAccessorTests()
    {
        ProcessState.Reset();
        Pools.sharedInstance.SetAllPools();
        _pool = Pools.sharedInstance.game!;
    }

    [Fact]
    public void AUniqueComponentHasOneEntity()
    {
        Assert.False(_pool.hasSeedBoost);
        var holder = _pool.ReplaceSeedBoost(300);
        Assert.Same(holder, _pool.ReplaceSeedBoost(20));
        Assert.Equal(20, _pool.seedBoost.timer);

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
        var changes = 0;
        _pool.GetGroup(GameMatcher.Selected).Added += (_, _, _) => changes++;
        var entity = _pool.CreateEntity().IsSelected(true).IsSelected(true);
        Assert.True(entity.isSelected);

        entity.isSelected = false;
        Assert.False(entity.isSelected);
        Assert.Equal(1, changes);
    }

    [Fact]
    public void ComponentsAreReusedButEntitiesAreNot()
    {
        var first = _pool.CreateEntity().AddFlyingSeed(newDirectionRight: true, newRotationDirection: true);
        _pool.DestroyEntity(first);
        var second = _pool.CreateEntity().AddFlyingSeed(newDirectionRight: false, newRotationDirection: false);
        Assert.False(second.flyingSeed.directionRight);
        Assert.NotSame(first, second);
        Assert.False(first.IsEnabled);
        Assert.Equal(GameComponentIds.TotalComponents, GameComponentIds.componentTypes.Length);
    }
}
