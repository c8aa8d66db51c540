namespace Vrelworks.Framework.Services.Facebook;

/// <summary>Extension methods for the scores of the social network.</summary>
public static class ScoreExtensions
{
    public static void SetScore(this IFacebookService service, long score, Action? success, Action? failure) =>
        service.Score?.SetScore(score, success, failure);

    public static void GetScore(this IFacebookService service, string facebookId, Action<long>? success, Action? failure) =>
        service.Score?.GetScore(facebookId, success, failure);

    public static void GetScoredFriends(this IFacebookService service, bool includeSelf, Action<ScoredFBUser[]>? success, Action? failure) =>
        service.Score?.GetScoredFriends(includeSelf, success, failure);

    public static void GetMyScore(this IFacebookService service, Action<long>? success, Action? failure) =>
        service.Score?.GetMyScore(success, failure);
}
