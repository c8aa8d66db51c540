/*
 * Turns each compliance operation into a request object and a matching body, and passes both to
 * Send. Send completes the body with the language and the stored defaults, sets up the request
 * with the signing lifecycle, and posts it only if the body passes validation. The defaults are
 * shared by all operations and read at the time of each call, so a changed default affects later
 * calls only. SetDefaultUserId has to be called before the first operation, since a body without a
 * user ID is invalid; only a deletion can bring its own ID.
 */
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Adapter;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Internal;
using Api = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts.Api;

namespace Vrelworks.Framework.Services.Compliance;

/// <inheritdoc cref="IComplianceRestInternal"/>
public sealed class ComplianceRestInternal(
    string sharedSecret, IPlatformLayer platformLayer) : URApiInternalAbstract, IComplianceRestInternal
{
    private readonly ComplianceApiLifecycle _apiLifecycle = new(sharedSecret);
    /// <summary>
    /// A missing platform layer fails here at construction instead of at the first request, where
    /// Send needs it for the language.
    /// </summary>
    private readonly IPlatformLayer _platformLayer = platformLayer ?? throw new ArgumentNullException(nameof(platformLayer));
    private string? _qid;
    private string? _userId;
    private string? _segments;

    public void SetDefaultQid(string? qid) => _qid = qid;

    public void SetDefaultUserId(string? userId) => _userId = userId;

    public void SetDefaultSegments(string? segments) => _segments = segments;

    /// <summary>
    /// Replaces the default timeout of Send with a constant of its own.
    /// </summary>
    public void PostGetLastAmendedLegal(Action<PostGetLastAmendedLegalResponse> onSuccess, Action<URApiError> onFail) =>
        Send(new PostGetLastAmendedLegalRequest(), new PostGetLastAmendedLegalRequestData(), onSuccess, onFail, Api.HttpTimeout5F);

    /// <summary>
    /// The e-mail address is optional here: PostGetUserDataRequestData has no check for it, unlike
    /// the bodies for showing data and verifying the mail.
    /// </summary>
    public void PostGetUserData(string? email, Action<PostGetUserDataResponse> onSuccess, Action<URApiError> onFail) =>
        Send(new PostGetUserDataRequest(), new PostGetUserDataRequestData { Email = email }, onSuccess, onFail);

    public void PostGetUserData(Action<PostGetUserDataResponse> onSuccess, Action<URApiError> onFail) =>
        PostGetUserData(null, onSuccess, onFail);

    public void PostAcceptTOS(Action<PostAcceptTOSResponse> onSuccess, Action<URApiError> onFail) =>
        Send(new PostAcceptTOSRequest(), new PostAcceptTOSRequestData(), onSuccess, onFail);

    public void PostGDPRAcceptConsent(Action<PostGDPRAcceptConsentResponse> onSuccess, Action<URApiError> onFail) =>
        Send(new PostGDPRAcceptConsentRequest(), new PostGDPRConsentRequestData(), onSuccess, onFail);

    /// <summary>
    /// Accepting and denying send the same kind of body. The endpoint chosen by the request class
    /// is what tells the decision apart, so the two request classes must not be swapped. The CCPA
    /// pair works the same way.
    /// </summary>
    public void PostGDPRDenyConsent(Action<PostGDPRDenyConsentResponse> onSuccess, Action<URApiError> onFail) =>
        Send(new PostGDPRDenyConsentRequest(), new PostGDPRConsentRequestData(), onSuccess, onFail);

    /// <summary>
    /// The body rejects an empty collection time and an age option that PallixUKAADCConfig.AgeRange
    /// does not recognise. The country code is not checked and may be null.
    /// </summary>
    public void PostAgeGateData(
        string? collectionTimeRfc3339,
        string ageOption,
        string? countryCode,
        Action<PostAgeGateDataResponse> onSuccess,
        Action<URApiError> onFail) =>
        Send(
            new PostAgeGateDataRequest(),
            new PostAgeGateDataRequestData { AgeCollectedTime = collectionTimeRfc3339, AgeInput = ageOption, CountryCode = countryCode },
            onSuccess,
            onFail);

    public void PostCCPAAcceptConsent(Action<PostCCPAAcceptConsentResponse> onSuccess, Action<URApiError> onFail) =>
        Send(new PostCCPAAcceptConsentRequest(), new PostCCPAConsentRequestData(), onSuccess, onFail);

    public void PostCCPADenyConsent(Action<PostCCPADenyConsentResponse> onSuccess, Action<URApiError> onFail) =>
        Send(new PostCCPADenyConsentRequest(), new PostCCPAConsentRequestData(), onSuccess, onFail);

    public void PostShowPersonalData(string email, Action<PostShowPersonalDataResponse> onSuccess, Action<URApiError> onFail) =>
        Send(new PostShowPersonalDataRequest(), new PostShowPersonalDataRequestData { Email = email }, onSuccess, onFail);

    /// <summary>
    /// The body checks the address before the code, so if both are empty, the error names the
    /// address.
    /// </summary>
    public void PostVerifyMail(
        string email, string verificationCode, Action<PostVerifyMailResponse> onSuccess, Action<URApiError> onFail) =>
        Send(
            new PostVerifyMailRequest(),
            new PostVerifyMailRequestData { Email = email, EmailVerificationCode = verificationCode },
            onSuccess,
            onFail);

    /// <summary>
    /// The account fills both the user ID and the QID. With account "42", both are sent as "42" and
    /// the stored defaults stay unchanged; with null, Send inserts the defaults. An empty string is
    /// not null, so it is kept and fails validation as a missing user ID.
    /// </summary>
    public void PostDeletePersonalData(
        bool isTOSAccepted,
        bool? isGDPRConsentAccepted,
        Action<PostDeletePersonalDataResponse> onSuccess,
        Action<URApiError> onFail,
        string? account = null) =>
        Send(
            new PostDeletePersonalDataRequest(),
            new PostDeletePersonalDataRequestData
            {
                TosStatus = isTOSAccepted,
                GdprStatus = isGDPRConsentAccepted,
                UserId = account,
                Qid = account,
            },
            onSuccess,
            onFail);

    protected override IURApiLifecycle GetDefaultApiLifecycle() => _apiLifecycle;

    /// <summary>
    /// The constraint on TRes lets the response be created with its parameterless constructor.
    /// </summary>
    private void Send<TRes>(
        ComplianceRequestBase unconfiguredRequest,
        ComplianceRequestDataBase requestData,
        Action<TRes> onSuccess,
        Action<URApiError> onFail,
        float timeout = Api.HttpTimeout20F)
        where TRes : ComplianceResponseBase, new()
    {
        // Read for each request, so a changed system language takes effect with the next one.
        requestData.Language = _platformLayer.GetSystemLanguage();
        // Keeps an ID that the operation has set itself, as PostDeletePersonalData does for
        // another account. Segments, by contrast, are always overwritten with the default.
        requestData.UserId ??= _userId;
        requestData.Qid ??= _qid;
        requestData.Segments = _segments;

        // The body must be complete before it is handed over, because the lifecycle's OnSetBody
        // signs the values it finds. A user ID or language assigned later would not match the
        // signature.
        var request = SetupRequest(unconfiguredRequest, timeout: timeout, body: requestData, lifecycleHandler: _apiLifecycle);
        // An invalid body is never posted; onFail is passed along so that the caller can learn of
        // the error.
        if (ValidateBaseObject(requestData, onFail))
        {
            Post(request, onSuccess, onFail, _apiLifecycle);
        }
    }
}
