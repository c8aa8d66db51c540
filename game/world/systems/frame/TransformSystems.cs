using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Sets the names of scene objects to the names of their entities.</summary>
public sealed class AddObjectNameSystem : IReactiveSystem
{
    public Matcher Trigger => GameMatcher.ObjectName;

    public void Execute(IReadOnlyList<Entity> entities)
    {
        foreach (var entity in entities)
        {
            if (entity.hasView)
            {
                entity.view.controller.sceneObject.Name = entity.objectName.name;
            }
        }
    }
}

/// <summary>Moves views to the positions of their entities, and updates their drawing order.</summary>
public sealed class PositionSystem : IReactiveSystem
{
    public Matcher Trigger { get; } = Matcher.AllOf(GameMatcher.View, GameMatcher.Position);

    public void Execute(IReadOnlyList<Entity> entities)
    {
        foreach (var entity in entities)
        {
            if (entity.hasView)
            {
                entity.view.controller.position = entity.position.value;
                entity.FindView<ViewController>()?.SetSortingOrder();
            }
        }
    }
}

/// <summary>Sets the scale of views to the scale of their entities.</summary>
public sealed class ScaleSystem : IReactiveSystem
{
    public Matcher Trigger { get; } = Matcher.AllOf(GameMatcher.View, GameMatcher.Scale);

    public void Execute(IReadOnlyList<Entity> entities)
    {
        foreach (var entity in entities)
        {
            if (entity.hasView)
            {
                entity.view.controller.scale = entity.scale.value;
            }
        }
    }
}

/// <summary>Rotates views to the angles of their entities, in degrees.</summary>
public sealed class AngleSystem : IReactiveSystem
{
    public Matcher Trigger { get; } = Matcher.AllOf(GameMatcher.View, GameMatcher.Angle);

    public void Execute(IReadOnlyList<Entity> entities)
    {
        foreach (var entity in entities)
        {
            if (entity.hasView)
            {
                entity.view.controller.sceneObject.LocalAngles = entity.angle.value;
            }
        }
    }
}
