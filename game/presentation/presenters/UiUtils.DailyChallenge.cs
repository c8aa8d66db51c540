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

    public static void UpdateDailyChallengeMenu(DailyChallenge? challenge)
    {
        if (challenge is not { orders.Count: > 0 })
        {
            return;
        }

        var list = new ListValueBuilder(ChallengeItemPath);
        list.Add(first: 0, end: challenge.orders.Count);
        list.Write(uiContext, "dailychallenge.list");
        for (var i = 0; i < challenge.orders.Count; i++)
        {
            UpdateChallengeItem(uiContext.GetDataNode(ChallengeItemPath).GetChildNode(i), challenge.orders[i]);
        }

        var canComplete = GameServices.GetDailyChallenge().CanCompleteChallenge();
        var button = uiContext.GetDataNode("dailychallenge.button");
        button.SetValue("material", GetMaterial(canComplete));
        button.SetValue("coin.material", GetMaterial(canComplete));
        button.SetValue("sellTextEnabled", canComplete);
        button.SetValue("priceTextEnabled", canComplete);
        button.SetValue("sellTextDisabled", !canComplete);
        button.SetValue("priceTextDisabled", !canComplete);
    }

    private static void UpdateChallengeItem(DataNode item, DailyChallengeOrder order)
    {
        var isOnFarm = CropUtils.GetCrop(order.type, order.level) != null;
        item.SetValue("image", CropVisualFactory.Instance.GetCropImage(order.type, order.level, hasSeedBoost: false));
        item.SetValue("name", CropUtils.GetCropConfig(order.type).plantNames[order.level - 1]);
        item.SetValue("level", $"{order.level - 1}");
        item.SetValue("checkmark.enabled", isOnFarm);
        item.SetValue("product.material", GetMaterial(isOnFarm));
        item.SetValue("bg.material", GetMaterial(isOnFarm));
    }

    /// <summary>Returns a greyscale material for disabled items, otherwise the default material.</summary>
    private static Nexo.Material GetMaterial(bool isEnabled) => MaterialFactory.Instance.GetMaterial(isEnabled ? "default" : "greyscale");
}
