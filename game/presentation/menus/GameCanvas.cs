/*
 * Builds the menus, hides them and places them under one canvas, which also carries the data
 * context named "ui" and the menu manager.
 */
using MenuSystem;
using Nexo;
using Vrelworks.DataBinding.Core;

namespace Vrelworks.Orchado;

/// <summary>Creates the user interface canvas with all game menus.</summary>
public static class GameCanvas
{
    public static SceneObject Build()
    {
        // Kept in a variable because the same object is needed twice: as a child of the canvas
        // and, through its Menu component, as the root of the manager.
        var main = MainMenu.Build();
        SceneObject[] menus =
        [
            main,
            InGameMenu.Build(),
            ItemInfoMenu.Build(),
            AnimalInfoMenu.Build(),
            DecorationInfoMenu.Build(),
            BuildingMenu.Build(),
            ShopMenu.Build(),
            StorageMenu.Build(),
            DailyChallengeMenu.Build(),
            StarterPackMenu.Build(),
            BoosterPackMenu.Build(),
            RewardedBoostMenu.Build(),
            SettingsMenu.Build(),
            CreditsMenu.Build(),
            ShareScreenshotMenu.Build(),
            LevelUpMenu.Build(),
            ItemDiscoveredMenu.Build(),
            CustomPopupMenu.Build(),
            PurchaseInformationPopup.Build(),
        ];

        // The main menu is hidden too, so no menu shows until one is activated.
        foreach (var menu in menus)
        {
            menu.SetActive(false);
        }

        return Ui.Canvas("interface")
            .With(new Context { contextName = "ui" })
            .With(new MenuManager { rootMenu = main.Get<Menu>() })
            .Children(menus);
    }
}
