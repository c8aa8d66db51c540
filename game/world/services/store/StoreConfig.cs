/*
 * Defines the product IDs and default products; StoreManager grants benefits by these IDs and
 * saves them with begun purchases, so a renamed ID no longer matches earlier ones.
 */
using Vrelworks.Framework.Services.IAP;

namespace Vrelworks.Orchado;

/// <summary>The products that the game sells for real money. All of them have permanent benefits.</summary>
public class StoreConfig : Config
{
    public const string RemoveAds = "orchado_removeads";
    public const string PermanentSeedBoost = "orchado_permanentseedboost";
    public const string PermanentHarvestBoost = "orchado_permanentharvestboost";
    /// <summary>
    /// Raises the harvest multiplier to 4, so OwnsPermanently then reports the first tier, which
    /// needs only 2, as owned too.
    /// </summary>
    public const string PermanentHarvestBoostTier2 = "orchado_permanentharvestboost_tier2";
    /// <summary>
    /// StoreManager grants its gold from StarterPackGold, not from the product's reward.
    /// </summary>
    public const string StarterPack = "orchado_starterpack";
    public const string BoosterPack = "orchado_boosterpack";

    public override Product[] defaultProducts { get; } =
    [
        CreateProduct(RemoveAds, 1, 1.99f, "199"),
        CreateProduct(PermanentSeedBoost, 2, 1.99f, "199"),
        CreateProduct(PermanentHarvestBoost, 3, 1.99f, "199"),
        CreateProduct(PermanentHarvestBoostTier2, 3, 2.99f, "299"),
        CreateProduct(StarterPack, 4, 5, "5"),
        CreateProduct(BoosterPack, 5, 3, "3"),
    ];

    /// <summary>
    /// Supplies the arguments that all products share, such as USD.
    /// </summary>
    private static Product CreateProduct(string id, int type, float defaultPrice, string localPrice) =>
        new(id, type, defaultPrice, localPrice, "USD", 0, false);
}
