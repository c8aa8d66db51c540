using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

public enum GuildRole
{
    Leader = 0,
    Member = 1,
    User = 2,
    System = 3,
}

/// <summary>Formats a player's role and rank in a guild for tracking, for example "MEMBER:3".</summary>
public class QTrackGuildsRoleRank(GuildRole role, int rank)
{
    public static implicit operator string(QTrackGuildsRoleRank roleRank) => roleRank.ToString();

    public override string ToString()
    {
        var name = role switch
        {
            GuildRole.Leader => "LEADER",
            GuildRole.Member => "MEMBER",
            GuildRole.User => "USER",
            _ => "SYSTEM",
        };
        return $"{name}:{StringUtil.ToStringInvariant(rank)}";
    }
}
