using Nexo;
using Vrelworks.DataBinding.Core;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Orchado;

/// <summary>
/// Updates the values that the user interface displays, such as the player's gold. The game's rules call this class after each change.
/// </summary>
/// <remarks>Some of the rules call it every frame. This is cheap as long as the values stay the same.</remarks>
public static partial class UiUtils
{
    private const string ContextName = "ui";

    /// <summary>The tint of items that the player has not unlocked yet.</summary>
    public static readonly Color lockedImageColor = new(0, 0, 0, 0.5f);

    private static Context _fallbackContext = new();

    static UiUtils() => StaticState.OnReset(static () =>
    {
        activeOrder = null;
        currentCatalogueTab = null;
        _fallbackContext = new Context();
    });

    /// <summary>The saved data of the player and the farm, or null before it has been loaded.</summary>
    public static GameData? game => Settings.GetInstance().GetData(PlayerUtils.ContextName, PlayerUtils.DataKey) as GameData;

    /// <summary>
    /// The context with the values that the UI displays. If the game runs without a UI, the values are stored but not displayed.
    /// </summary>
    public static Context uiContext => ContextManager.Inst[ContextName] ?? _fallbackContext;

    private static AdManager Ads => GameServices.GetAdManager();

    /// <summary>Whether a video is available and the player has completed the lesson about seeds.</summary>
    private static bool CanOfferVideo => Ads.CanShowRewardedVideo() && Lessons.IsDone(Lessons.Seed);

    /// <summary>Updates the values of the HUD, the storage and the crop menu.</summary>
    public static void UpdateContext()
    {
        CropUtils.UpdateCropLocks();
        UpdateStorage();
        Player.UpdateXp();
        Player.UpdateGold();
        Crop.UpdateItemInfoPanel();
        Crop.UpdateItemInfoPanelTimer();
        UpdateCatalogueItems(CropTab);
        UpdateHarvestAccelerate();
        UpdateSeedBoost();
        UpdateDailyChallengeButton();
    }

    /// <summary>Formats a duration in seconds, and stores the text at a context path.</summary>
    private static void SetTime(string path, float seconds) => uiContext.SetValue(path, FormatTime(seconds));
}
