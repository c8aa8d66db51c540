using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Logs messages, and creates the send keys that the server uses to link clicks and visits to a message.</content>
public partial class BatchedTrackService
{
    public override Task<Result> LogMessage(
        Qid[]? toQidList,
        string? channel,
        string? sendKey,
        string? overrideKey1,
        string? overrideKey2,
        string? overrideKey3,
        string? overrideKey4,
        string? overrideKey5,
        DateTime? overrideFromTime,
        int? overrideExternalSendId,
        Taxonomy? overrideTaxonomy,
        ClientId? overrideToClientId,
        int? overrideToGameId,
        Snid? overrideToSnid,
        string? status) =>
        LogMessage(
            toQidList, channel, sendKey, overrideKey1, overrideKey2, overrideKey3, overrideKey4, overrideKey5, overrideFromTime,
            overrideExternalSendId, overrideTaxonomy, overrideToClientId, overrideToGameId, overrideToSnid, status,
            fromPlayerId: null, targetPlayerIds: null);

    /// <param name="fromPlayerId">The sender, or null for the signed-in player.</param>
    public override Task<Result> LogMessage(
        Qid[]? toQidList,
        string? channel,
        string? sendKey,
        string? overrideKey1,
        string? overrideKey2,
        string? overrideKey3,
        string? overrideKey4,
        string? overrideKey5,
        DateTime? overrideFromTime,
        int? overrideExternalSendId,
        Taxonomy? overrideTaxonomy,
        ClientId? overrideToClientId,
        int? overrideToGameId,
        Snid? overrideToSnid,
        string? status,
        Pid? fromPlayerId,
        Pid[]? targetPlayerIds) => AddCallWhenReady(fromPlayerId, sender => AddCall(
            "LogMessage called.",
            factory => factory.CreateMessageTrack(
                toQidList, channel, sendKey, overrideKey1, overrideKey2, overrideKey3, overrideKey4, overrideKey5, overrideFromTime,
                overrideExternalSendId, overrideTaxonomy, overrideToClientId, overrideToGameId, overrideToSnid, status, sender,
                targetPlayerIds),
            formatArguments: () =>
                $"{toQidList}{channel}{sendKey}{overrideKey1}{overrideKey2}{overrideKey3}{overrideKey4}{overrideKey5}{overrideFromTime}"
                + $"{overrideExternalSendId}{overrideTaxonomy}{overrideToClientId}{overrideToGameId}{overrideToSnid}{status}{fromPlayerId}"
                + $"{targetPlayerIds}"));

    public override Task<Result> LogMessageClick(
        string? sendKey,
        string? overrideChannel,
        string? overrideKey1,
        string? overrideKey2,
        string? overrideKey3,
        string? overrideKey4,
        string? overrideKey5,
        string? clickType1,
        string? clickType2,
        string? clickType3,
        Taxonomy? overrideTaxonomy,
        int? overrideExternalSendId,
        Snid? overrideFromSnid,
        Qid? overrideFromQid,
        Snid? sendPrimarySnid,
        Qid? sendPrimaryQid,
        DateTime? clientDeviceTs) =>
        LogMessageClick(
            sendKey, overrideChannel, overrideKey1, overrideKey2, overrideKey3, overrideKey4, overrideKey5, clickType1, clickType2,
            clickType3, overrideTaxonomy, overrideExternalSendId, overrideFromSnid, overrideFromQid, sendPrimarySnid, sendPrimaryQid,
            clientDeviceTs, targetPlayerId: null, sendPlayerId: null);

    /// <param name="targetPlayerId">The player who clicked the message, or null for the signed-in player.</param>
    public override Task<Result> LogMessageClick(
        string? sendKey,
        string? overrideChannel,
        string? overrideKey1,
        string? overrideKey2,
        string? overrideKey3,
        string? overrideKey4,
        string? overrideKey5,
        string? clickType1,
        string? clickType2,
        string? clickType3,
        Taxonomy? overrideTaxonomy,
        int? overrideExternalSendId,
        Snid? overrideFromSnid,
        Qid? overrideFromQid,
        Snid? sendPrimarySnid,
        Qid? sendPrimaryQid,
        DateTime? clientDeviceTs,
        Pid? targetPlayerId,
        Pid? sendPlayerId) => AddCallWhenReady(targetPlayerId, clicker => AddCall(
            "LogMessageClick called.",
            factory => factory.CreateMessageClickTrack(
                sendKey, overrideChannel, overrideKey1, overrideKey2, overrideKey3, overrideKey4, overrideKey5, clickType1, clickType2,
                clickType3, overrideTaxonomy, overrideExternalSendId, overrideFromSnid, overrideFromQid, sendPrimarySnid, sendPrimaryQid,
                clientDeviceTs, clicker, sendPlayerId),
            formatArguments: () =>
                $"{sendKey}{overrideChannel}{overrideKey1}{overrideKey2}{overrideKey3}{overrideKey4}{overrideKey5}{clickType1}{clickType2}"
                + $"{clickType3}{overrideTaxonomy}{overrideExternalSendId}{overrideFromSnid}{overrideFromQid}{sendPrimarySnid}"
                + $"{sendPrimaryQid}{clientDeviceTs}{targetPlayerId}{sendPlayerId}"));

    public override Task<SendKeyResult> BuildSendKey(
        string? channel,
        Taxonomy? taxonomy,
        int? externalSendId,
        ClientId? fromClientId,
        ClientId? toClientId,
        int? toGameId,
        Snid? toSnid,
        Qid? toQid,
        Pid? fromPlayerId,
        Pid? targetPlayerId,
        Pid? sendPlayerId) => ForwardToTrackService(
            "BuildSendKey called.",
            service => service.BuildSendKey(
                channel, taxonomy, externalSendId, fromClientId, toClientId, toGameId, toSnid, toQid, fromPlayerId, targetPlayerId,
                sendPlayerId),
            static error => new SendKeyResult(error));

    public override Task<SendKeyResult> RebuildSendKey(
        string? sendKeyOld,
        string? overrideChannel,
        Taxonomy? overrideTaxonomy,
        int? overrideExternalSendId,
        string? overrideKey1,
        string? overrideKey2,
        string? overrideKey3,
        string? overrideKey4,
        string? overrideKey5,
        bool? setNewSendTime,
        ClientId? overrideFromClientId,
        ClientId? overrideToClientId,
        int? overrideToGameId,
        Snid? overrideToSnid,
        Qid? overrideToQid,
        Pid? overrideFromPlayerId,
        Pid? overrideTargetPlayerId,
        Pid? overrideSendPlayerId) => ForwardToTrackService(
            "RebuildSendKey called.",
            service => service.RebuildSendKey(
                sendKeyOld, overrideChannel, overrideTaxonomy, overrideExternalSendId, overrideKey1, overrideKey2, overrideKey3,
                overrideKey4, overrideKey5, setNewSendTime, overrideFromClientId, overrideToClientId, overrideToGameId, overrideToSnid,
                overrideToQid, overrideFromPlayerId, overrideTargetPlayerId, overrideSendPlayerId),
            static error => new SendKeyResult(error));
}
