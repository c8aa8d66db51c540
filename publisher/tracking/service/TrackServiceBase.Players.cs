/*
 * Declares the calls that log a player's language, friends, personal details, sign-ins and linked
 * accounts. The public methods are abstract, so storing and sending the data is left to the
 * concrete service. Language, demographic and associate calls also have an internal overload with
 * an auto-collected flag. By default it discards the flag and returns the public method's task, so
 * overriding the public method alone handles both paths.
 */
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Logs the player's profile, accounts and friends.</content>
public abstract partial class TrackServiceBase
{
    public abstract Task<Result> LogLanguage(
        string? language,
        int? value1 = null,
        int? value2 = null,
        Taxonomy? taxonomy = null,
        bool? isChanged = null,
        DateTime? clientDeviceTs = null);

    public abstract Task<Result> LogNumFriends(
        NumFriendsMetric metric, int numFriends, string? experimentName = null, DateTime? clientDeviceTs = null);

    /// <summary>
    /// Takes friendPlayerIds in the abstract method itself, so each implementation receives them
    /// without a second overload. The taxonomy and friendQidList have no default and must be
    /// passed, even if they are null.
    /// </summary>
    public abstract Task<Result> LogAppFriend(
        AppFriendAction action,
        Taxonomy? taxonomy,
        Qid[]? friendQidList,
        int? friendGameId = null,
        DateTime? clientDeviceTs = null,
        Pid[]? friendPlayerIds = null);

    /// <summary>
    /// The age is a plain int, so a caller cannot leave it out or pass null, unlike the optional
    /// ageMax and ageMin. The maximum comes before the minimum: positional values must be given as
    /// 24, 18 and not 18, 24.
    /// </summary>
    public abstract Task<Result> LogDemographic(
        int age,
        string? firstName,
        string? lastName,
        string? userName,
        Gender gender,
        string? email = null,
        string? locale = null,
        string? timezone = null,
        int? ageMax = null,
        int? ageMin = null,
        DateTime? birthdate = null,
        string? city = null,
        string? state = null,
        string? country = null,
        string? zip = null,
        string? ip = null,
        string? ipCountry = null,
        string? phone = null,
        string? pictureUrl = null,
        bool? emailStatus = null,
        string? education = null,
        DateTime? clientDeviceTs = null);

    public abstract Task<Result> LogAuth(
        string? authFlow,
        DateTime? authTime = null,
        string? ip = null,
        bool? ssoStatus = null,
        Snuid? connectedSnUid = null,
        Snid? connectedSnid = null,
        Qid? connectedQid = null,
        string? sessionId = null,
        DateTime? clientDeviceTs = null);

    /// <summary>
    /// The values alternate in type: value1 and value4 are strings, value2 and value3 are numbers.
    /// LogEncryptAssociate takes only one number, which is named value3.
    /// </summary>
    public abstract Task<Result> LogAssociate(
        string? attribute,
        string? value1,
        Taxonomy? taxonomy = null,
        long? value2 = null,
        long? value3 = null,
        string? value4 = null,
        DateTime? clientDeviceTs = null,
        Snid? overrideSnid = null,
        Qid? qid = null);

    /// <summary>Logs an "associate" track call. The server encrypts the fields listed in <paramref name="encryptFields"/>.</summary>
    public abstract Task<Result> LogEncryptAssociate(
        string[]? encryptFields,
        string? key,
        string? value,
        Taxonomy? taxonomy = null,
        long? value3 = null,
        string? value4 = null,
        DateTime? clientDeviceTs = null,
        Snid? overrideSnid = null,
        Qid? qid = null);

    /// <summary>
    /// Takes only the account the player had before. Both parts of that identity are required, and
    /// the new account is not an argument.
    /// </summary>
    public abstract Task<Result> LogSocialNetworkTransition(Snid priorSnid, Qid priorQid, DateTime? clientDeviceTs = null);

    internal virtual Task<Result> LogLanguage(
        string? language,
        int? value1,
        int? value2,
        Taxonomy? taxonomy,
        bool? isChanged,
        DateTime? clientDeviceTs,
        bool isAutoCollected) => LogLanguage(language, value1, value2, taxonomy, isChanged, clientDeviceTs);

    /// <summary>
    /// Forwards 22 arguments in the order of the public method. Many neighbours share a type, such
    /// as city, state, country and zip, so a new parameter must be added at the same position in
    /// both signatures and in this call.
    /// </summary>
    internal virtual Task<Result> LogDemographic(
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
        bool isAutoCollected) =>
        LogDemographic(
            age, firstName, lastName, userName, gender, email, locale, timezone, ageMax, ageMin, birthdate, city, state, country, zip, ip,
            ipCountry, phone, pictureUrl, emailStatus, education, clientDeviceTs);

    /// <summary>
    /// Override this overload if automatic calls need different handling; overriding only the
    /// public one leaves no way to see isAutoCollected.
    /// </summary>
    internal virtual Task<Result> LogAssociate(
        string? attribute,
        string? value1,
        Taxonomy? taxonomy,
        long? value2,
        long? value3,
        string? value4,
        DateTime? clientDeviceTs,
        Snid? overrideSnid,
        Qid? qid,
        bool isAutoCollected) => LogAssociate(attribute, value1, taxonomy, value2, value3, value4, clientDeviceTs, overrideSnid, qid);
}
