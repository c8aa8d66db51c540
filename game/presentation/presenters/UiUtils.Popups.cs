using System.Numerics;
using MenuSystem;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <content>Opens dialogs, and provides the values of the level-up menu.</content>
public static partial class UiUtils
{
    private const float ShareMargin = 200;
    private const float ShareFrame = 280;
    private const float MaxShareHeight = 1450;

    /// <summary>Shows a dialog. A button without an action is hidden. Use <see cref="Popup"/> for common kinds of dialogs.</summary>
    /// <param name="speaker">The sprite of a character on the dialog, or null. If set, the title is shown on a ribbon.</param>
    /// <param name="speakerText">What the character says.</param>
    /// <param name="isIrreversible">Whether the second button does something that cannot be undone. If so, the button is red.</param>
    public static void ShowCustomPopup(
        string title,
        string text,
        string button1Text,
        Action? option1,
        string button2Text,
        Action? option2,
        float popupHeight,
        bool showCloseButton,
        IntVector2 requiredArea = default,
        string? speaker = null,
        string? speakerText = null,
        bool isIrreversible = false)
    {
        uiContext.SetValue("custompopup.title", title);
        uiContext.SetValue("custompopup.headline", speakerText ?? title);
        uiContext.SetValue("custompopup.speaks", speaker != null);
        uiContext.SetValue("custompopup.speaker", speaker == null ? null : Ui.GetSprite(speaker));
        uiContext.SetValue("custompopup.text", text);
        uiContext.SetValue("custompopup.fields", requiredArea);
        uiContext.SetValue("custompopup.closebutton.active", showCloseButton);
        uiContext.SetValue("custompopup.waiting", !showCloseButton && option1 == null && option2 == null);
        UpdateButton("custompopup.button1", button1Text, option1);
        UpdateButton("custompopup.button2", button2Text, option2);
        uiContext.SetValue("custompopup.button2.picture", Ui.GetSprite((isIrreversible ? Styles.Red : Styles.Green).Sprite));
        uiContext.SetValue("custompopup.size", popupHeight);
        OpenMenu(MenuType.CustomPopup);
    }

    /// <summary>Shows an item that the player has created for the first time, and the product that it yields.</summary>
    /// <param name="isGreat">Whether the item is shown on a large panel instead of a small card.</param>
    /// <param name="item">The item on the farm. Only its position is used, because the item may be gone before the menu closes.</param>
    public static void ShowItemDiscoveredPopup(
        string name, Sprite? image, string? product = null, int amount = 0, bool isGreat = true, Entity? item = null)
    {
        uiContext.SetValue("itemdiscovered.place", SheetPositioner.GetEdges(item));
        uiContext.SetValue("itemdiscovered.text", name);
        uiContext.SetValue("itemdiscovered.image", image);
        uiContext.SetValue("itemdiscovered.isGreat", isGreat);
        uiContext.SetValue("itemdiscovered.gives", product != null);
        if (product != null)
        {
            uiContext.SetValue("itemdiscovered.product", ProductVisualFactory.Instance.GetProductImage(product));
            var suffix = ProductUtils.GetProductConfig(product).type == "basic" ? "from one field" : "at a time";
            uiContext.SetText("itemdiscovered.amount", $"{amount} {suffix}");
        }

        OpenMenu(MenuType.ItemDiscovered);
    }

    /// <summary>Shows a screenshot of the farm in its original aspect ratio, as large as the window allows.</summary>
    public static void ShowScreenshotSharePopup(Sprite screenshot, Action shareAction)
    {
        uiContext.SetValue("screenshotshare.image", screenshot);
        UpdateScreenshotSize(screenshot);
        uiContext.SetValue("screenshotshare.sharebutton", WithTapSound(shareAction));
        OpenMenu(MenuType.ScreenshotShare);
    }

    /// <summary>Sets the maximum size of the panel that contains the screenshot, so that it fits into the current window.</summary>
    public static void UpdateScreenshotSize(Sprite screenshot)
    {
        var canvasWidth = Main.GetInstance().menuManager.Object.Get<UiTransform>()!.Size.X;
        var sheetWidth = canvasWidth + (2 * Layout.SideMargin) - ShareMargin;
        var heightPerWidth = screenshot.Texture.Height / (float)screenshot.Texture.Width;
        var sheetHeight = (heightPerWidth * sheetWidth) + ShareFrame;
        uiContext.SetValue("screenshotshare.size", new Vector2(sheetWidth, Math.Clamp(sheetHeight, 0, MaxShareHeight)));
    }

    /// <summary>Updates the level-up menu with everything that the player's level has unlocked.</summary>
    public static void UpdateLevelUpInfoPanel()
    {
        var level = game!.player.xpLevel;
        var cropId = CropUtils.GetUnlockedCrop(level).id;
        var buildingId = BuildingUtils.GetUnlockedBuilding(level).id;
        var animalId = AnimalUtils.GetUnlockedAnimal(level).id;
        var decoration = DecorationUtils.GetUnlockedBuilding(level);
        var isAnythingNew = Array.Exists([cropId, buildingId, animalId, decoration.id], static id => !string.IsNullOrEmpty(id));
        uiContext.SetValue("levelup.unlockedcontainer", isAnythingNew);
        if (isAnythingNew)
        {
            UpdateUnlockedItem("plant", cropId, static id => Crop.GetImage(id, level: 1), nameSuffix: " seed");
            UpdateUnlockedItem("building", buildingId, static id => BuildingVisualFactory.Instance.GetBuildingSprite(id, level: 1));
            UpdateUnlockedItem("animal", animalId, static id => AnimalVisualFactory.Instance.GetPreviewSprite(id, level: 1));
            UpdateUnlockedItem("decoration", decoration.id, DecorationVisualFactory.Instance.GetDecorationSprite);
            uiContext.SetValue("levelup.decorationname", decoration.name);
        }

        uiContext.SetText("levelup.level", $"Level {level}");
        uiContext.SetText("levelup.goldamount", $"{PlayerUtils.CalculateLevelUpBonusForLevel()}");
    }

    private static void OpenMenu(MenuType type) => Main.GetInstance().menuManager.PresentMenu(type);

    private static void UpdateButton(string path, string text, Action? action)
    {
        var buttonNode = uiContext.GetDataNode(path);
        buttonNode.SetValue("active", action != null);
        if (action != null)
        {
            buttonNode.SetValue("text", text);
            buttonNode.SetValue("listener", WithTapSound(action));
        }
    }

    private static Action WithTapSound(Action action) => () =>
    {
        GameServices.PlayEffect("uitap");
        action();
    };

    /// <summary>Shows the image and name of an item that the new level has unlocked, or hides its panel if there is no such item.</summary>
    private static void UpdateUnlockedItem(string kind, string? id, Func<string, Sprite> getSprite, string nameSuffix = "")
    {
        var isNew = !string.IsNullOrEmpty(id);
        uiContext.SetValue($"levelup.{kind}container", isNew);
        if (isNew)
        {
            uiContext.SetValue($"levelup.{kind}image", getSprite(id!));
            uiContext.SetValue($"levelup.{kind}name", id + nameSuffix);
        }
    }
}
