using Quenza.Authentication.Command;
using Quenza.Authentication.Impl;
using Quenza.Authentication.V2.Impl;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;

namespace Quenza.Authentication;

/// <summary>Stores the signed-in account and the services shared by the commands of a sign-in flow.</summary>
/// <remarks>Also sets the session that authorises the account's requests to the publisher's services.</remarks>
public partial class AuthenticationFlowContext : IDisposable
{
    private readonly bool _isLegacyFlow;
    private bool _areNotificationsEnabled = true;
    private AccountDetails? _accountBeforeDisablingNotifications;

    public AuthenticationFlowContext(
        AuthenticationFlowSettings settings,
        AccountStoreBase accountStore,
        SingularSsoTokenStoreBase ssoTokenStore,
        AuthenticationFlowTrackingBase tracking,
        IdentityServiceBase identityService,
        MessagingServiceBase messagingService,
        ServiceClientBase serviceClient,
        IReadOnlyList<LoginChannelBase> loginChannels,
        bool legacyAuthentication)
    {
        Settings = settings;
        AccountStore = accountStore;
        SsoTokenStore = ssoTokenStore;
        Tracking = tracking;
        IdentityService = identityService;
        MessagingService = messagingService;
        ServiceClient = serviceClient;
        _isLegacyFlow = legacyAuthentication;
        CallbackMapper = new AuthenticationFlowCallbackMapper(settings);

        var trackedChannels = loginChannels.Select(channel => new LoginChannelTracked(channel, tracking, accountStore));
        LoginChannels = trackedChannels.ToList<LoginChannelBase>().AsReadOnly();
        LoginChannelsByAuthMethod = LoginChannels.ToDictionary(static channel => channel.AuthenticationMethod).AsReadOnly();
        CommandLauncher = new CommandLauncher(this);

        // Legacy callbacks do not support reports about expired or rejected tokens.
        if (!legacyAuthentication)
        {
            serviceClient.AuthenticationFailed += OnAuthenticationFailed;
        }
    }

    public AuthenticationFlowSettings Settings { get; }

    public AccountStoreBase AccountStore { get; }

    public SingularSsoTokenStoreBase SsoTokenStore { get; }

    public IdentityServiceBase IdentityService { get; }

    public MessagingServiceBase MessagingService { get; }

    public AuthenticationFlowTrackingBase Tracking { get; }

    public ServiceClientBase ServiceClient { get; }

    public IReadOnlyList<LoginChannelBase> LoginChannels { get; }

    public IReadOnlyDictionary<AuthenticationMethod, LoginChannelBase> LoginChannelsByAuthMethod { get; }

    /// <summary>Whether the session belongs to another player. Used for support and testing.</summary>
    public bool Impersonating { get; private set; }

    public CommandLauncher CommandLauncher { get; }

    public AuthenticationFlowCallbackMapper CallbackMapper { get; }

    /// <summary>The signed-in account, or null if no player is signed in.</summary>
    public AccountDetails? Account { get; private set; }

    public bool IsDisposed { get; private set; }

    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Stores an account on this device and makes it the signed-in account.</summary>
    public void SaveAndSetSession(AccountDetails account) => SetSessionInternal(account, isImpersonation: false);

    /// <summary>Signs in as another player. That player's account is never stored on this device.</summary>
    public void ImpersonateSession(AccountDetails account) => SetSessionInternal(account, isImpersonation: true);

    /// <summary>Signs out the player. The account remains stored on this device.</summary>
    public void ClearSession()
    {
        var account = Account;
        AutomaticLogin.InvalidateEarlierLogins();
        ServiceClient.SetSession(null);
        Impersonating = false;
        Account = null;
        if (account != null)
        {
            SendGameAccountChangedNotification(newAccount: null, account);
        }
    }

