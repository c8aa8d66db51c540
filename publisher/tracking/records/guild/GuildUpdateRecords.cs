namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records that an attribute of a guild changed.</summary>
public class QTrackGuildsUpdateGuildAttrib() : QTrackSingleGuildRecord("update_guild_attribute")
{
    public string? AttributeName { set => Data.Genus = value; }

    public string? AttributeValue { set => Data.Family = value; }
}

/// <summary>Records that a guild's currency balance changed.</summary>
public class QTrackGuildsUpdateGuildCurrency() : QTrackSingleGuildRecord("update_guild_currency")
{
    public enum ERollUpStatus
    {
        NonrollUp = 0,
        Rollup = 1,
    }

    public ERollUpStatus RollUpStatus { set => Data.Class = GetEnumText((int)value, "nonroll_up", "rollup"); }
}

/// <summary>Records that a guild's metadata changed.</summary>
public class QTrackGuildsUpdateGuildMeta() : QTrackSingleGuildRecord("update_guild_meta");

/// <summary>Records that an attribute of a player changed.</summary>
public class QTrackGuildsUpdatePlayerAttrib() : QTrackSingleGuildRecord("update_player_attribute");

/// <summary>Records that a player's currency balance changed.</summary>
public class QTrackGuildsUpdatePlayerCurrency() : QTrackSingleGuildRecord("update_player_currency")
{
    public enum ERollUpStatus
    {
        NonrollUp = 0,
        RollUp = 1,
    }

    public ERollUpStatus RollUpStatus { set => Data.Class = GetEnumText((int)value, "nonroll_up", "roll_up"); }
}

/// <summary>Records that a player's metadata changed.</summary>
public class QTrackGuildsUpdatePlayerMeta() : QTrackSingleGuildRecord("update_player_meta");

/// <summary>Records that one of a player's attributes within a guild changed.</summary>
public class QTrackGuildsUpdatePlayerguildAttrib() : QTrackSingleGuildRecord("update_playerguild_attribute");

/// <summary>Records that a player's currency balance within a guild changed.</summary>
public class QTrackGuildsUpdatePlayerguildCurrency() : QTrackSingleGuildRecord("update_playerguild_currency")
{
    public enum ERollUpStatus
    {
        NonrollUp = 0,
        RollUp = 1,
    }

    public ERollUpStatus RollUpStatus { set => Data.Class = GetEnumText((int)value, "nonroll_up", "roll_up"); }
}

/// <summary>Records that a player's metadata within a guild changed.</summary>
public class QTrackGuildsUpdatePlayerguildMeta() : QTrackSingleGuildRecord("update_playerguild_meta");
