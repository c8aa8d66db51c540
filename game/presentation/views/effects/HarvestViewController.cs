using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays the products that jump out of a harvested item, and falling leaves if the item is a crop.</summary>
public sealed class HarvestViewController : ViewController
{
    /// <summary>Falling leaves, shown only when a crop is harvested.</summary>
    public SceneObject leaves = null!;

    public override void Show(bool animated)
    {
        var isCrop = entity.hasHarvestParticle && ConfigUtils.config.crops.ContainsKey(entity.harvestParticle.type);
        leaves.SetActive(isCrop);
        base.Show(animated);
    }
}
