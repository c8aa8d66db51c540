using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// Tells the studio's compliance backend what players decide, and asks it for their data. Each call ends in one of its callbacks, in time.
/// </summary>
public interface IComplianceRestInternal
{
    /// <summary>The id under which the publisher knows the player, from the next call on.</summary>
    void SetDefaultQid(string? qid);

    void SetDefaultUserId(string? userId);

    void SetDefaultSegments(string? segments);

    void PostGetLastAmendedLegal(Action<PostGetLastAmendedLegalResponse> onSuccess, Action<URApiError> onFail);

    void PostGetUserData(string? email, Action<PostGetUserDataResponse> onSuccess, Action<URApiError> onFail);

    void PostGetUserData(Action<PostGetUserDataResponse> onSuccess, Action<URApiError> onFail);

    void PostAcceptTOS(Action<PostAcceptTOSResponse> onSuccess, Action<URApiError> onFail);

    void PostGDPRAcceptConsent(Action<PostGDPRAcceptConsentResponse> onSuccess, Action<URApiError> onFail);

    void PostGDPRDenyConsent(Action<PostGDPRDenyConsentResponse> onSuccess, Action<URApiError> onFail);

    void PostAgeGateData(
        string? collectionTimeRfc3339,
        string ageOption,
        string? countryCode,
        Action<PostAgeGateDataResponse> onSuccess,
        Action<URApiError> onFail);

    void PostCCPAAcceptConsent(Action<PostCCPAAcceptConsentResponse> onSuccess, Action<URApiError> onFail);

    void PostCCPADenyConsent(Action<PostCCPADenyConsentResponse> onSuccess, Action<URApiError> onFail);

    void PostShowPersonalData(string email, Action<PostShowPersonalDataResponse> onSuccess, Action<URApiError> onFail);

    void PostVerifyMail(string email, string verificationCode, Action<PostVerifyMailResponse> onSuccess, Action<URApiError> onFail);

    /// <param name="account">Another account to delete than the player's own, which then stays as it is.</param>
    void PostDeletePersonalData(
        bool isTOSAccepted,
        bool? isGDPRConsentAccepted,
        Action<PostDeletePersonalDataResponse> onSuccess,
        Action<URApiError> onFail,
        string? account = null);
}
