/*
 * Describes one frame rate measurement by its statistic, its value and the phase of the game. The
 * statistic and phase are enums turned into texts by position, while the value is passed on as
 * text. One record holds one statistic, so reporting both the average and P95 takes two records.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records the game's frame rate.</summary>
public class QTrackGamePerformance() : QTrackRecord<QTrackCount>(
    new("count.game_performance", "1.0.0") { Counter = "count.game_performance" })
{
    // Tells how FpsValue is to be read. The numbers are list positions, not percentiles: P95 is 3
    // and is sent as "p95".
    public enum EFpsCategory
    {
        Average = 0,
        P50 = 1,
        P90 = 2,
        P95 = 3,
        P99 = 4,
        P100 = 5,
    }

    // Numbers must stay contiguous from 0 and match the texts in GamePhase; InPvPLoop (15) is the
    // sixteenth and last text.
    public enum EGamePhase
    {
        InGame = 0,
        InMainMenu = 1,
        InLevelSelection = 2,
        InLoading = 3,
        InDialog = 4,
        InCoreLoop = 5,
        InAppStartLoading = 6,
        InAppResumeLoading = 7,
        InStoreDialog = 8,
        InChatDialog = 9,
        InTradeDialog = 10,
        InLeagueDialog = 11,
        InLeaderboardDialog = 12,
        InMatchmakingDialog = 13,
        InEndOfGameDialog = 14,
        InPvPLoop = 15,
    }

    public EFpsCategory FpsCategory { set => Data.Kingdom = GetEnumText((int)value, "average", "p50", "p90", "p95", "p99", "p100"); }

    public string? FpsValue { set => Data.Phylum = value; }

    public EGamePhase GamePhase
    {
        // The texts are in the order of the enum's members.
        set => Data.Class = GetEnumText(
            (int)value,
            "InGame", "InMainMenu", "InLevelSelection", "InLoading", "InDialog", "InCoreLoop", "InAppStartLoading", "InAppResumeLoading",
            "InStoreDialog", "InChatDialog", "InTradeDialog", "InLeagueDialog", "InLeaderboardDialog", "InMatchmakingDialog",
            "InEndOfGameDialog", "InPvPLoop");
    }

    public string? UserData { set => Data.Family = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}
