using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>Measures how long it takes to refresh the panels that show the state of the farm.</summary>
internal sealed class PanelTopic : Topic
{
    public override string Name => "farm: panels";

    public override void Run(ResultTable table)
    {
        using var host = HeadlessFarm.Start();
        var pool = Pools.sharedInstance.game!;
        Array.ForEach(pool.GetGroup(GameMatcher.Tile).Entities, static tile => tile.tile.data.isBought = true);
        var pen = AnimalUtils.CreateAnimalEntityAtRandomPosition(pool, AnimalUtils.CreateAnimalData("cow"))!;
        var animal = pen.animal.data;
        animal.isUnderConstruction = false;
        animal.isActive = true;
        animal.generalTimer = 1;
        UiUtils.Animal.EnableInfoPanel(pen);
        host.RunFrames(10);

        table.Measure("refresh the open panel of a pen without changes", UiUtils.Animal.UpdateInfoPanel, limit: 0.005);
        table.Measure("the same a second later", () =>
        {
            animal.productTimer = animal.productTimer < 9 ? animal.productTimer + 1 : 0;
            UiUtils.Animal.UpdateInfoPanel();
        });
        foreach (var product in ConfigUtils.config.products.Keys)
        {
            ProductUtils.AddRemoveProduct(product, 5);
        }

        table.Measure("refresh storage", UiUtils.UpdateStorage);
        table.Measure("refresh the customers' orders", static () => UiUtils.Order.UpdateOrders(0, activeOrder: null));
    }
}
