/*
 * Turns each visit, session, installation, pre-installation and uninstallation into one SendCall,
 * which gets the TrackApi value, a callback that writes the call's values to JSON, and a message.
 * The writer in TrackUtils decides what ends up in the JSON, because the methods here neither
 * check nor change their arguments. Overloads with fewer parameters forward to the longest one and
 * fill the rest with null. The task from SendCall is returned without being awaited here, so the
 * caller gets its outcome as it is.
 */
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Sends visits, sessions, installations and uninstallations.</content>
public partial class TrackServiceJson
{
    /// <summary>
    /// The named fromPlayerId argument selects the overload with nine parameters. Without it, the
    /// call would match this method itself and recurse without end.
    /// </summary>
    public override Task<Result> LogVisit(
        bool? isActive,
        Taxonomy? taxonomy,
        string? channel,
        Qid? fromQid,
        Snid? fromSnid,
        DateTime? fromTs,
        int? externalSendId,
        DateTime? clientDeviceTs) =>
        LogVisit(isActive, taxonomy, channel, fromQid, fromSnid, fromTs, externalSendId, clientDeviceTs, fromPlayerId: null);

    public override Task<Result> LogVisit(
        bool? isActive,
        Taxonomy? taxonomy,
        string? channel,
        Qid? fromQid,
        Snid? fromSnid,
        DateTime? fromTs,
        int? externalSendId,
        DateTime? clientDeviceTs,
        Pid? fromPlayerId) => SendCall(
            TrackApi.LogVisit,
            json => TrackUtils.WriteVisit(
                json, isActive, taxonomy, channel, fromQid, fromSnid, fromTs, externalSendId, clientDeviceTs, fromPlayerId),
            "LogVisit called.");

    public override Task<Result> LogVisitSendKey(
        string? sendKey, bool? isActive, string? overrideAppId, DateTime? clientDeviceTs) => SendCall(
            TrackApi.LogVisitSendKey,
            json => TrackUtils.WriteVisitSendKey(json, sendKey, isActive, overrideAppId, clientDeviceTs),
            "LogVisitSendKey called.");

    /// <summary>
    /// The start and end are the only values that cannot be null. They have the same type and are
    /// passed on by position, so the compiler would not notice if they were swapped.
    /// </summary>
    public override Task<Result> LogSession(
        DateTime startTs,
        DateTime endTs,
        DateTime? activeTime,
        Taxonomy? taxonomy,
        string? attribute1,
        DateTime? clientDeviceTs) => SendCall(
            TrackApi.LogSession,
            json => TrackUtils.WriteSession(json, startTs, endTs, activeTime, taxonomy, attribute1, clientDeviceTs),
            "LogSession called.");

    /// <summary>
    /// The two extra null arguments lead to the overload with six parameters instead of back to
    /// this one.
    /// </summary>
    public override Task<Result> LogInstall(string? channel, string? sendKey, Taxonomy? taxonomy, int? externalSendId) =>
        LogInstall(channel, sendKey, taxonomy, externalSendId, overrideFromTime: null, fromPlayerId: null);

    /// <summary>
    /// The channel and sendKey are neighboring nullable strings, so their order must match the
    /// parameters of WriteInstall. A swap would still compile.
    /// </summary>
    public override Task<Result> LogInstall(
        string? channel,
        string? sendKey,
        Taxonomy? taxonomy,
        int? externalSendId,
        DateTime? overrideFromTime,
        Pid? fromPlayerId) => SendCall(
            TrackApi.LogInstall,
            json => TrackUtils.WriteInstall(json, channel, sendKey, taxonomy, externalSendId, overrideFromTime, fromPlayerId),
            "LogInstall called.");

    public override Task<Result> LogInstallSendKey(string? sendKey, int? externalSendId, DateTime? clientDeviceTs) => SendCall(
        TrackApi.LogInstallSendKey,
        json => TrackUtils.WriteInstallSendKey(json, sendKey, externalSendId, clientDeviceTs),
        "LogInstallSendKey called.");

    /// <summary>
    /// As in LogVisit, the additional null argument keeps this method from calling itself.
    /// </summary>
    public override Task<Result> LogPreInstall(Taxonomy? taxonomy, DateTime? clientDeviceTs) =>
        LogPreInstall(taxonomy, clientDeviceTs, fromPlayerId: null);

    public override Task<Result> LogPreInstall(Taxonomy? taxonomy, DateTime? clientDeviceTs, Pid? fromPlayerId) => SendCall(
        TrackApi.LogPreInstall,
        json => TrackUtils.WritePreinstall(json, taxonomy, clientDeviceTs, fromPlayerId),
        "LogPreInstall called.");

    public override Task<Result> LogPreinstallSendkey(string? sendKey, int? externalSendId, DateTime? clientDeviceTs) => SendCall(
        TrackApi.LogPreinstallSendkey,
        json => TrackUtils.WritePreinstallSendKey(json, sendKey, externalSendId, clientDeviceTs),
        "LogPreInstallSendKey called.");

    public override Task<Result> LogUninstall(DateTime? clientDeviceTs) => SendCall(
        TrackApi.LogUninstall,
        json => TrackUtils.WriteUninstall(json, clientDeviceTs),
        "LogUninstall called.");
}
