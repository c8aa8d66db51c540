/*
 * Opens and closes the menus of a grown farm by mouse and keyboard, and makes the purchases that
 * start from them. Nearly every scenario saves an advanced farm, starts the game on it and keeps
 * the first screenshot as a reference: a large difference from it means that something covers the
 * farm, and a small one that the farm is visible again. The farm keeps moving, so the comparisons
 * use thresholds instead of equality. Where a purchase or a merge must last, the game is closed
 * first and the data folder is read after the exit.
 */
using MenuSystem;
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;

namespace Play;

/// <content>Steps that open and close menus. After each click, wait for its effect.</content>
internal sealed partial class Steps
{
    private static readonly (double X, double Y) StorageButton = (0.09, 0.927);
    private static readonly (double X, double Y) SettingsButton = (0.93, 0.035);

    /// <summary>
    /// The positions are calculated from the saved farm instead of being written down, so the farm
    /// has to be saved before WideWindow.FindMenus reads the folder.
    /// </summary>
    private void OpenAllMenusInWideWindow()
    {
        AdvancedFarm.Save(folder);
        var menuPaths = WideWindow.FindMenus(folder);
        using var game = StartWithAdvancedFarm(out var farm, isWide: true);
        menuPaths.ForEach(path => OpenMenus(game, farm, path));
    }

    /// <summary>
    /// Each inner array is a chain in which a button is reached through the menu before it, such as
    /// the credits through the settings. An order opens no menu of its own, so its entry expects
    /// InGame and is recognised by the changed picture alone.
    /// </summary>
    private void OpenAllMenus()
    {
        (double X, double Y) plant = (0.5, 0.435);
        (double X, double Y) order = (0.32, 0.13);
        (MenuType Menu, (double X, double Y) Button)[][] menuPaths =
        [
            [(MenuType.Storage, StorageButton)],
            [(MenuType.Shop, (0.696, 0.038))],
            [(MenuType.ScreenshotShare, (0.81, 0.035))],
            [(MenuType.DailyChallenge, (0.11, 0.12))],
            [(MenuType.Building, (0.25, 0.41))],
            [(MenuType.Building, (0.75, 0.41))],
            [(MenuType.AnimalInfo, (0.75, 0.67))],
            [(MenuType.DecorationInfo, (0.18, 0.78))],
            [(MenuType.Settings, SettingsButton), (MenuType.Credits, (0.5, 0.447))],
            [(MenuType.ItemInfo, plant), (MenuType.CustomPopup, (0.5, 0.683))],
            [(MenuType.InGame, order), (MenuType.LevelUp, (0.32, 0.35))],
        ];
        AdvancedFarm.Save(folder);
        var boughtTiles = AdvancedFarm.CountBoughtTiles(folder);
        // The block ends the game before the tiles are counted again, so the count comes from what
        // was saved at the exit.
        using (var game = StartWithAdvancedFarm(out var farm))
        {
            Array.ForEach(menuPaths, path => OpenMenus(game, farm, path));
            BuyTile(game);
            game.Close();
            game.WaitForExit();
        }

        Require(AdvancedFarm.CountBoughtTiles(folder) == boughtTiles + 1, "no tile was bought");
    }

    private void BuyTile(GameProcess game)
    {
        (double X, double Y) tile = (0.5, 0.25);
        (double X, double Y) tileCorner = (0.43, 0.22);

        // The first click shows the price, and the second one pays it.
        for (var click = 0; click < 2; click++)
        {
            // The reference is taken anew for each click. The second click must change the colour
            // that the first one left behind, not the one of the untouched tile.
            var previousColor = game.TakeScreenshot().GetColor(tileCorner.X, tileCorner.Y);
            game.Click(tile.X, tile.Y);
            game.WaitFor(
                "a reaction of the tile",
                () => !Screenshot.AreSimilar(game.TakeScreenshot().GetColor(tileCorner.X, tileCorner.Y), previousColor));
        }

        SaveScreenshot("tile", game.TakeScreenshot());
    }

