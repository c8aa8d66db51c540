namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records that a guild was created.</summary>
public class QTrackGuildsCreateGuild() : QTrackSingleGuildRecord("create_guild")
{
    public enum EGuildInviteStatus
    {
        Open = 0,
        Closed = 1,
        Secret = 2,
    }

    public EGuildInviteStatus GuildInviteStatus { set => Data.Genus = GetEnumText((int)value, "open", "closed", "secret"); }
}

/// <summary>Records that a guild was deleted.</summary>
public class QTrackGuildsDeleteGuild() : QTrackSingleGuildRecord("delete_guild");

/// <summary>Records that a guild was deleted for legal reasons.</summary>
public class QTrackGuildsComplianceDeleteGuild() : QTrackSingleGuildRecord("compliance_delete_guild")
{
    public enum EGuildInviteStatus
    {
        Open = 0,
        Closed = 1,
        Secret = 2,
    }

    public EGuildInviteStatus GuildInviteStatus { set => Data.Genus = GetEnumText((int)value, "open", "closed", "secret"); }
}
