using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Throws descriptive exceptions when a unique component is missing or already exists. Called by generated code.</summary>
internal static class UniqueComponents
{
    /// <summary>Returns the owner of a unique component, or throws if no entity has this component.</summary>
    /// <param name="name">The name of the component in camel case.</param>
    public static Entity RequireOwner(Entity? owner, string name) =>
        owner ?? throw new EntityException($"There is no {name}!", $"Check has{Capitalize(name)} before you read or remove it.");

    /// <summary>Throws if an entity of the pool already has the unique component.</summary>
    /// <param name="componentName">The name of the component in camel case.</param>
    public static void RequireNoOwner(Pool pool, Entity? owner, string componentName, Type componentType)
    {
        if (owner == null)
        {
            return;
        }

        throw new EntityException(
            $"Could not set {componentName}!\n{pool} already has an entity with {componentType.FullName}!",
            $"You should check if the pool already has a {componentName}Entity before setting it "
            + $"or use pool.Replace{Capitalize(componentName)}().");
    }

    private static string Capitalize(string name) => char.ToUpperInvariant(name[0]) + name[1..];
}