    /// <summary>
    /// The banner pushes the shop button down: it is at y = 0.103 here, but at 0.038 in
    /// OpenAllMenus, where no banner is shown.
    /// </summary>
    private void BuyRemovalOfAds()
    {
        (double X, double Y) shopBelowBanner = (0.696, 0.103);
        (double X, double Y) priceButton = (0.735, 0.861);
        (double X, double Y) buyButton = (0.69, 0.621);
        AdvancedFarm.Save(folder, hasAds: true);
        using (var game = StartWithAdvancedFarm(out _))
        {
            game.WaitForLog("the banner", "[Banner] The height is");
            Thread.Sleep(500);
            var farm = SaveScreenshot("banner", game.TakeScreenshot());
            game.Click(shopBelowBanner.X, shopBelowBanner.Y);
            // Both conditions are needed, since the game can report the menu before it is drawn,
            // and the screenshot below is the reference for the payment panel.
            game.WaitFor("the shop", () => game.CurrentMenu == MenuType.Shop && game.TakeScreenshot().GetDifference(farm) > 0.5);
            Thread.Sleep(500);
            var offerScreenshot = SaveScreenshot("no-ads", game.TakeScreenshot());
            game.Click(priceButton.X, priceButton.Y);
            game.WaitFor("the payment panel", () => game.TakeScreenshot().GetDifference(offerScreenshot) > 0.3);
            // The open panel has to survive being hidden and resized. The purchase below then
            // shows that its button still reacts at the same fraction of the window.
            game.Minimise();
            Thread.Sleep(500);
            game.Activate();
            game.Resize(450, 800);
            Thread.Sleep(500);
            SaveScreenshot("buy-panel", game.TakeScreenshot());
            game.Click(buyButton.X, buyButton.Y);
            game.WaitForLog("the confirmation of the purchase", "On purchase remove ads");
            game.Close();
            game.WaitForExit();
        }

        // The log only proves that the purchase was confirmed in the running game. This check
        // reads the folder after the exit.
        Require(AdvancedFarm.HasRemovedAds(folder), "the removal of advertisements was not saved");
    }

    private void CloseByDoubleClick()
    {
        AdvancedFarm.Save(folder);
        using var game = StartWithAdvancedFarm(out var farm);

        // The close button of the first menu is in front of an order, and that of the second menu is in front of a plant.
        CloseMenuByDoubleClick(game, farm, StorageButton, closeButton: (0.9, 0.158));
        CloseMenuByDoubleClick(game, farm, SettingsButton, closeButton: (0.865, 0.228));
    }

    /// <summary>
    /// The first click of the pair closes the menu, so the second one can reach whatever lies
    /// behind the button. The button positions are chosen so that such a click would have a visible
    /// effect.
    /// </summary>
    private void CloseMenuByDoubleClick(
        GameProcess game, Screenshot farm, (double X, double Y) openButton, (double X, double Y) closeButton)
    {
        // An order's tooltip would cover this area, and a plant's menu would darken it.
        var coveredArea = new Rect(0.55f, 0.2f, 0.4f, 0.28f);
        game.Click(openButton.X, openButton.Y);
        game.WaitFor("a menu", () => game.TakeScreenshot().GetDifference(farm) > 0.5);
        game.DoubleClick(closeButton.X, closeButton.Y);
        game.WaitFor("the farm", () => game.TakeScreenshot().GetDifference(farm) < 0.5);
        // Gives a tooltip or menu opened by the second click time to appear, which the check would
        // otherwise miss.
        Thread.Sleep(500);
        var screenshot = SaveScreenshot($"closed-{closeButton.X}", game.TakeScreenshot());
        Require(screenshot.GetDifference(farm, coveredArea) < 0.5, "something else covers the farm");
    }

    private void UseKeyboard()
    {
        AdvancedFarm.Save(folder);
        using var game = StartWithAdvancedFarm(out var farm);
        bool IsCovered() => game.TakeScreenshot().GetDifference(farm) > 0.5;

        // Level, shop and camera come first in the Tab order.
        foreach (var key in (string[])["Tab", "Tab", "Tab", "Tab", "Return"])
        {
            // Three of the four Tabs pass the level, shop and camera buttons, the fourth reaches
            // the settings, and Return opens them.
            game.PressKey(key);
        }

        game.WaitFor("the settings", IsCovered);
        var screenshotBefore = game.TakeScreenshot();
        game.PressKey("Tab");
        game.PressKey("space");
        var screenshotAfter = SaveScreenshot("keyboard", game.TakeScreenshot());
        // The spot must be absent in the earlier screenshot, so that something blue that belongs
        // to the menu is not taken for the focus frame.
        Require(
            screenshotAfter.HasSpot(IsFocus, 0.22, 0.35) && !screenshotBefore.HasSpot(IsFocus, 0.22, 0.35),
            "no frame shows where the keyboard is");
        game.PressKey("Escape");
        game.WaitFor("the farm", () => !IsCovered());
    }

