/*
 * Checks that a running farm causes no garbage in a frame where nothing changes. The test fills a
 * farm with items in different states, creates the systems that update them, lets the host run a
 * frame, and then measures the bytes allocated while each system executes once.
 */
using Nexo.Tests;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Economy;

public sealed class FrameAllocationTests : IDisposable
{
    private const int FarmSize = 8;
    private readonly ManualFarm _farm = new(FarmSize);

    public void Dispose() => _farm.Dispose();

    [Fact]
    public void AFrameWithoutChangesAllocatesNoMemory()
    {
        // Two rows of crops, animals, a working bakery, a challenge and two boosts give most systems something to update.
        for (var x = 0; x < FarmSize; x++)
        {
            // Across the eight columns, the levels 1 to 4 each occur twice.
            _farm.AddCrop("tomato", level: 1 + (x % 4), x, y: 7);
            _farm.AddCrop("wheat", level: 2, x, y: 6, fruitAmount: 6);
        }

        _farm.AddAnimalPen().animal.data.isActive = true;
        _farm.AddAnimalPen("chicken", x: 2).animal.data.isUnderConstruction = true;
        _farm.SetProductAmount("wheat", 4);
        BuildingUtils.StartCrafting(_farm.AddBuilding(x: 4), BuildingUtils.GetBuildingConfig("bakery").recipes[0, 0]);
        _farm.Player.xpLevel = 2;
        _farm.Challenges.CreateNewDailyChallenge();
        // Both boosts are set to 300 so that they are still running during the measurement.
        _farm.Pool.ReplaceSeedBoost(300);
        _farm.Pool.ReplaceHarvestAccelerate(300);
        Nexo.Entities.IExecuteSystem[] systems =
        [
            _farm.CreateSystem<CropSystem>(), _farm.CreateSystem<AnimalSystem>(), _farm.CreateSystem<BuildingSystem>(),
            _farm.CreateSystem<HarvestAccelerateSystem>(), _farm.CreateSystem<SeedBostSystem>(), _farm.CreateSystem<HarvestSystem>(),
            _farm.CreateSystem<ComposterSystem>(), _farm.CreateSystem<HarvestParticleSystem>(), _farm.CreateSystem<DailyChallengeSystem>(),
        ];
        _farm.Host.RunFrames();

        // The systems and their array exist before the measurement starts, so their creation is
        // not counted.
        var allocatedBytes = AllocatedMemory.Measure(() =>
        {
            foreach (var system in systems)
            {
                system.Execute();
            }
        });
        Assert.Equal(0, allocatedBytes);
    }
}
