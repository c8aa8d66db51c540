using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Counts the frames since the start of the farm.</summary>
public sealed class IncrementTickSystem : IPoolSystem, IInitializeSystem, IExecuteSystem
{
    private Pool _pool = null!;

    public void SetPool(Pool pool) => _pool = pool;

    public void Initialize() => _pool.SetTick(0);

    public void Execute() => _pool.ReplaceTick(_pool.tick.value + 1);
}
