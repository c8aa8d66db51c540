namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records that a player was invited to a guild.</summary>
public class QTrackGuildsInvitePlayer() : QTrackSingleGuildRecord("invite_player")
{
    public long? TargetPlayer { set => Data.Family = ToText(value); }
}

/// <summary>Records that an invitation to a guild was withdrawn.</summary>
public class QTrackGuildsCancelInvitePlayer() : QTrackSingleGuildRecord("cancel_invite_player")
{
    public long? TargetPlayer { set => Data.Family = ToText(value); }
}

/// <summary>Records that the player accepted an invitation to a guild.</summary>
public class QTrackGuildsAcceptInvite() : QTrackSingleGuildRecord("accept_invite")
{
    public long? MemberCount { set => Data.Genus = ToText(value); }
}

/// <summary>Records that the player declined an invitation to a guild.</summary>
public class QTrackGuildsDeclineInvite() : QTrackSingleGuildRecord("decline_invite");

/// <summary>Records that the player requested to join a guild.</summary>
public class QTrackGuildsRequestToJoin() : QTrackSingleGuildRecord("request_to_join");

/// <summary>Records that the player withdrew their request to join a guild.</summary>
public class QTrackGuildsCancelRequestToJoin() : QTrackSingleGuildRecord("cancel_request_to_join");

/// <summary>Records that a player's request to join a guild was cancelled for legal reasons.</summary>
public class QTrackGuildsComplianceCancelRequestToJoin() : QTrackSingleGuildRecord("compliance_cancel_request_to_join")
{
    public long? TargetPlayer { set => Data.Family = ToText(value); }
}

/// <summary>Records that a player's request to join a guild was accepted.</summary>
public class QTrackGuildsAcceptRequest() : QTrackSingleGuildRecord("accept_request")
{
    public long? MemberCount { set => Data.Genus = ToText(value); }

    public long? TargetPlayer { set => Data.Family = ToText(value); }
}

/// <summary>Records that a player's request to join a guild was declined.</summary>
public class QTrackGuildsDeclineRequest() : QTrackSingleGuildRecord("decline_request")
{
    public long? TargetPlayer { set => Data.Family = ToText(value); }
}

/// <summary>Records that the player joined a guild.</summary>
public class QTrackGuildsJoin() : QTrackSingleGuildRecord("join")
{
    public long? MemberCount { set => Data.Genus = ToText(value); }
}
