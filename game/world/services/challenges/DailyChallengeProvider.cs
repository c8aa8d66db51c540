using Nexo;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Orchado;

public delegate void OnDailyChallengeStartedEventHandler();

public delegate void OnDailyChallengeExpiredEventHandler();

public delegate void OnDailyChallengeCompletedEventHandler();

/// <summary>Manages the daily challenge: a list of crops that the player must have on the farm at the same time.</summary>
public class DailyChallengeProvider : AbstractService, IService
{
    public event OnDailyChallengeStartedEventHandler? OnDailyChallengeStarted;

    public event OnDailyChallengeExpiredEventHandler? OnDailyChallengeExpired;

    public event OnDailyChallengeCompletedEventHandler? OnDailyChallengeCompleted;

    private static PlayerData Player => PlayerUtils.game.player;

    public void Awake()
    {
    }

    public void Start()
    {
    }

    public void Destroy()
    {
    }

    public DailyChallenge? GetActiveChallenge() => Player.dailyChallenge;

    public bool IsChallengeActive() => GetActiveChallenge() is { isCompleted: false };

    /// <summary>Returns whether the player's level is high enough and there is no challenge for today yet.</summary>
    public bool ShouldCreateNewChallenge()
    {
        var isUnlocked = Player.xpLevel >= ConfigUtils.config.dailyChallenges.dailyChallengesStartLevel;
        var hasChallengeForToday = GetActiveChallenge()?.startDate.Date == Clock.Now.Date;
        return isUnlocked && !hasChallengeForToday;
    }

    /// <summary>Returns whether all crops of the challenge are on the farm.</summary>
    public bool CanCompleteChallenge()
    {
        var challenge = GetActiveChallenge();
        return challenge is { isCompleted: false }
            && challenge.orders.TrueForAll(static order => CropUtils.GetCrop(order.type, order.level) != null);
    }

    /// <summary>Exchanges the crops of the challenge for the reward. Does nothing if crops are missing.</summary>
    public void CompleteChallenge()
    {
        if (!CanCompleteChallenge())
        {
            return;
        }

        EngineConsole.Log("[DailyChallengeProvider] CHALLENGE COMPLETED");
        var challenge = GetActiveChallenge()!;
        PlayerUtils.EarnSoftCurrency(DailyChallengeUtils.GetCoinReward(challenge));
        PlayerUtils.AddXp((ulong)DailyChallengeUtils.GetXPReward(challenge));
        challenge.isCompleted = true;
        foreach (var order in challenge.orders)
        {
            CropUtils.SellCrop(CropUtils.GetCrop(order.type, order.level)!, takeReward: false);
        }

        OnDailyChallengeCompleted?.Invoke();
        AnalyticsUtils.SendDailyChallengeEvent("collect", challenge);
    }

    /// <summary>
    /// Returns whether the current challenge has ended, or has not begun because the clock was set back. Must not be called if there is no
    /// challenge.
    /// </summary>
    public bool IsActiveChallengeExpired()
    {
        var challenge = GetActiveChallenge()!;
        return challenge.GetRemainingTime() <= TimeSpan.Zero || challenge.startDate > Clock.Now;
    }

    public void ExpireDailyChallengeAndCreateNew()
    {
        if (!IsActiveChallengeExpired())
        {
            return;
        }

        OnDailyChallengeExpired?.Invoke();
        Player.dailyChallenge = null;
        CreateNewDailyChallenge();
    }

    /// <summary>Creates a challenge for today, unless there already is one or the player's level is too low.</summary>
    public void CreateNewDailyChallenge()
    {
        if (!ShouldCreateNewChallenge())
        {
            return;
        }

        var challenge = DailyChallengeUtils.CreateDailyChallenge();
        Player.dailyChallenge = challenge;
        OnDailyChallengeStarted?.Invoke();
        AnalyticsUtils.SendDailyChallengeEvent("generate", challenge);
        EngineConsole.Log("[DailyChallengeProvider] Created new daily challenge");
    }
}
