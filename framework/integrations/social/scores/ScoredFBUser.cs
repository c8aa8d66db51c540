namespace Vrelworks.Framework.Services.Facebook;

/// <summary>Somebody with his score.</summary>
public class ScoredFBUser : FBUser
{
    public ScoredFBUser()
    {
    }

    internal ScoredFBUser(FBUser user, long score) => (Id, Name, Score) = (user.Id, user.Name, score);

    public long Score { get; set; }
}

/// <summary>Puts the highest score first.</summary>
public class ScoreComparer : IComparer<ScoredFBUser>
{
    internal static readonly ScoreComparer Instance = new();

    public int Compare(ScoredFBUser? x, ScoredFBUser? y) => (y?.Score ?? 0).CompareTo(x?.Score ?? 0);
}

/// <summary>A score, and since when it is known in Unix seconds.</summary>
public sealed record ScoreCache(long Score, long Timestamp);
