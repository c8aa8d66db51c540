using Nexo;

namespace Quenza.Core.NexoUtil;

/// <summary>Walks the engine's objects: each before its children, children in hierarchy order.</summary>
public static class SceneObjectUtil
{
    /// <summary>Calls an action with the object and everything below it.</summary>
    public static void RecurseSceneObjects(SceneObject sceneObject, Action<SceneObject> action)
    {
        action(sceneObject);
        foreach (var child in sceneObject.Children.ToArray())
        {
            RecurseSceneObjects(child, action);
        }
    }

    /// <summary>Adds every component of a kind on the object and below it to the list.</summary>
    public static void GetComponentsInChildren<T>(SceneObject transform, List<T> result)
        where T : class => result.AddRange(transform.GetAllInChildren<T>(includeInactive: true));
}
