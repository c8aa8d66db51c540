/*
 * Builds tracking calls for messages that are sent and messages that are clicked, either with full
 * details or identified mainly by a send key. Three of the calls exist in a short form without
 * player ids and a long form with them. The short form only adds nulls and forwards to the long
 * form, which picks the TrackApi value and the writer and lets Create build the call. The base
 * class forwards in the opposite direction, so the long overrides are what ends the chain.
 */
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Creates calls about messages between players.</content>
public partial class JsonTrackCallFactory
{
    /// <summary>
    /// Forwards with both player arguments set to null, so a caller without player ids gets the
    /// same fields and the same null result as from the long form. The two extra named arguments
    /// make the call bind to the longer overload instead of to this one.
    /// </summary>
    public override TrackCallBase? CreateMessageTrack(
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
        string? status) =>
        CreateMessageTrack(
            toQidList, channel, sendKey, abstractKey1, abstractKey2, abstractKey3, abstractKey4, abstractKey5, abstractFromTime,
            abstractExternalSendId, abstractTaxonomy, abstractToClientId, abstractToGameId, abstractToSnid, status,
            fromPlayerId: null, targetPlayerIds: null);

    /// <summary>
    /// Does the real work for both message overloads. Keep this override as long as the short form
    /// forwards here: the inherited version drops the player ids and calls the short form, and the
    /// two would then call each other until the stack overflows.
    /// </summary>
    public override TrackCallBase? CreateMessageTrack(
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
        Pid[]? targetPlayerIds) => Create(
            TrackApi.LogMessage,
            json => TrackUtils.WriteMessage(
                json, toQidList, channel, sendKey, abstractKey1, abstractKey2, abstractKey3, abstractKey4, abstractKey5, abstractFromTime,
                abstractExternalSendId, abstractTaxonomy, abstractToClientId, abstractToGameId, abstractToSnid, status, fromPlayerId,
                targetPlayerIds));

    /// <summary>
    /// Adds a null target and a null sending player, then leaves the rest to the longer overload.
    /// New click fields therefore need to be written only there.
    /// </summary>
    public override TrackCallBase? CreateMessageClickTrack(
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
        DateTime? clientDeviceTs) =>
        CreateMessageClickTrack(
            sendKey, abstractChannel, abstractKey1, abstractKey2, abstractKey3, abstractKey4, abstractKey5, clickType1, clickType2,
            clickType3, abstractTaxonomy, abstractExternalSendId, abstractFromSnid, abstractFromQid, sendPrimarySnid, sendPrimaryQid,
            clientDeviceTs, targetPlayerId: null, sendPlayerId: null);

    /// <summary>
    /// Writes the click together with the optional player ids. The five keys and three click types
    /// form one run of strings passed by position, so a changed order compiles without any warning.
    /// The inherited version would call the short form again, so this override also prevents a
    /// loop.
    /// </summary>
    public override TrackCallBase? CreateMessageClickTrack(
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
        Pid? sendPlayerId) => Create(
            TrackApi.LogMessageClick,
            json => TrackUtils.WriteMessageClick(
                json, sendKey, abstractChannel, abstractKey1, abstractKey2, abstractKey3, abstractKey4, abstractKey5, clickType1,
                clickType2, clickType3, abstractTaxonomy, abstractExternalSendId, abstractFromSnid, abstractFromQid, sendPrimarySnid,
                sendPrimaryQid, clientDeviceTs, targetPlayerId, sendPlayerId));

    /// <summary>
    /// Has a single form without player ids. It carries the send key, the click types and the
    /// primary network identity, but none of the abstract details that the full click call takes.
    /// </summary>
    public override TrackCallBase? CreateMessageClickSendKeyTrack(
        string? sendKey,
        string? clickType1,
        string? clickType2,
        string? clickType3,
        Snid? sendPrimarySnid,
        Qid? sendPrimaryQid,
        DateTime? clientDeviceTs) => Create(
            TrackApi.LogMessageClickSendKey,
            json => TrackUtils.WriteMessageClickSendKey(
                json, sendKey, clickType1, clickType2, clickType3, sendPrimarySnid, sendPrimaryQid, clientDeviceTs));

    /// <summary>
    /// The null targetPlayerIds is what selects the five-argument overload. Leaving it out would
    /// make the method call itself.
    /// </summary>
    public override TrackCallBase? CreateMessageSendKeyTrack(string? sendKey, string? status, Qid[]? toQidList, DateTime? clientDeviceTs) =>
        CreateMessageSendKeyTrack(sendKey, status, toQidList, clientDeviceTs, targetPlayerIds: null);

    /// <summary>
    /// Returns null when the writer rejects the fields, and the short form passes that null on
    /// unchanged. Replacing this override with the inherited one would make the two forms call each
    /// other forever.
    /// </summary>
    public override TrackCallBase? CreateMessageSendKeyTrack(
        string? sendKey, string? status, Qid[]? toQidList, DateTime? clientDeviceTs, Pid[]? targetPlayerIds) => Create(
            TrackApi.LogMessageSendKey,
            json => TrackUtils.WriteMessageSendKey(json, sendKey, status, toQidList, clientDeviceTs, targetPlayerIds));
}
