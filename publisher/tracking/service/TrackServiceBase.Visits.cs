/*
 * Declares the calls that log visits, sessions, installations and uninstallations. Visits and
 * installations have a chain of three overloads: the internal one drops the auto-collected flag,
 * the next drops the origin details that the shortest one lacks, and the shortest is abstract.
 * Each step returns the next one's task unchanged. A subclass can therefore step in at the level
 * that still carries the values it needs.
 */
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Logs visits, sessions, installations and uninstallations.</content>
public abstract partial class TrackServiceBase
{
    public abstract Task<Result> LogVisit(
        bool? isActive = null,
        Taxonomy? taxonomy = null,
        string? channel = null,
        Qid? fromQid = null,
        Snid? fromSnid = null,
        DateTime? fromTs = null,
        int? externalSendId = null,
        DateTime? clientDeviceTs = null);

    /// <summary>
    /// Only fromPlayerId is lost here. The sender given as fromQid and fromSnid is still passed on.
    /// </summary>
    public virtual Task<Result> LogVisit(
        bool? isActive,
        Taxonomy? taxonomy,
        string? channel,
        Qid? fromQid,
        Snid? fromSnid,
        DateTime? fromTs,
        int? externalSendId,
        DateTime? clientDeviceTs,
        Pid? fromPlayerId) => LogVisit(isActive, taxonomy, channel, fromQid, fromSnid, fromTs, externalSendId, clientDeviceTs);

    public abstract Task<Result> LogVisitSendKey(
        string? sendKey, bool? isActive = null, string? overrideAppId = null, DateTime? clientDeviceTs = null);

    /// <summary>
    /// The activeTime argument is a DateTime, like the start and end, and not a TimeSpan or a
    /// number of seconds.
    /// </summary>
    public abstract Task<Result> LogSession(
        DateTime startTs,
        DateTime endTs,
        DateTime? activeTime = null,
        Taxonomy? taxonomy = null,
        string? attribute1 = null,
        DateTime? clientDeviceTs = null);

    public abstract Task<Result> LogInstall(
        string? channel = null, string? sendKey = null, Taxonomy? taxonomy = null, int? externalSendId = null);

    /// <summary>
    /// Drops both overrideFromTime and fromPlayerId. The four remaining arguments select the
    /// abstract overload, which has no parameter for a time.
    /// </summary>
    public virtual Task<Result> LogInstall(
        string? channel,
        string? sendKey,
        Taxonomy? taxonomy,
        int? externalSendId,
        DateTime? overrideFromTime,
        Pid? fromPlayerId) => LogInstall(channel, sendKey, taxonomy, externalSendId);

    public abstract Task<Result> LogInstallSendKey(string? sendKey, int? externalSendId = null, DateTime? clientDeviceTs = null);

    /// <summary>
    /// Has no default values, so a call with two arguments or fewer goes straight to the abstract
    /// overload, and this forwarding call cannot loop.
    /// </summary>
    public virtual Task<Result> LogPreInstall(Taxonomy? taxonomy, DateTime? clientDeviceTs, Pid? fromPlayerId) =>
        LogPreInstall(taxonomy, clientDeviceTs);

    public abstract Task<Result> LogPreInstall(Taxonomy? taxonomy = null, DateTime? clientDeviceTs = null);

    public abstract Task<Result> LogPreinstallSendkey(string? sendKey, int? externalSendId = null, DateTime? clientDeviceTs = null);

    public abstract Task<Result> LogUninstall(DateTime? clientDeviceTs = null);

    /// <summary>
    /// Calls the overload with fromPlayerId rather than the abstract one, so a subclass that
    /// overrides that overload also receives the player ID of automatic visits.
    /// </summary>
    internal virtual Task<Result> LogVisit(
        bool? isActive,
        Taxonomy? taxonomy,
        string? channel,
        Qid? fromQid,
        Snid? fromSnid,
        DateTime? fromTs,
        int? externalSendId,
        DateTime? clientDeviceTs,
        Pid? fromPlayerId,
        bool isAutoCollected) =>
        LogVisit(isActive, taxonomy, channel, fromQid, fromSnid, fromTs, externalSendId, clientDeviceTs, fromPlayerId);

    internal virtual Task<Result> LogSession(
        DateTime startTs,
        DateTime endTs,
        DateTime? activeTime,
        Taxonomy? taxonomy,
        string? attribute1,
        DateTime? clientDeviceTs,
        bool isAutoCollected) => LogSession(startTs, endTs, activeTime, taxonomy, attribute1, clientDeviceTs);

    /// <summary>
    /// Keeps overrideFromTime and fromPlayerId for the next overload, which drops them unless it is
    /// overridden. Calling the abstract method directly would bypass such an override.
    /// </summary>
    internal virtual Task<Result> LogInstall(
        string? channel,
        string? sendKey,
        Taxonomy? taxonomy,
        int? externalSendId,
        DateTime? overrideFromTime,
        Pid? fromPlayerId,
        bool isAutoCollected) => LogInstall(channel, sendKey, taxonomy, externalSendId, overrideFromTime, fromPlayerId);
}
