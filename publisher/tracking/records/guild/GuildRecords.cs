namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>A guild was founded.</summary>
public class QTrackGuildsCreateGuild() : QTrackOneGuildRecord("create_guild")
{
    public enum EGuildInviteStatus
    {
        Open = 0,
        Closed = 1,
        Secret = 2,
    }

    public EGuildInviteStatus GuildInviteStatus { set => Data.Genus = Choose((int)value, "open", "closed", "secret"); }
}

/// <summary>A guild was dissolved.</summary>
public class QTrackGuildsDeleteGuild() : QTrackOneGuildRecord("delete_guild");

/// <summary>A guild had to be dissolved by law.</summary>
public class QTrackGuildsComplianceDeleteGuild() : QTrackOneGuildRecord("compliance_delete_guild")
{
    public enum EGuildInviteStatus
    {
        Open = 0,
        Closed = 1,
        Secret = 2,
    }

    public EGuildInviteStatus GuildInviteStatus { set => Data.Genus = Choose((int)value, "open", "closed", "secret"); }
}
