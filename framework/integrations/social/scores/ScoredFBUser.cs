namespace Vrelworks.Framework.Services.Facebook;

/// <summary>A user of the social network with their score.</summary>
public class ScoredFBUser : FBUser
{
    public ScoredFBUser()
    {
    }

    internal ScoredFBUser(FBUser user, long score)
    {
        Id = user.Id;
        Name = user.Name;
        Score = score;
    }

    public long Score { get; set; }
}

/// <summary>Sorts users by score, from highest to lowest.</summary>
public class ScoreComparer : IComparer<ScoredFBUser>
{
    internal static readonly ScoreComparer Instance = new();

    public int Compare(ScoredFBUser? x, ScoredFBUser? y) => (y?.Score ?? 0).CompareTo(x?.Score ?? 0);
}

/// <summary>A cached score, with the time when it was loaded, in Unix seconds.</summary>
public sealed record ScoreCache(long Score, long Timestamp);
