/*
 * Builds the bodies of two requests: one to create a send key from its parts, and one to derive a
 * new key from an existing one with selected parts replaced. Both add members to the caller's JSON
 * object after their checks. Neither writes an event time, unlike the methods that report events.
 */
using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Keys = Quenza.Qdk.Durezazi.Duvaz.TrackServiceConstants;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Writes requests for send keys.</content>
public static partial class TrackUtils
{
    /// <summary>
    /// Can fail only on a null object, since no part of the key is required.
    /// </summary>
    public static bool WriteBuildSendKey(
        JsonFragment? json,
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
        Pid? sendPlayerId)
    {
        if (!CheckNotNull(json))
        {
            return false;
        }

        // The channel is passed on even when null or empty. The parts below leave no member when
        // unset.
        json.Put(Keys.Channel, channel);
        WriteTaxonomy(json, taxonomy);
        json.PutIfSet(Keys.ExternalSendId, externalSendId);
        json.PutIfSet(Keys.FromClientID, fromClientId);
        json.PutIfSet(Keys.ToClientId, toClientId);
        json.PutIfSet(Keys.ToGameId, toGameId);
        json.PutIfSet(Keys.ToSnid, toSnid);
        // The Qid is written as a number, while the player IDs below are written as text.
        json.PutIfSet(Keys.ToQid, toQid);
        json.PutIfSet(Keys.FromPlayerId, fromPlayerId);
        json.PutIfSet(Keys.TargetPlayerId, targetPlayerId);
        json.PutIfSet(Keys.SendPlayerId, sendPlayerId);
        return true;
    }

    /// <summary>
    /// Requires only the old key. With every override null, the body contains just that key.
    /// </summary>
    public static bool WriteRebuildSendKey(
        JsonFragment? json,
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
        Pid? overrideSendPlayerId)
    {
        if (!(CheckNotNull(json) && Preconditions.NotNullOrEmpty(sendKeyOld, "!string.IsNullOrEmpty(sendKeyOld)")))
        {
            return false;
        }

        json.Put(Keys.SendKeyOld, sendKeyOld);
        // Uses the override keys for the taxonomy, not the plain ones that WriteBuildSendKey
        // writes. An empty level is omitted just like a null one, so an override cannot blank out
        // a level.
        WriteOverrideTaxonomy(json, overrideTaxonomy);
        json.PutIfSet(Keys.OverrideChannel, overrideChannel);
        json.PutIfSet(Keys.OverrideExternalSendId, overrideExternalSendId);
        // False is a set value and is written. Only null leaves the member out.
        json.PutIfSet(Keys.SetNewSendTime, setNewSendTime);
        json.PutIfSet(Keys.OverrideKey1, overrideKey1);
        json.PutIfSet(Keys.OverrideKey2, overrideKey2);
        json.PutIfSet(Keys.OverrideKey3, overrideKey3);
        json.PutIfSet(Keys.OverrideKey4, overrideKey4);
        json.PutIfSet(Keys.OverrideKey5, overrideKey5);
        json.PutIfSet(Keys.OverrideFromClientId, overrideFromClientId);
        json.PutIfSet(Keys.OverrideToClientId, overrideToClientId);
        json.PutIfSet(Keys.OverrideToGameId, overrideToGameId);
        json.PutIfSet(Keys.OverrideToSnid, overrideToSnid);
        json.PutIfSet(Keys.OverrideToQid, overrideToQid);
        json.PutIfSet(Keys.OverrideFromPlayerId, overrideFromPlayerId);
        json.PutIfSet(Keys.OverrideTargetPlayerId, overrideTargetPlayerId);
        json.PutIfSet(Keys.OverrideSendPlayerId, overrideSendPlayerId);
        return true;
    }
}
