/*
 * Builds the bodies of the calls that report visits, sessions, installations, preinstallations and
 * uninstallations, as members of the caller's JSON object. Visits and installations each have a
 * general method that describes the origin in detail and a shorter one built around a send key. On
 * success each body has an event time, which is the current time if the caller gives none. Times
 * are written as timestamps in milliseconds.
 */
using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Keys = Quenza.Qdk.Durezazi.Duvaz.TrackServiceConstants;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Writes visits, sessions, installations and uninstallations.</content>
public static partial class TrackUtils
{
    /// <summary>
    /// Requires nothing but the object. Details of the origin that are null leave no member.
    /// </summary>
    public static bool WriteVisit(
        JsonFragment? json,
        bool? isActive,
        Taxonomy? taxonomy,
        string? channel,
        Qid? fromQid,
        Snid? fromSnid,
        DateTime? fromTs,
        int? externalSendId,
        DateTime? clientDeviceTs,
        Pid? fromPlayerId)
    {
        if (!CheckNotNull(json))
        {
            return false;
        }

        json.PutEventTime(clientDeviceTs);
        json.PutIfSet(Keys.Channel, channel);
        json.PutIfSet(Keys.IsActive, isActive);
        // The Qid is text here, while the network below is a number and fromTs a timestamp.
        json.PutIfSet(Keys.FromQid, fromQid, asText: true);
        json.PutIfSet(Keys.FromSnid, fromSnid);
        json.PutIfSet(Keys.FromTs, fromTs);
        json.PutIfSet(Keys.ExternalSendId, externalSendId);
        json.PutIfSet(Keys.FromPlayerId, fromPlayerId);
        WriteTaxonomy(json, taxonomy);
        return true;
    }

    /// <summary>
    /// A null or empty send key does not reject the visit: the member is omitted and the result is
    /// still true.
    /// </summary>
    public static bool WriteVisitSendKey(
        JsonFragment? json, string? sendKey, bool? isActive, string? overrideAppId, DateTime? clientDeviceTs)
    {
        if (!CheckNotNull(json))
        {
            return false;
        }

        json.PutEventTime(clientDeviceTs);
        json.PutIfSet(Keys.SendKey, sendKey);
        json.PutIfSet(Keys.IsActive, isActive);
        json.PutIfSet(Keys.OverrideAppId, overrideAppId);
        return true;
    }

    /// <summary>
    /// The start and end are non-nullable and therefore present in every session body.
    /// clientDeviceTs is separate from both: if it is null, the current time is used, not endTs.
    /// </summary>
    public static bool WriteSession(
        JsonFragment? json,
        DateTime startTs,
        DateTime endTs,
        DateTime? activeTime,
        Taxonomy? taxonomy,
        string? attribute1,
        DateTime? clientDeviceTs)
    {
        if (!CheckNotNull(json))
        {
            return false;
        }

        json.Put(Keys.StartTs, startTs);
        json.Put(Keys.EndTs, endTs);
        json.PutEventTime(clientDeviceTs);
        json.PutIfSet(Keys.Attribute1, attribute1);
        json.PutIfSet(Keys.ActiveTime, activeTime);
        WriteTaxonomy(json, taxonomy);
        return true;
    }

    /// <summary>
    /// Uses overrideFromTime as the event time. The send key is optional here, and the channel is
    /// passed on even when it is null or empty.
    /// </summary>
    public static bool WriteInstall(
        JsonFragment? json,
        string? channel,
        string? sendKey,
        Taxonomy? taxonomy,
        int? externalSendId,
        DateTime? overrideFromTime,
        Pid? fromPlayerId)
    {
        if (!CheckNotNull(json))
        {
            return false;
        }

        json.Put(Keys.Channel, channel);
        json.PutEventTime(overrideFromTime);
        WriteTaxonomy(json, taxonomy);
        json.PutIfSet(Keys.ExternalSendId, externalSendId);
        json.PutIfSet(Keys.SendKey, sendKey);
        json.PutIfSet(Keys.FromPlayerId, fromPlayerId);
        return true;
    }

    /// <summary>
    /// Requires the send key, unlike WriteInstall, and rejects the call if it is null or empty.
    /// </summary>
    public static bool WriteInstallSendKey(JsonFragment? json, string? sendKey, int? externalSendId, DateTime? clientDeviceTs)
    {
        if (!(CheckNotNull(json) && Preconditions.NotNullOrEmpty(sendKey, "!string.IsNullOrEmpty(sendKey)")))
        {
            return false;
        }

        json.Put(Keys.SendKey, sendKey);
        json.PutEventTime(clientDeviceTs);
        json.PutIfSet(Keys.ExternalSendId, externalSendId);
        return true;
    }

    /// <summary>
    /// Has no channel, send key or external send ID, and can fail only on a null object.
    /// </summary>
    public static bool WritePreinstall(JsonFragment? json, Taxonomy? taxonomy, DateTime? clientDeviceTs, Pid? fromPlayerId)
    {
        if (!CheckNotNull(json))
        {
            return false;
        }

        json.PutEventTime(clientDeviceTs);
        json.PutIfSet(Keys.FromPlayerId, fromPlayerId);
        WriteTaxonomy(json, taxonomy);
        return true;
    }

    /// <summary>
    /// A preinstallation with a send key has the same body and checks as an installation, so a
    /// change to WriteInstallSendKey affects both calls.
    /// </summary>
    public static bool WritePreinstallSendKey(JsonFragment? json, string? sendKey, int? externalSendId, DateTime? clientDeviceTs) =>
        WriteInstallSendKey(json, sendKey, externalSendId, clientDeviceTs);

    /// <summary>
    /// The event time is the whole body, so even a call without a time produces one member.
    /// </summary>
    public static bool WriteUninstall(JsonFragment? json, DateTime? clientDeviceTs)
    {
        if (!CheckNotNull(json))
        {
            return false;
        }

        json.PutEventTime(clientDeviceTs);
        return true;
    }
}
