namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>A record of an event in a single guild.</summary>
public abstract class QTrackOneGuildRecord : QTrackGuildsRecord
{
    private protected QTrackOneGuildRecord(string action)
        : base(action)
    {
    }

    public long? GuildId { set => Data.Value = value; }
}
