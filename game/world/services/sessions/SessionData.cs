namespace Vrelworks.Orchado;

/// <summary>Statistics about the current session, which starts when the game starts or returns from the background.</summary>
public class SessionData
{
    public float duration;
    public int ordersCompleted;
    public int mergeCount;
    public int goldSpent;
    public int goldEarned;
    public int xpEarned;
    public int boardSize;
    public int tilesBought;
    public int leavesDropped;
    public int leavesCaught;
    public int l1LeavesMerged;
    public int l2Leavesmerged;
    public int totalCraft;

    /// <summary>
    /// How the session ends: "endg" if the player leaves the game, or "rewarded" or "interstitial" if they watch an advertisement.
    /// </summary>
    public string endGameType = "endg";

    /// <summary>
    /// Whether a new session starts when the player returns to the game. True if the end of the current session has already been reported
    /// to analytics.
    /// </summary>
    public bool canResumeFromBackground;
}
