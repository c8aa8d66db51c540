using Nexo;

namespace Vrelworks.Orchado;

/// <summary>What a harvest looks like.</summary>
public sealed class HarvestViewController : ViewController
{
    /// <summary>The leaves that a harvested plant loses; animals and buildings lose none.</summary>
    public SceneObject leaves = null!;

    public override void Show(bool animated)
    {
        leaves.SetActive(entity.hasHarvestParticle && ConfigUtils.config.crops.ContainsKey(entity.harvestParticle.type));
        base.Show(animated);
    }
}