    /// <summary>Merges two plants, and drops a third one on the result before the player could have closed the discovery.</summary>
    private void MergeDuringDiscovery()
    {
        const string CropId = "wheat";
        (double X, double Y) left = (0.315, 0.526);
        (double X, double Y) middle = (0.5, 0.526);
        (double X, double Y) right = (0.685, 0.526);
        // The plants have levels 4, 4 and 5 in neighbouring columns. Dropping the left one on the
        // middle gives level 5, and dropping the right one on that gives level 6.
        AdvancedFarm.Save(folder, static pool =>
        {
            // Level 4 is set as the discovered level, so the results of both merges are new and
            // lead to a discovery.
            CropUtils.SetDiscoveredLevel(CropId, 4);
            PlaceCrop(pool, CropId, column: -1, level: 4);
            PlaceCrop(pool, CropId, column: 0, level: 4);
            PlaceCrop(pool, CropId, column: 1, level: 5);
        });
        using (var game = StartWithAdvancedFarm(out _))
        {
            foreach (var (x, y) in new[] { left, right })
            {
                game.PressMouse(x, y);
                game.DragTo(middle.X, middle.Y);
                game.ReleaseMouse();
                // Kept short on purpose, so that the second drag begins while the first discovery
                // is still shown.
                Thread.Sleep(300);
                SaveScreenshot($"discovery-{x}", game.TakeScreenshot());
            }

            game.Close();
            game.WaitForExit();
        }

        using var host = new HeadlessHost(dataFolder: folder);
        var plants = RecordJson.Read<WorldData>(Preferences.GetText("worlddatakey")!)!.crops.Where(static crop => crop.id == CropId);
        // The list must hold exactly one wheat plant of level 6. A failed second merge would leave
        // 5 and 5 instead.
        Require(plants.Select(static crop => crop.level).SequenceEqual([6]), "the three plants were not merged into one");
    }

    /// <summary>
    /// Columns are counted from the centre of the farm, so -1 is one to the left. An item already
    /// in the cell is removed first, which leaves room for the new plant.
    /// </summary>
    private static void PlaceCrop(Pool pool, string cropId, int column, int level)
    {
        var cell = AdvancedFarm.GetCellFromCenter(column, 3);
        if (pool.grid.items[cell.x, cell.y] is { } oldItem)
        {
            BoardItems.Remove(oldItem);
        }

        CropUtils.CreateCropEntity(pool, cell, CropUtils.CreateCropData(cropId, level, hasSeedBoost: false));
    }

    private void CloseOrder()
    {
        (double X, double Y) order = (0.3, 0.12);
        var tooltip = new Rect(0.12f, 0.2f, 0.38f, 0.28f);
        AdvancedFarm.Save(folder);
        using var game = StartWithAdvancedFarm(out var farm);
        // An open order does not change CurrentMenu, so it is recognised by the area that its
        // tooltip covers.
        bool IsOpen() => game.TakeScreenshot().GetDifference(farm, tooltip) > 0.5;
        game.Click(order.X, order.Y);
        game.WaitFor("an open order", IsOpen);
        SaveScreenshot("order", game.TakeScreenshot());
        game.PressKey("Escape");
        game.WaitFor("a closed order", () => !IsOpen());
        // The first Escape may close only the order. If it also opened the settings, the second
        // Escape would be tested from the wrong state.
        Require(game.CurrentMenu == MenuType.InGame, "a menu covers the farm");
        game.PressKey("Escape");
        game.WaitFor("the settings", () => game.CurrentMenu == MenuType.Settings);
    }

    /// <summary>Opens a chain of menus, each from the previous one, and closes them again.</summary>
    private void OpenMenus(GameProcess game, Screenshot farm, (MenuType Menu, (double X, double Y) Button)[] menuPath)
    {
        foreach (var (menu, button) in menuPath)
        {
            // Each step is compared with the screen just before its click, so that the second menu
            // of a chain is not confused with the first.
            var previousScreenshot = game.TakeScreenshot();
            game.Click(button.X, button.Y);
            game.WaitFor(
                $"the menu '{menu}'",
                () => game.CurrentMenu == menu && game.TakeScreenshot().GetDifference(previousScreenshot) > 0.04);
            // The position and the width keep the names apart: the two buildings differ in x (0.25
            // and 0.75), and the wide window differs in width.
            SaveScreenshot($"menu-{menu}-{button.X:0.##}-{previousScreenshot.Width}", game.TakeScreenshot());
        }

        CloseMenus(game, farm);
    }

    /// <summary>Closes the menus one after the other until the farm is visible.</summary>
    private static void CloseMenus(GameProcess game, Screenshot farm)
    {
        while (game.CurrentMenu != MenuType.InGame)
        {
            // Remembered before the key press, so that the wait ends as soon as this menu is gone,
            // even if the one below it is still open. One Escape is sent for each menu.
            var openMenu = game.CurrentMenu;
            game.PressKey("Escape");
            game.WaitFor($"the end of the menu '{openMenu}'", () => game.CurrentMenu != openMenu);
        }

        game.WaitFor("the farm", () => game.TakeScreenshot().GetDifference(farm) < 0.5);
    }
}
