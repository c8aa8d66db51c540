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
        Pid? fromPlayerId) =>
        LogVisit(
            isActive, taxonomy, channel, fromQid, fromSnid, fromTs, externalSendId, clientDeviceTs, fromPlayerId, isAutoCollected: false);

    public override Task<Result> LogVisitSendKey(
        string? sendKey, bool? isActive, string? overrideAppId, DateTime? clientDeviceTs) => AddCall(
            "LogVisitSendKey called.",
            factory => factory.CreateVisitSendKeyTrack(sendKey, isActive, overrideAppId, clientDeviceTs),
            formatArguments: () => $"{sendKey}{isActive}{overrideAppId}{clientDeviceTs}");

    public override Task<Result> LogSession(
        DateTime startTs,
        DateTime endTs,
        DateTime? activeTime,
        Taxonomy? taxonomy,
        string? attribute1,
        DateTime? clientDeviceTs) => LogSession(startTs, endTs, activeTime, taxonomy, attribute1, clientDeviceTs, isAutoCollected: false);

    public override Task<Result> LogInstall(string? channel, string? sendKey, Taxonomy? taxonomy, int? externalSendId) =>
        LogInstall(channel, sendKey, taxonomy, externalSendId, overrideFromTime: null, fromPlayerId: null);

    public override Task<Result> LogInstall(
        string? channel,
        string? sendKey,
        Taxonomy? taxonomy,
        int? externalSendId,
        DateTime? overrideFromTime,
        Pid? fromPlayerId) =>
        LogInstall(channel, sendKey, taxonomy, externalSendId, overrideFromTime, fromPlayerId, isAutoCollected: false);

    public override Task<Result> LogInstallSendKey(string? sendKey, int? externalSendId, DateTime? clientDeviceTs) => AddCall(
        "LogInstallSendKey called.",
        factory => factory.CreateInstallSendKeyTrack(sendKey, externalSendId, clientDeviceTs),
        formatArguments: () => $"{sendKey}{externalSendId}{clientDeviceTs}");

    public override Task<Result> LogPreInstall(Taxonomy? taxonomy, DateTime? clientDeviceTs) =>
        LogPreInstall(taxonomy, clientDeviceTs, fromPlayerId: null);

    public override Task<Result> LogPreInstall(Taxonomy? taxonomy, DateTime? clientDeviceTs, Pid? fromPlayerId) => AddCall(
        "LogPreInstall called.",
        factory => factory.CreatePreInstallTrack(taxonomy, clientDeviceTs, fromPlayerId),
        formatArguments: () => $"{taxonomy}{clientDeviceTs}{fromPlayerId}");

    public override Task<Result> LogPreinstallSendkey(string? sendKey, int? externalSendId, DateTime? clientDeviceTs) => AddCall(
        "LogPreInstallSendkey called.",
        factory => factory.CreatePreinstallSendkeyTrack(sendKey, externalSendId, clientDeviceTs),
        formatArguments: () => $"{sendKey}{externalSendId}{clientDeviceTs}");

    public override Task<Result> LogUninstall(DateTime? clientDeviceTs) => AddCall(
        "LogUninstall called.",
        factory => factory.CreateUninstallTrack(clientDeviceTs),
        formatArguments: () => $"{clientDeviceTs}");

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
            formatArguments: () =>
                $"{isActive}{taxonomy}{channel}{fromQid}{fromSnid}{fromTs}{externalSendId}{clientDeviceTs}{fromPlayerId}",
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
            formatArguments: () => $"{startTs}{endTs}{activeTime}{taxonomy}{attribute1}{clientDeviceTs}",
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
            formatArguments: () => $"{channel}{sendKey}{taxonomy}{externalSendId}{overrideFromTime}{fromPlayerId}",
            isAutoCollected);
}
