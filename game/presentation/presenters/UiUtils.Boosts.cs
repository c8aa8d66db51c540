using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <content>Provides the values of the boost buttons for harvests and seeds.</content>
public static partial class UiUtils
{
    private const int DoubleHarvest = 2;
    private const int QuadrupleHarvest = 4;

    private static Pool? GamePool => Pools.sharedInstance.game;

    private static int PermanentHarvestMultiplier => game!.player.permanentHarvestMultiplier;

    /// <summary>Updates the harvest boost button. Players with the permanent double harvest are offered a quadruple harvest.</summary>
    public static void UpdateHarvestAccelerate()
    {
        var permanentMultiplier = PermanentHarvestMultiplier;
        var isActive = GamePool is { hasHarvestAccelerate: true };
        uiContext.SetValue("harvest.collect.icon", UtilVisualFactory.Instance.GetSprite(GetHarvesterSprite(permanentMultiplier, isActive)));
        if (isActive)
        {
            uiContext.SetValue("harvest.accelerate", permanentMultiplier == DoubleHarvest ? "activeX4" : "activeX2");
            SetTime("harvest.accelerate.timer", GamePool!.harvestAccelerate.timer);
            return;
        }

        var canBoost = permanentMultiplier != QuadrupleHarvest && CanOfferVideo;
        var readyState = permanentMultiplier == DoubleHarvest ? "readyX4" : "readyX2";
        uiContext.SetValue("harvest.accelerate", canBoost ? readyState : "disabled");
    }

    /// <summary>Updates the seed boost button.</summary>
    public static void UpdateSeedBoost()
    {
        if (game!.player.hasPermanentSeedBoost)
        {
            uiContext.SetValue("catalogue.boostbutton.state", "disabled");
        }
        else if (GamePool is { hasSeedBoost: true } farm)
        {
            uiContext.SetValue("catalogue.boostbutton.state", "active");
            SetTime("catalogue.boostbutton.timer", farm.seedBoost.timer);
        }
        else
        {
            uiContext.SetValue("catalogue.boostbutton.state", CanOfferVideo ? "ready" : "disabled");
        }
    }

    /// <summary>
    /// Returns the name of the harvester sprite for the current multiplier, which results from the permanent boost and an active temporary
    /// boost.
    /// </summary>
    private static string GetHarvesterSprite(int permanentMultiplier, bool hasTemporaryBoost) => permanentMultiplier switch
    {
        QuadrupleHarvest => "collectX4",
        DoubleHarvest => hasTemporaryBoost ? "collectX4" : "collectX2",
        _ => hasTemporaryBoost ? "collectX2" : "collectX1",
    };
}
