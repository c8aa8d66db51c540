namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>A player was invited.</summary>
public class QTrackGuildsInvitePlayer() : QTrackOneGuildRecord("invite_player")
{
    public long? TargetPlayer { set => Data.Family = Text(value); }
}

/// <summary>An invitation was taken back.</summary>
public class QTrackGuildsCancelInvitePlayer() : QTrackOneGuildRecord("cancel_invite_player")
{
    public long? TargetPlayer { set => Data.Family = Text(value); }
}

/// <summary>The player accepted an invitation.</summary>
public class QTrackGuildsAcceptInvite() : QTrackOneGuildRecord("accept_invite")
{
    public long? MemberCount { set => Data.Genus = Text(value); }
}

/// <summary>The player declined an invitation.</summary>
public class QTrackGuildsDeclineInvite() : QTrackOneGuildRecord("decline_invite");

/// <summary>The player asked to be let in.</summary>
public class QTrackGuildsRequestToJoin() : QTrackOneGuildRecord("request_to_join");

/// <summary>The player no longer asks to be let in.</summary>
public class QTrackGuildsCancelRequestToJoin() : QTrackOneGuildRecord("cancel_request_to_join");

/// <summary>A player's request had to be taken back by law.</summary>
public class QTrackGuildsComplianceCancelRequestToJoin() : QTrackOneGuildRecord("compliance_cancel_request_to_join")
{
    public long? TargetPlayer { set => Data.Family = Text(value); }
}

/// <summary>Somebody who asked was let in.</summary>
public class QTrackGuildsAcceptRequest() : QTrackOneGuildRecord("accept_request")
{
    public long? MemberCount { set => Data.Genus = Text(value); }

    public long? TargetPlayer { set => Data.Family = Text(value); }
}

/// <summary>Somebody who asked was not let in.</summary>
public class QTrackGuildsDeclineRequest() : QTrackOneGuildRecord("decline_request")
{
    public long? TargetPlayer { set => Data.Family = Text(value); }
}

/// <summary>The player joined a guild.</summary>
public class QTrackGuildsJoin() : QTrackOneGuildRecord("join")
{
    public long? MemberCount { set => Data.Genus = Text(value); }
}
