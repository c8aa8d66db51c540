using Nexo;

/// <summary>Registers a UI element under a name, so that lessons can point at the element.</summary>
public sealed class TutorialReference
{
    /// <summary>The name of the element. It may contain only letters.</summary>
    public string ID = "";

    public SceneObject sceneObject = null!;
}
