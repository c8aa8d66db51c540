using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Logs visits, sessions, installations and uninstallations.</content>
public partial class BatchedTrackService
{
    public override Task<Result> LogVisit(
        bool? isActive,
        Taxonomy? taxonomy,
        string? channel,
        Qid? fromQid,
        Snid? fromSnid,
        DateTime? fromTs,
        int? externalSendId,
        DateTime? clientDeviceTs) =>
        LogVisit(isActive, taxonomy, channel, fromQid, fromSnid, fromTs, externalSendId, clientDeviceTs, null);

    public override Task<Result> LogVisit(
        bool? isActive,
        Taxonomy? taxonomy,
        string? channel,
        Qid? fromQid,
        Snid? fromSnid,
        DateTime? fromTs,
        int? externalSendId,
        DateTime? clientDeviceTs,
        Pid? fromPlayerId) =>
        LogVisit(isActive, taxonomy, channel, fromQid, fromSnid, fromTs, externalSendId, clientDeviceTs, fromPlayerId, false);

    public override Task<Result> LogVisitSendKey(string? sendKey, bool? isActive, string? overrideAppId, DateTime? clientDeviceTs) => AddCall(
        "LogVisitSendKey called.",
        factory => factory.CreateVisitSendKeyTrack(sendKey, isActive, overrideAppId, clientDeviceTs),
        () => $"{sendKey}{isActive}{overrideAppId}{clientDeviceTs}");

    public override Task<Result> LogSession(
        DateTime startTs,
        DateTime endTs,
        DateTime? activeTime,
        Taxonomy? taxonomy,
        string? attribute1,
        DateTime? clientDeviceTs) => LogSession(startTs, endTs, activeTime, taxonomy, attribute1, clientDeviceTs, false);

    public override Task<Result> LogInstall(string? channel, string? sendKey, Taxonomy? taxonomy, int? externalSendId) =>
        LogInstall(channel, sendKey, taxonomy, externalSendId, null, null);

    public override Task<Result> LogInstall(
        string? channel,
        string? sendKey,
        Taxonomy? taxonomy,
        int? externalSendId,
        DateTime? overrideFromTime,
        Pid? fromPlayerId) => LogInstall(channel, sendKey, taxonomy, externalSendId, overrideFromTime, fromPlayerId, false);

    public override Task<Result> LogInstallSendKey(string? sendKey, int? externalSendId, DateTime? clientDeviceTs) => AddCall(
        "LogInstallSendKey called.",
        factory => factory.CreateInstallSendKeyTrack(sendKey, externalSendId, clientDeviceTs),
        () => $"{sendKey}{externalSendId}{clientDeviceTs}");

    public override Task<Result> LogPreInstall(Taxonomy? taxonomy, DateTime? clientDeviceTs) =>
        LogPreInstall(taxonomy, clientDeviceTs, null);

    public override Task<Result> LogPreInstall(Taxonomy? taxonomy, DateTime? clientDeviceTs, Pid? fromPlayerId) => AddCall(
        "LogPreInstall called.",
        factory => factory.CreatePreInstallTrack(taxonomy, clientDeviceTs, fromPlayerId),
        () => $"{taxonomy}{clientDeviceTs}{fromPlayerId}");

    public override Task<Result> LogPreinstallSendkey(string? sendKey, int? externalSendId, DateTime? clientDeviceTs) => AddCall(
        "LogPreInstallSendkey called.",
        factory => factory.CreatePreinstallSendkeyTrack(sendKey, externalSendId, clientDeviceTs),
        () => $"{sendKey}{externalSendId}{clientDeviceTs}");

    public override Task<Result> LogUninstall(DateTime? clientDeviceTs) => AddCall(
        "LogUninstall called.",
        factory => factory.CreateUninstallTrack(clientDeviceTs),
        () => $"{clientDeviceTs}");

    internal override Task<Result> LogVisit(
        bool? isActive,
        Taxonomy? taxonomy,
        string? channel,
        Qid? fromQid,
        Snid? fromSnid,
        DateTime? fromTs,
        int? externalSendId,
        DateTime? clientDeviceTs,
        Pid? fromPlayerId,
        bool isAutoCollected) => AddCall(
        "LogVisit called.",
        factory => factory.CreateVisitTrack(
            isActive, taxonomy, channel, fromQid, fromSnid, fromTs, externalSendId, clientDeviceTs, fromPlayerId),
        () => $"{isActive}{taxonomy}{channel}{fromQid}{fromSnid}{fromTs}{externalSendId}{clientDeviceTs}{fromPlayerId}",
        isAutoCollected);

    internal override Task<Result> LogSession(
        DateTime startTs,
        DateTime endTs,
        DateTime? activeTime,
        Taxonomy? taxonomy,
        string? attribute1,
        DateTime? clientDeviceTs,
        bool isAutoCollected) => AddCall(
        "LogSession called.",
        factory => factory.CreateSessionTrack(startTs, endTs, activeTime, taxonomy, attribute1, clientDeviceTs),
        () => $"{startTs}{endTs}{activeTime}{taxonomy}{attribute1}{clientDeviceTs}",
        isAutoCollected);

    internal override Task<Result> LogInstall(
        string? channel,
        string? sendKey,
        Taxonomy? taxonomy,
        int? externalSendId,
        DateTime? overrideFromTime,
        Pid? fromPlayerId,
        bool isAutoCollected) => AddCall(
        "LogInstall called.",
        factory => factory.CreateInstallTrack(channel, sendKey, taxonomy, externalSendId, overrideFromTime, fromPlayerId),
        () => $"{channel}{sendKey}{taxonomy}{externalSendId}{overrideFromTime}{fromPlayerId}",
        isAutoCollected);
}
