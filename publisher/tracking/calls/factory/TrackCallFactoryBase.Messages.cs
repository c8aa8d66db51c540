/*
 * Defines the calls for sent and clicked messages, in forms with and without player ids. The short
 * forms are abstract, and the longer ones are virtual and fall back to them by leaving the player
 * ids out. A factory that can't store player ids therefore works after implementing only the short
 * forms. A factory that does store them overrides the long forms and may then send its short forms
 * there.
 */
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Creates calls about messages between players.</content>
public abstract partial class TrackCallFactoryBase
{
    /// <summary>
    /// An implementation may forward to the longer overload only if it overrides that one as well.
    /// Otherwise the default there comes straight back here.
    /// </summary>
    public abstract TrackCallBase? CreateMessageTrack(
        Qid[]? toQidList,
        string? channel,
        string? sendKey,
        string? abstractKey1,
        string? abstractKey2,
        string? abstractKey3,
        string? abstractKey4,
        string? abstractKey5,
        DateTime? abstractFromTime,
        int? abstractExternalSendId,
        Taxonomy? abstractTaxonomy,
        ClientId? abstractToClientId,
        int? abstractToGameId,
        Snid? abstractToSnid,
        string? status);

    /// <summary>
    /// Ignores fromPlayerId and targetPlayerIds and passes on the first fifteen arguments
    /// unchanged. A caller gets no sign that the ids were dropped, so override this method wherever
    /// they have to be recorded.
    /// </summary>
    public virtual TrackCallBase? CreateMessageTrack(
        Qid[]? toQidList,
        string? channel,
        string? sendKey,
        string? abstractKey1,
        string? abstractKey2,
        string? abstractKey3,
        string? abstractKey4,
        string? abstractKey5,
        DateTime? abstractFromTime,
        int? abstractExternalSendId,
        Taxonomy? abstractTaxonomy,
        ClientId? abstractToClientId,
        int? abstractToGameId,
        Snid? abstractToSnid,
        string? status,
        Pid? fromPlayerId,
        Pid[]? targetPlayerIds) =>
        CreateMessageTrack(
            toQidList,
            channel,
            sendKey,
            abstractKey1,
            abstractKey2,
            abstractKey3,
            abstractKey4,
            abstractKey5,
            abstractFromTime,
            abstractExternalSendId,
            abstractTaxonomy,
            abstractToClientId,
            abstractToGameId,
            abstractToSnid,
            status);

    /// <summary>
    /// Has no variant with player ids, so there is no fallback to consider when implementing it.
    /// </summary>
    public abstract TrackCallBase? CreateMessageClickSendKeyTrack(
        string? sendKey,
        string? clickType1,
        string? clickType2,
        string? clickType3,
        Snid? sendPrimarySnid,
        Qid? sendPrimaryQid,
        DateTime? clientDeviceTs);

    /// <summary>
    /// Serves as the fallback target for the overload with player ids, so it has to produce its
    /// result without relying on the default version of that overload.
    /// </summary>
    public abstract TrackCallBase? CreateMessageClickTrack(
        string? sendKey,
        string? abstractChannel,
        string? abstractKey1,
        string? abstractKey2,
        string? abstractKey3,
        string? abstractKey4,
        string? abstractKey5,
        string? clickType1,
        string? clickType2,
        string? clickType3,
        Taxonomy? abstractTaxonomy,
        int? abstractExternalSendId,
        Snid? abstractFromSnid,
        Qid? abstractFromQid,
        Snid? sendPrimarySnid,
        Qid? sendPrimaryQid,
        DateTime? clientDeviceTs);

    /// <summary>
    /// Leaves out targetPlayerId and sendPlayerId and returns the result of the shorter overload,
    /// including null. When a shared argument is added, extend both signatures and this list, or
    /// the value is lost on the way.
    /// </summary>
    public virtual TrackCallBase? CreateMessageClickTrack(
        string? sendKey,
        string? abstractChannel,
        string? abstractKey1,
        string? abstractKey2,
        string? abstractKey3,
        string? abstractKey4,
        string? abstractKey5,
        string? clickType1,
        string? clickType2,
        string? clickType3,
        Taxonomy? abstractTaxonomy,
        int? abstractExternalSendId,
        Snid? abstractFromSnid,
        Qid? abstractFromQid,
        Snid? sendPrimarySnid,
        Qid? sendPrimaryQid,
        DateTime? clientDeviceTs,
        Pid? targetPlayerId,
        Pid? sendPlayerId) =>
        CreateMessageClickTrack(
            sendKey,
            abstractChannel,
            abstractKey1,
            abstractKey2,
            abstractKey3,
            abstractKey4,
            abstractKey5,
            clickType1,
            clickType2,
            clickType3,
            abstractTaxonomy,
            abstractExternalSendId,
            abstractFromSnid,
            abstractFromQid,
            sendPrimarySnid,
            sendPrimaryQid,
            clientDeviceTs);

    public abstract TrackCallBase? CreateMessageSendKeyTrack(string? sendKey, string? status, Qid[]? toQidList, DateTime? clientDeviceTs);

    /// <summary>
    /// Drops targetPlayerIds and keeps toQidList, so a message addressed only by player ids reaches
    /// the shorter overload without any recipients. The four-argument call can't bind to this
    /// method, because targetPlayerIds has no default value.
    /// </summary>
    public virtual TrackCallBase? CreateMessageSendKeyTrack(
        string? sendKey, string? status, Qid[]? toQidList, DateTime? clientDeviceTs, Pid[]? targetPlayerIds) =>
        CreateMessageSendKeyTrack(sendKey, status, toQidList, clientDeviceTs);
}
