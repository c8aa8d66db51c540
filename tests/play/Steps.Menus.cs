using MenuSystem;
using Nexo;
using Vrelworks.Orchado;

namespace Play;

/// <content>Steps that open and close menus. After each click, wait for its effect.</content>
internal sealed partial class Steps
{
    private void VisitMenusInWideWindow()
    {
        GrownFarm.Store(folder);
        var ways = WideWindow.FindMenus(folder);
        using var game = StartGrownFarm(out var farm, isWide: true);
        ways.ForEach(way => Visit(game, farm, way));
    }

    private void VisitMenus()
    {
        (double X, double Y) plant = (0.5, 0.435), settings = (0.93, 0.035), order = (0.32, 0.13);
        (MenuType Opens, (double X, double Y) Place)[][] ways =
        [
            [(MenuType.Storage, (0.09, 0.927))],
            [(MenuType.Shop, (0.696, 0.038))],
            [(MenuType.ScreenshotShare, (0.81, 0.035))],
            [(MenuType.DailyChallenge, (0.11, 0.12))],
            [(MenuType.Building, (0.25, 0.41))],
            [(MenuType.Building, (0.75, 0.41))],
            [(MenuType.AnimalInfo, (0.75, 0.67))],
            [(MenuType.DecorationInfo, (0.18, 0.78))],
            [(MenuType.Settings, settings), (MenuType.Credits, (0.5, 0.447))],
            [(MenuType.ItemInfo, plant), (MenuType.CustomPopup, (0.5, 0.683))],
            [(MenuType.InGame, order), (MenuType.LevelUp, (0.32, 0.35))],
        ];
        GrownFarm.Store(folder);
        var tiles = GrownFarm.CountTiles(folder);
        using (var game = StartGrownFarm(out var farm))
        {
            Array.ForEach(ways, way => Visit(game, farm, way));

            // The first click shows the price, and the second one pays it.
            for (var touch = 0; touch < 2; touch++)
            {
                var before = game.Look();
                game.Click(0.5, 0.25);
                game.WaitFor("an answer of the tile", () => !Picture.AreAlike(game.Look().At(0.43, 0.22), before.At(0.43, 0.22)));
            }

            Keep("tile", game.Look());
            game.Close();
            game.WaitForEnd();
        }

        Check(GrownFarm.CountTiles(folder) == tiles + 1, "no tile was bought");
    }

    private void BuyRemovalOfAds()
    {
        (double X, double Y) shopBelowBanner = (0.696, 0.103), price = (0.735, 0.861), buy = (0.69, 0.621);
        GrownFarm.Store(folder, hasAds: true);
        using (var game = StartGrownFarm(out _))
        {
            game.WaitFor("the banner", () => game.Log.Contains("[Banner] The height is", StringComparison.Ordinal));
            Thread.Sleep(500);
            var farm = Keep("banner", game.Look());
            game.Click(shopBelowBanner.X, shopBelowBanner.Y);
            game.WaitFor("the shop", () => game.Menu == MenuType.Shop && game.Look().Change(farm) > 0.5);
            Thread.Sleep(500);
            var offer = Keep("no-ads", game.Look());
            game.Click(price.X, price.Y);
            game.WaitFor("the panel", () => game.Look().Change(offer) > 0.3);
            game.Minimise();
            Thread.Sleep(500);
            game.Activate();
            game.Resize(450, 800);
            Thread.Sleep(500);
            Keep("buy-panel", game.Look());
            game.Click(buy.X, buy.Y);
            game.WaitFor("the thanks", () => game.Log.Contains("On purchase remove ads", StringComparison.Ordinal));
            game.Close();
            game.WaitForEnd();
        }

        Check(GrownFarm.IsWithoutAds(folder), "there are advertisements again");
    }

    private void CloseByDoubleClick()
    {
        (double X, double Y) storage = (0.09, 0.927), crossOverOrder = (0.9, 0.158), crossOverPlant = (0.865, 0.228);
        double[] grass = [0.1, 0.3, 0.5, 0.7, 0.85];
        GrownFarm.Store(folder);
        using var game = StartGrownFarm(out var farm);
        foreach (var (door, cross) in new[] { (storage, crossOverOrder), ((0.93, 0.035), crossOverPlant) })
        {
            game.Click(door.Item1, door.Item2);
            game.WaitFor("a menu", () => game.Look().Change(farm) > 0.5);
            game.DoubleClick(cross.Item1, cross.Item2);
            game.WaitFor("the farm", () => game.Look().Change(farm) < 0.5);
            Thread.Sleep(500);
            var closed = Keep($"closed-{cross.Item1}", game.Look());
            Check(grass.All(x => Picture.AreAlike(closed.At(x, 0.19), farm.At(x, 0.19))), "something else covers the farm");
        }
    }

