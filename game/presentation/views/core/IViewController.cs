using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Displays an entity in the scene.</summary>
public interface IViewController
{
    SceneObject sceneObject { get; }

    Vector3 position { get; set; }

    Vector3 scale { get; set; }

    Collider? collider { get; }

    void Link(Entity entity, Pool pool);

    void Show(bool animated);

    void Hide(bool animated);

    void MoveToSortingLayer(string layerName);

    /// <summary>Unlinks the view from its entity.</summary>
    void Reset();
}
