using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Lifts the item that the player picks up, and lets it down again.</summary>
public sealed class SelectionSystem : IPoolSystem, IInitializeSystem, IExecuteSystem, ITearDownSystem
{
    /// <summary>How much larger an item is in the hand.</summary>
    internal const float Lifted = 1.2f;

    private const float Seconds = 0.1f;
    private Pool _pool = null!;
    private Collector selectedCollector = null!;

    public void SetPool(Pool pool) => _pool = pool;

    public void Initialize() =>
        selectedCollector = new Collector(_pool.GetGroup(Matcher.AllOf(GameMatcher.Selected, GameMatcher.View)), GroupEvents.AddedOrRemoved);

    public void Execute()
    {
        foreach (var entity in selectedCollector.Entities)
        {
            if (entity.hasView)
            {
                Show(entity.view.controller, entity.isSelected);
            }
        }

        selectedCollector.Clear();
    }

    public void TearDown() => selectedCollector.Deactivate();

    private static void Show(IViewController view, bool isSelected)
    {
        Tweens.Scale(view.sceneObject, new Vector3(isSelected ? Lifted : 1), Seconds).WithEase(Ease.OutQuad);
        view.MoveToSortingLayer(isSelected ? "Foreground" : "Default");
    }
}
