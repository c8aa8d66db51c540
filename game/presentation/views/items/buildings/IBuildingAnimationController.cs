using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Animates the moving parts of a building.</summary>
public interface IBuildingAnimationController
{
    void Idle();

    void Crafting();

    void Ready();

    /// <summary>Updates the sprites to match the building's level and recipe.</summary>
    void UpdateVisual(Entity entity);

    /// <summary>Sets the sorting orders of all parts of the building.</summary>
    /// <param name="sortingOrder">The lowest sorting order, which the rearmost part receives.</param>
    void SetSortinglayer(int sortingOrder);
}
