/*
 * Builds tracking calls about a player's profile, sign-in, linked attributes, friends and social
 * actions. Each call is made by giving Create a TrackApi value and a lambda, which copies the
 * arguments into a TrackUtils writer and reports through its bool whether a call should exist. The
 * short social overload goes through the long one, and the other methods reach Create directly.
 * Results can be null, so callers have to check them before use.
 */
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Creates calls about the player's profile, accounts and friends.</content>
public partial class JsonTrackCallFactory
{
    /// <summary>
    /// metric and numFriends are always supplied, and a count of zero is passed to the writer like
    /// any other number. Only the experiment name and the device time may be null.
    /// </summary>
    public override TrackCallBase? CreateNumFriendsTrack(
        NumFriendsMetric metric, int numFriends, string? experimentName, DateTime? clientDeviceTs) => Create(
            TrackApi.LogNumFriends,
            json => TrackUtils.WriteNumFriends(json, metric, numFriends, experimentName, clientDeviceTs));

    /// <summary>
    /// Accepts friends both as Qid values and as player ids. The two arrays are independent here:
    /// either may be null, and their lengths are not compared before the writer gets them.
    /// </summary>
    public override TrackCallBase? CreateAppFriendTrack(
        AppFriendAction action,
        Taxonomy? taxonomy,
        Qid[]? friendQidList,
        int? friendGameId,
        DateTime? clientDeviceTs,
        Pid[]? friendPlayerIds) => Create(
            TrackApi.LogAppFriend,
            json => TrackUtils.WriteAppFriend(json, action, taxonomy, friendQidList, friendGameId, clientDeviceTs, friendPlayerIds));

    /// <summary>
    /// age is a plain int, so a caller can't pass null for it, while the range and the birth date
    /// are optional. Note that ageMax comes before ageMin: for a range of 18 to 24 the arguments
    /// are 24, then 18. Both are int?, so the reverse order compiles too.
    /// </summary>
    public override TrackCallBase? CreateDemographicTrack(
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
        DateTime? clientDeviceTs) => Create(
            TrackApi.LogDemographic,
            json => TrackUtils.WriteDemographic(
                json, age, firstName, lastName, userName, gender, email, locale, timezone, ageMax, ageMin, birthdate, city, state, country,
                zip, ip, ipCountry, phone, pictureUrl, emailStatus, education, clientDeviceTs));

    /// <summary>
    /// Takes two separate times: authTime belongs to the sign-in data, and clientDeviceTs is the
    /// last argument, as in the other calls. Both are DateTime?, so keep their positions when
    /// adding a parameter between them.
    /// </summary>
    public override TrackCallBase? CreateAuthTrack(
        string? authFlow,
        DateTime? authTime,
        string? ip,
        bool? ssoStatus,
        Snuid? connectedSnUid,
        Snid? connectedSnid,
        Qid? connectedQid,
        string? sessionId,
        DateTime? clientDeviceTs) => Create(
            TrackApi.LogAuth,
            json => TrackUtils.WriteAuth(
                json, authFlow, authTime, ip, ssoStatus, connectedSnUid, connectedSnid, connectedQid, sessionId, clientDeviceTs));

    /// <summary>
    /// Mixes types in its numbered values: value1 and value4 are strings, while value2 and value3
    /// are long?. overrideSnid and qid come after the time and may be null.
    /// </summary>
    public override TrackCallBase? CreateAssociateTrack(
        string? attribute,
        string? value1,
        Taxonomy? taxonomy,
        long? value2,
        long? value3,
        string? value4,
        DateTime? clientDeviceTs,
        Snid? overrideSnid,
        Qid? qid) => Create(
            TrackApi.LogAssociate,
            json => TrackUtils.WriteAssociate(
                json, attribute, value1, taxonomy, value2, value3, value4, clientDeviceTs, overrideSnid, qid));

    /// <summary>
    /// Hands encryptFields to the writer unchanged and transforms no value in this method. The
    /// numbering skips from value to value3, so don't line the arguments up with
    /// CreateAssociateTrack by number: that method has one more long? before its value3.
    /// </summary>
    public override TrackCallBase? CreateEncryptAssociateTrack(
        string[]? encryptFields,
        string? key,
        string? value,
        Taxonomy? taxonomy,
        long? value3,
        string? value4,
        DateTime? clientDeviceTs,
        Snid? overrideSnid,
        Qid? qid) => Create(
            TrackApi.LogEncryptAssociate,
            json => TrackUtils.WriteEncryptAssociate(
                json, encryptFields, key, value, taxonomy, value3, value4, clientDeviceTs, overrideSnid, qid));

    /// <summary>
    /// Supplies null for targetPlayerIds and returns whatever the longer overload returns. The
    /// named argument is needed to reach that overload, since the first twelve arguments alone
    /// match this method and would make it recurse.
    /// </summary>
    public override TrackCallBase? CreateSocialTrack(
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
        CreateSocialTrack(
            action, targetQidList, taxonomy, actionObject, amount, attribute1, sampleByUser, sampleRate, targetClientId, targetGameId,
            targetSnid, clientDeviceTs, targetPlayerIds: null);

    /// <summary>
    /// Receives the calls from the short form as well, so a change to the written fields affects
    /// callers with and without player ids. Null target lists are passed on without a check.
    /// </summary>
    public override TrackCallBase? CreateSocialTrack(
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
        Pid[]? targetPlayerIds) => Create(
            TrackApi.LogSocial,
            json => TrackUtils.WriteSocial(
                json, action, targetQidList, taxonomy, actionObject, amount, attribute1, sampleByUser, sampleRate, targetClientId,
                targetGameId, targetSnid, clientDeviceTs, targetPlayerIds));

    /// <summary>
    /// Requires the earlier network and the earlier Qid, and takes no parameter for the new ones.
    /// </summary>
    public override TrackCallBase? CreateSocialNetworkTransitionTrack(Snid priorSnid, Qid priorQid, DateTime? clientDeviceTs) => Create(
        TrackApi.LogSocialNetworkTransition,
        json => TrackUtils.WriteSocialNetworkTransition(json, priorSnid, priorQid, clientDeviceTs));
}
