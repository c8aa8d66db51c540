/*
 * Declares how calls about the start, length and origin of play are created, from pre-installation
 * to uninstallation. Subclasses implement the abstract methods, and the virtual overloads forward
 * to them, so a subclass that knows nothing of player IDs still works. A subclass that needs the
 * additional values has to override the longer overloads too.
 */
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Creates calls about visits, sessions, installations and uninstallations.</content>
public abstract partial class TrackCallFactoryBase
{
    public abstract TrackCallBase? CreateVisitTrack(
        bool? isActive,
        Taxonomy? taxonomy,
        string? channel,
        Qid? fromQid,
        Snid? fromSnid,
        DateTime? fromTs,
        int? externalSendId,
        DateTime? clientDeviceTs);

    /// <summary>
    /// Only fromPlayerId is lost by default. The origin still reaches the subclass if the caller
    /// also passes fromQid and fromSnid.
    /// </summary>
    public virtual TrackCallBase? CreateVisitTrack(
        bool? isActive,
        Taxonomy? taxonomy,
        string? channel,
        Qid? fromQid,
        Snid? fromSnid,
        DateTime? fromTs,
        int? externalSendId,
        DateTime? clientDeviceTs,
        Pid? fromPlayerId) =>
        CreateVisitTrack(isActive, taxonomy, channel, fromQid, fromSnid, fromTs, externalSendId, clientDeviceTs);

    public abstract TrackCallBase? CreateVisitSendKeyTrack(
        string? sendKey, bool? isActive, string? overrideAppId, DateTime? clientDeviceTs);

    /// <summary>
    /// activeTime is a DateTime like startTs and endTs, not a TimeSpan, so a duration cannot be
    /// passed directly.
    /// </summary>
    public abstract TrackCallBase? CreateSessionTrack(
        DateTime startTs, DateTime endTs, DateTime? activeTime, Taxonomy? taxonomy, string? attribute1, DateTime? clientDeviceTs);

    public abstract TrackCallBase? CreateInstallTrack(string? channel, string? sendKey, Taxonomy? taxonomy, int? externalSendId);

    /// <summary>
    /// Drops two values by default, overrideFromTime as well as fromPlayerId. A subclass that
    /// supports only one of them still has to override this overload.
    /// </summary>
    public virtual TrackCallBase? CreateInstallTrack(
        string? channel, string? sendKey, Taxonomy? taxonomy, int? externalSendId, DateTime? overrideFromTime, Pid? fromPlayerId) =>
        CreateInstallTrack(channel, sendKey, taxonomy, externalSendId);

    public abstract TrackCallBase? CreateInstallSendKeyTrack(string? sendKey, int? externalSendId, DateTime? clientDeviceTs);

    public abstract TrackCallBase? CreatePreInstallTrack(Taxonomy? taxonomy, DateTime? clientDeviceTs);

    public virtual TrackCallBase? CreatePreInstallTrack(Taxonomy? taxonomy, DateTime? clientDeviceTs, Pid? fromPlayerId) =>
        CreatePreInstallTrack(taxonomy, clientDeviceTs);

    public abstract TrackCallBase? CreatePreinstallSendkeyTrack(string? sendKey, int? externalSendId, DateTime? clientDeviceTs);

    public abstract TrackCallBase? CreateUninstallTrack(DateTime? clientDeviceTs);
}
