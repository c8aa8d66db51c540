using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <content>The two boosts: richer harvests and better seeds.</content>
public static partial class UiUtils
{
    private const int Doubled = 2;
    private const int Quadrupled = 4;

    private static Pool? Farm => Pools.sharedInstance.game;

    private static int PermanentHarvest => game!.player.permanentHarvestMultiplier;

    /// <summary>The button that boosts harvests. With the permanent double harvest it offers four times as much.</summary>
    public static void UpdateHarvestAccelerate()
    {
        var owned = PermanentHarvest;
        var isActive = Farm is { hasHarvestAccelerate: true };
        if (isActive)
        {
            uiContext.SetValue("harvest.accelerate", owned == Doubled ? "activeX4" : "activeX2");
            SetTime("harvest.accelerate.timer", Farm!.harvestAccelerate.timer);
        }
        else
        {
            var ready = owned == Doubled ? "readyX4" : "readyX2";
            uiContext.SetValue("harvest.accelerate", owned != Quadrupled && CanOfferVideo ? ready : "disabled");
        }

        uiContext.SetValue("harvest.collect.icon", UtilVisualFactory.Instance.GetSprite(HarvesterIcon(owned, isActive)));
    }

    /// <summary>The button that boosts seeds.</summary>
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
