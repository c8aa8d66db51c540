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

    /// <summary>How the session ends: "endg" (the player leaves), "rewarded" or "interstitial" (an advertisement).</summary>
    public string endGameType = "endg";

    /// <summary>
    /// Whether the end of the session has been reported. Only then does a return from the background start a new session.
    /// </summary>
    public bool canResumeFromBackground;
}
