using Vrelworks.Framework.Core.Chrono;

namespace Vrelworks.Framework.Services.Facebook;

/// <summary>Provides access to the players' scores on the social network.</summary>
public interface IFacebookScores
{
    ScoreImplementation? Score { get; set; }
}

/// <summary>Loads and saves the scores of the player and their friends. Each score is cached for an hour.</summary>
public class ScoreImplementation(IFacebookService service) : IFacebookApiPlugin
{
    public const long ScoreCacheExpirationDuration = 3600;

    private readonly Dictionary<string, ScoreCache> _scoreCache = [];

    public IFacebookService Service => service;

    public void SetScore(long score, Action? success, Action? failure)
    {
        // Another user may have signed in when the response arrives.
        var userId = service.GetUserId();
        _ = new SetScore(
            score,
            () =>
            {
                CacheScore(userId, score);
                success?.Invoke();
                service.UpdateFBScore();
            },
            failure);
    }

    public void GetMyScore(Action<long>? success, Action? failure) => GetScore(service.GetUserId(), success, failure);

    public void GetScore(string? facebookId, Action<long>? success, Action? failure)
    {
        if (FindCachedScore(facebookId) is { } cachedScore)
        {
            success?.Invoke(cachedScore);
            return;
        }

        LoadScores(HandleScores, failure);

        void HandleScores(IReadOnlyDictionary<string, long> scores)
        {
            if (facebookId != null && scores.TryGetValue(facebookId, out var score))
            {
                success?.Invoke(score);
            }
            else
            {
                failure?.Invoke();
            }
        }
    }

    /// <summary>Loads the friends who have a score, sorted by score from highest to lowest.</summary>
    public void GetScoredFriends(bool includeSelf, Action<ScoredFBUser[]>? success, Action? failure)
    {
        var users = new List<FBUser>(service.GetFriends() ?? []);
        if (includeSelf && service.GetMe() is { } self)
        {
            users.Add(self);
        }

        var areAllCached = users.TrueForAll(user => FindCachedScore(user.Id) != null);
        if (areAllCached)
        {
            var cachedUsers = users.ConvertAll(user => new ScoredFBUser(user, FindCachedScore(user.Id)!.Value));
            success?.Invoke(SortByScore(cachedUsers));
            return;
        }

        LoadScores(HandleScores, failure);

        void HandleScores(IReadOnlyDictionary<string, long> scores)
        {
            var scoredUsers = new List<ScoredFBUser>();
            foreach (var (userId, score) in scores)
            {
                var user = users.Find(friend => friend.Id == userId);
                if (user != null)
                {
                    scoredUsers.Add(new ScoredFBUser(user, score));
                }
            }

            success?.Invoke(SortByScore(scoredUsers));
        }
    }

    public void WarmupCache() => GetScoredFriends(includeSelf: true, null, null);

    private static ScoredFBUser[] SortByScore(IEnumerable<ScoredFBUser> users) => [.. users.Order(ScoreComparer.Instance)];

    /// <summary>Loads all scores and caches them.</summary>
    private void LoadScores(Action<IReadOnlyDictionary<string, long>> onScores, Action? failure) => _ = new GetScores(
        service.IsLimitedLoginActive(),
        scores =>
        {
            foreach (var (id, score) in scores)
            {
                CacheScore(id, score);
            }

            onScores(scores);
        },
        failure);

    private long? FindCachedScore(string? userId)
    {
        if (userId == null || !_scoreCache.TryGetValue(userId, out var cachedScore))
        {
            return null;
        }

        var isExpired = DateTimeUtils.GetCurrentEpochSeconds() - cachedScore.Timestamp >= ScoreCacheExpirationDuration;
        return isExpired ? null : cachedScore.Score;
    }

    /// <summary>Caches a score. A score of 0 is not cached, because the player may get their first points at any time.</summary>
    private void CacheScore(string? id, long score)
    {
        if (id != null && score > 0)
        {
            _scoreCache[id] = new ScoreCache(score, DateTimeUtils.GetCurrentEpochSeconds());
        }
    }
}
