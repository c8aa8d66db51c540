/*
 * Guards the update loop against allocations while plants, pens, a bakery, a challenge and boosts
 * are active but nothing ripens. All setup happens first, followed by one host frame, and only
 * then are the Execute calls measured.
 */
using Nexo.Tests;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Economy;

public sealed class FrameTests : IDisposable
{
    private readonly StillFarm _farm = new(8);

    public void Dispose() => _farm.Dispose();

    [Fact]
    public void AFrameInWhichNothingRipensTakesNoMemory()
    {
        for (var x = 0; x < 8; x++)
        {
            _farm.Plant("tomato", 1 + (x % 4), x, 7);
            _farm.Plant("wheat", 2, x, 6, fruit: 6);
        }

        _farm.Fence().animal.data.isActive = true;
        _farm.Fence("chicken", 2).animal.data.isUnderConstruction = true;
        // The wheat is stocked before the bakery starts, because bread is made from it.
        _farm.Stock("wheat", 4);
        BuildingUtils.StartCrafting(_farm.Build(x: 4), BuildingUtils.GetBuildingConfig("bakery").recipes[0, 0]);
        _farm.Player.xpLevel = 2;
        _farm.Challenges.CreateNewDailyChallenge();
        _farm.Pool.ReplaceSeedBoost(300);
        _farm.Pool.ReplaceHarvestAccelerate(300);
        Nexo.Entities.IExecuteSystem[] systems =
        [
            _farm.System<CropSystem>(), _farm.System<AnimalSystem>(), _farm.System<BuildingSystem>(),
            _farm.System<HarvestAccelerateSystem>(), _farm.System<SeedBostSystem>(), _farm.System<HarvestSystem>(),
            _farm.System<ComposterSystem>(), _farm.System<HarvestParticleSystem>(), _farm.System<DailyChallengeSystem>(),
        ];
        _farm.Host.RunFrames();

        // The limit is exactly zero, so a single small object created by one system fails the
        // test. Looping over an array adds nothing itself.
        Assert.Equal(0, AllocatedMemory.Measure(() =>
        {
            foreach (var system in systems)
            {
                system.Execute();
            }
        }));
    }
}
