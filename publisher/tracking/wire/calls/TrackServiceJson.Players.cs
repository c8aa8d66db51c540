/*
 * Sends what is known about the player: language, friends, profile, sign-ins and linked accounts.
 * The plain calls only hand a body writer to SendCall, which builds, completes and posts the
 * request. Sign-ins and network changes first run checks of their own, so they can fail with the
 * precondition error before SendCall logs or counts anything. Those checks sit inside a RunSafely
 * of their own, because the one in SendCall covers only what happens after SendCall is reached.
 */
using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Sends the player's profile, accounts and friends.</content>
public partial class TrackServiceJson
{
    public override Task<Result> LogLanguage(
        string? language, int? value1, int? value2, Taxonomy? taxonomy, bool? isChanged, DateTime? clientDeviceTs) => SendCall(
            TrackApi.LogLanguage,
            json => TrackUtils.WriteLanguage(json, language, value1, value2, taxonomy, isChanged, clientDeviceTs),
            "LogLanguage called with language {0}.",
            language);

    public override Task<Result> LogNumFriends(
        NumFriendsMetric metric, int numFriends, string? experimentName, DateTime? clientDeviceTs) => SendCall(
            TrackApi.LogNumFriends,
            json => TrackUtils.WriteNumFriends(json, metric, numFriends, experimentName, clientDeviceTs),
            "LogNumFriends called with metric {0}.",
            metric);

    /// <summary>
    /// The Qid list and the player ID list are passed on side by side. Neither is checked here, so
    /// both may be null.
    /// </summary>
    public override Task<Result> LogAppFriend(
        AppFriendAction action,
        Taxonomy? taxonomy,
        Qid[]? friendQidList,
        int? friendGameId,
        DateTime? clientDeviceTs,
        Pid[]? friendPlayerIds) => SendCall(
            TrackApi.LogAppFriend,
            json => TrackUtils.WriteAppFriend(json, action, taxonomy, friendQidList, friendGameId, clientDeviceTs, friendPlayerIds),
            "LogAppFriend called with action {0}.",
            action);

    /// <summary>
    /// No argument is passed to the trace message, so the profile's personal data does not appear
    /// in it.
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
        DateTime? clientDeviceTs) => SendCall(
            TrackApi.LogDemographic,
            json => TrackUtils.WriteDemographic(
                json, age, firstName, lastName, userName, gender, email, locale, timezone, ageMax, ageMin, birthdate, city, state, country,
                zip, ip, ipCountry, phone, pictureUrl, emailStatus, education, clientDeviceTs),
            "LogDemographic called.");

    /// <summary>
    /// Requires a session, an authFlow and a sessionId. The other values may be null as far as this
    /// method is concerned.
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
        DateTime? clientDeviceTs) => RunSafely(
            () =>
            {
                var checks = default(MultiPreconditions);
                checks.NotNull(_serviceClient.Session, "serviceClient.Session");
                checks.NotNull(authFlow, nameof(authFlow));
                checks.NotNull(sessionId, nameof(sessionId));
                // Read only after all three checks, so a missing session does not stop the other
                // two from running.
                if (!checks.IsSuccessful)
                {
                    // Returned before SendCall, so the failed call is not traced and does not
                    // raise the track hooks.
                    return PreconditionFailedTask;
                }

                // The body writer can still refuse the data here, which gives the same
                // precondition error as the checks above.
                return SendCall(
                    TrackApi.LogAuth,
                    json => TrackUtils.WriteAuth(
                        json, authFlow, authTime, ip, ssoStatus, connectedSnUid, connectedSnid, connectedQid, sessionId, clientDeviceTs),
                    "LogAuth called.");
            },
            static _ => CreateError(ExceptionMessage));

    /// <summary>
    /// A null overrideSnid or qid is handed to the body writer unchanged; this method puts no
    /// session value in its place.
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
        Qid? qid) => SendCall(
            TrackApi.LogAssociate,
            json => TrackUtils.WriteAssociate(json, attribute, value1, taxonomy, value2, value3, value4, clientDeviceTs, overrideSnid, qid),
            "LogAssociate called.");

    public override Task<Result> LogEncryptAssociate(
        string[]? encryptFields,
        string? key,
        string? value,
        Taxonomy? taxonomy,
        long? value3,
        string? value4,
        DateTime? clientDeviceTs,
        Snid? overrideSnid,
        Qid? qid) => SendCall(
            TrackApi.LogEncryptAssociate,
            json => TrackUtils.WriteEncryptAssociate(
                json, encryptFields, key, value, taxonomy, value3, value4, clientDeviceTs, overrideSnid, qid),
            "LogEncryptAssociate called.");

    /// <summary>
    /// The prior network and Qid are not optional in the signature, so only the session is checked
    /// here.
    /// </summary>
    public override Task<Result> LogSocialNetworkTransition(Snid priorSnid, Qid priorQid, DateTime? clientDeviceTs) => RunSafely(
        () =>
        {
            // Without this check, a missing session would not be noticed before SendCall, which
            // traces and counts the call first.
            if (!Preconditions.NotNull(_serviceClient.Session, "serviceClient.Session"))
            {
                return PreconditionFailedTask;
            }

            return SendCall(
                TrackApi.LogSocialNetworkTransition,
                json => TrackUtils.WriteSocialNetworkTransition(json, priorSnid, priorQid, clientDeviceTs),
                "LogSocialNetworkTransition called.");
        },
        static _ => CreateError(ExceptionMessage));
}
