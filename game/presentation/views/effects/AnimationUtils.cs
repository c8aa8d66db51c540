using System.Numerics;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Small effects for harvests and rewards.</summary>
public static class AnimationUtils
{
    public static void CreateHarvestEffect(Entity entity, string productId)
    {
    }

    public static void CreateBoostedHarvestEffect(Entity entity)
    {
    }

    public static void CreateProductCollectionAnimation(Entity entity, string id, int amount)
    {
    }

    public static void CreateCoinCollectionAnimation(int amount, Vector3 startPosition)
    {
    }
}
