/*
 * Records who the player is: language, demographics, sign-in, linked accounts and friends.
 * Language, demographic and associate calls come in pairs: the public method passes
 * isAutoCollected as false to an internal overload, through which other code of the SDK can pass
 * true. The other methods call AddCall directly and leave its flag at the default, false. Validity
 * is judged on the created call, so no method here checks its arguments itself.
 */
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Logs the player's profile, accounts and friends.</content>
public partial class BatchedTrackService
{
    public override Task<Result> LogLanguage(
        string? language,
        int? value1,
        int? value2,
        Taxonomy? taxonomy,
        bool? isChanged,
        DateTime? clientDeviceTs) => LogLanguage(language, value1, value2, taxonomy, isChanged, clientDeviceTs, isAutoCollected: false);

    /// <summary>
    /// Metric and count fill {0} and {1} of the trace message and are listed again, by name, if the
    /// call is invalid.
    /// </summary>
    public override Task<Result> LogNumFriends(
        NumFriendsMetric metric, int numFriends, string? experimentName, DateTime? clientDeviceTs) => AddCall(
            "LogNumFriends called with metric {0}, numFriends {1}.",
            factory => factory.CreateNumFriendsTrack(metric, numFriends, experimentName, clientDeviceTs),
            formatArguments: () => $"{metric}{numFriends}{experimentName}{clientDeviceTs}",
            arg0: metric,
            arg1: numFriends);

    /// <summary>
    /// Friends can be given as two separate lists, friendQidList and friendPlayerIds. Both go to
    /// the factory unchanged; nothing here matches one with the other or compares their lengths.
    /// </summary>
    public override Task<Result> LogAppFriend(
        AppFriendAction action,
        Taxonomy? taxonomy,
        Qid[]? friendQidList,
        int? friendGameId,
        DateTime? clientDeviceTs,
        Pid[]? friendPlayerIds) => AddCall(
            "LogAppFriend called with action {0}.",
            factory => factory.CreateAppFriendTrack(action, taxonomy, friendQidList, friendGameId, clientDeviceTs, friendPlayerIds),
            formatArguments: () => $"{action}{taxonomy}{friendQidList}{friendGameId}{clientDeviceTs}{friendPlayerIds}",
            arg0: action);

    /// <summary>
    /// Forwards 22 arguments by position. Many neighbours share a type, such as ageMax and ageMin
    /// or city and state, so a wrong order compiles and puts values into the wrong fields.
    /// </summary>
    public override Task<Result> LogDemographic(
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
        DateTime? clientDeviceTs) =>
        LogDemographic(
            age, firstName, lastName, userName, gender, email, locale, timezone, ageMax, ageMin, birthdate, city, state, country, zip, ip,
            ipCountry, phone, pictureUrl, emailStatus, education, clientDeviceTs, isAutoCollected: false);

    /// <summary>
    /// The trace message contains none of the arguments. They are turned into text only for an
    /// invalid call, and only while LogInvalidTrackCalls is on.
    /// </summary>
    public override Task<Result> LogAuth(
        string? authFlow,
        DateTime? authTime,
        string? ip,
        bool? ssoStatus,
        Snuid? connectedSnUid,
        Snid? connectedSnid,
        Qid? connectedQid,
        string? sessionId,
        DateTime? clientDeviceTs) => AddCall(
            "LogAuth called.",
            factory => factory.CreateAuthTrack(
                authFlow, authTime, ip, ssoStatus, connectedSnUid, connectedSnid, connectedQid, sessionId, clientDeviceTs),
            formatArguments: () =>
                $"{authFlow}{authTime}{ip}{ssoStatus}{connectedSnUid}{connectedSnid}{connectedQid}{sessionId}{clientDeviceTs}");

    /// <summary>
    /// isAutoCollected: false is what leads to the internal overload; without it the call would
    /// resolve to this method again.
    /// </summary>
    public override Task<Result> LogAssociate(
        string? attribute,
        string? value1,
        Taxonomy? taxonomy,
        long? value2,
        long? value3,
        string? value4,
        DateTime? clientDeviceTs,
        Snid? overrideSnid,
        Qid? qid) =>
        LogAssociate(attribute, value1, taxonomy, value2, value3, value4, clientDeviceTs, overrideSnid, qid, isAutoCollected: false);

