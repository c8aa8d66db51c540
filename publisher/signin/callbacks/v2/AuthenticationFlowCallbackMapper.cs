using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.V2.Impl;

/// <summary>
/// Forwards prompts from the sign-in commands to the application: to its legacy callbacks if set, otherwise to the current ones.
/// </summary>
/// <remarks>An exception thrown by a callback fails the returned task.</remarks>
public sealed class AuthenticationFlowCallbackMapper(AuthenticationFlowSettings settings)
{
    private readonly NonReentrantCallback _tokenExpiredCallback = new();
    private readonly NonReentrantCallback _tokenInvalidCallback = new();

    private AuthenticationFlowCallbacksBase Callbacks => settings.AuthenticationFlowCallbacks!;

    private Authentication.AuthenticationFlowCallbacksBase? LegacyCallbacks => settings.AuthFlowCallbacksLegacy;

    /// <summary>Prompts for the e-mail address or user name that the player uses to sign in.</summary>
    public async Task<Result<AccountDetails, IdentityErrorInfo>> OnPromptUserAccountLogin(
        AuthenticationMethod authMethod,
        AuthenticationFlowTrackingBase tracking,
        AuthContext authContext,
        Func<LoginCredentials, Task<Result<AccountDetails, IdentityErrorInfo>>> submitFunc)
    {
        if (LegacyCallbacks is { } legacy)
        {
            var legacyFlow = new Authentication.Impl.QuenzaAccountLoginFlow(authMethod, tracking, isUpdateEmailFlow: false, submitFunc);
            legacy.OnPromptUserAccountLogin(legacyFlow);
            return await legacyFlow.CompletionTask;
        }

        var flow = new QuenzaAccountLoginFlow(authMethod, tracking, authContext, submitFunc);
        Callbacks.OnPromptUserAccountLogin(flow);
        return await flow.CompletionTask;
    }

    /// <summary>Prompts for an authentication code. Succeeds with null if the player cancels.</summary>
    public async Task<Result<LoginCredentials?, IdentityErrorInfo>> OnPromptAuthCode(
        AuthenticationFlowTrackingBase tracking,
        string emailAddress,
        AuthContext authContext,
        Func<LoginCredentials, Task<Result<LoginCredentials, IdentityErrorInfo>>> submitFunc,
        Func<Task<Result<IdentityErrorInfo>>> requestAuthCode,
        Func<LoginCredentials, Task<Result<LoginCredentials, AuthSecretError>>> submitLegacy,
        Func<Task<Result<AuthSecretError>>> requestAuthCodeLegacy)
    {
        const AuthenticationMethod Method = AuthenticationMethod.QuenzaEmailUnverified;
        Task<LoginCredentials?> completionTask;
        if (LegacyCallbacks is { } legacy)
        {
            var legacyFlow = new Authentication.Impl.QuenzaAccountAuthCodeFlow(
                Method, tracking, emailAddress, authContext, submitLegacy, requestAuthCodeLegacy);
            completionTask = legacyFlow.CompletionTask;
            legacy.OnPromptAuthCode(legacyFlow);
        }
        else
        {
            var flow = new QuenzaAccountAuthCodeFlow(Method, tracking, emailAddress, authContext, submitFunc, requestAuthCode);
            completionTask = flow.CompletionTask;
            Callbacks.OnPromptAuthCode(flow);
        }

        return Result<LoginCredentials?, IdentityErrorInfo>.Success(await completionTask);
    }

    /// <summary>Prompts for the code that verifies an e-mail address.</summary>
    public async Task<Result<LoginCredentials, IdentityErrorInfo>> OnPromptEmailVerificationAuthCode(
        AuthenticationFlowTrackingBase tracking,
        string emailAddress,
        AuthContext authContext,
        Func<LoginCredentials, Task<Result<LoginCredentials, IdentityErrorInfo>>> submitFunc,
        Func<Task<Result<IdentityErrorInfo>>> requestAuthCode,
        Func<LoginCredentials, Task<Result<LoginCredentials, AuthSecretError>>> submitLegacy,
        Func<Task<Result<AuthSecretError>>> requestAuthCodeLegacy)
    {
        if (LegacyCallbacks is { } legacy)
        {
            var legacyFlow = new Authentication.Impl.EmailVerificationAuthCodeFlow(
                tracking, emailAddress, authContext, submitLegacy, requestAuthCodeLegacy);
            legacy.OnPromptAuthCode(legacyFlow);
            return await legacyFlow.CompletionTask;
        }

        var flow = new EmailVerificationAuthCodeFlow(tracking, emailAddress, authContext, submitFunc, requestAuthCode);
        Callbacks.OnPromptAuthCode(flow);
        return await flow.CompletionTask;
    }

