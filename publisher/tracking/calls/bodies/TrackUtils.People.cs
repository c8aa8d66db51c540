/*
 * Builds the bodies of the calls that describe a player: friends, demographic data, logins,
 * associated attributes, social actions and a change of social network. Each method checks its
 * arguments, then adds members to the caller's JSON object, including an event time. Methods that
 * name other players accept them as Qids, as player IDs or as both, and share one check for that.
 * The same type of value can be a number in one member and text in another, chosen by asText or by
 * an explicit conversion, so the form belongs to the member and not to the type.
 */
using System.Globalization;
using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Keys = Quenza.Qdk.Durezazi.Duvaz.TrackServiceConstants;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Writes the player's profile, accounts and friends.</content>
public static partial class TrackUtils
{
    /// <summary>
    /// Accepts every count, including zero and negative ones, and writes it as a number. An
    /// undefined metric does not reject the call.
    /// </summary>
    public static bool WriteNumFriends(
        JsonFragment? json, NumFriendsMetric metric, int numFriends, string? experimentName, DateTime? clientDeviceTs)
    {
        if (!CheckNotNull(json))
        {
            return false;
        }

        json.Put(Keys.Metric, TrackEnums.StringValue(metric));
        json.Put(Keys.NumFriends, numFriends);
        json.PutEventTime(clientDeviceTs);
        json.PutIfSet(Keys.ExperimentName, experimentName);
        return true;
    }

    /// <summary>
    /// Needs at least one friend. If both arrays are given, the entries are expected in equal
    /// number, and HasPlayers enforces that.
    /// </summary>
    public static bool WriteAppFriend(
        JsonFragment? json,
        AppFriendAction action,
        Taxonomy? taxonomy,
        Qid[]? friendQidList,
        int? friendGameId,
        DateTime? clientDeviceTs,
        Pid[]? friendPlayerIds)
    {
        // HasPlayers is stricter than the check for messages: 3 Qids with a null player array
        // pass, but 3 Qids with an empty player array fail, because 3 and 0 differ. The parameter
        // names are passed along for the logged text.
        if (!(CheckNotNull(json) && HasPlayers(friendQidList, friendPlayerIds, nameof(friendQidList), nameof(friendPlayerIds))))
        {
            return false;
        }

        json.Put(Keys.Action, TrackEnums.StringValue(action));
        json.PutEventTime(clientDeviceTs);
        json.PutIfSet(Keys.FriendGameId, friendGameId);
        json.PutIfSet(Keys.FriendPlayerIds, friendPlayerIds);
        json.PutIfSet(Keys.FriendQidList, friendQidList);
        WriteTaxonomy(json, taxonomy);
        return true;
    }

