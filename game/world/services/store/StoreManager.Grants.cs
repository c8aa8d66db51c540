namespace Vrelworks.Orchado;

/// <content>What each product brings.</content>
public partial class StoreManager
{
    private const int Double = 2;
    private const int Quadruple = 4;

    /// <summary>The time of a seed boost that never ends.</summary>
    private const float Permanent = -1;

    /// <summary>Whether the player already has for good what a product brings.</summary>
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
        if (!Player.hasRemoveAds)
        {
            Player.hasRemoveAds = true;
            SaveAndAnnounce();
        }
    }

    public void OnBuyPermanentSeedBoost()
    {
        if (!Player.hasPermanentSeedBoost)
        {
            GiveSeedBoost();
            SaveAndAnnounce();
        }
    }

    /// <param name="key">The product of one of the two tiers.</param>
    public void OnBuyPermanentHarvestBoost(string key)
    {
        if (Player.permanentHarvestMultiplier != Quadruple)
        {
            var isBest = key == StoreConfig.PermanentHarvestBoostTier2 || Player.hasBoosterPack;
            Player.permanentHarvestMultiplier = isBest ? Quadruple : Double;
            SaveAndAnnounce();
        }
    }

    public void OnBuyStarterPack()
    {
        if (!Player.hasStarterPack)
        {
            Player.hasStarterPack = Player.hasRemoveAds = true;
            GiveSeedBoost();
            SaveAndAnnounce();
        }
    }

    public void OnBuyBoosterPack()
    {
        if (!Player.hasBoosterPack)
        {
            Player.hasBoosterPack = true;
            Player.permanentHarvestMultiplier = Quadruple;
            OnBuyPermanentTimeBoost();
        }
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

    /// <summary>What only the purchase itself brings, once for each order: all that can be used up.</summary>
    private void GrantOnce(string id)
    {
        var gold = id == StoreConfig.StarterPack ? StarterPackGold : _store!.config.GetProductWithID(id)?.reward ?? 0;
        if (gold > 0)
        {
            PlayerUtils.EarnSoftCurrency(gold);
        }
    }

    /// <summary>What lasts. Granting it again changes nothing.</summary>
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

    private void SaveAndAnnounce()
    {
        PlayerUtils.Save();
        OnStoreUpdate?.Invoke(this, EventArgs.Empty);
    }
}
