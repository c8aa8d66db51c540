using System.Diagnostics;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>Measures how long opening a menu blocks the game, including the time to build the draw list.</summary>
internal sealed class MenuTopic : Topic
{
    private const double Limit = 8;

    public override string Name => "farm: opening menus";

    public override void Run(ResultTable table)
    {
        using var host = HeadlessFarm.Start();
        var pool = Pools.sharedInstance.game!;

        // Unlock everything, so that the menus are as full as possible.
        PlayerUtils.game.player.xpLevel = 50;
        Array.ForEach(pool.GetGroup(GameMatcher.Tile).Entities, static tile => tile.tile.data.isBought = true);
        foreach (var product in ConfigUtils.config.products.Keys)
        {
            ProductUtils.AddRemoveProduct(product, 5);
        }

        // Creates the first draw list, which is not part of the measurement.
        _ = Rendering.DrawList;
        var bakery = BuildingUtils.CreateBuildingEntityAtRandomPosition(pool, new BuildingGridData { id = "bakery", level = 1 })!;
        MeasureOpening("shop", static () => Menus.PresentMenu(MenuType.Shop));
        MeasureOpening("shop, decorations", static () =>
        {
            Menus.PresentMenu(MenuType.Shop);

            // The list is only rebuilt if its category changes.
            UiUtils.Shop.UpdateShopList(UiUtils.Shop.GetCurrentTab() == "decoration" ? "building" : "decoration");
        });
        MeasureOpening("storage", static () => Menus.PresentMenu(MenuType.Storage));
        MeasureOpening("recipes", () => UiUtils.Building.EnableBuildingPanel(bakery));

        void MeasureOpening(string name, Action open)
        {
            var start = Stopwatch.GetTimestamp();
            OpenAndClose();
            table.AddRow($"{name}, for the first time", Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            table.Measure(name, OpenAndClose, Limit);

            void OpenAndClose()
            {
                open();
                host.RunFrames(2);

                // Reading this property creates the draw list of the frame.
                _ = Rendering.DrawList;
                Menus.Pop();
            }
        }
    }

    private static MenuManager Menus => Main.GetInstance().menuManager;
}
