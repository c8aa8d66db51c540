using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>Implements the legacy migration API by calling the current API and converting its errors.</summary>
public sealed class MigrationFlow(
    AuthenticationFlowSettings? settings,
    IdentityServiceBase? identityService,
    ISecurityChallengeResolver? securityChallengeResolver,
    IAuthenticationStore? authenticationStore) : MigrationFlowBase
{
    private readonly V2.Impl.MigrationFlow _flow = new(
        settings,
        identityService,
        securityChallengeResolver == null ? null : new SecurityChallengeResolverAdapter(securityChallengeResolver),
        authenticationStore);

    public override Task<Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>> MigrateV2(
        LoginCredentials? loginCredentials, IReadOnlyList<LoginCredentials>? externalLogins, bool partialFacebookMigrationEnabled) =>
        MigrateWithSession(loginCredentials, externalLogins, partialFacebookMigrationEnabled, session: null);

    public override async Task<Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>> MigrateWithSession(
        LoginCredentials? loginCredentials,
        IReadOnlyList<LoginCredentials>? externalLogins,
        bool partialFacebookMigrationEnabled,
        ServiceSession? session) =>
        ToLegacyResult(await _flow.MigrateWithSession(loginCredentials, externalLogins, partialFacebookMigrationEnabled, session));

    public override async Task<Result<Draft5Account, LoginErrorInfo>> RollbackQISToDraft5(string? qisToken, string? password) =>
        AuthenticationFlowUtils.ToLoginResult(await _flow.RollbackQISToDraft5(qisToken, password));

    public override async Task<Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>> RecoverAndMigrateV2(
        LoginCredentials? loginCredentials) =>
        ToLegacyResult(await _flow.RecoverAndMigrateV2(loginCredentials));

    protected override void Dispose(bool disposing)
    {
        if (disposing)
        {
            _flow.Dispose();
        }
    }

    /// <summary>Converts a result for the legacy API. If a security challenge has failed, the error contains the reason.</summary>
    private static Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>> ToLegacyResult(
        Result<AccountDetails, IdentityErrorInfo> result)
    {
        if (result.ErrorInfo?.InnerError?.Error is IdentityErrorInfo challengeError)
        {
            var error = new IdentityErrorInfo(challengeError, message: result.ErrorValue.Message);
            result = Result<AccountDetails, IdentityErrorInfo>.Error(error);
        }

        return AuthenticationFlowUtils.ToLoginEitherResult(result);
    }

    private sealed class SecurityChallengeResolverAdapter(ISecurityChallengeResolver resolver) : V2.ISecurityChallengeResolver
    {
        public async Task<Result<SecurityLoginCredentials, IdentityErrorInfo>> ResolveSecurityChallenge(
            SecurityChallengeInfo? securityChallengeInfo, LoginCredentials? loginCredentials) =>
            AuthenticationFlowUtils.ToIdentityResult(await resolver.ResolveSecurityChallenge(securityChallengeInfo, loginCredentials));
    }
}
