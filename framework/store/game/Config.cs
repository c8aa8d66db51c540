using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>The products that a game sells for real money.</summary>
public abstract class Config
{
    public const string IS_FIRST_PURCHASE_KEY = "purchase_is_first_purchase";

    public abstract Product[] defaultProducts { get; }

    /// <summary>
    /// Returns whether this is the player's first purchase. Must be called exactly once per purchase, because only the first call after the
    /// installation returns true.
    /// </summary>
    public static bool CheckAndFireFirstPurchase()
    {
        var persistence = ServiceLocator.Instance.GetService<IPersistencyService>();
        if (persistence.GetBool(IS_FIRST_PURCHASE_KEY, false))
        {
            return false;
        }

        persistence.SetBool(IS_FIRST_PURCHASE_KEY, true, flush: true);
        return true;
    }

    public Product? GetProductWithID(string id) => Product.FindFirst(defaultProducts, product => product.id == id);

    public Product? GetProductWithType(int type) => Product.FindFirst(defaultProducts, product => product.type == type);

    public string[] GetProductIDs() => Array.ConvertAll(defaultProducts, static product => product.id);
}
