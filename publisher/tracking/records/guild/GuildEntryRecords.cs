namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records that a player was invited to a guild.</summary>
public class QTrackGuildsInvitePlayer() : QTrackOneGuildRecord("invite_player")
{
    public long? TargetPlayer { set => Data.Family = Text(value); }
}

/// <summary>Records that an invitation to a guild was withdrawn.</summary>
public class QTrackGuildsCancelInvitePlayer() : QTrackOneGuildRecord("cancel_invite_player")
{
    public long? TargetPlayer { set => Data.Family = Text(value); }
}

/// <summary>Records that the player accepted an invitation to a guild.</summary>
public class QTrackGuildsAcceptInvite() : QTrackOneGuildRecord("accept_invite")
{
    public long? MemberCount { set => Data.Genus = Text(value); }
}

/// <summary>Records that the player declined an invitation to a guild.</summary>
public class QTrackGuildsDeclineInvite() : QTrackOneGuildRecord("decline_invite");

/// <summary>Records that the player requested to join a guild.</summary>
public class QTrackGuildsRequestToJoin() : QTrackOneGuildRecord("request_to_join");

/// <summary>Records that the player withdrew their request to join a guild.</summary>
public class QTrackGuildsCancelRequestToJoin() : QTrackOneGuildRecord("cancel_request_to_join");

/// <summary>Records that a player's request to join a guild was cancelled for legal reasons.</summary>
public class QTrackGuildsComplianceCancelRequestToJoin() : QTrackOneGuildRecord("compliance_cancel_request_to_join")
{
    public long? TargetPlayer { set => Data.Family = Text(value); }
}

/// <summary>Records that a player's request to join a guild was accepted.</summary>
public class QTrackGuildsAcceptRequest() : QTrackOneGuildRecord("accept_request")
{
    public long? MemberCount { set => Data.Genus = Text(value); }

    public long? TargetPlayer { set => Data.Family = Text(value); }
}

/// <summary>Records that a player's request to join a guild was declined.</summary>
public class QTrackGuildsDeclineRequest() : QTrackOneGuildRecord("decline_request")
{
    public long? TargetPlayer { set => Data.Family = Text(value); }
}

/// <summary>Records that the player joined a guild.</summary>
public class QTrackGuildsJoin() : QTrackOneGuildRecord("join")
{
    public long? MemberCount { set => Data.Genus = Text(value); }
}
