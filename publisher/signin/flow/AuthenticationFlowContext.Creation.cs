/*
 * Builds the context from arguments that may be null, and picks the command for a login with
 * credentials. Create checks the arguments before it calls the constructor, which uses several of
 * them without checks of its own. LoginWith only chooses between two commands of CommandLauncher,
 * and returns the chosen command's task unchanged.
 */
using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;

namespace Quenza.Authentication;

/// <content>Contains the code shared by the current and the legacy sign-in flow.</content>
public partial class AuthenticationFlowContext
{
    /// <exception cref="ArgumentException">An argument is null.</exception>
    internal static AuthenticationFlowContext Create(
        AuthenticationFlowSettings? settings,
        AccountStoreBase? accountStore,
        SingularSsoTokenStoreBase? ssoTokenStore,
        AuthenticationFlowTrackingBase? tracking,
        IdentityServiceBase? identityService,
        MessagingServiceBase? messagingService,
        ServiceClientBase? serviceClient,
        IReadOnlyList<LoginChannelBase>? loginChannels,
        bool legacyAuthentication)
    {
        // The result is read only after the last check, so nothing is constructed or subscribed to
        // if an argument is null.
        var checks = default(MultiPreconditions);
        checks.NotNull(settings, "settings");
        checks.NotNull(accountStore, "accountStore");
        checks.NotNull(ssoTokenStore, "ssoTokenStore");
        checks.NotNull(tracking, "tracking");
        checks.NotNull(identityService, "identityService");
        checks.NotNull(messagingService, "messagingService");
        checks.NotNull(serviceClient, "serviceClient");
        checks.NotNull(loginChannels, "loginChannels");
        if (!checks.IsSuccessful)
        {
            throw new ArgumentException(checks.ErrorMessage);
        }

        // Unless the flow is legacy, the constructor subscribes to the service client's
        // AuthenticationFailed event, and only disposing the context unsubscribes it.
        return new AuthenticationFlowContext(
            settings!,
            accountStore!,
            ssoTokenStore!,
            tracking!,
            identityService!,
            messagingService!,
            serviceClient!,
            loginChannels!,
            legacyAuthentication);
    }

    /// <summary>
    /// Signs in with credentials. If they consist of an e-mail address without a code, the player verifies the address first.
    /// </summary>
    internal Task<Result<AccountDetails, IdentityErrorInfo>> LoginWith(LoginCredentials credentials, bool createGameAccountIfNotFound)
    {
        var isEmail = AuthenticationFlowUtils.IsQuenzaEmailAccount(credentials.Type);
        // A secret of spaces counts as no code. An e-mail login with the secret " " therefore goes
        // to CreateOrRecoverAccountWithEmail, but one with "1234" goes to CreateOrRecoverAccount,
        // as do other login types even without a secret.
        var hasCode = !string.IsNullOrWhiteSpace(credentials.Secret);
        return isEmail && !hasCode
            ? CommandLauncher.CreateOrRecoverAccountWithEmail(credentials, createGameAccountIfNotFound)
            : CommandLauncher.CreateOrRecoverAccount(credentials, createGameAccountIfNotFound);
    }
}
