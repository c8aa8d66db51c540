/*
 * Declares how calls about the player's identity, sign-in, accounts and friends are created. The
 * abstract methods leave checking the arguments and building the call to the subclass. The one
 * method with a body is the longer CreateSocialTrack, which forwards to the abstract overload.
 * Nullable parameters are values that a caller can leave out, while the others, such as an age or
 * a metric, have to be supplied.
 */
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Creates calls about the player's profile, accounts and friends.</content>
public abstract partial class TrackCallFactoryBase
{
    public abstract TrackCallBase? CreateNumFriendsTrack(
        NumFriendsMetric metric, int numFriends, string? experimentName, DateTime? clientDeviceTs);

    /// <summary>
    /// There is no shorter overload without friendPlayerIds, so unlike targetPlayerIds in
    /// CreateSocialTrack, these IDs are not dropped by default: the subclass receives them and has
    /// to handle them.
    /// </summary>
    public abstract TrackCallBase? CreateAppFriendTrack(
        AppFriendAction action,
        Taxonomy? taxonomy,
        Qid[]? friendQidList,
        int? friendGameId,
        DateTime? clientDeviceTs,
        Pid[]? friendPlayerIds);

    /// <summary>
    /// Many neighbouring parameters have the same type, so swapped arguments still compile. Note
    /// that ageMax comes before ageMin. Named arguments avoid such mix-ups.
    /// </summary>
    public abstract TrackCallBase? CreateDemographicTrack(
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
        DateTime? clientDeviceTs);

    public abstract TrackCallBase? CreateAuthTrack(
        string? authFlow,
        DateTime? authTime,
        string? ip,
        bool? ssoStatus,
        Snuid? connectedSnUid,
        Snid? connectedSnid,
        Qid? connectedQid,
        string? sessionId,
        DateTime? clientDeviceTs);

    public abstract TrackCallBase? CreateAssociateTrack(
        string? attribute,
        string? value1,
        Taxonomy? taxonomy,
        long? value2,
        long? value3,
        string? value4,
        DateTime? clientDeviceTs,
        Snid? overrideSnid,
        Qid? qid);

    /// <summary>
    /// The numbering differs from CreateAssociateTrack: the text is called value instead of value1,
    /// and there is no value2, so the only number is value3.
    /// </summary>
    public abstract TrackCallBase? CreateEncryptAssociateTrack(
        string[]? encryptFields,
        string? key,
        string? value,
        Taxonomy? taxonomy,
        long? value3,
        string? value4,
        DateTime? clientDeviceTs,
        Snid? overrideSnid,
        Qid? qid);

    public abstract TrackCallBase? CreateSocialTrack(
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
        DateTime? clientDeviceTs);

    /// <summary>
    /// The twelve arguments passed on select the abstract overload, so this method does not call
    /// itself. Unless a subclass overrides it, a call with targetPlayerIds but a null targetQidList
    /// reaches the abstract overload without any target.
    /// </summary>
    public virtual TrackCallBase? CreateSocialTrack(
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
        CreateSocialTrack(
            action,
            targetQidList,
            taxonomy,
            actionObject,
            amount,
            attribute1,
            sampleByUser,
            sampleRate,
            targetClientId,
            targetGameId,
            targetSnid,
            clientDeviceTs);

    /// <summary>
    /// Both parts of the prior identity are non-nullable, so a caller that knows only the network
    /// or only the ID cannot use this method.
    /// </summary>
    public abstract TrackCallBase? CreateSocialNetworkTransitionTrack(Snid priorSnid, Qid priorQid, DateTime? clientDeviceTs);
}
