/*
 * Declares the calls that create send keys and log messages, clicks and social actions. Several
 * come as a pair of overloads, where the longer one also takes Pid arguments, and the pairs run in
 * opposite directions. For send keys, the short overload fills the Pid arguments with null and
 * calls the long abstract one. For logging, the short overload is abstract, and the long virtual
 * one drops the Pid arguments and calls it. An implementation therefore has to override the long
 * logging overloads to receive those values.
 */
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Logs messages and other interactions between players, and creates send keys.</content>
public abstract partial class TrackServiceBase
{
    /// <summary>
    /// The three named arguments are null, but they steer the call to the abstract overload with
    /// eleven parameters. Without them the call would have eight arguments and resolve to this
    /// method again, recursing until the stack overflows.
    /// </summary>
    public virtual Task<SendKeyResult> BuildSendKey(
        string? channel,
        Taxonomy? taxonomy = null,
        int? externalSendId = null,
        ClientId? fromClientId = null,
        ClientId? toClientId = null,
        int? toGameId = null,
        Snid? toSnid = null,
        Qid? toQid = null) =>
        BuildSendKey(
            channel, taxonomy, externalSendId, fromClientId, toClientId, toGameId, toSnid, toQid,
            fromPlayerId: null, targetPlayerId: null, sendPlayerId: null);

    /// <summary>
    /// Has no default values, so a caller must pass all eleven arguments to reach it directly. A
    /// call with eight or fewer goes through the shorter overload.
    /// </summary>
    public abstract Task<SendKeyResult> BuildSendKey(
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
        Pid? sendPlayerId);

    /// <summary>
    /// Only sendKeyOld must be given. An override that is left out arrives at the abstract overload
    /// as null, and so does setNewSendTime, so the implementation decides what null means for each.
    /// The three Pid overrides are always null on this path, and naming them selects the longer
    /// overload.
    /// </summary>
    public virtual Task<SendKeyResult> RebuildSendKey(
        string? sendKeyOld,
        string? overrideChannel = null,
        Taxonomy? overrideTaxonomy = null,
        int? overrideExternalSendId = null,
        string? overrideKey1 = null,
        string? overrideKey2 = null,
        string? overrideKey3 = null,
        string? overrideKey4 = null,
        string? overrideKey5 = null,
        bool? setNewSendTime = null,
        ClientId? overrideFromClientId = null,
        ClientId? overrideToClientId = null,
        int? overrideToGameId = null,
        Snid? overrideToSnid = null,
        Qid? overrideToQid = null) =>
        RebuildSendKey(
            sendKeyOld, overrideChannel, overrideTaxonomy, overrideExternalSendId, overrideKey1, overrideKey2, overrideKey3, overrideKey4,
            overrideKey5, setNewSendTime, overrideFromClientId, overrideToClientId, overrideToGameId, overrideToSnid, overrideToQid,
            overrideFromPlayerId: null, overrideTargetPlayerId: null, overrideSendPlayerId: null);

    /// <summary>
    /// The last three parameters are null both when a caller passes null and when the call comes
    /// through the shorter overload. An implementation cannot tell these cases apart.
    /// </summary>
    public abstract Task<SendKeyResult> RebuildSendKey(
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
        Pid? overrideSendPlayerId);

    public abstract Task<Result> LogMessageSendKey(
        string? sendKey, string? status = null, Qid[]? toQidList = null, DateTime? clientDeviceTs = null);

    /// <summary>
    /// Returns the task of the overload with four parameters and does not pass on toPidList. With a
    /// null toQidList and a filled toPidList, the implementation gets no recipients unless a
    /// subclass overrides this method.
    /// </summary>
    public virtual Task<Result> LogMessageSendKey(
        string? sendKey, string? status, Qid[]? toQidList, DateTime? clientDeviceTs, Pid[]? toPidList) =>
        LogMessageSendKey(sendKey, status, toQidList, clientDeviceTs);

