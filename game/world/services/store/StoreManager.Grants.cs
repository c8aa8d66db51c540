namespace Vrelworks.Orchado;

/// <summary>What each product brings. Granting one again changes nothing.</summary>
public partial class StoreManager
{
    private const int Double = 2;
    private const int Quadruple = 4;

    /// <summary>The time of a seed boost that never ends.</summary>
    private const float Permanent = -1;

    public void OnBuyRemoveAds()
    {
        if (!hasRemoveAds)
        {
            hasRemoveAds = true;
            Announce();
        }
    }

    public void OnBuyPermanentSeedBoost()
    {
        if (!hasPermanentSeedBoost)
        {
            Pools.sharedInstance.game!.ReplaceSeedBoost(Permanent);
            hasPermanentSeedBoost = true;
            Announce();
        }
    }

    /// <param name="key">The product of one of the two tiers.</param>
    public void OnBuyPermanentHarvestBoost(string key)
    {
        if (permanentHarvestBoostMultiplier != Quadruple)
        {
            permanentHarvestBoostMultiplier = key == StoreConfig.PermanentHarvestBoostTier2 || hasBoosterPack ? Quadruple : Double;
            Announce();
        }
    }

    public void OnBuyStarterPack()
    {
        if (!hasStarterPack)
        {
            hasStarterPack = true;
            OnBuyRemoveAds();
            OnBuyPermanentSeedBoost();
            Announce();
        }
    }

    public void OnBuyBoosterPack()
    {
        if (!hasBoosterPack)
        {
            hasBoosterPack = true;
            OnBuyPermanentHarvestBoost(StoreConfig.PermanentHarvestBoost);
            OnBuyPermanentTimeBoost();
            Announce();
        }
    }

    public void OnBuyPermanentTimeBoost()
    {
        Change(ref Player.permanentTimeBoost, Player.permanentTimeBoost * 2);
        Announce();
    }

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

    private void Announce() => OnStoreUpdate?.Invoke(this, EventArgs.Empty);
}
