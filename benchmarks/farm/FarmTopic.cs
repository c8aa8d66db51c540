using Nexo.Entities;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>A farm without a screen whose board is full: 225 tiles with 150 crops, 20 pens, 10 buildings and 20 decorations.</summary>
internal sealed class FarmTopic : Topic
{
    private const int Size = 15;
    private const int Day = 24 * 60 * 60;

    public override string Name => "farm: a full board";

    public override void Run(Table table)
    {
        using var host = HeadlessFarm.Start(MakeAllItemsSmall);
        Fill(Pools.sharedInstance.game!);
        host.Frame(2);

        SetIntervals(int.MaxValue);
        table.Measure("a frame in which nothing ripens", () => host.Frame(), 0.5);
        SetIntervals(60);
        table.Measure("save the player and the farm", PlayerUtils.Save, 3);
        table.Measure("let a year away pass", () => LetPass(365f * Day), 1);
        table.Measure("let 2^31 seconds pass", () => LetPass(1L << 31), 1);
    }

    private static void MakeAllItemsSmall(ConfigData config)
    {
        config.grid.gridSize = new IntVector2(Size, Size);
        foreach (var (id, animal) in config.animals)
        {
            config.animals[id] = animal with { gridSize = IntVector2.one };
        }

        foreach (var (id, building) in config.buildings)
        {
            config.buildings[id] = building with { gridSize = IntVector2.one };
        }
    }

    private static void SetIntervals(int seconds)
    {
        var config = ConfigUtils.config;
        foreach (var (id, crop) in config.crops)
        {
            config.crops[id] = crop with { yieldInterval = [.. Enumerable.Repeat(seconds, crop.maxLevel)] };
        }
    }

    private static void Fill(Pool pool)
    {
        Array.ForEach(pool.GetGroup(GameMatcher.Tile).Entities, static tile => tile.tile.data.isBought = true);
        var crops = ConfigUtils.config.crops.Keys.ToArray();
        var decoration = ConfigUtils.config.decoration.Keys.First();
        for (var i = 0; i < 148; i++)
        {
            CropUtils.CreateCropEntityAtRandomPosition(pool, CropUtils.CreateCropData(crops[i % crops.Length], 2 + (i % 5), false));
        }

        for (var i = 0; i < 20; i++)
        {
            var pen = AnimalUtils.CreateAnimalData(i % 2 == 0 ? "cow" : "chicken");
            (pen.isUnderConstruction, pen.isActive) = (false, true);
            AnimalUtils.CreateAnimalEntityAtRandomPosition(pool, pen);
            DecorationUtils.CreateDecorationEntityAtRandomPosition(pool, DecorationUtils.CreateDecorationData(decoration));
        }

        for (var i = 0; i < 10; i++)
        {
            var building = i % 2 == 0 ? "bakery" : "juicery";
            BuildingUtils.CreateBuildingEntityAtRandomPosition(pool, BuildingUtils.CreateBuildingData(building, 1));
        }
    }

    private static void LetPass(float seconds)
    {
        var world = PlayerUtils.game.world!;
        world.crops.ForEach(crop => TimeAway.Credit(crop, seconds));
        world.animals.ForEach(animal => TimeAway.Credit(animal, seconds));
        world.buildings.ForEach(building => TimeAway.Credit(building, seconds));
    }
}
