using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The ways in which a picture can be shown, by name.</summary>
public sealed class MaterialFactory : VisualFactory<MaterialFactory>
{
    public Material GetMaterial(string id) => id == "greyscale" ? Material.Greyscale : Material.Default;
}