    /// <summary>
    /// Has one rule for its content: education may have at most 45 characters. 45 pass, while 46
    /// reject the whole profile and not just that field. Null is allowed.
    /// </summary>
    public static bool WriteDemographic(
        JsonFragment? json,
        int age,
        string? firstName,
        string? lastName,
        string? userName,
        Gender gender,
        string? email,
        string? locale,
        string? timezone,
        int? ageMax,
        int? ageMin,
        DateTime? birthdate,
        string? city,
        string? state,
        string? country,
        string? zip,
        string? ip,
        string? ipCountry,
        string? phone,
        string? pictureUrl,
        bool? emailStatus,
        string? education,
        DateTime? clientDeviceTs)
    {
        if (!(CheckNotNull(json)
            && Preconditions.True(education == null || education.Length <= 45, "education == null || education.Length <= 45")))
        {
            return false;
        }

        // The members from here to the time zone are passed on even when null or empty, as they go
        // through Put. The later ones are left out when unset.
        json.Put(Keys.Age, age);
        json.Put(Keys.FirstName, firstName);
        json.Put(Keys.LastName, lastName);
        json.Put(Keys.UserName, userName);
        json.Put(Keys.Gender, TrackEnums.StringValue(gender));
        json.Put(Keys.Email, email);
        json.Put(Keys.Locale, locale);
        json.Put(Keys.Timezone, timezone);
        json.PutEventTime(clientDeviceTs);
        // The age limits are written as text, so 30 becomes "30", although the age itself is a
        // number.
        json.PutIfSet(Keys.AgeMax, ageMax, asText: true);
        json.PutIfSet(Keys.AgeMin, ageMin, asText: true);
        json.PutIfSet(Keys.City, city);
        json.PutIfSet(Keys.State, state);
        json.PutIfSet(Keys.Country, country);
        json.PutIfSet(Keys.Zip, zip);
        json.PutIfSet(Keys.IP, ip);
        json.PutIfSet(Keys.IPCountry, ipCountry);
        json.PutIfSet(Keys.Phone, phone);
        json.PutIfSet(Keys.PictureUrl, pictureUrl);
        json.PutIfSet(Keys.EmailStatus, emailStatus);
        json.PutIfSet(Keys.Education, education);
        // Formatting turns the date into a string, which drops the time of day. Passing the
        // DateTime itself would select the overload that writes a timestamp in milliseconds. The
        // invariant culture keeps the Gregorian year on systems whose culture uses another
        // calendar. A null birthdate stays null and is omitted.
        json.PutIfSet(Keys.BirthDate, birthdate?.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture));
        return true;
    }

    /// <summary>
    /// Treats every field as optional, so a login with no details still yields a body with the
    /// event time.
    /// </summary>
    public static bool WriteAuth(
        JsonFragment? json,
        string? authFlow,
        DateTime? authTime,
        string? ip,
        bool? ssoStatus,
        Snuid? connectedSnUid,
        Snid? connectedSnid,
        Qid? connectedQid,
        string? sessionId,
        DateTime? clientDeviceTs)
    {
        if (!CheckNotNull(json))
        {
            return false;
        }

        json.PutEventTime(clientDeviceTs);
        json.PutIfSet(Keys.AuthFlow, authFlow);
        json.PutIfSet(Keys.AuthTime, authTime);
        // Written as the string "true" or "false", not as a JSON boolean. connectedQid below is
        // text too, while connectedSnid stays a number.
        json.PutIfSet(Keys.SsoStatus, ssoStatus, asText: true);
        json.PutIfSet(Keys.IP, ip);
        json.PutIfSet(Keys.ConnectedSnUid, connectedSnUid);
        json.PutIfSet(Keys.ConnectedSnid, connectedSnid);
        json.PutIfSet(Keys.ConnectedQid, connectedQid, asText: true);
        json.PutIfSet(Keys.SessionId, sessionId);
        return true;
    }

    /// <summary>
    /// Requires the attribute but not value1, which is passed on even when null. value2 and value3
    /// are numbers and value4 is text.
    /// </summary>
    public static bool WriteAssociate(
        JsonFragment? json,
        string? attribute,
        string? value1,
        Taxonomy? taxonomy,
        long? value2,
        long? value3,
        string? value4,
        DateTime? clientDeviceTs,
        Snid? overrideSnid,
        Qid? qid)
    {
        if (!(CheckNotNull(json) && Preconditions.NotNullOrEmpty(attribute, "!string.IsNullOrEmpty(attribute)")))
        {
            return false;
        }

        json.Put(Keys.Attribute, attribute);
        json.Put(Keys.Value1, value1);
        json.PutEventTime(clientDeviceTs);
        WriteTaxonomy(json, taxonomy);
        json.PutIfSet(Keys.Value2, value2);
        json.PutIfSet(Keys.Value3, value3);
        json.PutIfSet(Keys.Value4, value4);
        // The network goes out as text but the Qid below as a number.
        json.PutIfSet(Keys.OverrideSnid, overrideSnid, asText: true);
        json.PutIfSet(Keys.Qid, qid);
        return true;
    }

    /// <summary>
    /// Stores a key and value together with the list of fields to encrypt. Nothing is encrypted
    /// here: all three are written as given.
    /// </summary>
    public static bool WriteEncryptAssociate(
        JsonFragment? json,
        string[]? encryptFields,
        string? key,
        string? value,
        Taxonomy? taxonomy,
        long? value3,
        string? value4,
        DateTime? clientDeviceTs,
        Snid? overrideSnid,
        Qid? qid)
    {
        // The list must have at least one entry, and a single entry outside the allowed set
        // rejects the call. Unlike value1 in WriteAssociate, the value must not be empty.
        if (!(CheckNotNull(json)
            && Preconditions.True(VerifyEncryptAssociateFields(encryptFields), "invalid encryptFields array")
            && Preconditions.NotNullOrEmpty(key, "!string.IsNullOrEmpty(key)")
            && Preconditions.NotNullOrEmpty(value, "!string.IsNullOrEmpty(value)")))
        {
            return false;
        }

        // The null-forgiving operator is needed because the check above runs inside
        // Preconditions.True, where the compiler loses the NotNullWhen result.
        json.Put(Keys.EncryptFields, encryptFields!);
        json.Put(Keys.Key, key);
        json.Put(Keys.Value, value);
        json.PutEventTime(clientDeviceTs);
        WriteTaxonomy(json, taxonomy);
        json.PutIfSet(Keys.Value3, value3);
        json.PutIfSet(Keys.Value4, value4);
        json.PutIfSet(Keys.OverrideSnid, overrideSnid, asText: true);
        json.PutIfSet(Keys.Qid, qid);
        return true;
    }

    /// <summary>
    /// Takes the action as free text that must not be empty, unlike the enum in WriteAppFriend. The
    /// targets follow the same HasPlayers rule.
    /// </summary>
    public static bool WriteSocial(
        JsonFragment? json,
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
        Pid[]? targetPlayerIds)
    {
        if (!(CheckNotNull(json)
            && Preconditions.NotNullOrEmpty(action, "NotNullOrEmpty(action)")
            && HasPlayers(targetQidList, targetPlayerIds, nameof(targetQidList), nameof(targetPlayerIds))))
        {
            return false;
        }

        json.Put(Keys.Action, action);
        json.PutEventTime(clientDeviceTs);
        json.PutIfSet(Keys.Amount, amount);
        json.PutIfSet(Keys.ActionObject, actionObject);
        json.PutIfSet(Keys.Attribute1, attribute1);
        json.PutIfSet(Keys.SampleByUser, sampleByUser);
        json.PutIfSet(Keys.SampleRate, sampleRate);
        // Client, game and network are single values, so they are given once for the whole target
        // list.
        json.PutIfSet(Keys.TargetClientId, targetClientId);
        json.PutIfSet(Keys.TargetGameId, targetGameId);
        json.PutIfSet(Keys.TargetSnid, targetSnid);
        json.PutIfSet(Keys.TargetPlayerIds, targetPlayerIds);
        json.PutIfSet(Keys.TargetQidList, targetQidList);
        WriteTaxonomy(json, taxonomy);
        return true;
    }

    /// <summary>
    /// Both prior values are non-nullable, so they are written without a test for null.
    /// </summary>
    public static bool WriteSocialNetworkTransition(JsonFragment? json, Snid priorSnid, Qid priorQid, DateTime? clientDeviceTs)
    {
        if (!CheckNotNull(json))
        {
            return false;
        }

        json.PutEventTime(clientDeviceTs);
        // The network becomes a number and the Qid becomes text, under general value keys.
        // WriteAssociate uses the same two keys, but writes numbers to both.
        json.Put(Keys.Value2, (int)priorSnid);
        json.Put(Keys.Value3, priorQid.ToString());
        return true;
    }
}
