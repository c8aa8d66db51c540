/*
 * Stores yes-or-no facts about an entity as components without data: the flag is true exactly
 * while its component is present. Each flag has a property to read and write it and a method,
 * named alike but for the capital letter, that writes it and returns the entity. Both ways of
 * writing end in Write, which adds or removes a shared component object only when the value
 * changes.
 */
using Nexo.Entities;
using Ids = Vrelworks.Orchado.GameComponentIds;

namespace Vrelworks.Orchado;

/// <summary>The flags of an entity. Writing the value that a flag has tells nobody.</summary>
public static class EntityFlags
{
    /// <summary>
    /// One object per flag serves all entities, so these are not taken from a pool as in
    /// EntityComponents. A flag class must stay without data for each entity, since a field would
    /// be shared by them all.
    /// </summary>
    private static readonly CompostComponent CompostFlag = new();
    private static readonly ComposterComponent ComposterFlag = new();
    private static readonly DestroyComponent DestroyFlag = new();
    private static readonly DraggableComponent DraggableFlag = new();
    private static readonly DraggedComponent DraggedFlag = new();
    private static readonly HarvestComponent HarvestFlag = new();
    private static readonly ParticleComponent ParticleFlag = new();
    private static readonly SelectedComponent SelectedFlag = new();
    private static readonly UnidentifiedSeedComponent UnidentifiedSeedFlag = new();

    extension(Entity entity)
    {
        public bool isCompost
        {
            get => entity.Has(Ids.Compost);
            set => Write(entity, Ids.Compost, CompostFlag, value);
        }

        // Does the same as the setter but returns the entity, so that it fits into a chain of
        // calls.
        public Entity IsCompost(bool value) => Write(entity, Ids.Compost, CompostFlag, value);

        public bool isComposter
        {
            get => entity.Has(Ids.Composter);
            set => Write(entity, Ids.Composter, ComposterFlag, value);
        }

        public Entity IsComposter(bool value) => Write(entity, Ids.Composter, ComposterFlag, value);

        public bool isDestroy
        {
            get => entity.Has(Ids.Destroy);
            set => Write(entity, Ids.Destroy, DestroyFlag, value);
        }

        public Entity IsDestroy(bool value) => Write(entity, Ids.Destroy, DestroyFlag, value);

        public bool isDraggable
        {
            get => entity.Has(Ids.Draggable);
            set => Write(entity, Ids.Draggable, DraggableFlag, value);
        }

        public Entity IsDraggable(bool value) => Write(entity, Ids.Draggable, DraggableFlag, value);

        public bool isDragged
        {
            get => entity.Has(Ids.Dragged);
            set => Write(entity, Ids.Dragged, DraggedFlag, value);
        }

        public Entity IsDragged(bool value) => Write(entity, Ids.Dragged, DraggedFlag, value);

        public bool isHarvest
        {
            get => entity.Has(Ids.Harvest);
            set => Write(entity, Ids.Harvest, HarvestFlag, value);
        }

        public Entity IsHarvest(bool value) => Write(entity, Ids.Harvest, HarvestFlag, value);

        public bool isParticle
        {
            get => entity.Has(Ids.Particle);
            set => Write(entity, Ids.Particle, ParticleFlag, value);
        }

        public Entity IsParticle(bool value) => Write(entity, Ids.Particle, ParticleFlag, value);

        // While any entity in the game pool is selected, SaveManager holds back its timed save.
        public bool isSelected
        {
            get => entity.Has(Ids.Selected);
            set => Write(entity, Ids.Selected, SelectedFlag, value);
        }

        public Entity IsSelected(bool value) => Write(entity, Ids.Selected, SelectedFlag, value);

        public bool isUnidentifiedSeed
        {
            get => entity.Has(Ids.UnidentifiedSeed);
            set => Write(entity, Ids.UnidentifiedSeed, UnidentifiedSeedFlag, value);
        }

        public Entity IsUnidentifiedSeed(bool value) => Write(entity, Ids.UnidentifiedSeed, UnidentifiedSeedFlag, value);
    }

    /// <summary>
    /// The id and the flag object must belong together, because the getters look only at the id.
    /// </summary>
    private static Entity Write(Entity entity, int kind, IFlagComponent flag, bool value)
    {
        // Setting true on a flagged entity, or false on one without the flag, does nothing. This
        // also keeps Add from running for a component that is present and Remove for one that is
        // missing.
        if (entity.Has(kind) != value)
        {
            // The discard is needed because C# does not accept a conditional expression as a
            // statement.
            _ = value ? entity.Add(kind, flag) : entity.Remove(kind);
        }

        return entity;
    }
}
