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

    public void Awake()
    {
    }

    public void Start()
    {
    }

    public void Destroy()
    {
    }

    public DailyChallenge? GetActiveChallenge() => null;

    public bool IsChallengeActive() => GetActiveChallenge() is { isCompleted: false };

    public bool ShouldCreateNewChallenge() => false;

    public bool CanCompleteChallenge() => false;

    public void CompleteChallenge() => OnDailyChallengeCompleted?.Invoke();

    public bool IsActiveChallengeExpired() => false;

    public void ExpireDailyChallengeAndCreateNew() => OnDailyChallengeExpired?.Invoke();

    public void CreateNewDailyChallenge() => OnDailyChallengeStarted?.Invoke();
}
