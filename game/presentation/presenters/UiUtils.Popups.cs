using System.Numerics;
using MenuSystem;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <content>Popups and what a new level brings.</content>
public static partial class UiUtils
{
    private const float ShareMargin = 200;
    private const float ShareFrame = 280;
    private const float HighestShare = 1450;

    /// <summary>Shows what <see cref="Popup"/> wants to say. A button without an action is not shown.</summary>
    /// <param name="speaker">The picture of somebody who stands on the popup, behind a ribbon with the title.</param>
    /// <param name="words">What they say.</param>
    /// <param name="isFinal">Whether the second button does what cannot be undone, and warns of it.</param>
    public static void ShowCustomPopup(
        string title,
        string text,
        string button1Text,
        Action? option1,
        string button2Text,
        Action? option2,
        float popupHeight,
        bool showCloseButton,
        IntVector2 fields = default,
        string? speaker = null,
        string? words = null,
        bool isFinal = false)
    {
        uiContext.SetValue("custompopup.title", title);
        uiContext.SetValue("custompopup.headline", words ?? title);
        uiContext.SetValue("custompopup.speaks", speaker != null);
        uiContext.SetValue("custompopup.speaker", speaker == null ? null : Ui.GetSprite(speaker));
        uiContext.SetValue("custompopup.text", text);
        uiContext.SetValue("custompopup.fields", fields);
        uiContext.SetValue("custompopup.closebutton.active", showCloseButton);
        uiContext.SetValue("custompopup.waiting", !showCloseButton && option1 == null && option2 == null);
        WriteButton("custompopup.button1", button1Text, option1);
        WriteButton("custompopup.button2", button2Text, option2);
        uiContext.SetValue("custompopup.button2.picture", Ui.GetSprite((isFinal ? Styles.Red : Styles.Green).Sprite));
        uiContext.SetValue("custompopup.size", popupHeight);
        Present(MenuType.CustomPopup);
    }

    /// <summary>Shows something that the player has made for the first time, and what it gives.</summary>
    /// <param name="isGreat">Whether it is celebrated, or only mentioned.</param>
    /// <param name="thing">What it is on the farm. It may be gone before the player has looked, so only its place is kept.</param>
    public static void ShowItemDiscoveredPopup(
        string name, Sprite? image, string? product = null, int amount = 0, bool isGreat = true, Entity? thing = null)
    {
        uiContext.SetValue("itemdiscovered.place", StandsBeside.EdgesOf(thing));
        uiContext.SetValue("itemdiscovered.text", name);
        uiContext.SetValue("itemdiscovered.image", image);
        uiContext.SetValue("itemdiscovered.isGreat", isGreat);
        uiContext.SetValue("itemdiscovered.gives", product != null);
        if (product != null)
        {
            uiContext.SetValue("itemdiscovered.product", ProductVisualFactory.Instance.GetProductImage(product));
            var way = ProductUtils.GetProductConfig(product).type == "basic" ? "from one field" : "at a time";
            uiContext.SetText("itemdiscovered.amount", $"{amount} {way}");
        }

        Present(MenuType.ItemDiscovered);
    }

    /// <summary>Shows a picture of the farm in its own shape, as large as the window allows.</summary>
    public static void ShowScreenshotSharePopup(Sprite screenshot, Action shareAction)
    {
        uiContext.SetValue("screenshotshare.image", screenshot);
        FitScreenshot(screenshot);
        uiContext.SetValue("screenshotshare.sharebutton", WithTap(shareAction));
        Present(MenuType.ScreenshotShare);
    }

    /// <summary>Says how large the picture of the farm may be shown.</summary>
    public static void FitScreenshot(Sprite screenshot)
    {
        var width = Main.GetInstance().menuManager.Object.Get<Rectangle>()!.Size.X + (2 * Layout.SideMargin) - ShareMargin;
        var height = (screenshot.Texture.Height / (float)screenshot.Texture.Width * width) + ShareFrame;
        uiContext.SetValue("screenshotshare.size", new Vector2(width, Math.Clamp(height, 0, HighestShare)));
    }

    /// <summary>Tells what the player's level has brought.</summary>
    public static void UpdateLevelUpInfoPanel()
    {
        var level = game!.player.xpLevel;
        var (crop, building, animal) = (CropUtils.GetUnlockedCrop(level).id, BuildingUtils.GetUnlockedBuilding(level).id, AnimalUtils.GetUnlockedAnimal(level).id);
        var decoration = DecorationUtils.GetUnlockedBuilding(level);
        var isAnythingNew = Array.Exists([crop, building, animal, decoration.id], static id => !string.IsNullOrEmpty(id));
        uiContext.SetValue("levelup.unlockedcontainer", isAnythingNew);
        if (isAnythingNew)
        {
            WriteUnlocked("plant", crop, static id => CropVisualFactory.Instance.GetCropImage(id, 1, false), " seed");
            WriteUnlocked("building", building, static id => BuildingVisualFactory.Instance.GetBuildingSprite(id, 1));
            WriteUnlocked("animal", animal, static id => AnimalVisualFactory.Instance.GetPreviewSprite(id, 1));
            WriteUnlocked("decoration", decoration.id, DecorationVisualFactory.Instance.GetDecorationSprite);
            uiContext.SetValue("levelup.decorationname", decoration.name);
        }

        uiContext.SetText("levelup.level", $"Level {level}");
        uiContext.SetText("levelup.goldamount", $"{PlayerUtils.CalculateLevelUpBonusForLevel()}");
    }

    private static void Present(MenuType type) => Main.GetInstance().menuManager.PresentMenu(type);

    private static void WriteButton(string path, string text, Action? action)
    {
        var button = uiContext.GetDataNode(path);
        button.SetValue("active", action != null);
        if (action != null)
        {
            button.SetValue("text", text);
            button.SetValue("listener", WithTap(action));
        }
    }

    private static Action WithTap(Action action) => () =>
    {
        GameServices.PlayEffect("uitap");
        action();
    };

    private static void WriteUnlocked(string kind, string? id, Func<string, Sprite> getPicture, string ending = "")
    {
        var isNew = !string.IsNullOrEmpty(id);
        uiContext.SetValue($"levelup.{kind}container", isNew);
        if (isNew)
        {
            uiContext.SetValue($"levelup.{kind}image", getPicture(id!));
            uiContext.SetValue($"levelup.{kind}name", id + ending);
        }
    }
}
