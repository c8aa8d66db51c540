using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Throws descriptive exceptions when a unique component is missing or already exists. Called by generated code.</summary>
internal static class Uniques
{
    public static Entity Holder(Entity? holder, string kind) =>
        holder ?? throw new EntityException($"There is no {kind}!", "Ask before you read or remove it.");

    public static void DemandFree(Pool pool, Entity? holder, string kind, Type type)
    {
        if (holder != null)
        {
            var name = char.ToUpperInvariant(kind[0]) + kind[1..];
            throw new EntityException(
                $"Could not set {kind}!\n{pool} already has an entity with {type.FullName}!",
                $"You should check if the pool already has a {kind}Entity before setting it or use pool.Replace{name}().");
        }
    }
}
