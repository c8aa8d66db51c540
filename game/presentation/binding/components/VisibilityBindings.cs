using Nexo;

namespace Vrelworks.DataBinding.NexoComponents;

/// <summary>Shows or hides a child of the object.</summary>
public sealed class ActiveBinding : ComponentBinding<SceneObject, bool>
{
    /// <summary>The index of the child that is shown or hidden.</summary>
    public int child;

    protected override void OnValueChanged(bool newValue) => component.Children[child].SetActive(newValue);
}

/// <summary>Shows or hides an object, which may be the binding's own object.</summary>
public sealed class GameObjectToggleBinding : ComponentBinding<SceneObject, bool>
{
    /// <summary>The object to show or hide. If null, the binding's own object.</summary>
    public SceneObject? sceneObject;

    /// <summary>Whether the object is shown while the value is false, instead of true.</summary>
    public bool invert;

    protected override bool UpdatesWhileHidden => true;

    protected override void OnValueChanged(bool newValue) => (sceneObject ?? component).SetActive(newValue != invert);
}

public sealed class ParticleActiveBinding : ComponentBinding<ParticleSystem, bool>
{
    protected override void OnValueChanged(bool newValue)
    {
        if (newValue)
        {
            component.Play();
        }
        else
        {
            component.Stop();
        }
    }
}