    public async Task OnVerificationLinkSent(string? emailAddress) =>
        await (LegacyCallbacks?.OnVerificationLinkSent(emailAddress) ?? Callbacks.OnVerificationLinkSent(emailAddress));

    public async Task<ConfirmCreateResult> OnConfirmCreateAccount(string? emailAddress, ConsentSettings consentSettings) =>
        await (LegacyCallbacks?.OnConfirmCreateAccount(emailAddress, consentSettings.DisplayOptIn)
            ?? Callbacks.OnConfirmCreateAccount(emailAddress, consentSettings));

    public async Task<SecurityMethodChoice> OnHandleSecurityChallenge(string? emailAddress, SecurityChallengeInfo? info) =>
        await (LegacyCallbacks?.OnHandleSecurityChallenge(emailAddress, info) ?? Callbacks.OnHandleSecurityChallenge(emailAddress, info));

    /// <param name="ignored">Not used, because the mapper has its own settings.</param>
    public void OnPromptCaptcha(AuthenticationFlowSettings? ignored, CaptchaChallengeFlowBase flow)
    {
        if (LegacyCallbacks is { } legacy)
        {
            legacy.OnPromptCaptcha(flow);
        }
        else
        {
            Callbacks.OnPromptCaptcha(flow);
        }
    }

    public async Task<FrictionlessRecoveryChoice> OnFrictionlessRecovery(FrictionlessRecovery frictionlessRecovery) =>
        LegacyCallbacks == null
            ? await Callbacks.OnFrictionlessRecovery(frictionlessRecovery)
            : await settings.HandleFrictionlessRecovery!(frictionlessRecovery);

    /// <summary>
    /// Prompts for the e-mail address to use in this game. Fails if the application has set only legacy callbacks, which do not support
    /// this prompt.
    /// </summary>
    public async Task<Result<AccountDetails, IdentityErrorInfo>> OnPromptEmailAttribution(
        AuthenticationFlowTrackingBase tracking,
        string? currentEmail,
        Func<LoginCredentials, Task<Result<AccountDetails, IdentityErrorInfo>>> submitFunc)
    {
        var flow = new QuenzaAccountLoginFlow(
            AuthenticationMethod.QuenzaEmailUnverified, tracking, AuthContext.AttributeEmail, submitFunc);
        await Callbacks.OnPromptEmailAttribution(flow, currentEmail ?? "");
        return await flow.CompletionTask;
    }

    /// <summary>
    /// Reports that the e-mail address was confirmed or added, and returns the player's choice about marketing e-mail. Fails if the
    /// application has set only legacy callbacks.
    /// </summary>
    public async Task<OptInChoice> OnPromptEmailAttributionComplete(string? emailAddress, ConsentSettings consentSettings) =>
        await Callbacks.OnPromptEmailAttributionComplete(emailAddress, consentSettings);

    public async Task<RecoveryChoice> OnPromptAccountRecovery(
        AccountDetails? currentAccount, IdentityErrorInfo attachConflict, AuthenticationMethod authMethod) =>
        LegacyCallbacks == null
            ? await Callbacks.OnPromptAccountRecovery(currentAccount, attachConflict, authMethod)
            : RecoveryChoice.AttachConflictPassthrough;

    public void OnGameAccountChanged(AccountDetails? newAccount, AccountDetails? oldAccount)
    {
        if (LegacyCallbacks == null)
        {
            Callbacks.OnGameAccountChanged(newAccount, oldAccount);
        }
    }

    /// <summary>
    /// Reports an expired token, unless the application is still handling the previous report. Does nothing if legacy callbacks are set.
    /// </summary>
    public Task OnQisTokenExpired(AccountDetails? account) =>
        LegacyCallbacks == null
            ? _tokenExpiredCallback.InvokeUnlessRunning(() => Callbacks.OnQisTokenExpired(account))
            : Task.CompletedTask;

    /// <summary>
    /// Reports a rejected token, unless the application is still handling the previous report. Does nothing if legacy callbacks are set.
    /// </summary>
    public Task OnQisTokenInvalid(AccountDetails? account) =>
        LegacyCallbacks == null
            ? _tokenInvalidCallback.InvokeUnlessRunning(() => Callbacks.OnQisTokenInvalid(account))
            : Task.CompletedTask;

    /// <summary>Calls one of the application's callbacks unless its previous call is still running.</summary>
    private sealed class NonReentrantCallback
    {
        private int _isRunning;

        public async Task InvokeUnlessRunning(Func<Task> callback)
        {
            if (Interlocked.Exchange(ref _isRunning, 1) != 0)
            {
                return;
            }

            try
            {
                await callback();
            }
            finally
            {
                Volatile.Write(ref _isRunning, 0);
            }
        }
    }
}
