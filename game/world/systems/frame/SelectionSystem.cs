/*
 * Collects entities whose selection or view changed, then on each Execute scales and re-layers
 * their views to match the current selection state. Initialize must run first, because it creates
 * the collector that Execute and TearDown use.
 */
using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Enlarges the item that the player picks up and moves it to the foreground. Restores it afterwards.</summary>
public sealed class SelectionSystem : IPoolSystem, IInitializeSystem, IExecuteSystem, ITearDownSystem
{
    /// <summary>The scale of an item that is being dragged.</summary>
    internal const float SelectedScale = 1.2f;

    private const float AnimationDuration = 0.1f;
    private Pool _pool = null!;
    private Collector selectedCollector = null!;

    public void SetPool(Pool pool) => _pool = pool;

    public void Initialize()
    {
        var selectedGroup = _pool.GetGroup(Matcher.AllOf(GameMatcher.Selected, GameMatcher.View));
        // Listens for removal too, since a deselected item leaves the group and must shrink from
        // 1.2 back to 1.
        selectedCollector = new Collector(selectedGroup, GroupEvents.AddedOrRemoved);
    }

    public void Execute()
    {
        foreach (var entity in selectedCollector.Entities)
        {
            // An entity is also collected when it loses its view, and then there is nothing to
            // scale.
            if (entity.hasView)
            {
                UpdateView(entity.view.controller, entity.isSelected);
            }
        }

        // Without this, the same entities would start a new tween every frame.
        selectedCollector.Clear();
    }

    public void TearDown() => selectedCollector.Deactivate();

    private static void UpdateView(IViewController view, bool isSelected)
    {
        Tweens.Scale(view.sceneObject, new Vector3(isSelected ? SelectedScale : 1), AnimationDuration).WithEase(Ease.OutQuad);
        view.MoveToSortingLayer(isSelected ? "Foreground" : "Default");
    }
}
