using Outside;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.Facebook;

/// <summary>Loads the scores of all users that are visible to the player, keyed by user ID. The constructor starts the request.</summary>
public class GetScores
{
    private static readonly Logger Logger = Logger.Factory.Create<GetScores>();

    /// <summary>Starts the request.</summary>
    public GetScores(bool limitedLogin, Action<IReadOnlyDictionary<string, long>>? successCallback, Action? failureCallback)
    {
        if (SunsetActivation.IsPhase2)
        {
            failureCallback?.Invoke();
            return;
        }

        if (limitedLogin)
        {
            Fail(FacebookServiceConsts.LimitedLoginApiRestrictionError);
            return;
        }

        GraphRequests.GetList<ScoreEntry, ScoreEntry>(
            PlatformServices.SocialNetwork.AppId + "/scores?fields=score,user&limit=1000",
            static entry => entry.Score == null || string.IsNullOrEmpty(entry.User?.Id) ? null : entry,
            entries => successCallback?.Invoke(ToScoresByUserId(entries)),
            Fail);

        void Fail(string error)
        {
            Logger.Error("An error occurred while fetching user scores: {0}", error);
            failureCallback?.Invoke();
        }
    }

    private static OrderedDictionary<string, long> ToScoresByUserId(ScoreEntry[] entries)
    {
        var scores = new OrderedDictionary<string, long>();
        foreach (var entry in entries)
        {
            scores[entry.User!.Id!] = entry.Score!.Value;
        }

        return scores;
    }

    private sealed class ScoreEntry
    {
        public long? Score { get; set; }

        public GraphPerson? User { get; set; }
    }
}
