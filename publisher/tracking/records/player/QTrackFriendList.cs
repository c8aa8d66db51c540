/*
 * Describes one friendship event by where it came from, what kind it is and what happened, with
 * the players on both sides. The three enums become texts by position in their lists, so members
 * and texts must change together.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records that a friendship was created, accepted, viewed or deleted.</summary>
public class QTrackFriendList() : QTrackRecord<QTrackMessage>(new("message.friend_list", "1.0.1"))
{
    public enum EChannel
    {
        Graph = 0,
        GameClient = 1,
        GameBackend = 2,
    }

    public enum EGroup
    {
        Invite = 0,
        Bond = 1,
    }

    public enum EAction
    {
        Created = 0,
        Accepted = 1,
        Viewed = 2,
        Deleted = 3,
    }

    public EChannel Channel { set => Data.Channel = GetEnumText((int)value, "graph", "game_client", "game_backend"); }

    public EGroup Group { set => Data.OverrideKingdom = GetEnumText((int)value, "invite", "bond"); }

    /// <summary>
    /// The action is stored in OverrideFamily and the group in OverrideKingdom; Deleted (3), for
    /// example, gives "deleted".
    /// </summary>
    public EAction Action { set => Data.OverrideFamily = GetEnumText((int)value, "created", "accepted", "viewed", "deleted"); }

    public long? Sender { set => Data.FromPlayerId = value; }

    public IReadOnlyList<long>? Recipient { set => Data.TargetPlayerIds = value; }
}