    /// <summary>
    /// Deletes an account from this device because the service no longer accepts its credentials. If the player is signed in to this
    /// account, also signs them out.
    /// </summary>
    public void RemoveAccountCredentials(AccountDetails account)
    {
        if (IsSignedIn(account))
        {
            _ = CommandLauncher.Logout(silent: false, allDevices: false);
            return;
        }

        DeleteAccount(account);
    }

    /// <summary>
    /// Returns whether an account is the signed-in one. Compares only the install credentials, because a stored account may lack other
    /// data.
    /// </summary>
    public bool IsSignedIn(AccountDetails account) =>
        Account != null && account.InstallCredentials?.Identifier == Account.InstallCredentials?.Identifier;

    /// <summary>Deletes an account from this device, along with the token that other apps use to sign in.</summary>
    public void DeleteAccount(AccountDetails account)
    {
        AccountStore.Delete(account.InstallCredentials?.Identifier ?? 0);
        if (account.UserAccount is { } user && GetSsoToken()?.UserAccount?.Id == user.Id)
        {
            SsoTokenStore.Delete();
        }
    }

    /// <summary>
    /// Enables or disables notifications about account changes. If the player has signed out while notifications were disabled, the next
    /// notification also reports that change.
    /// </summary>
    public void SetGameAccountNotificationStatus(bool status)
    {
        if (!status)
        {
            _accountBeforeDisablingNotifications = Account;
        }

        _areNotificationsEnabled = status;
    }

    protected virtual void Dispose(bool disposing)
    {
        if (!disposing || IsDisposed)
        {
            return;
        }

        IsDisposed = true;
        if (!_isLegacyFlow)
        {
            ServiceClient.AuthenticationFailed -= OnAuthenticationFailed;
        }
    }

    private void SetSessionInternal(AccountDetails account, bool isImpersonation)
    {
        var previousAccount = Account;
        if (isImpersonation || !IsSignedIn(account))
        {
            AutomaticLogin.InvalidateEarlierLogins();
        }

        Account = account;
        if (isImpersonation)
        {
            // Setting another account does not change this property back. Only ClearSession does.
            Impersonating = true;
        }
        else if (!Impersonating || account.InstallCredentials is { Identifier: not 0 })
        {
            // While impersonating, an account without install credentials still belongs to the other player and is not stored.
            StoreWithSsoToken(account);
        }

        ServiceClient.SetSession(AuthenticationFlowUtils.ToUserSession(account));
        ReportPlayerChange(account, previousAccount, isImpersonation);
    }

    private void StoreWithSsoToken(AccountDetails account)
    {
        StoreAccount(account);
        if (account is { UserAccount: { } user, SsoToken: { } token })
        {
            SsoTokenStore.Save(new SsoTokenInfo(user, token));
        }
    }

    private void ReportPlayerChange(AccountDetails account, AccountDetails? previousAccount, bool isImpersonation)
    {
        var playerId = account.GameAccount?.PlayerId;
        var isSamePlayer = playerId == previousAccount?.GameAccount?.PlayerId;

        // Report which anonymous account the player was using before, if any.
        if (!isImpersonation && !isSamePlayer && previousAccount is { UserAccount: null, GameAccount: { } anonymousAccount })
        {
            Tracking.AssociateAnonymousAccount(anonymousAccount.PlayerId.ToString());
        }

        if (playerId == null || !isSamePlayer)
        {
            SendGameAccountChangedNotification(account, previousAccount);
        }
    }

    private void SendGameAccountChangedNotification(AccountDetails? newAccount, AccountDetails? previousAccount)
    {
        if (!_areNotificationsEnabled)
        {
            return;
        }

        // If the player has signed out while notifications were disabled, report the account that they were using before.
        previousAccount ??= _accountBeforeDisablingNotifications;
        _accountBeforeDisablingNotifications = null;
        if (newAccount?.GameAccount?.PlayerId != previousAccount?.GameAccount?.PlayerId)
        {
            CallbackMapper.OnGameAccountChanged(newAccount, previousAccount);
        }
    }
}
