namespace Quenza.Qdk.Services.Identity;

/// <summary>The reason why a request to the identity service failed.</summary>
public enum IdentityServiceErrorCategory
{
    /// <summary>The service returned an unknown error, or the request was cancelled or threw an exception.</summary>
    Unknown = 0,

    /// <summary>An argument or a session was missing, so no request was sent.</summary>
    PreconditionFailure = 1,
    InvalidAppId = 2,
    AuthMalformed = 3,
    ExternalLoginNotAttached = 4,
    InvalidExtToken = 5,
    Secure = 6,
    NotFound = 7,
    Inactive = 8,
    ExtLoginAttachedToDifferentAccount = 9,
    AuthMethodAlreadyAttached = 10,
    ServerInternal = 11,
    MalformedRequest = 12,

    /// <summary>The response could not be read.</summary>
    RequestParseException = 13,
    SecurityChallenge = 14,
    LoginAttachedToDifferentUserAccount = 15,

    /// <summary>The server could not be reached or did not respond in time.</summary>
    NoConnection = 16,
    MigrationFailed = 17,
    InvalidEmailAddress = 18,
    InvalidAuthCode = 19,
    AccountAlreadyExists = 20,
    EmailUpdateRequestExpired = 21,
    InvalidCaptcha = 22,
    RequestDenied = 23,
    InvalidInstallCredentials = 24,
    ExternalServiceFailure = 25,
    AlreadyVerified = 26,
    ExpiredExtToken = 27,
    AccessDenied = 28,
    AnonymousAccount = 29,
    FbMappingNotFound = 30,
    ExtLoginNotConnected = 31,
    AccountNotAttached = 32,
    InvalidExtLoginQid = 33,
    InvalidAdvertisingMetadata = 34,
    InvalidSsoToken = 35,
    InvalidAuthToken = 36,

    /// <summary>An alias for <see cref="InvalidAuthToken"/>. Messages and statistics use this name.</summary>
    /// <remarks>
    /// Do not move this member. Because of its position, the runtime returns this name when the value is converted to a string.
    /// </remarks>
    InvalidQisToken = InvalidAuthToken,
    InvalidAuthType = 37,
    MissingPassword = 38,
    RecoverVerifiedAccountWithPasswordFailed = 39,
    InvalidPassword = 40,
    EmailNotFound = 41,
    NoProviderLoginAttached = 42,
    NoPasswordAttached = 43,
    UndeliverableEmailAddress = 44,
    AccountVerificationFailed = 45,
    MigratingAccountExists = 46,
    MigrationQidMismatch = 47,
    RollbackFailed = 48,
    AttachDiffDraftFailed = 49,
    PasswordTypeNotSupported = 50,
    SessionExpired = 51,
    Incomplete = 52,
    Canceled = 53,
    Complete = Canceled,
    InvalidSession = 54,
    PasswordUnchanged = 55,
    PasswordMalformed = 56,
    PlatformAuthConflict = 57,
    EmailAuthTokenExpired = 58,
    AuthCodeExpired = 59,
    AuthCodeNotFound = 60,
    AuthCodeMaxAttempts = 61,
    AccountBanned = 62,
    AccountBanNotFound = 63,
    ConfirmationRequest = 64,
    ConfirmationInvalid = 65,
    SiwaAlreadyMigrated = 66,
    MigrationCredentialsExist = 67,
    ServiceError = 68,

    /// <summary>The gateway rejected the request for a reason that does not have its own category.</summary>
    ZavError = 69,
    Timeout = 70,
    ServiceUnavailable = 71,
    ZavConfigurationError = 72,
}
