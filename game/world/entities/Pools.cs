using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>The pools of the process.</summary>
public class Pools
{
    static Pools() => ProcessState.OnReset(static () => sharedInstance = new Pools());

    public static Pools sharedInstance { get; private set; } = new();

    /// <summary>Every entity of the game; none before the start has made it.</summary>
    public Pool? game { get; private set; }

    public Pool? newPool { get; private set; }

    public void SetAllPools()
    {
        game = new Pool("Game", GameComponentIds.componentNames);
        newPool = new Pool("NewPool", NewPoolComponentIds.componentNames);
    }
}
