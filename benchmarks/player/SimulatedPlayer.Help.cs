using Vrelworks.Orchado;

namespace Benchmarks;

/// <content>Boosts that are bought with money or earned by watching videos.</content>
internal sealed partial class SimulatedPlayer
{
    private const float BoostSeconds = 300;
    private const double SecondsOfVideo = 20;

    /// <summary>Buys the two packs of boosts that the store sells for real money.</summary>
    public static void BuyPacks()
    {
        GameServices.GetStoreManager().BuyProduct(StoreConfig.StarterPack);
        GameServices.GetStoreManager().BuyProduct(StoreConfig.BoosterPack);
    }

    /// <summary>Watches a video for each boost that is still available.</summary>
    public void WatchVideos()
    {
        const int HighestHarvestMultiplier = 4;
        if (!Player.hasPermanentSeedBoost)
        {
            SpendTime(SecondsOfVideo);
            Pool.ReplaceSeedBoost(BoostSeconds);
        }

        if (Player.permanentHarvestMultiplier < HighestHarvestMultiplier)
        {
            SpendTime(SecondsOfVideo);
            Pool.ReplaceHarvestAccelerate(BoostSeconds);
        }
    }
}
