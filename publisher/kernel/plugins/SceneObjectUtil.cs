using Nexo;

namespace Quenza.Core.NexoUtil;

/// <summary>Searches the scene hierarchy: parents before their children, and siblings in hierarchy order.</summary>
public static class SceneObjectUtil
{
    /// <summary>Calls an action for a scene object and all its descendants.</summary>
    public static void RecurseSceneObjects(SceneObject sceneObject, Action<SceneObject> action)
    {
        action(sceneObject);
        foreach (var child in sceneObject.Children.ToArray())
        {
            RecurseSceneObjects(child, action);
        }
    }

    /// <summary>Adds all components of a type on a scene object and its descendants to a list, including inactive ones.</summary>
    public static void GetComponentsInChildren<T>(SceneObject transform, List<T> result)
        where T : class => result.AddRange(transform.GetAllInChildren<T>(includeInactive: true));
}
