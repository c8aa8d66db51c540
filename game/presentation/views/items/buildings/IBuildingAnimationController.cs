using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>The moving parts of a building.</summary>
public interface IBuildingAnimationController
{
    void Idle();

    void Crafting();

    void Ready();

    /// <summary>Takes the pictures for what the building is and makes.</summary>
    void UpdateVisual(Entity entity);

    /// <summary>Draws the parts in order, beginning with this one.</summary>
    void SetSortinglayer(int sortingOrder);
}
