/*
 * Describes a sent gift; the constructor fixes the payload's action as "gift", and the properties
 * add the details.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records that the player sent a gift.</summary>
public class QTrackGifts() : QTrackRecord<QTrackSocial>(new("social.gifts", "1.0.1") { Action = "gift" })
{
    public enum ERelationshipType
    {
        Friend = 0,
        Guild = 1,
        Ally = 2,
        /// <summary>
        /// An explicit value sent as "none"; the enum's default is Friend.
        /// </summary>
        None = 3,
    }

    public string? Amount { set => Data.Amount = value; }

    public string? Gift { set => Data.Phylum = value; }

    public ERelationshipType RelationshipType { set => Data.Kingdom = GetEnumText((int)value, "friend", "guild", "ally", "none"); }
}