    /// <summary>
    /// encryptFields is handed to the factory together with the plain key and values; nothing is
    /// encrypted in this method. The parameter names differ from those of LogAssociate, and so do
    /// the names in the log, which are taken from the expressions in braces.
    /// </summary>
    public override Task<Result> LogEncryptAssociate(
        string[]? encryptFields,
        string? key,
        string? value,
        Taxonomy? taxonomy,
        long? value3,
        string? value4,
        DateTime? clientDeviceTs,
        Snid? overrideSnid,
        Qid? qid) => AddCall(
            "LogEncryptAssociate called.",
            factory => factory.CreateEncryptAssociateTrack(
                encryptFields, key, value, taxonomy, value3, value4, clientDeviceTs, overrideSnid, qid),
            formatArguments: () => $"{encryptFields}{key}{value}{taxonomy}{value3}{value4}{clientDeviceTs}{overrideSnid}{qid}");

    /// <summary>
    /// Takes only the prior network and ID; the current ones are not among the arguments.
    /// </summary>
    public override Task<Result> LogSocialNetworkTransition(Snid priorSnid, Qid priorQid, DateTime? clientDeviceTs) => AddCall(
        "LogSocialNetworkTransition called.",
        factory => factory.CreateSocialNetworkTransitionTrack(priorSnid, priorQid, clientDeviceTs),
        formatArguments: () => $"{priorSnid}{priorQid}{clientDeviceTs}");

    /// <summary>
    /// The language is passed by position after the flag and so becomes arg0, the {0} of the trace
    /// message. A null language still reaches the factory, and the call it returns decides whether
    /// the result is success or PreconditionFailed.
    /// </summary>
    internal override Task<Result> LogLanguage(
        string? language,
        int? value1,
        int? value2,
        Taxonomy? taxonomy,
        bool? isChanged,
        DateTime? clientDeviceTs,
        bool isAutoCollected) => AddCall(
            "LogLanguage called with language {0}.",
            factory => factory.CreateLanguageTrack(language, value1, value2, taxonomy, isChanged, clientDeviceTs),
            formatArguments: () => $"{language}{value1}{value2}{taxonomy}{isChanged}{clientDeviceTs}",
            isAutoCollected,
            language);

    /// <summary>
    /// A new field has to be added in step to both overloads, the forwarding call, the factory call
    /// and the log template. The template is split in two only for length: the compiler feeds 13
    /// and 9 arguments to the same handler, which gives one list of up to 22 entries.
    /// </summary>
    internal override Task<Result> LogDemographic(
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
        DateTime? clientDeviceTs,
        bool isAutoCollected) => AddCall(
            "LogDemographic called.",
            factory => factory.CreateDemographicTrack(
                age, firstName, lastName, userName, gender, email, locale, timezone, ageMax, ageMin, birthdate, city, state, country, zip,
                ip, ipCountry, phone, pictureUrl, emailStatus, education, clientDeviceTs),
            formatArguments: () =>
                $"{age}{firstName}{lastName}{userName}{gender}{email}{locale}{timezone}{ageMax}{ageMin}{birthdate}{city}{state}"
                + $"{country}{zip}{ip}{ipCountry}{phone}{pictureUrl}{emailStatus}{education}{clientDeviceTs}",
            isAutoCollected);

    /// <summary>
    /// value2 and value3 are numbers while value1 and value4 are text, so only a swap within such a
    /// pair would go unnoticed by the compiler. The flag is the last argument, as no trace argument
    /// follows.
    /// </summary>
    internal override Task<Result> LogAssociate(
        string? attribute,
        string? value1,
        Taxonomy? taxonomy,
        long? value2,
        long? value3,
        string? value4,
        DateTime? clientDeviceTs,
        Snid? overrideSnid,
        Qid? qid,
        bool isAutoCollected) => AddCall(
            "LogAssociate called.",
            factory => factory.CreateAssociateTrack(attribute, value1, taxonomy, value2, value3, value4, clientDeviceTs, overrideSnid, qid),
            formatArguments: () => $"{attribute}{value1}{taxonomy}{value2}{value3}{value4}{clientDeviceTs}{overrideSnid}{qid}",
            isAutoCollected);
}
