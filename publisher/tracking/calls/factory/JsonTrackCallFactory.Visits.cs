/*
 * Builds tracking calls for the life of an installation: before and after installing, visits,
 * sessions and removal. Visits, installs and pre-installs have a short overload that fills in
 * nulls and forwards to a longer one. The longer overloads and the remaining methods pair a
 * TrackApi value with a TrackUtils writer and pass both to Create, which returns null when the
 * writer returns false. Nothing here checks that the events arrive in a sensible order.
 */
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Creates calls about visits, sessions, installations and uninstallations.</content>
public partial class JsonTrackCallFactory
{
    /// <summary>
    /// Forwards with no originating player. The ninth argument is what separates the overloads, so
    /// removing it would turn this into a call to itself.
    /// </summary>
    public override TrackCallBase? CreateVisitTrack(
        bool? isActive,
        Taxonomy? taxonomy,
        string? channel,
        Qid? fromQid,
        Snid? fromSnid,
        DateTime? fromTs,
        int? externalSendId,
        DateTime? clientDeviceTs) =>
        CreateVisitTrack(isActive, taxonomy, channel, fromQid, fromSnid, fromTs, externalSendId, clientDeviceTs, fromPlayerId: null);

    /// <summary>
    /// fromQid, fromSnid and fromPlayerId each may be null independently, and they are passed on
    /// without being compared.
    /// </summary>
    public override TrackCallBase? CreateVisitTrack(
        bool? isActive,
        Taxonomy? taxonomy,
        string? channel,
        Qid? fromQid,
        Snid? fromSnid,
        DateTime? fromTs,
        int? externalSendId,
        DateTime? clientDeviceTs,
        Pid? fromPlayerId) => Create(
            TrackApi.LogVisit,
            json => TrackUtils.WriteVisit(
                json, isActive, taxonomy, channel, fromQid, fromSnid, fromTs, externalSendId, clientDeviceTs, fromPlayerId));

    public override TrackCallBase? CreateVisitSendKeyTrack(
        string? sendKey, bool? isActive, string? overrideAppId, DateTime? clientDeviceTs) => Create(
            TrackApi.LogVisitSendKey,
            json => TrackUtils.WriteVisitSendKey(json, sendKey, isActive, overrideAppId, clientDeviceTs));

    /// <summary>
    /// Start and end are required, but their order isn't checked before they reach the writer.
    /// activeTime is a DateTime?, not a duration, so pass a point in time or null.
    /// </summary>
    public override TrackCallBase? CreateSessionTrack(
        DateTime startTs, DateTime endTs, DateTime? activeTime, Taxonomy? taxonomy, string? attribute1, DateTime? clientDeviceTs) => Create(
            TrackApi.LogSession,
            json => TrackUtils.WriteSession(json, startTs, endTs, activeTime, taxonomy, attribute1, clientDeviceTs));

    /// <summary>
    /// Sets both the time override and the originating player to null. Callers that need either one
    /// must use the six-argument overload.
    /// </summary>
    public override TrackCallBase? CreateInstallTrack(string? channel, string? sendKey, Taxonomy? taxonomy, int? externalSendId) =>
        CreateInstallTrack(channel, sendKey, taxonomy, externalSendId, overrideFromTime: null, fromPlayerId: null);

    /// <summary>
    /// Has no clientDeviceTs, and overrideFromTime is the only time it accepts.
    /// </summary>
    public override TrackCallBase? CreateInstallTrack(
        string? channel, string? sendKey, Taxonomy? taxonomy, int? externalSendId, DateTime? overrideFromTime, Pid? fromPlayerId) => Create(
            TrackApi.LogInstall,
            json => TrackUtils.WriteInstall(json, channel, sendKey, taxonomy, externalSendId, overrideFromTime, fromPlayerId));

    public override TrackCallBase? CreateInstallSendKeyTrack(string? sendKey, int? externalSendId, DateTime? clientDeviceTs) => Create(
        TrackApi.LogInstallSendKey,
        json => TrackUtils.WriteInstallSendKey(json, sendKey, externalSendId, clientDeviceTs));

    /// <summary>
    /// Adds a null player so that both forms share one writer call.
    /// </summary>
    public override TrackCallBase? CreatePreInstallTrack(Taxonomy? taxonomy, DateTime? clientDeviceTs) =>
        CreatePreInstallTrack(taxonomy, clientDeviceTs, fromPlayerId: null);

    public override TrackCallBase? CreatePreInstallTrack(Taxonomy? taxonomy, DateTime? clientDeviceTs, Pid? fromPlayerId) => Create(
        TrackApi.LogPreInstall,
        json => TrackUtils.WritePreinstall(json, taxonomy, clientDeviceTs, fromPlayerId));

    public override TrackCallBase? CreatePreinstallSendkeyTrack(string? sendKey, int? externalSendId, DateTime? clientDeviceTs) => Create(
        TrackApi.LogPreinstallSendkey,
        json => TrackUtils.WritePreinstallSendKey(json, sendKey, externalSendId, clientDeviceTs));

    /// <summary>
    /// Carries only the optional device time, so the kind of event comes entirely from the TrackApi
    /// value.
    /// </summary>
    public override TrackCallBase? CreateUninstallTrack(DateTime? clientDeviceTs) => Create(
        TrackApi.LogUninstall,
        json => TrackUtils.WriteUninstall(json, clientDeviceTs));
}
