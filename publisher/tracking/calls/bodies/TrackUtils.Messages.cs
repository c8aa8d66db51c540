/*
 * Builds the bodies of the calls that report a sent message or a click on one, as members of the
 * caller's JSON object. Each of the two events has a general method, which accepts override fields
 * and an override taxonomy, and a shorter one that requires a send key. The methods for sent
 * messages also compare the two recipient lists before they write anything. On success each body
 * has an event time, which falls back to the current time.
 */
using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Keys = Quenza.Qdk.Durezazi.Duvaz.TrackServiceConstants;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Writes messages between players.</content>
public static partial class TrackUtils
{
    /// <summary>
    /// Requires no send key and no recipients: with both arrays null the call still succeeds.
    /// overrideFromTime serves as the event time.
    /// </summary>
    public static bool WriteMessage(
        JsonFragment? json,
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
        Pid[]? targetPlayerIds)
    {
        // Two filled lists must match in length: 3 Qids with 2 player IDs are rejected. 3 Qids
        // with a null or empty player list pass, because the lengths are compared only when both
        // have elements.
        if (!(CheckNotNull(json)
            && HaveSameLengthIfSet(toQidList, targetPlayerIds, "Length of toQidList and targetPlayerIds arrays should be the same")))
        {
            return false;
        }

        // Put does not filter as PutIfSet does, so the channel is passed on even if it is null or
        // empty.
        json.Put(Keys.Channel, channel);
        json.PutEventTime(overrideFromTime);
        json.PutIfSet(Keys.SendKey, sendKey);
        json.PutIfSet(Keys.OverrideKey1, overrideKey1);
        json.PutIfSet(Keys.OverrideKey2, overrideKey2);
        json.PutIfSet(Keys.OverrideKey3, overrideKey3);
        json.PutIfSet(Keys.OverrideKey4, overrideKey4);
        json.PutIfSet(Keys.OverrideKey5, overrideKey5);
        json.PutIfSet(Keys.OverrideExternalSendId, overrideExternalSendId);
        json.PutIfSet(Keys.OverrideToClientId, overrideToClientId);
        json.PutIfSet(Keys.OverrideToGameId, overrideToGameId);
        json.PutIfSet(Keys.OverrideToSnid, overrideToSnid);
        json.PutIfSet(Keys.Status, status);
        json.PutIfSet(Keys.FromPlayerId, fromPlayerId);
        // For arrays, PutIfSet tests only for null. An empty array is therefore written as an
        // empty JSON array, while a null one leaves no member. The elements are written as text.
        json.PutIfSet(Keys.TargetPlayerIds, targetPlayerIds);
        json.PutIfSet(Keys.ToQIDList, toQidList);
        WriteOverrideTaxonomy(json, overrideTaxonomy);
        return true;
    }

    /// <summary>
    /// Can fail only on a null object. With all other arguments null, the body consists of the
    /// event time alone.
    /// </summary>
    public static bool WriteMessageClick(
        JsonFragment? json,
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
        Pid? sendPlayerId)
    {
        if (!CheckNotNull(json))
        {
            return false;
        }

        json.PutEventTime(clientDeviceTs);
        json.PutIfSet(Keys.SendKey, sendKey);
        json.PutIfSet(Keys.OverrideChannel, overrideChannel);
        json.PutIfSet(Keys.OverrideKey1, overrideKey1);
        json.PutIfSet(Keys.OverrideKey2, overrideKey2);
        json.PutIfSet(Keys.OverrideKey3, overrideKey3);
        json.PutIfSet(Keys.OverrideKey4, overrideKey4);
        json.PutIfSet(Keys.OverrideKey5, overrideKey5);
        json.PutIfSet(Keys.ClickType1, clickType1);
        json.PutIfSet(Keys.ClickType2, clickType2);
        json.PutIfSet(Keys.ClickType3, clickType3);
        json.PutIfSet(Keys.OverrideExternalSendId, overrideExternalSendId);
        json.PutIfSet(Keys.OverrideFromSnid, overrideFromSnid);
        // A single Qid is written as a number unless asText is set, whereas the Qid lists of sent
        // messages hold text. Keep this difference in mind when copying a line between the
        // methods.
        json.PutIfSet(Keys.OverrideFromQid, overrideFromQid);
        json.PutIfSet(Keys.SendPrimarySn, sendPrimarySnid);
        json.PutIfSet(Keys.SendPrimaryQid, sendPrimaryQid);
        json.PutIfSet(Keys.TargetPlayerId, targetPlayerId);
        json.PutIfSet(Keys.SendPlayerId, sendPlayerId);
        WriteOverrideTaxonomy(json, overrideTaxonomy);
        return true;
    }

    /// <summary>
    /// Takes no overrides, and in return insists on a send key: null or empty rejects the click,
    /// where WriteMessageClick would just omit the key.
    /// </summary>
    public static bool WriteMessageClickSendKey(
        JsonFragment? json,
        string? sendKey,
        string? clickType1,
        string? clickType2,
        string? clickType3,
        Snid? sendPrimarySnid,
        Qid? sendPrimaryQid,
        DateTime? clientDeviceTs)
    {
        if (!(CheckNotNull(json) && Preconditions.NotNullOrEmpty(sendKey, "!string.IsNullOrEmpty(sendKey)")))
        {
            return false;
        }

        json.Put(Keys.SendKey, sendKey);
        json.PutEventTime(clientDeviceTs);
        json.PutIfSet(Keys.ClickType1, clickType1);
        json.PutIfSet(Keys.ClickType2, clickType2);
        json.PutIfSet(Keys.ClickType3, clickType3);
        json.PutIfSet(Keys.SendPrimarySn, sendPrimarySnid);
        json.PutIfSet(Keys.SendPrimaryQid, sendPrimaryQid);
        return true;
    }

    /// <summary>
    /// Applies the same length rule as WriteMessage, so recipients may be given as Qids, as player
    /// IDs, as both or not at all.
    /// </summary>
    public static bool WriteMessageSendKey(
        JsonFragment? json, string? sendKey, string? status, Qid[]? toQidList, DateTime? clientDeviceTs, Pid[]? targetPlayerIds)
    {
        if (!(CheckNotNull(json)
            && Preconditions.NotNullOrEmpty(sendKey, "NotNullOrEmpty(sendKey)")
            && HaveSameLengthIfSet(toQidList, targetPlayerIds, "Length of Pid and Qid arrays should be the same")))
        {
            return false;
        }

        // The send key was checked above, so Put is enough. The status is not checked and is
        // passed on even when null, while WriteMessage omits an unset status.
        json.Put(Keys.SendKey, sendKey);
        json.Put(Keys.Status, status);
        json.PutEventTime(clientDeviceTs);
        json.PutIfSet(Keys.ToQIDList, toQidList);
        json.PutIfSet(Keys.TargetPlayerIds, targetPlayerIds);
        return true;
    }
}
