using Nexo;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Orchado;

public delegate void OnDailyChallengeStartedEventHandler();

public delegate void OnDailyChallengeExpiredEventHandler();

public delegate void OnDailyChallengeCompletedEventHandler();

/// <summary>The challenge of the day: crops that must stand on the farm at the same time.</summary>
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

    /// <summary>Whether the player is far enough and today's challenge has not been drawn yet.</summary>
    public bool ShouldCreateNewChallenge() =>
        Player.xpLevel >= ConfigUtils.config.dailyChallenges.dailyChallengesStartLevel
        && GetActiveChallenge()?.startDate.Date != Clock.Now.Date;

    /// <summary>Whether all crops of the challenge stand on the farm.</summary>
    public bool CanCompleteChallenge() =>
        GetActiveChallenge() is { isCompleted: false } challenge
        && challenge.orders.TrueForAll(static order => CropUtils.GetCrop(order.type, order.level) != null);

    /// <summary>Trades the crops of the challenge for its reward, when all of them are there.</summary>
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
            CropUtils.SellCrop(CropUtils.GetCrop(order.type, order.level)!, false);
        }

        OnDailyChallengeCompleted?.Invoke();
        AnalyticsUtils.SendDailyChallengeEvent("collect", challenge);
    }

    /// <summary>
    /// Whether today is not the day of the challenge any more; ask before whether there is one. A clock that was set back ends it too.
    /// </summary>
    public bool IsActiveChallengeExpired() =>
        GetActiveChallenge()!.GetRemainingTime() <= TimeSpan.Zero || GetActiveChallenge()!.startDate > Clock.Now;

    public void ExpireDailyChallengeAndCreateNew()
    {
        if (IsActiveChallengeExpired())
        {
            OnDailyChallengeExpired?.Invoke();
            Player.dailyChallenge = null;
            CreateNewDailyChallenge();
        }
    }

    /// <summary>Draws the challenge of today when it is due.</summary>
    public void CreateNewDailyChallenge()
    {
        if (!ShouldCreateNewChallenge())
        {
            return;
        }

        var challenge = Player.dailyChallenge = DailyChallengeUtils.CreateDailyChallenge();
        OnDailyChallengeStarted?.Invoke();
        AnalyticsUtils.SendDailyChallengeEvent("generate", challenge);
        EngineConsole.Log("[DailyChallengeProvider] Created new daily challenge");
    }
}
