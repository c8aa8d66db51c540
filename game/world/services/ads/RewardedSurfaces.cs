namespace Vrelworks.Orchado;

/// <summary>The places in the game where the player can watch a video for a reward.</summary>
public enum RewardedSurfaces
{
    HarvestAcceleration = 0,
    BuildingAcceleration = 1,
    RecipeAcceleration = 2,
    AnimalGrowthAcceleration = 3,
    AnimalFeedAcceleration = 4,
    UpgradeAllSeeds = 5,
    HarvestMultiplier = 6,
    NewOrders = 7,
}
