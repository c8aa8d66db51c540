using Nexo;

/// <summary>A part of the interface under the name by which lessons point at it.</summary>
public sealed class TutorialReference
{
    /// <summary>Letters only.</summary>
    public string ID = "";

    public SceneObject sceneObject = null!;
}
