/*
 * Writes the "dailychallenge" values for the challenge button and the list of orders behind it.
 * Updating the button chooses its sprites and then refreshes the menu with the active challenge,
 * so one call covers both. The menu method can also be called alone, and fills one list item per
 * order before it sets the button's materials and texts.
 */
using Vrelworks.DataBinding.Core;

namespace Vrelworks.Orchado;

/// <content>Provides the values of the daily challenge.</content>
public static partial class UiUtils
{
    private const string ChallengeItemPath = "dailychallenge.item";

    public static void UpdateDailyChallengeButton()
    {
        var state = GameServices.GetDailyChallenge().CanCompleteChallenge() ? "completed" : "normal";
        uiContext.SetValue("dailychallenge.button.bg", UtilVisualFactory.Instance.GetSprite($"dailychallenge_bg_{state}"));
        uiContext.SetValue("dailychallenge.button.timer", UtilVisualFactory.Instance.GetSprite($"dailychallenge_timer_{state}"));
        UpdateDailyChallengeMenu(GameServices.GetDailyChallenge().GetActiveChallenge());
    }

    /// <summary>
    /// Without a challenge or orders, returns before writing anything, so the list and the button's
    /// materials keep their previous values.
    /// </summary>
    public static void UpdateDailyChallengeMenu(DailyChallenge? challenge)
    {
        if (challenge is not { orders.Count: > 0 })
        {
            return;
        }

        var listBuilder = new ListValueBuilder(ChallengeItemPath);
        // With 3 orders the list gets items 0 to 2, the same indexes that the loop below fills.
        listBuilder.Add(first: 0, end: challenge.orders.Count);
        listBuilder.Write(uiContext, "dailychallenge.list");
        for (var i = 0; i < challenge.orders.Count; i++)
        {
            UpdateChallengeItem(uiContext.GetDataNode(ChallengeItemPath).GetChildNode(i), challenge.orders[i]);
        }

        // Comes from the service and not from the passed challenge. It switches each enabled text
        // together with its disabled counterpart, so that one of the two is shown.
        var canComplete = GameServices.GetDailyChallenge().CanCompleteChallenge();
        var buttonNode = uiContext.GetDataNode("dailychallenge.button");
        buttonNode.SetValue("material", GetMaterial(canComplete));
        buttonNode.SetValue("coin.material", GetMaterial(canComplete));
        buttonNode.SetValue("sellTextEnabled", canComplete);
        buttonNode.SetValue("priceTextEnabled", canComplete);
        buttonNode.SetValue("sellTextDisabled", !canComplete);
        buttonNode.SetValue("priceTextDisabled", !canComplete);
    }

    private static void UpdateChallengeItem(DataNode plantNode, DailyChallengeOrder order)
    {
        // An order counts as met while a crop of its type and level is found, which sets the
        // checkmark and the default materials.
        var isOnFarm = CropUtils.GetCrop(order.type, order.level) != null;
        plantNode.SetValue("image", CropVisualFactory.Instance.GetCropImage(order.type, order.level, hasSeedBoost: false));
        plantNode.SetValue("name", CropUtils.GetCropConfig(order.type).plantNames[order.level - 1]);
        // The seed is level 1 and is not counted, so an order for level 4 shows "3". The name
        // above uses the same subtraction, but as an array index.
        plantNode.SetValue("level", $"{order.level - 1}");
        plantNode.SetValue("checkmark.enabled", isOnFarm);
        plantNode.SetValue("product.material", GetMaterial(isOnFarm));
        plantNode.SetValue("bg.material", GetMaterial(isOnFarm));
    }

    /// <summary>Returns a greyscale material for disabled items, otherwise the default material.</summary>
    private static Nexo.Material GetMaterial(bool isEnabled) => MaterialFactory.Instance.GetMaterial(isEnabled ? "default" : "greyscale");
}
