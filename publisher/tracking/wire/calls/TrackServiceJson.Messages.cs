/*
 * Sends messages, message clicks and social actions. Apart from social actions, these calls go
 * through SendCallAsPlayer, which takes the session once, refuses the call unless a player is
 * signed in, and hands that same session to two delegates. The first writes the body and the
 * second adds the identity fields that this type of call requires; the request is then completed
 * and posted. The overloads without player IDs forward to the longer ones with null, so the body
 * is put together in one place per call.
 */
using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Sends messages and other interactions between players.</content>
public partial class TrackServiceJson
{
    public override Task<Result> LogMessageSendKey(string? sendKey, string? status, Qid[]? toQidList, DateTime? clientDeviceTs) =>
        LogMessageSendKey(sendKey, status, toQidList, clientDeviceTs, toPidList: null);

    public override Task<Result> LogMessageSendKey(
        string? sendKey, string? status, Qid[]? toQidList, DateTime? clientDeviceTs, Pid[]? toPidList) => SendCallAsPlayer(
            TrackApi.LogMessageSendKey,
            (json, _) => TrackUtils.WriteMessageSendKey(json, sendKey, status, toQidList, clientDeviceTs, toPidList),
            "LogMessageSendKey called.",
            (json, session) =>
            {
                // Identifies the player through the sender fields: unlike the one in LogMessage,
                // this delegate does not write the Qid field.
                PutClientId(json);
                PutSender(json, session);
                PutNetworkId(json);
                return true;
            });

    /// <summary>
    /// The two null arguments choose the longer overload, where a null fromPlayerId is replaced by
    /// the session's player ID.
    /// </summary>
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

    /// <summary>
    /// A given fromPlayerId replaces the session's player ID in the body only. The identity fields
    /// still come from the session, so the sender's Qid and network do not change with it.
    /// </summary>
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
        Pid[]? targetPlayerIds) => SendCallAsPlayer(
            TrackApi.LogMessage,
            (json, session) => TrackUtils.WriteMessage(
                json, toQidList, channel, sendKey, overrideKey1, overrideKey2, overrideKey3, overrideKey4, overrideKey5, overrideFromTime,
                overrideExternalSendId, overrideTaxonomy, overrideToClientId, overrideToGameId, overrideToSnid, status,
                fromPlayerId ?? session.PlayerId, targetPlayerIds),
            "LogMessage called.",
            (json, session) =>
            {
                // The Qid field holds the player ID if the session has one, while the sender
                // fields always hold the session's Qid. For a session with player ID 70 and Qid
                // 30, they carry 70 and 30.
                PutQidAndClientId(json, session);
                PutNetworkId(json);
                PutSender(json, session);
                return true;
            });

    /// <summary>
    /// The one player call here whose identity step can fail, because it leaves the standard fields
    /// to _standardPropsStrategy instead of writing them itself.
    /// </summary>
    public override Task<Result> LogMessageClickSendKey(
        string? sendKey,
        string? clickType1,
        string? clickType2,
        string? clickType3,
        Snid? sendPrimarySnid,
        Qid? sendPrimaryQid,
        DateTime? clientDeviceTs) => SendCallAsPlayer(
            TrackApi.LogMessageClickSendKey,
            (json, _) => TrackUtils.WriteMessageClickSendKey(
                json, sendKey, clickType1, clickType2, clickType3, sendPrimarySnid, sendPrimaryQid, clientDeviceTs),
            "LogMessageClickSendKey called.",
            (json, session) =>
            {
                if (!_standardPropsStrategy.Write(json))
                {
                    // SendCallAsPlayer turns false into the session-missing error and drops the
                    // request, so nothing is sent.
                    return false;
                }

                // The target fields name the signed-in player. The sendPrimarySnid and
                // sendPrimaryQid arguments are separate and go to the body writer.
                PutTarget(json, session);
                return true;
            });

    /// <summary>
    /// Leaves both player IDs null, so the target becomes the session's player and the body writer
    /// receives no sending player.
    /// </summary>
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

    /// <summary>
    /// Only targetPlayerId has a fallback, the session's player ID. A null sendPlayerId reaches the
    /// body writer as null.
    /// </summary>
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
        Pid? sendPlayerId) => SendCallAsPlayer(
            TrackApi.LogMessageClick,
            (json, session) => TrackUtils.WriteMessageClick(
                json, sendKey, overrideChannel, overrideKey1, overrideKey2, overrideKey3, overrideKey4, overrideKey5, clickType1,
                clickType2, clickType3, overrideTaxonomy, overrideExternalSendId, overrideFromSnid, overrideFromQid, sendPrimarySnid,
                sendPrimaryQid, clientDeviceTs, targetPlayerId ?? session.PlayerId, sendPlayerId),
            "LogMessageClick called.",
            (json, session) =>
            {
                PutNetworkId(json);
                PutQidAndClientId(json, session);
                PutTarget(json, session);
                return true;
            });

    public override Task<Result> LogSocial(
        string? action,
        Qid[]? targetQidList,
        Taxonomy? taxonomy,
        string? actionObject,
        int? amount,
        string? attribute1,
        bool? sampleByUser,
        double? sampleRate,
        ClientId? targetClientId,
        int? targetGameId,
        Snid? targetSnid,
        DateTime? clientDeviceTs) =>
        LogSocial(
            action, targetQidList, taxonomy, actionObject, amount, attribute1, sampleByUser, sampleRate, targetClientId, targetGameId,
            targetSnid, clientDeviceTs, targetPlayerIds: null);

    /// <summary>
    /// Goes through SendCall, so the check for a signed-in player that the message calls make is
    /// not made here. TryCompleteRequestJson has the last word, and its false result becomes the
    /// session-missing error.
    /// </summary>
    public override Task<Result> LogSocial(
        string? action,
        Qid[]? targetQidList,
        Taxonomy? taxonomy,
        string? actionObject,
        int? amount,
        string? attribute1,
        bool? sampleByUser,
        double? sampleRate,
        ClientId? targetClientId,
        int? targetGameId,
        Snid? targetSnid,
        DateTime? clientDeviceTs,
        Pid[]? targetPlayerIds) => SendCall(
            TrackApi.LogSocial,
            json => TrackUtils.WriteSocial(
                json, action, targetQidList, taxonomy, actionObject, amount, attribute1, sampleByUser, sampleRate, targetClientId,
                targetGameId, targetSnid, clientDeviceTs, targetPlayerIds),
            "LogSocial called.");

    /// <summary>
    /// Reads the session without a null check, so it may be called only once the session is known
    /// to exist, as it is inside SendCallAsPlayer's delegates.
    /// </summary>
    private static void PutSender(JsonFragment request, ServiceSession session)
    {
        request.Put(TrackServiceConstants.FromPrimarySn, (int)session.Snid);
        request.Put(TrackServiceConstants.FromPrimaryQid, session.Qid.Value);
    }

    /// <summary>
    /// Takes the same two session values as PutSender but writes them under the target keys, for
    /// calls where the signed-in player is on the receiving side.
    /// </summary>
    private static void PutTarget(JsonFragment request, ServiceSession session)
    {
        request.Put(TrackServiceConstants.TargetPrimarySn, (int)session.Snid);
        request.Put(TrackServiceConstants.TargetPrimaryQid, session.Qid.Value);
    }
}
