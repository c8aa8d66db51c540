using Nexo;
using Vrelworks.DataBinding.Core;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Orchado;

/// <summary>
/// Turns the state of the game into the values that the menus show. The rules call it right after they have changed something; some
/// do so in every frame, which costs next to nothing while the values stay the same.
/// </summary>
public static partial class UiUtils
{
    private const string ContextName = "ui";

    /// <summary>The colour of what the player cannot have yet.</summary>
    public static readonly Color lockedImageColor = new(0, 0, 0, 0.5f);

    private static Context _unseen = new();

    static UiUtils() => ProcessState.OnReset(static () =>
    {
        activeOrder = null;
        currentCatalogueTab = null;
        _unseen = new Context();
    });

    /// <summary>The state that is shown; none before it was loaded.</summary>
    public static GameData? game => Settings.GetInstance().GetData(PlayerUtils.ContextName, PlayerUtils.DataKey) as GameData;

    /// <summary>The values that the interface shows. Without an interface nobody sees them, and the farm runs all the same.</summary>
    public static Context uiContext => ContextManager.Inst[ContextName] ?? _unseen;

    private static AdManager Ads => GameServices.GetAdManager();

    /// <summary>Whether the player knows enough to be offered a video, and there is one.</summary>
    private static bool CanOfferVideo => Ads.CanShowRewardedVideo() && Lessons.IsDone(Lessons.Seed);

    /// <summary>Refreshes all that is shown permanently.</summary>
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

    /// <summary>Writes a time that a player waits for, from seconds.</summary>
    private static void SetTime(string path, float seconds) => uiContext.SetValue(path, FormatTime(seconds));
}
