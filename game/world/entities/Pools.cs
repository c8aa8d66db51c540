using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>The entity pools, which are shared by the whole process.</summary>
public class Pools
{
    static Pools() => StaticState.OnReset(static () => sharedInstance = new Pools());

    public static Pools sharedInstance { get; private set; } = new();

    /// <summary>The pool of all game entities, or null before <see cref="SetAllPools"/> has been called.</summary>
    public Pool? game { get; private set; }

    public Pool? newPool { get; private set; }

    public void SetAllPools()
    {
        game = new Pool("Game", GameComponentIds.componentNames);
        newPool = new Pool("NewPool", NewPoolComponentIds.componentNames);
    }
}
