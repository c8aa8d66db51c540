using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The harvester's slot on the shelf, which is empty while the player holds the harvester.</summary>
public sealed class HarvesterButton : Component, IPointerDown, IPointerUp
{
    /// <summary>The image of the harvester.</summary>
    public SceneObject collectorImage = null!;

    public void OnPointerDown(PointerEvent pointer) => collectorImage.SetActive(false);

    public void OnPointerUp(PointerEvent pointer) => collectorImage.SetActive(true);
}
