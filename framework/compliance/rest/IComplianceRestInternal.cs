using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// Sends the player's decisions to the studio's compliance backend, and requests or deletes the data that it stores about the player.
/// </summary>
/// <remarks>Each request calls one of its callbacks within a time limit.</remarks>
public interface IComplianceRestInternal
{
    /// <summary>Sets the player's publisher ID (QID) for all later requests.</summary>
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

    /// <param name="account">The ID of another account to delete instead of the player's current account.</param>
    void PostDeletePersonalData(
        bool isTOSAccepted,
        bool? isGDPRConsentAccepted,
        Action<PostDeletePersonalDataResponse> onSuccess,
        Action<URApiError> onFail,
        string? account = null);
}