    private void UseKeyboard()
    {
        GrownFarm.Store(folder);
        using var game = StartGrownFarm(out var farm);
        bool IsCovered() => game.Look().Change(farm) > 0.5;

        // Level, shop and camera come first in the Tab order.
        foreach (var key in (string[])["Tab", "Tab", "Tab", "Tab", "Return"])
        {
            game.PressKey(key);
        }

        game.WaitFor("the settings", IsCovered);
        var before = game.Look();
        game.PressKey("Tab");
        game.PressKey("space");
        var after = Keep("keyboard", game.Look());
        Check(after.Has(IsFocus, 0.22, 0.35) && !before.Has(IsFocus, 0.22, 0.35), "no frame shows where the keyboard is");
        game.PressKey("Escape");
        game.WaitFor("the farm", () => !IsCovered());
    }

    /// <summary>Merges two plants, and drops a third one on the result before the player could have closed the discovery.</summary>
    private void MergeOn()
    {
        const string Crop = "wheat";
        (double X, double Y) left = (0.315, 0.526), middle = (0.5, 0.526), right = (0.685, 0.526);
        GrownFarm.Store(folder, static pool =>
        {
            CropUtils.SetDiscoveredLevel(Crop, 4);
            foreach (var (column, level) in new[] { (-1, 4), (0, 4), (1, 5) })
            {
                var cell = GrownFarm.AtTheMiddle(column, 3);
                if (pool.grid.items[cell.x, cell.y] is { } old)
                {
                    BoardItems.Remove(old);
                }

                CropUtils.CreateCropEntity(pool, cell, CropUtils.CreateCropData(Crop, level, false));
            }
        });
        using (var game = StartGrownFarm(out _))
        {
            foreach (var (x, y) in new[] { left, right })
            {
                game.Press(x, y);
                game.Drag(middle.X, middle.Y);
                game.Release();
                Thread.Sleep(300);
                Keep($"discovery-{x}", game.Look());
            }

            game.Close();
            game.WaitForEnd();
        }

        using var host = new HeadlessHost(dataFolder: folder);
        var plants = RecordJson.Read<WorldData>(Preferences.GetText("worlddatakey")!)!.crops.Where(static crop => crop.id == Crop);
        Check(plants.Select(static crop => crop.level).SequenceEqual([6]), "the three plants are not one");
    }

    private void PutOrderAway()
    {
        (double X, double Y) order = (0.3, 0.12), bubble = (0.3, 0.21);
        GrownFarm.Store(folder);
        using var game = StartGrownFarm(out var farm);
        bool IsOpen() => !Picture.AreAlike(game.Look().At(bubble.X, bubble.Y), farm.At(bubble.X, bubble.Y));
        game.Click(order.X, order.Y);
        game.WaitFor("an open order", IsOpen);
        Keep("order", game.Look());
        game.PressKey("Escape");
        game.WaitFor("a closed order", () => !IsOpen());
        Check(game.Menu == MenuType.InGame, "a menu covers the farm");
        game.PressKey("Escape");
        game.WaitFor("the settings", () => game.Menu == MenuType.Settings);
    }

    /// <summary>Opens a chain of menus, each from the previous one, and closes them again.</summary>
    private void Visit(PlayedProgram game, Picture farm, (MenuType Opens, (double X, double Y) Place)[] way)
    {
        foreach (var (opens, place) in way)
        {
            var before = game.Look();
            game.Click(place.X, place.Y);
            game.WaitFor($"the menu '{opens}'", () => game.Menu == opens && game.Look().Change(before) > 0.04);
            Keep($"menu-{opens}-{place.X:0.##}-{before.Width}", game.Look());
        }

        CloseMenus(game, farm);
    }

    /// <summary>Closes the menus one after the other until the farm is visible.</summary>
    private static void CloseMenus(PlayedProgram game, Picture farm)
    {
        while (game.Menu is not MenuType.InGame and var open)
        {
            game.PressKey("Escape");
            game.WaitFor($"the end of '{open}'", () => game.Menu != open);
        }

        game.WaitFor("the farm", () => game.Look().Change(farm) < 0.5);
    }
}
