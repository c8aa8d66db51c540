using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Category = Quenza.Qdk.Services.Identity.IdentityServiceErrorCategory;
using MigrationResult = Quenza.Core.Util.Result<Quenza.Authentication.AccountDetails, Quenza.Authentication.IdentityErrorInfo>;

namespace Quenza.Authentication.V2.Impl;

/// <inheritdoc/>
public sealed class MigrationFlow : MigrationFlowBase
{
    private readonly AuthenticationFlowSettings _settings;
    private readonly IdentityServiceBase _identityService;
    private readonly ISecurityChallengeResolver _securityChallengeResolver;
    private readonly IAuthenticationStore _authenticationStore;
    private bool _isDisposed;

    /// <exception cref="ArgumentException">An argument is null.</exception>
    public MigrationFlow(
        AuthenticationFlowSettings? settings,
        IdentityServiceBase? identityService,
        ISecurityChallengeResolver? securityChallengeResolver,
        IAuthenticationStore? authenticationStore)
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(settings, "settings");
        checks.NotNull(identityService, "identityService");
        checks.NotNull(securityChallengeResolver, "securityChallengeResolver");
        checks.NotNull(authenticationStore, "authenticationStore");
        if (!checks.IsSuccessful)
        {
            throw new ArgumentException(checks.ErrorMessage);
        }

