namespace Vrelworks.Orchado;

/// <summary>What the player did since the game was begun or came back from the background.</summary>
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

    /// <summary>How the session ends: "endg", "rewarded" or "interstitial".</summary>
    public string endGameType = "endg";

    /// <summary>Set once the end was reported; only then does a return begin a new session.</summary>
    public bool canResumeFromBackground;
}
