using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Reduces the remaining time of the seed boost, unless the player owns the permanent boost.</summary>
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

    /// <summary>Reduces the remaining time of the seed boost by the given number of seconds. Ends the boost if no time is left.</summary>
    public void AddSeedBoostTime(float seconds)
    {
        var boost = _pool.seedBoost;
        boost.timer -= seconds;
        if (boost.timer <= 0)
        {
            _pool.RemoveSeedBoost();
        }

        UiUtils.UpdateSeedBoost();
    }
}
