/*
 * Checks against fixed tables how errors are translated between IdentityError and the enums of the
 * other sign-in interfaces. The conversions are called without a class name because they come from
 * the static import of AuthenticationFlowUtils. Two public tables feed theories row by row: one
 * leads from an identity error to five other enums, the other from service category numbers to an
 * identity error. A private array is compared in one go with the conversions of the LoginError
 * values. The tests share only these tables and change nothing, so their order does not matter,
 * but a changed conversion needs a changed table.
 */
using Quenza.Authentication;
using Quenza.Qdk.Services.Identity;
using Xunit;
using static Quenza.Authentication.AuthenticationFlowUtils;

namespace Publisher.Tests.SignIn;

/// <summary>Tests the conversions between the error types of the sign-in interfaces.</summary>
public class IdentityErrorConversionTests
{
    /// <summary>The result for categories without a corresponding identity error. No category is converted to this error.</summary>
    private const IdentityError DefaultError = IdentityError.NotLoggedIn;

    /// <summary>The identity errors, each with the corresponding errors of the older interfaces.</summary>
    public static TheoryData<IdentityError, LoginError, AuthSecretError, VerifyError, ImpersonateError, LogoutError> Errors { get; } = new()
    {
        { IdentityError.Unknown, LoginError.Unknown, AuthSecretError.ServiceError, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.AccountBanned, LoginError.AccountBanned, AuthSecretError.AccountBanned, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.AccountNotFound, LoginError.AccountNotFound, AuthSecretError.NotFound, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.AccountInactive, LoginError.AccountInactive, AuthSecretError.Inactive, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.AlreadyVerified, LoginError.Unknown, AuthSecretError.Unknown, VerifyError.AlreadyVerified, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.AttachConflict, LoginError.AuthMethodAlreadyAttached, AuthSecretError.AttachConflict, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.AuthenticationCodeInvalid, LoginError.RequestAuthCodeError, AuthSecretError.Invalid, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.AuthenticationCodeExpired, LoginError.Unknown, AuthSecretError.Expired, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.AuthenticationMethodAlreadyAttached, LoginError.AuthMethodAlreadyAttached, AuthSecretError.AttachConflict, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.AuthenticationTokenInvalid, LoginError.InvalidAuthToken, AuthSecretError.InvalidAuthToken, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.Canceled, LoginError.SecuringCanceledLogin, AuthSecretError.Cancel, VerifyError.Cancelled, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.CaptchaVerificationFailed, LoginError.CaptchaVerificationFailed, AuthSecretError.Invalid, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.ChannelNotConfigured, LoginError.ChannelNotConfigured, AuthSecretError.Unknown, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.ChannelLoginFailed, LoginError.ChannelFailedLogin, AuthSecretError.Unknown, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.ChannelLogoutFailed, LoginError.Unknown, AuthSecretError.Unknown, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.ConfirmationInvalid, LoginError.ConfirmationInvalid, AuthSecretError.Unknown, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.ConnectionFailed, LoginError.NoConnection, AuthSecretError.NoConnection, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.CredentialsFailure, LoginError.CredentialsFailure, AuthSecretError.Unknown, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.EmailAddressInvalid, LoginError.InvalidEmailAddress, AuthSecretError.InvalidEmailAddress, VerifyError.UndeliverableEmailAddress, ImpersonateError.InvalidEmailAddress, LogoutError.Unknown },
        { IdentityError.EmailAddressUndeliverable, LoginError.UndeliverableEmailAddress, AuthSecretError.UndeliverableEmailAddress, VerifyError.UndeliverableEmailAddress, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.EmailAuthenticationExpired, LoginError.EmailUpdateRequestExpired, AuthSecretError.Expired, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.ExternalTokenInvalid, LoginError.InvalidExtToken, AuthSecretError.Unknown, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.FailedDueToImpersonation, LoginError.Impersonating, AuthSecretError.Unknown, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.ImplementationError, LoginError.Unknown, AuthSecretError.Unknown, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.InstallCredentialsInvalid, LoginError.InvalidInstallCredentials, AuthSecretError.Unknown, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.LoginNotAvailable, LoginError.NoLoginAvailable, AuthSecretError.Unknown, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.MigrationCredentialsExist, LoginError.MigrationCredentialsExist, AuthSecretError.Unknown, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.NotLoggedIn, LoginError.Unknown, AuthSecretError.Unknown, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.NotLoggedIn },
        { IdentityError.OperationIncomplete, LoginError.Unknown, AuthSecretError.Unknown, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.Preconditions, LoginError.Preconditions, AuthSecretError.Preconditions, VerifyError.Preconditions, ImpersonateError.Preconditions, LogoutError.Preconditions },
        { IdentityError.PlatformAuthenticationConflict, LoginError.Unknown, AuthSecretError.Unknown, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.RequestDenied, LoginError.RequestDenied, AuthSecretError.RequestDenied, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.SecurityChallengeRequested, LoginError.SecurityChallenge, AuthSecretError.Preconditions, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.SecondaryDeviceLoginInitializationFailed, LoginError.SecondaryDeviceLoginInitializationFailed, AuthSecretError.Unknown, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.ServiceError, LoginError.ServiceError, AuthSecretError.ServiceError, VerifyError.ServiceError, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.ServerInternal, LoginError.ServerInternal, AuthSecretError.ServerInternal, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.ServerResponseInvalid, LoginError.DataMalformed, AuthSecretError.DataMalformed, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.ServiceTimeout, LoginError.ServerInternal, AuthSecretError.ServerInternal, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.SessionExpired, LoginError.Unknown, AuthSecretError.Expired, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.SessionInvalid, LoginError.InvalidSession, AuthSecretError.Invalid, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.VerificationMethodInvalid, LoginError.InvalidVerificationMethod, AuthSecretError.Unknown, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.VerificationFailed, LoginError.Unknown, AuthSecretError.Unknown, VerifyError.NotVerifiable, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.EmailAlreadyAttributed, LoginError.Unknown, AuthSecretError.Unknown, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.EmailAttributionFailed, LoginError.Unknown, AuthSecretError.Unknown, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
        { IdentityError.NoAccountForEmailAttribution, LoginError.Unknown, AuthSecretError.Unknown, VerifyError.Unknown, ImpersonateError.Unknown, LogoutError.Unknown },
    };

    /// <summary>The identity errors, each with the <see cref="IdentityServiceErrorCategory"/> numbers that are converted to it.</summary>
    public static TheoryData<IdentityError, int[]> Categories { get; } = new()
    {
        { IdentityError.AccountBanned, [62] },
        { IdentityError.AccountNotFound, [7, 32] },
        { IdentityError.AccountInactive, [8] },
        { IdentityError.AlreadyVerified, [26] },
        { IdentityError.AttachConflict, [9, 15, 20] },
        { IdentityError.AuthenticationCodeInvalid, [19, 60, 61] },
        { IdentityError.AuthenticationCodeExpired, [59] },
        { IdentityError.AuthenticationMethodAlreadyAttached, [10] },
        { IdentityError.AuthenticationTokenInvalid, [36] },
        { IdentityError.Canceled, [53] },
        { IdentityError.CaptchaVerificationFailed, [22] },
        { IdentityError.ConfirmationInvalid, [65] },
        { IdentityError.ConnectionFailed, [16] },
        { IdentityError.EmailAddressInvalid, [18] },
        { IdentityError.EmailAddressUndeliverable, [44] },
        { IdentityError.EmailAuthenticationExpired, [21] },
        { IdentityError.ExternalTokenInvalid, [5] },
        { IdentityError.InstallCredentialsInvalid, [24] },
        { IdentityError.MigrationCredentialsExist, [67] },
        { IdentityError.OperationIncomplete, [52] },
        { IdentityError.Preconditions, [1, 64] },
        { IdentityError.RequestDenied, [23] },
        { IdentityError.SecurityChallengeRequested, [14] },
        { IdentityError.ServiceError, [0, 17, 46, 47, 48, 49, 68, 69, 72] },
        { IdentityError.ServerInternal, [11, 25] },
        { IdentityError.ServiceTimeout, [70, 71] },
        { IdentityError.SessionExpired, [51] },
        { IdentityError.SessionInvalid, [54] },
        { IdentityError.VerificationFailed, [45] },
        { IdentityError.ServerResponseInvalid, [2, 3, 4, 6, 12, 13, 27, 28, 29, 30, 31, 33, 34, 35, 37, 38, 39, 40, 41, 42, 43, 50, 55, 56, 57, 63, 66] },
    };

    /// <summary>The identity error for each <see cref="LoginError"/>, in the order of the numeric values.</summary>
    private static readonly IdentityError[] ErrorsOfLoginErrors =
    [
        IdentityError.Unknown,
        IdentityError.Preconditions,
        IdentityError.ChannelNotConfigured,
        IdentityError.ChannelLoginFailed,
        IdentityError.Canceled,
        IdentityError.FailedDueToImpersonation,
        IdentityError.EmailAddressInvalid,
        IdentityError.LoginNotAvailable,
        IdentityError.EmailAuthenticationExpired,
        IdentityError.SecurityChallengeRequested,
        IdentityError.AuthenticationMethodAlreadyAttached,
        IdentityError.ConnectionFailed,
        IdentityError.ExternalTokenInvalid,
        IdentityError.AuthenticationTokenInvalid,
        IdentityError.ChannelNotConfigured,
        IdentityError.AccountNotFound,
        IdentityError.AuthenticationCodeInvalid,
        IdentityError.VerificationMethodInvalid,
        IdentityError.CaptchaVerificationFailed,
        IdentityError.RequestDenied,
        IdentityError.InstallCredentialsInvalid,
        IdentityError.EmailAddressUndeliverable,
        IdentityError.EmailAddressUndeliverable,
        IdentityError.ServerResponseInvalid,
        IdentityError.SecondaryDeviceLoginInitializationFailed,
        IdentityError.AttachConflict,
        IdentityError.CredentialsFailure,
        IdentityError.ConfirmationInvalid,
        IdentityError.MigrationCredentialsExist,
        IdentityError.AccountInactive,
        IdentityError.AccountBanned,
        IdentityError.SessionInvalid,
        IdentityError.EmailAuthenticationExpired,
        IdentityError.ServerInternal,
        IdentityError.ServiceError,
        IdentityError.Canceled,
    ];

    /// <summary>
    /// Each row of the table runs as a test case of its own, and its six values are passed by
    /// position, so the parameters must stay in the order of the table's type arguments. The table
    /// has to be public and static for xUnit to read it through MemberData. An identity error that
    /// is added to the enum is tested only once it has a row here. The assertions run in order and
    /// the first failure ends the case, so a wrong LoginError hides the results for the other four
    /// enums of that row.
    /// </summary>
    [Theory]
    [MemberData(nameof(Errors))]
    public void IdentityErrorsConvertToTheErrorsOfOlderInterfaces(
        IdentityError error, LoginError loginError, AuthSecretError authSecretError, VerifyError verifyError,
        ImpersonateError impersonateError, LogoutError logoutError)
    {
        // Several identity errors may share one LoginError, so this direction loses detail.
        // AttachConflict and AuthenticationMethodAlreadyAttached both become
        // AuthMethodAlreadyAttached, and ServerInternal and ServiceTimeout both become
        // ServerInternal. Errors without a counterpart, such as SessionExpired or
        // OperationIncomplete, are expected as Unknown and not as an exception.
        Assert.Equal(loginError, ToLoginError(error));
        // The groups differ from those of LoginError. AuthenticationCodeInvalid,
        // CaptchaVerificationFailed and SessionInvalid are all Invalid here, while the expired
        // code, the expired email authentication and the expired session are all Expired.
        // SecurityChallengeRequested joins Preconditions. IdentityError.Unknown is expected as
        // ServiceError, although AuthSecretError has an Unknown member that other rows use, such
        // as the one of AlreadyVerified.
        Assert.Equal(authSecretError, ToAuthSecretError(error));
        // Few errors keep a meaning of their own here: AlreadyVerified, Canceled, Preconditions,
        // ServiceError, VerificationFailed, which becomes NotVerifiable, and the two address
        // errors. EmailAddressInvalid and EmailAddressUndeliverable both become
        // UndeliverableEmailAddress. The other rows expect Unknown, even ServerInternal and
        // ServiceTimeout, which are not merged with ServiceError.
        Assert.Equal(verifyError, ToVerifyError(error));
        // Only EmailAddressInvalid and Preconditions have a counterpart here, and the other rows
        // expect Unknown. EmailAddressUndeliverable is one of those, so the two address errors,
        // which VerifyError does not tell apart, are told apart here.
        Assert.Equal(impersonateError, ToImpersonateError(error));
        // Only NotLoggedIn and Preconditions have a counterpart here. ChannelLogoutFailed is
        // expected as Unknown although it concerns a logout. NotLoggedIn is the opposite case to
        // most errors: it is Unknown in the other four enums and has a meaning only in this one.
        Assert.Equal(logoutError, ToLogoutError(error));
    }

    /// <summary>
    /// The category numbers are cast to the enum, which C# allows for a number without a named
    /// member too. Assert.All tries the whole array before it fails and reports each number that
    /// did not match, so one wrong category does not hide the others of its row. The rows hold the
    /// numbers from 0 to 72 once each, except 58. No row expects NotLoggedIn, the default that is
    /// passed in, so a category that falls through to the default fails instead of passing by
    /// chance. For example, 70 must give ServiceTimeout.
    /// </summary>
    [Theory]
    [MemberData(nameof(Categories))]
    public void ServiceErrorCategoriesConvertToIdentityErrors(IdentityError error, int[] categories) =>
        Assert.All(
            categories,
            category => Assert.Equal(error, ToIdentityError((IdentityServiceErrorCategory)category, DefaultError)));

    /// <summary>
    /// Enum.GetValues returns the members sorted by value, and Assert.Equal compares both sequences
    /// position by position and in length. A new LoginError therefore needs an entry at its sorted
    /// place, or this test fails. This overload takes no default, so each LoginError must have a
    /// result of its own. The way back does not restore what the other direction merged:
    /// ServiceTimeout becomes LoginError.ServerInternal, but the array has no ServiceTimeout, so it
    /// can't return as what it was.
    /// </summary>
    [Fact]
    public void LoginErrorsConvertToIdentityErrors() =>
        Assert.Equal(ErrorsOfLoginErrors, Enum.GetValues<LoginError>().Select(static error => ToIdentityError(error)));

    /// <summary>
    /// Covers the two ways to reach the default: a category that has a name but no identity error,
    /// and the number that follows ZavConfigurationError. The attribute arguments are computed from
    /// the enum members, so they follow when the members are renumbered. If a category with an
    /// identity error ever takes the number after ZavConfigurationError, the second case fails and
    /// needs another number. The default must be an error that no category is converted to, since
    /// otherwise this test could not tell a real conversion from the fallback.
    /// </summary>
    [Theory]
    [InlineData((int)IdentityServiceErrorCategory.EmailAuthTokenExpired)]
    [InlineData((int)IdentityServiceErrorCategory.ZavConfigurationError + 1)]
    public void AServiceErrorCategoryWithoutAnIdentityErrorConvertsToTheDefault(int category) =>
        Assert.Equal(DefaultError, ToIdentityError((IdentityServiceErrorCategory)category, DefaultError));
}
