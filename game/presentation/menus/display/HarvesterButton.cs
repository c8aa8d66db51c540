using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The harvester's place on the shelf: it is empty while the player holds the tool.</summary>
public sealed class HarvesterButton : Component, IPointerDown, IPointerUp
{
    /// <summary>The picture of the tool.</summary>
    public SceneObject collectorImage = null!;

    public void OnPointerDown(PointerEvent pointer) => collectorImage.SetActive(false);

    public void OnPointerUp(PointerEvent pointer) => collectorImage.SetActive(true);
}
