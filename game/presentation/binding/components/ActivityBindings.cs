using Nexo;

namespace Vrelworks.DataBinding.NexoComponents;

/// <summary>Shows or hides one of the children.</summary>
public sealed class ActiveBinding : ComponentBinding<SceneObject, bool>
{
    /// <summary>The place of the child among its siblings.</summary>
    public int child;

    protected override void OnValueChanged(bool newValue) => component.Children[child].SetActive(newValue);
}

/// <summary>Shows or hides an object, its own one too.</summary>
public sealed class GameObjectToggleBinding : ComponentBinding<SceneObject, bool>
{
    /// <summary>What is shown; its own object when left out.</summary>
    public SceneObject? sceneObject;

    /// <summary>Hides where it would show.</summary>
    public bool invert;

    protected override bool FollowsWhileHidden => true;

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
