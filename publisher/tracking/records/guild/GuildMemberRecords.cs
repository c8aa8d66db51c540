namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records that a player was added to a guild.</summary>
public class QTrackGuildsAddMember() : QTrackSingleGuildRecord("add_member")
{
    public long? MemberCount { set => Data.Genus = ToText(value); }

    public long? TargetPlayer { set => Data.Family = ToText(value); }
}

/// <summary>Records that the player left their guild.</summary>
public class QTrackGuildsLeaveGuild() : QTrackSingleGuildRecord("leave_guild")
{
    public long? MemberCount { set => Data.Genus = ToText(value); }
}

/// <summary>Records that a member was expelled from a guild.</summary>
public class QTrackGuildsKickOut() : QTrackSingleGuildRecord("kick_out")
{
    public long? MemberCount { set => Data.Genus = ToText(value); }

    public long? TargetPlayer { set => Data.Family = ToText(value); }
}

/// <summary>Records that a member was removed from a guild for legal reasons.</summary>
public class QTrackGuildsComplianceRemoveMember() : QTrackSingleGuildRecord("compliance_remove_member")
{
    public long? TargetPlayer { set => Data.Family = ToText(value); }
}

/// <summary>Records that a guild member received a role.</summary>
public class QTrackGuildsAddRole() : QTrackSingleGuildRecord("add_role")
{
    public string? RoleAdded { set => Data.Genus = value; }

    public long? TargetPlayer { set => Data.Family = ToText(value); }
}

/// <summary>Records that a guild member lost a role.</summary>
public class QTrackGuildsRemoveRole() : QTrackSingleGuildRecord("remove_role")
{
    public string? RoleRemoved { set => Data.Genus = value; }

    public long? TargetPlayer { set => Data.Family = ToText(value); }
}

/// <summary>Records that a guild member lost a role because of inactivity.</summary>
public class QTrackGuildsPlayerPruneDemote() : QTrackSingleGuildRecord("player_prune_demote")
{
    public string? RoleRemoved { set => Data.Genus = value; }

    public long? TargetPlayer { set => Data.Family = ToText(value); }
}

/// <summary>Records that a guild member was removed because of inactivity.</summary>
public class QTrackGuildsPlayerPruneRemove() : QTrackSingleGuildRecord("player_prune_remove")
{
    public long? MemberCount { set => Data.Genus = ToText(value); }

    public long? TargetPlayer { set => Data.Family = ToText(value); }
}

/// <summary>Records that a guild banned a player.</summary>
public class QTrackGuildsGuildPlayerBan() : QTrackSingleGuildRecord("guild_player_ban")
{
    public long? TargetPlayer { set => Data.Family = ToText(value); }
}

/// <summary>Records that a guild lifted the ban on a player.</summary>
public class QTrackGuildsGuildPlayerUnban() : QTrackSingleGuildRecord("guild_player_unban")
{
    public long? TargetPlayer { set => Data.Family = ToText(value); }
}

/// <summary>Records that a player was banned from all guilds.</summary>
public class QTrackGuildsSystemBan() : QTrackGuildsRecord("system_ban")
{
    public long? TargetPlayer { set => Data.Family = ToText(value); }
}

/// <summary>Records that a player's ban from all guilds was lifted.</summary>
public class QTrackGuildsSystemUnban() : QTrackGuildsRecord("system_unban")
{
    public long? TargetPlayer { set => Data.Family = ToText(value); }
}
