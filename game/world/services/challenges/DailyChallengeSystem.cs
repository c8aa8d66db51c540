/*
 * Requests a challenge for today at initialization, then polls on each execution and has
 * DailyChallengeProvider replace an expired one.
 */
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Replaces the daily challenge at midnight.</summary>
public sealed class DailyChallengeSystem : IPoolSystem, IInitializeSystem, IExecuteSystem
{
    public void SetPool(Pool pool)
    {
    }

    public void Initialize() => GameServices.GetDailyChallenge().CreateNewDailyChallenge();

    public void Execute()
    {
        var challenges = GameServices.GetDailyChallenge();
        // The null check must come first, because IsActiveChallengeExpired dereferences the
        // challenge, which is null until one has been created.
        if (challenges.GetActiveChallenge() != null && challenges.IsActiveChallengeExpired())
        {
            challenges.ExpireDailyChallengeAndCreateNew();
        }
    }
}
