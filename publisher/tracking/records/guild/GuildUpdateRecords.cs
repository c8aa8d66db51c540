namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>An attribute of a guild has changed.</summary>
public class QTrackGuildsUpdateGuildAttrib() : QTrackOneGuildRecord("update_guild_attribute")
{
    public string? AttributeName { set => Data.Genus = value; }

    public string? AttributeValue { set => Data.Family = value; }
}

/// <summary>A currency of a guild has changed.</summary>
public class QTrackGuildsUpdateGuildCurrency() : QTrackOneGuildRecord("update_guild_currency")
{
    public enum ERollUpStatus
    {
        NonrollUp = 0,
        Rollup = 1,
    }

    public ERollUpStatus RollUpStatus { set => Data.Class = Choose((int)value, "nonroll_up", "rollup"); }
}

/// <summary>What else is known of a guild has changed.</summary>
public class QTrackGuildsUpdateGuildMeta() : QTrackOneGuildRecord("update_guild_meta");

/// <summary>An attribute of a player has changed.</summary>
public class QTrackGuildsUpdatePlayerAttrib() : QTrackOneGuildRecord("update_player_attribute");

/// <summary>A currency of a player has changed.</summary>
public class QTrackGuildsUpdatePlayerCurrency() : QTrackOneGuildRecord("update_player_currency")
{
    public enum ERollUpStatus
    {
        NonrollUp = 0,
        RollUp = 1,
    }

    public ERollUpStatus RollUpStatus { set => Data.Class = Choose((int)value, "nonroll_up", "roll_up"); }
}

/// <summary>What else is known of a player has changed.</summary>
public class QTrackGuildsUpdatePlayerMeta() : QTrackOneGuildRecord("update_player_meta");

/// <summary>An attribute of a player in his guild has changed.</summary>
public class QTrackGuildsUpdatePlayerguildAttrib() : QTrackOneGuildRecord("update_playerguild_attribute");

/// <summary>A currency of a player in his guild has changed.</summary>
public class QTrackGuildsUpdatePlayerguildCurrency() : QTrackOneGuildRecord("update_playerguild_currency")
{
    public enum ERollUpStatus
    {
        NonrollUp = 0,
        RollUp = 1,
    }

    public ERollUpStatus RollUpStatus { set => Data.Class = Choose((int)value, "nonroll_up", "roll_up"); }
}

/// <summary>What else is known of a player in his guild has changed.</summary>
public class QTrackGuildsUpdatePlayerguildMeta() : QTrackOneGuildRecord("update_playerguild_meta");
