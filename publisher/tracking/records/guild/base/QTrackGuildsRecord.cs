namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Base class of event records about guilds.</summary>
public abstract class QTrackGuildsRecord : QTrackRecord<QTrackCount>
{
    private protected QTrackGuildsRecord(string action)
        : base(new QTrackCount($"count.guilds_{action}", "1.0.0") { Kingdom = action })
    {
    }

    public QTrackGuildEnvironment Environment { set => Data.Attribute = QTrackGuildEnumsHelper.ConvertGuildEnvironment(value); }

    public QTrackGuildSource GuildSource { set => Data.Counter = QTrackGuildEnumsHelper.ConvertGuildSource(value); }

    /// <summary>The player's role and rank, as formatted by <see cref="QTrackGuildsRoleRank"/>.</summary>
    public string? RoleRank { set => Data.Phylum = value; }

    public long? ClientDeviceTs { set => Data.ClientDeviceTs = value; }

    public long? PlayerId { set => Data.PlayerId = value; }
}
