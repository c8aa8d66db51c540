using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <content>Provides the values of the boost buttons for harvests and seeds.</content>
public static partial class UiUtils
{
    private const int Doubled = 2;
    private const int Quadrupled = 4;

    private static Pool? Farm => Pools.sharedInstance.game;

    private static int PermanentHarvest => game!.player.permanentHarvestMultiplier;

    /// <summary>Updates the harvest boost button. Players with the permanent double harvest are offered a quadruple harvest.</summary>
    public static void UpdateHarvestAccelerate()
    {
        var multiplier = PermanentHarvest;
        var isActive = Farm is { hasHarvestAccelerate: true };
        uiContext.SetValue("harvest.collect.icon", UtilVisualFactory.Instance.GetSprite(HarvesterIcon(multiplier, isActive)));
        if (isActive)
        {
            uiContext.SetValue("harvest.accelerate", multiplier == Doubled ? "activeX4" : "activeX2");
            SetTime("harvest.accelerate.timer", Farm!.harvestAccelerate.timer);
            return;
        }

        var canBoost = multiplier != Quadrupled && CanOfferVideo;
        var readyState = multiplier == Doubled ? "readyX4" : "readyX2";
        uiContext.SetValue("harvest.accelerate", canBoost ? readyState : "disabled");
    }

    /// <summary>Updates the seed boost button.</summary>
    public static void UpdateSeedBoost()
    {
        if (game!.player.hasPermanentSeedBoost)
        {
            uiContext.SetValue("catalogue.boostbutton.state", "disabled");
        }
        else if (Farm is { hasSeedBoost: true } farm)
        {
            uiContext.SetValue("catalogue.boostbutton.state", "active");
            SetTime("catalogue.boostbutton.timer", farm.seedBoost.timer);
        }
        else
        {
            uiContext.SetValue("catalogue.boostbutton.state", CanOfferVideo ? "ready" : "disabled");
        }
    }

    private static string HarvesterIcon(int owned, bool isActive) => owned switch
    {
        Quadrupled => "collectX4",
        Doubled => isActive ? "collectX4" : "collectX2",
        _ => isActive ? "collectX2" : "collectX1",
    };
}
