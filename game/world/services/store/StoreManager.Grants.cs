namespace Vrelworks.Orchado;

/// <content>Grants the benefits of each product.</content>
public partial class StoreManager
{
    private const int Double = 2;
    private const int Quadruple = 4;

    /// <summary>The timer value of a permanent seed boost.</summary>
    private const float Permanent = -1;

    /// <summary>Returns whether the player already has all permanent benefits of a product.</summary>
    public static bool Owns(string id) => id switch
    {
        StoreConfig.RemoveAds => Player.hasRemoveAds,
        StoreConfig.PermanentSeedBoost => Player.hasPermanentSeedBoost,
        StoreConfig.PermanentHarvestBoost => Player.permanentHarvestMultiplier >= Double,
        StoreConfig.PermanentHarvestBoostTier2 => Player.permanentHarvestMultiplier >= Quadruple,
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
        SaveAndAnnounce();
    }

    public void OnBuyPermanentSeedBoost()
    {
        if (Player.hasPermanentSeedBoost)
        {
            return;
        }

        GiveSeedBoost();
        SaveAndAnnounce();
    }

    /// <param name="key">The product ID of the first or the second tier.</param>
    public void OnBuyPermanentHarvestBoost(string key)
    {
        if (Player.permanentHarvestMultiplier == Quadruple)
        {
            return;
        }

        var isQuadruple = key == StoreConfig.PermanentHarvestBoostTier2 || Player.hasBoosterPack;
        Player.permanentHarvestMultiplier = isQuadruple ? Quadruple : Double;
        SaveAndAnnounce();
    }

    public void OnBuyStarterPack()
    {
        if (Player.hasStarterPack)
        {
            return;
        }

        Player.hasStarterPack = true;
        Player.hasRemoveAds = true;
        GiveSeedBoost();
        SaveAndAnnounce();
    }

    public void OnBuyBoosterPack()
    {
        if (Player.hasBoosterPack)
        {
            return;
        }

        Player.hasBoosterPack = true;
        Player.permanentHarvestMultiplier = Quadruple;
        OnBuyPermanentTimeBoost();
    }

    public void OnBuyPermanentTimeBoost()
    {
        Player.permanentTimeBoost *= 2;
        SaveAndAnnounce();
    }

    private static void GiveSeedBoost()
    {
        Player.hasPermanentSeedBoost = true;
        Pools.sharedInstance.game!.ReplaceSeedBoost(Permanent);
    }

    /// <summary>Grants the consumable benefits of a product. Must be called only once per order.</summary>
    private void GrantOnce(string id)
    {
        var gold = id == StoreConfig.StarterPack ? StarterPackGold : GetProductGold(id);
        if (gold > 0)
        {
            PlayerUtils.EarnSoftCurrency(gold);
        }
    }

    /// <summary>Grants the permanent benefits of a product. Can be called repeatedly.</summary>
    private void Grant(string id)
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

    private void SaveAndAnnounce()
    {
        PlayerUtils.Save();
        OnStoreUpdate?.Invoke(this, EventArgs.Empty);
    }
}