        _settings = settings!;
        _identityService = identityService!;
        _securityChallengeResolver = securityChallengeResolver!;
        _authenticationStore = authenticationStore!;
    }

    public override Task<MigrationResult> MigrateV2(
        LoginCredentials? loginCredentials, IReadOnlyList<LoginCredentials>? externalLogins, bool partialFacebookMigrationEnabled) =>
        MigrateWithSession(loginCredentials, externalLogins, partialFacebookMigrationEnabled, session: null);

    public override Task<MigrationResult> MigrateWithSession(
        LoginCredentials? loginCredentials,
        IReadOnlyList<LoginCredentials>? externalLogins,
        bool partialFacebookMigrationEnabled,
        ServiceSession? session)
    {
        if (!CheckPreconditions(loginCredentials, "loginCredentials"))
        {
            return Task.FromResult(CreatePreconditionError<AccountDetails>());
        }

        return Migrate(challengeCredentials: null, session);

        async Task<MigrationResult> Migrate(SecurityLoginCredentials? challengeCredentials, ServiceSession? sessionOverride)
        {
            Log<MigrationFlow>.Trace(
                "MigrateToQIS loginCredentials={0} partial_facebook_migration_enabled={1}",
                loginCredentials!.Type,
                partialFacebookMigrationEnabled);
            var result = await _identityService.MigrateWithSession(
                loginCredentials,
                _settings.Locale,
                externalLogins,
                partialFacebookMigrationEnabled,
                challengeCredentials,
                _settings.CustomAttributes,
                sessionOverride);

            // If the player must pass a security challenge, the request is retried with the client's current session.
            return await HandleResponse(
                result,
                loginCredentials,
                operationName: "MigrateToQIS",
                completedAction: "Migrated",
                newChallengeCredentials => Migrate(newChallengeCredentials, sessionOverride: null));
        }
    }

    public override Task<MigrationResult> RecoverAndMigrateV2(LoginCredentials? loginCredentials)
    {
        if (!CheckPreconditions(loginCredentials, "loginCredentials"))
        {
            return Task.FromResult(CreatePreconditionError<AccountDetails>());
        }

        return Recover(challengeCredentials: null);

        async Task<MigrationResult> Recover(SecurityLoginCredentials? challengeCredentials)
        {
            Log<MigrationFlow>.Trace("RecoverAndMigrateToQIS loginCredentials={0}", loginCredentials!.Type);
            var result = await _identityService.RecoverAndMigrate(
                loginCredentials, _settings.Locale, challengeCredentials, _settings.CustomAttributes);
            return await HandleResponse(
                result, loginCredentials, operationName: "RecoverAndMigrateToQIS", completedAction: "Recovered and Migrated", Recover);
        }
    }

    public override async Task<Result<Draft5Account, IdentityErrorInfo>> RollbackQISToDraft5(string? qisToken, string? password)
    {
        if (!CheckPreconditions(qisToken, "qisToken"))
        {
            return CreatePreconditionError<Draft5Account>();
        }

        var result = await _identityService.RollbackQISToDraft5(qisToken, password);
        if (result.IsSuccessful)
        {
            return Result<Draft5Account, IdentityErrorInfo>.Success(result.SuccessValue);
        }

        var isOffline = result.ErrorValue.Category == Category.NoConnection;
        var message = isOffline ? "Rollback - no Internet connection." : $"Rollback failed with: {result.ErrorValue.Category}";
        Log<MigrationFlow>.Trace(isOffline ? "Rollback Connection Error" : message);
        return Result<Draft5Account, IdentityErrorInfo>.Error(
            new IdentityErrorInfo(result.ErrorValue, IdentityErrorCategory.AccountMigration, message));
    }

    protected override void Dispose(bool disposing) => _isDisposed |= disposing;

    private static Result<T, IdentityErrorInfo> CreatePreconditionError<T>() =>
        Result<T, IdentityErrorInfo>.Error(new IdentityErrorInfo(IdentityError.Preconditions, IdentityErrorCategory.AccountMigration));

    private bool CheckPreconditions(object? argument, string name)
    {
        var checks = default(MultiPreconditions);
        checks.False(_isDisposed, "isDisposed");
        checks.NotNull(argument, name);
        return checks.IsSuccessful;
    }

    private async Task<MigrationResult> HandleResponse(
        Result<AccountCreated, IdentityServiceError> result,
        LoginCredentials credentials,
        string operationName,
        string completedAction,
        Func<SecurityLoginCredentials, Task<MigrationResult>> repeatRequest)
    {
        if (!result.IsSuccessful)
        {
            return await HandleError(result.ErrorValue, credentials, operationName, repeatRequest);
        }

        var isComplete = result.SuccessValue is { GameAccount: not null, QisToken.Token.Length: > 0 };
        if (!isComplete)
        {
            const string Message = "The response contains no game account or no token.";
            return MigrationResult.Error(
                new IdentityErrorInfo(IdentityError.ServerInternal, IdentityErrorCategory.AccountMigration, Message, credentials));
        }

        // Logs only the player ID, because the account contains secrets.
        Log<MigrationFlow>.Trace("Account {0}: {1}", completedAction, result.SuccessValue.GameAccount?.PlayerId);
        var account = AccountDetails.From(result.SuccessValue, accountExisting: null)!;
        _authenticationStore.SaveAndSetSession(account);
        return MigrationResult.Success(account);
    }

    private async Task<MigrationResult> HandleError(
        IdentityServiceError error,
        LoginCredentials credentials,
        string operationName,
        Func<SecurityLoginCredentials, Task<MigrationResult>> repeatRequest)
    {
        const IdentityErrorCategory ErrorCategory = IdentityErrorCategory.AccountMigration;
        switch (error.Category)
        {
            case Category.ExtLoginAttachedToDifferentAccount or Category.LoginAttachedToDifferentUserAccount:
                var conflictMessage = $"{operationName} Attach conflict: {error.Category}";
                Log<MigrationFlow>.Trace(conflictMessage);
                var ownerId = AuthenticationFlowUtils.ParseOwnerId(
                    error, Log<MigrationFlow>.Instance, $"{operationName} Attach conflict, error parsing ErrorInfo.Error.Detail");
                return MigrationResult.Error(
                    new IdentityErrorInfo(IdentityError.AttachConflict, ErrorCategory, conflictMessage, credentials, ownerId));

            case Category.SecurityChallenge:
                Log<MigrationFlow>.Trace($"{operationName} Received Security Challenge");
                var challengeInfo = AuthenticationFlowUtils.ParseSecurityChallenge(error);
                var challengeResult = await _securityChallengeResolver.ResolveSecurityChallenge(challengeInfo, loginCredentials: null);
                if (challengeResult.IsSuccessful)
                {
                    return await repeatRequest(challengeResult.SuccessValue);
                }

                const string ChallengeMessage = "Create account failed because of security challenge";
                var challengeError = new IdentityErrorInfo(error, ErrorCategory, ChallengeMessage, credentials);
                return MigrationResult.Error(challengeError, ChallengeMessage, challengeResult.ErrorInfo);

            default:
                var message = $"{operationName} failed with: {error.Category}";
                Log<MigrationFlow>.Trace(message);
                return MigrationResult.Error(new IdentityErrorInfo(error, ErrorCategory, message, credentials));
        }
    }
}
