using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Reduces the remaining time of the harvest boost.</summary>
public sealed class HarvestAccelerateSystem : IPoolSystem, IExecuteSystem
{
    private Pool _pool = null!;

    public void SetPool(Pool pool) => _pool = pool;

    public void Execute()
    {
        if (Time.DeltaTime > 0 && _pool.hasHarvestAccelerate)
        {
            AddAccelerateTime(Time.DeltaTime);
        }
    }

    /// <summary>
    /// Reduces the remaining time of the harvest boost by the given number of seconds. Ends the boost if no time is left.
    /// </summary>
    public void AddAccelerateTime(float seconds)
    {
        var boost = _pool.harvestAccelerate;
        boost.timer -= seconds;
        if (boost.timer <= 0)
        {
            _pool.RemoveHarvestAccelerate();
        }

        UiUtils.UpdateHarvestAccelerate();
    }
}
