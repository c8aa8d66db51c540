using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Runs the seed boost down, unless the player owns it.</summary>
public sealed class SeedBostSystem : IPoolSystem, IExecuteSystem
{
    private Pool _pool = null!;

    public void SetPool(Pool pool) => _pool = pool;

    public void Execute()
    {
        if (Time.DeltaTime > 0 && _pool.hasSeedBoost && !PlayerUtils.game.player.hasPermanentSeedBoost)
        {
            AddSeedBoostTime(Time.DeltaTime);
        }
    }

    public void AddSeedBoostTime(float timeDiff)
    {
        var boost = _pool.seedBoost;
        boost.timer -= timeDiff;
        if (boost.timer <= 0)
        {
            _pool.RemoveSeedBoost();
        }

        UiUtils.UpdateSeedBoost();
    }
}
