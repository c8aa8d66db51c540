namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>A player was made a member.</summary>
public class QTrackGuildsAddMember() : QTrackOneGuildRecord("add_member")
{
    public long? MemberCount { set => Data.Genus = Text(value); }

    public long? TargetPlayer { set => Data.Family = Text(value); }
}

/// <summary>The player left his guild.</summary>
public class QTrackGuildsLeaveGuild() : QTrackOneGuildRecord("leave_guild")
{
    public long? MemberCount { set => Data.Genus = Text(value); }
}

/// <summary>A member was thrown out.</summary>
public class QTrackGuildsKickOut() : QTrackOneGuildRecord("kick_out")
{
    public long? MemberCount { set => Data.Genus = Text(value); }

    public long? TargetPlayer { set => Data.Family = Text(value); }
}

/// <summary>A member had to be removed by law.</summary>
public class QTrackGuildsComplianceRemoveMember() : QTrackOneGuildRecord("compliance_remove_member")
{
    public long? TargetPlayer { set => Data.Family = Text(value); }
}

/// <summary>A member got a role.</summary>
public class QTrackGuildsAddRole() : QTrackOneGuildRecord("add_role")
{
    public string? RoleAdded { set => Data.Genus = value; }

    public long? TargetPlayer { set => Data.Family = Text(value); }
}

/// <summary>A member lost a role.</summary>
public class QTrackGuildsRemoveRole() : QTrackOneGuildRecord("remove_role")
{
    public string? RoleRemoved { set => Data.Genus = value; }

    public long? TargetPlayer { set => Data.Family = Text(value); }
}

/// <summary>A member who no longer plays lost a role.</summary>
public class QTrackGuildsPlayerPruneDemote() : QTrackOneGuildRecord("player_prune_demote")
{
    public string? RoleRemoved { set => Data.Genus = value; }

    public long? TargetPlayer { set => Data.Family = Text(value); }
}

/// <summary>A member who no longer plays was removed.</summary>
public class QTrackGuildsPlayerPruneRemove() : QTrackOneGuildRecord("player_prune_remove")
{
    public long? MemberCount { set => Data.Genus = Text(value); }

    public long? TargetPlayer { set => Data.Family = Text(value); }
}

/// <summary>A guild banned a player.</summary>
public class QTrackGuildsGuildPlayerBan() : QTrackOneGuildRecord("guild_player_ban")
{
    public long? TargetPlayer { set => Data.Family = Text(value); }
}

/// <summary>A guild lifted the ban on a player.</summary>
public class QTrackGuildsGuildPlayerUnban() : QTrackOneGuildRecord("guild_player_unban")
{
    public long? TargetPlayer { set => Data.Family = Text(value); }
}

/// <summary>A player was banned from all guilds.</summary>
public class QTrackGuildsSystemBan() : QTrackGuildsRecord("system_ban")
{
    public long? TargetPlayer { set => Data.Family = Text(value); }
}

/// <summary>The ban from all guilds was lifted.</summary>
public class QTrackGuildsSystemUnban() : QTrackGuildsRecord("system_unban")
{
    public long? TargetPlayer { set => Data.Family = Text(value); }
}
