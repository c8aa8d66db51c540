/*
 * Lets a pool be used as if it had one property for each value that exists once, such as the grid
 * or the tick. The members for each kind follow one pattern: the entity lookup asks the matcher's
 * group for its single entity, and the other members build on that lookup. Reading and removing go
 * through Holder, which throws if there is no entity, while setting goes through DemandFree, which
 * throws if there is one. Nothing is cached here, so each access looks at the pool again.
 */
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Values that exist once in the game, each on an entity of its own.</summary>
public static class PoolUniques
{
    extension(Pool pool)
    {
        // Null means that the value is not set. This is the only member for this kind that does
        // not throw in that case, apart from hasGameStatus and ReplaceGameStatus, which test for
        // it.
        public Entity? gameStatusEntity => pool.GetGroup(GameMatcher.GameStatus).SingleEntity;

        public GameStatusComponent gameStatus => Holder(pool.gameStatusEntity, "gameStatus").gameStatus;

        public bool hasGameStatus => pool.gameStatusEntity != null;

        public Entity SetGameStatus(GameStatus newValue)
        {
            // The check comes before CreateEntity, so a refused call leaves no empty entity behind
            // in the pool.
            DemandFree(pool, pool.gameStatusEntity, "gameStatus", typeof(GameStatusComponent));
            return pool.CreateEntity().AddGameStatus(newValue);
        }

        // If an entity holds the value, the component is replaced on that entity. Otherwise the ?.
        // yields null and the ?? moves on to SetGameStatus, which creates one. Callers can
        // therefore use it without checking first.
        public Entity ReplaceGameStatus(GameStatus newValue) => pool.gameStatusEntity?.ReplaceGameStatus(newValue) ?? pool.SetGameStatus(newValue);

        // Destroys the whole entity, not just the component, so anything else attached to it goes
        // too. Throws if the value is not set.
        public void RemoveGameStatus() => pool.DestroyEntity(Holder(pool.gameStatusEntity, "gameStatus"));

        public Entity? gridEntity => pool.GetGroup(GameMatcher.Grid).SingleEntity;

        public GridComponent grid => Holder(pool.gridEntity, "grid").grid;

        public bool hasGrid => pool.gridEntity != null;

        // Cells of newItems may be null, but those of newTiles are declared as non-null.
        public Entity SetGrid(Entity?[,] newItems, Entity[,] newTiles)
        {
            DemandFree(pool, pool.gridEntity, "grid", typeof(GridComponent));
            return pool.CreateEntity().AddGrid(newItems, newTiles);
        }

        public Entity ReplaceGrid(Entity?[,] newItems, Entity[,] newTiles) => pool.gridEntity?.ReplaceGrid(newItems, newTiles) ?? pool.SetGrid(newItems, newTiles);

        public void RemoveGrid() => pool.DestroyEntity(Holder(pool.gridEntity, "grid"));

        public Entity? harvestAccelerateEntity => pool.GetGroup(GameMatcher.HarvestAccelerate).SingleEntity;

        // Throws when the value is not set, so check hasHarvestAccelerate first if that can
        // happen.
        public HarvestAccelerateComponent harvestAccelerate => Holder(pool.harvestAccelerateEntity, "harvestAccelerate").harvestAccelerate;

        public bool hasHarvestAccelerate => pool.harvestAccelerateEntity != null;

        public Entity SetHarvestAccelerate(float newTimer)
        {
            DemandFree(pool, pool.harvestAccelerateEntity, "harvestAccelerate", typeof(HarvestAccelerateComponent));
            return pool.CreateEntity().AddHarvestAccelerate(newTimer);
        }

        public Entity ReplaceHarvestAccelerate(float newTimer) => pool.harvestAccelerateEntity?.ReplaceHarvestAccelerate(newTimer) ?? pool.SetHarvestAccelerate(newTimer);

        public void RemoveHarvestAccelerate() => pool.DestroyEntity(Holder(pool.harvestAccelerateEntity, "harvestAccelerate"));

        public Entity? inputStatusEntity => pool.GetGroup(GameMatcher.InputStatus).SingleEntity;

        public InputStatusComponent inputStatus => Holder(pool.inputStatusEntity, "inputStatus").inputStatus;

        public bool hasInputStatus => pool.inputStatusEntity != null;

        public Entity SetInputStatus(string newStatus)
        {
            DemandFree(pool, pool.inputStatusEntity, "inputStatus", typeof(InputStatusComponent));
            return pool.CreateEntity().AddInputStatus(newStatus);
        }

        public Entity ReplaceInputStatus(string newStatus) => pool.inputStatusEntity?.ReplaceInputStatus(newStatus) ?? pool.SetInputStatus(newStatus);

        public void RemoveInputStatus() => pool.DestroyEntity(Holder(pool.inputStatusEntity, "inputStatus"));

        public Entity? seedBoostEntity => pool.GetGroup(GameMatcher.SeedBoost).SingleEntity;

        public SeedBoostComponent seedBoost => Holder(pool.seedBoostEntity, "seedBoost").seedBoost;

        public bool hasSeedBoost => pool.seedBoostEntity != null;

        public Entity SetSeedBoost(float newTimer)
        {
            DemandFree(pool, pool.seedBoostEntity, "seedBoost", typeof(SeedBoostComponent));
            return pool.CreateEntity().AddSeedBoost(newTimer);
        }

        public Entity ReplaceSeedBoost(float newTimer) => pool.seedBoostEntity?.ReplaceSeedBoost(newTimer) ?? pool.SetSeedBoost(newTimer);

        public void RemoveSeedBoost() => pool.DestroyEntity(Holder(pool.seedBoostEntity, "seedBoost"));

        public Entity? tickEntity => pool.GetGroup(GameMatcher.Tick).SingleEntity;

        public TickComponent tick => Holder(pool.tickEntity, "tick").tick;

        public bool hasTick => pool.tickEntity != null;

        public Entity SetTick(ulong newValue)
        {
            DemandFree(pool, pool.tickEntity, "tick", typeof(TickComponent));
            return pool.CreateEntity().AddTick(newValue);
        }

        public Entity ReplaceTick(ulong newValue) => pool.tickEntity?.ReplaceTick(newValue) ?? pool.SetTick(newValue);

        public void RemoveTick() => pool.DestroyEntity(Holder(pool.tickEntity, "tick"));
    }

    /// <summary>
    /// Turns a missing entity into an exception that names the kind, instead of a null reference
    /// failure at the caller.
    /// </summary>
    private static Entity Holder(Entity? holder, string kind) =>
        holder ?? throw new EntityException($"There is no {kind}!", "Ask before you read or remove it.");

    /// <summary>
    /// The kind must be the camel-case stem of the members above, because the message builds the
    /// names of real members from it, such as tickEntity and ReplaceTick. It must not be empty, as
    /// its first character is read.
    /// </summary>
    private static void DemandFree(Pool pool, Entity? holder, string kind, Type type)
    {
        if (holder != null)
        {
            // For "inputStatus" this gives "I" + "nputStatus". The invariant culture matters here:
            // under Turkish rules, the "i" would become a dotted capital and the suggested method
            // name would be wrong.
            var name = char.ToUpperInvariant(kind[0]) + kind[1..];
            throw new EntityException(
                $"Could not set {kind}!\n{pool} already has an entity with {type.FullName}!",
                $"You should check if the pool already has a {kind}Entity before setting it or use pool.Replace{name}().");
        }
    }
}
