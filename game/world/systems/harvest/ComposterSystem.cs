using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Sells or destroys the items that the player has dropped on the composter.</summary>
public sealed class ComposterSystem : IPoolSystem, IExecuteSystem
{
    private Group _givenUp = null!;

    public void SetPool(Pool pool) => _givenUp = pool.GetGroup(GameMatcher.Compost);

    public void Execute()
    {
        foreach (var e in _givenUp.Entities)
        {
            e.isCompost = false;
            if (!e.hasCrop)
            {
                Destroy(e);
            }
            else if (e.crop.data.level >= 1)
            {
                CropUtils.SellCrop(e, true);
            }
        }
    }

    private static void Destroy(Entity e)
    {
        if (e.hasUnidentifiedCrop)
        {
            var crop = e.unidentifiedCrop.data;
            AnalyticsUtils.SendEconEarnEvent("destroy", crop.id, crop.level, 0);
        }

        BoardItems.Discard(e);
    }
}
