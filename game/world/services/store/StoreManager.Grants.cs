namespace Vrelworks.Orchado;

/// <content>Grants the benefits of each product.</content>
public partial class StoreManager
{
    private const int DoubleHarvest = 2;
    private const int QuadrupleHarvest = 4;

    /// <summary>The timer value that marks the seed boost as permanent.</summary>
    private const float PermanentTimer = -1;

    /// <summary>Returns whether the player already has all permanent benefits of a product.</summary>
    public static bool OwnsPermanently(string id) => id switch
    {
        StoreConfig.RemoveAds => Player.hasRemoveAds,
        StoreConfig.PermanentSeedBoost => Player.hasPermanentSeedBoost,
        StoreConfig.PermanentHarvestBoost => Player.permanentHarvestMultiplier >= DoubleHarvest,
        StoreConfig.PermanentHarvestBoostTier2 => Player.permanentHarvestMultiplier >= QuadrupleHarvest,
        StoreConfig.StarterPack => Player.hasStarterPack,
        StoreConfig.BoosterPack => Player.hasBoosterPack,
        _ => false,
    };

    public void OnBuyRemoveAds()
    {
        if (Player.hasRemoveAds)
        {
            return;
        }

        Player.hasRemoveAds = true;
        SaveAndNotify();
    }

    public void OnBuyPermanentSeedBoost()
    {
        if (Player.hasPermanentSeedBoost)
        {
            return;
        }

        GrantSeedBoost();
        SaveAndNotify();
    }

    /// <param name="key">The product ID of the first or the second tier.</param>
    public void OnBuyPermanentHarvestBoost(string key)
    {
        if (Player.permanentHarvestMultiplier == QuadrupleHarvest)
        {
            return;
        }

        var isQuadruple = key == StoreConfig.PermanentHarvestBoostTier2 || Player.hasBoosterPack;
        Player.permanentHarvestMultiplier = isQuadruple ? QuadrupleHarvest : DoubleHarvest;
        SaveAndNotify();
    }

    public void OnBuyStarterPack()
    {
        if (Player.hasStarterPack)
        {
            return;
        }

        Player.hasStarterPack = true;
        Player.hasRemoveAds = true;
        GrantSeedBoost();
        SaveAndNotify();
    }

    public void OnBuyBoosterPack()
    {
        if (Player.hasBoosterPack)
        {
            return;
        }

        Player.hasBoosterPack = true;
        Player.permanentHarvestMultiplier = QuadrupleHarvest;
        // This also saves the other benefits.
        OnBuyPermanentTimeBoost();
    }

    public void OnBuyPermanentTimeBoost()
    {
        Player.permanentTimeBoost *= 2;
        SaveAndNotify();
    }

    private static void GrantSeedBoost()
    {
        Player.hasPermanentSeedBoost = true;
        Pools.sharedInstance.game!.ReplaceSeedBoost(PermanentTimer);
    }

    /// <summary>Grants the consumable benefits of a product, such as gold. Must be called only once per purchase.</summary>
    private void GrantConsumables(string id)
    {
        var gold = id == StoreConfig.StarterPack ? StarterPackGold : GetProductGold(id);
        if (gold > 0)
        {
            PlayerUtils.EarnSoftCurrency(gold);
        }
    }

    /// <summary>Grants the permanent benefits of a product. Can be called repeatedly.</summary>
    private void GrantPermanentBenefits(string id)
    {
        switch (id)
        {
            case StoreConfig.RemoveAds:
                OnBuyRemoveAds();
                break;
            case StoreConfig.PermanentSeedBoost:
                OnBuyPermanentSeedBoost();
                break;
            case StoreConfig.PermanentHarvestBoost or StoreConfig.PermanentHarvestBoostTier2:
                OnBuyPermanentHarvestBoost(id);
                break;
            case StoreConfig.StarterPack:
                OnBuyStarterPack();
                break;
            case StoreConfig.BoosterPack:
                OnBuyBoosterPack();
                break;
        }
    }

    private int GetProductGold(string id) => _store!.config.GetProductWithID(id)?.reward ?? 0;

    private void SaveAndNotify()
    {
        PlayerUtils.Save();
        OnStoreUpdate?.Invoke(this, EventArgs.Empty);
    }
}
