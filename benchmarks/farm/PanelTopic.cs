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
        var penData = pen.animal.data;
        penData.isUnderConstruction = false;
        penData.isActive = true;

        // The animals were fed a second ago.
        penData.generalTimer = 1;
        UiUtils.Animal.EnableInfoPanel(pen);
        host.RunFrames(10);

        table.Measure("refresh the open panel of a pen without changes", UiUtils.Animal.UpdateInfoPanel, limit: 0.005);
        table.Measure("the same a second later", () =>
        {
            // The timer must not reach the production time of the pen.
            penData.productTimer = penData.productTimer < 9 ? penData.productTimer + 1 : 0;
            UiUtils.Animal.UpdateInfoPanel();
        });
        foreach (var product in ConfigUtils.config.products.Keys)
        {
            ProductUtils.AddRemoveProduct(product, 5);
        }

        table.Measure("refresh storage", UiUtils.UpdateStorage);
        table.Measure("refresh the customers' orders", static () => UiUtils.Order.UpdateOrders(isTooltipOn: 0, activeOrder: null));
    }
}
