using Nexo;

namespace Outside.Social;

/// <summary>Simulates a social network of invented people, so that players can sign in without a real account.</summary>
public sealed class SimulatedNetwork : ISocialNetwork
{
    private const string ProfilePermission = "public_profile";
    private const string LastPersonKey = "practice_network_person";
    private const string LoginOutcomeKey = "practice_network_answer";
    private const string LogoutDelayKey = "practice_network_logout_seconds";
    private const string DeniedPermissionsKey = "practice_network_refused";

    private SimulatedSession? _session;

    /// <summary>
    /// The time from which the player is signed out, which can be in the future. Null if the player has not signed out since they last
    /// signed in.
    /// </summary>
    private DateTime? _logoutTime;
    private int _logoutCount;

    public bool IsInitialized { get; private set; }

    public bool IsLoggedIn => Session?.IsValid == true;

    public string? AppId { get; private set; }

    public SocialAccessToken? CurrentAccessToken => Session?.Token;

    public SocialIdentityToken? CurrentIdentityToken => Session?.Proof;

    public SocialProfile? CurrentProfile => Session?.Profile;

    /// <summary>The privacy rules that the program has set for the player's data, such as "LDU" (limited data use).</summary>
    public IReadOnlyList<string> DataOptions { get; private set; } = [];

    public SimulatedLoginOutcome LoginOutcome
    {
        get => (SimulatedLoginOutcome)Preferences.GetInt(LoginOutcomeKey);
        set
        {
            Preferences.SetInt(LoginOutcomeKey, (int)value);
            Preferences.SaveSoon();
        }
    }

    /// <summary>The delay until a logout takes effect, in seconds.</summary>
    public float LogoutDelaySeconds
    {
        get => Preferences.GetFloat(LogoutDelayKey);
        set
        {
            Preferences.SetFloat(LogoutDelayKey, value);
            Preferences.SaveSoon();
        }
    }

    /// <summary>The permissions that are denied to everyone who signs in from now on, such as "user_friends".</summary>
    public IReadOnlyList<string> DeniedPermissions
    {
        get => Preferences.GetText(DeniedPermissionsKey)?.Split(',', StringSplitOptions.RemoveEmptyEntries) ?? [];
        set
        {
            Preferences.SetText(DeniedPermissionsKey, string.Join(',', value));
            Preferences.SaveSoon();
        }
    }

    private SimulatedSession? Session => _logoutTime <= Clock.UtcNow ? null : _session;

    public void Init(SocialNetworkSettings settings, Action onReady)
    {
        if (LoginOutcome == SimulatedLoginOutcome.NoResponse)
        {
            return;
        }

        MainThread.Post(() =>
        {
            AppId = settings.AppId;
            if (!IsInitialized)
            {
                IsInitialized = true;
                _session = SimulatedSession.Load();
            }

            onReady();
        });
    }

    public void SetDataOptions(IReadOnlyList<string> options, int country, int state) => DataOptions = options;

    public void LogInWithReadPermissions(IReadOnlyList<string> permissions, Action<SocialLoginResult> onResult) =>
        LogIn(new LoginRequest(GetGrantedPermissions(permissions)), onResult);

    public void LogInWithPublishPermissions(IReadOnlyList<string> permissions, Action<SocialLoginResult> onResult) =>
        LogIn(new LoginRequest(GetGrantedPermissions(permissions)), onResult);

    public void LogInLimited(IReadOnlyList<string> permissions, string nonce, Action<SocialLoginResult> onResult) =>
        LogIn(new LoginRequest(GetGrantedPermissions(permissions), nonce), onResult);

    public void LogOut()
    {
        _logoutCount++;
        _logoutTime = Clock.UtcNow + TimeSpan.FromSeconds(LogoutDelaySeconds);
        SimulatedSession.Delete();
    }

    public void CallApi(HttpMethod method, string path, IReadOnlyDictionary<string, string>? form, Action<SocialResponse> onResponse)
    {
        SafeInvoker.FireAndForget(Run());

        async Task Run()
        {
            // Without a network connection, the callback would otherwise run inside this call.
            await Task.Yield();
            SafeInvoker.Run(onResponse, await SimulatedNetworkClient.CallApi(method, path, form, CurrentAccessToken?.Text));
        }
    }

    public void SendRequest(SocialRequest request, Action<SocialRequestResult> onResult)
    {
        if (Session is { IsValid: true } session)
        {
            SocialRequestPanel.Open(request, session, onResult);
        }
        else
        {
            MainThread.Post(() => onResult(new SocialRequestResult(Error: "No player is signed in.")));
        }
    }

    private string[] GetGrantedPermissions(IReadOnlyList<string> permissions) =>
        [.. permissions.Prepend(ProfilePermission).Distinct().Except(DeniedPermissions)];

    private void LogIn(LoginRequest request, Action<SocialLoginResult> onResult)
    {
        switch (LoginOutcome)
        {
            // If only the session has expired, the player does not have to choose an account again.
            case SimulatedLoginOutcome.AskPlayer when Session is { IsValid: false } expiredSession:
                SafeInvoker.FireAndForget(LogInSilently(expiredSession.Profile.UserId, request, onResult));
                break;
            case SimulatedLoginOutcome.AskPlayer:
                SimulatedLoginPanel.Open(
                    request,
                    session => CompleteLogin(session, resultWithoutSession: new SocialLoginResult(IsCancelled: true), onResult));
                break;
            case SimulatedLoginOutcome.SignInLastPlayer:
                SafeInvoker.FireAndForget(LogInSilently(Preferences.GetText(LastPersonKey, null), request, onResult));
                break;
            case SimulatedLoginOutcome.Cancelled:
                MainThread.Post(() => onResult(new SocialLoginResult(IsCancelled: true)));
                break;
            case SimulatedLoginOutcome.Failed:
                const string Error = "The simulated social network is set to reject all sign-ins.";
                MainThread.Post(() => onResult(new SocialLoginResult(Error: Error)));
                break;
            case SimulatedLoginOutcome.NoResponse:
                // The program never receives a result.
                break;
        }
    }

    private async Task LogInSilently(string? personId, LoginRequest request, Action<SocialLoginResult> onResult)
    {
        var initialLogoutCount = _logoutCount;

        // Without a network connection, the callback would otherwise run inside the caller's own call.
        await Task.Yield();
        if (personId == null)
        {
            var people = await SimulatedNetworkClient.GetPeople();
            personId = people?.FirstOrDefault()?.Id;
        }

        var session = personId == null ? null : await SimulatedNetworkClient.SignIn(personId, request);

        if (initialLogoutCount == _logoutCount)
        {
            var error = new SocialLoginResult(Error: SimulatedNetworkClient.NoResponseMessage);
            CompleteLogin(session, resultWithoutSession: error, onResult);
        }
        else
        {
            // The player has signed out while the request was running.
            SafeInvoker.Run(onResult, new SocialLoginResult(IsCancelled: true));
        }
    }

    private void CompleteLogin(SimulatedSession? session, SocialLoginResult resultWithoutSession, Action<SocialLoginResult> onResult)
    {
        if (session == null)
        {
            SafeInvoker.Run(onResult, resultWithoutSession);
            return;
        }

        _session = session;
        _logoutTime = null;
        session.Save();
        Preferences.SetText(LastPersonKey, session.Profile.UserId);
        SafeInvoker.Run(onResult, new SocialLoginResult(session.Token, IdentityToken: session.Proof));
    }
}