    public abstract Task<Result> LogMessage(
        Qid[]? toQidList,
        string? channel = null,
        string? sendKey = null,
        string? overrideKey1 = null,
        string? overrideKey2 = null,
        string? overrideKey3 = null,
        string? overrideKey4 = null,
        string? overrideKey5 = null,
        DateTime? overrideFromTime = null,
        int? overrideExternalSendId = null,
        Taxonomy? overrideTaxonomy = null,
        ClientId? overrideToClientId = null,
        int? overrideToGameId = null,
        Snid? overrideToSnid = null,
        string? status = null);

    /// <summary>
    /// Passes on the first 15 of its 17 arguments and drops fromPlayerId and targetPlayerIds. The
    /// values from channel to overrideKey5 are seven strings in a row, so the compiler does not
    /// notice if two of them are swapped in the forwarded call.
    /// </summary>
    public virtual Task<Result> LogMessage(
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
        Pid[]? targetPlayerIds) =>
        LogMessage(
            toQidList, channel, sendKey, overrideKey1, overrideKey2, overrideKey3, overrideKey4, overrideKey5, overrideFromTime,
            overrideExternalSendId, overrideTaxonomy, overrideToClientId, overrideToGameId, overrideToSnid, status);

    public abstract Task<Result> LogMessageClickSendKey(
        string? sendKey,
        string? clickType1 = null,
        string? clickType2 = null,
        string? clickType3 = null,
        Snid? sendPrimarySnid = null,
        Qid? sendPrimaryQid = null,
        DateTime? clientDeviceTs = null);

    /// <summary>
    /// Takes the same click types and send-primary pair as LogMessageClickSendKey. In addition, the
    /// caller can override the channel, the five keys, the taxonomy, the external send ID and the
    /// sender.
    /// </summary>
    public abstract Task<Result> LogMessageClick(
        string? sendKey,
        string? overrideChannel = null,
        string? overrideKey1 = null,
        string? overrideKey2 = null,
        string? overrideKey3 = null,
        string? overrideKey4 = null,
        string? overrideKey5 = null,
        string? clickType1 = null,
        string? clickType2 = null,
        string? clickType3 = null,
        Taxonomy? overrideTaxonomy = null,
        int? overrideExternalSendId = null,
        Snid? overrideFromSnid = null,
        Qid? overrideFromQid = null,
        Snid? sendPrimarySnid = null,
        Qid? sendPrimaryQid = null,
        DateTime? clientDeviceTs = null);

    /// <summary>
    /// Forwards the first 17 arguments and drops targetPlayerId and sendPlayerId. The latter is not
    /// turned into sendPrimaryQid, so a caller that relies on this default has to fill
    /// sendPrimarySnid and sendPrimaryQid itself.
    /// </summary>
    public virtual Task<Result> LogMessageClick(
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
        Pid? sendPlayerId) =>
        LogMessageClick(
            sendKey, overrideChannel, overrideKey1, overrideKey2, overrideKey3, overrideKey4, overrideKey5, clickType1, clickType2,
            clickType3, overrideTaxonomy, overrideExternalSendId, overrideFromSnid, overrideFromQid, sendPrimarySnid, sendPrimaryQid,
            clientDeviceTs);

    public abstract Task<Result> LogSocial(
        string? action,
        Qid[]? targetQidList,
        Taxonomy? taxonomy = null,
        string? actionObject = null,
        int? amount = null,
        string? attribute1 = null,
        bool? sampleByUser = null,
        double? sampleRate = null,
        ClientId? targetClientId = null,
        int? targetGameId = null,
        Snid? targetSnid = null,
        DateTime? clientDeviceTs = null);

    /// <summary>
    /// Without an override, targets reach the implementation only through targetQidList and the
    /// targetClientId, targetGameId and targetSnid values. The thirteenth argument,
    /// targetPlayerIds, selects this overload but is then dropped.
    /// </summary>
    public virtual Task<Result> LogSocial(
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
        Pid[]? targetPlayerIds) =>
        LogSocial(
            action, targetQidList, taxonomy, actionObject, amount, attribute1, sampleByUser, sampleRate, targetClientId, targetGameId,
            targetSnid, clientDeviceTs);
}
