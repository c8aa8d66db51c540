using Nexo;

namespace Outside.Social;

/// <summary>Simulates a social network of invented people, so that players can sign in without a real account.</summary>
public sealed class SimulatedNetwork : ISocialNetwork
{
    private const string Visible = "public_profile";
    private const string PersonKey = "practice_network_person";
    private const string AnswerKey = "practice_network_answer";
    private const string DelayKey = "practice_network_logout_seconds";
    private const string RefusedKey = "practice_network_refused";

    private SimulatedSession? _session;

    /// <summary>When the last logout takes effect, or null if there was none since the last login.</summary>
    private DateTime? _end;
    private int _logouts;

    public bool IsInitialized { get; private set; }

    public bool IsLoggedIn => Session?.IsValid == true;

    public string? AppId { get; private set; }

    public SocialToken? CurrentAccessToken => Session?.Token;

    public SocialProof? CurrentProof => Session?.Proof;

    public SocialProfile? CurrentProfile => Session?.Profile;

    /// <summary>The privacy rules that the program has set for the player's data.</summary>
    public IReadOnlyList<string> DataOptions { get; private set; } = [];

    public SimulatedChoice Answer
    {
        get => (SimulatedChoice)Preferences.GetInt(AnswerKey);
        set
        {
            Preferences.SetInt(AnswerKey, (int)value);
            Preferences.SaveSoon();
        }
    }

    /// <summary>The delay until a logout takes effect, in seconds.</summary>
    public float LogoutSeconds
    {
        get => Preferences.GetFloat(DelayKey);
        set
        {
            Preferences.SetFloat(DelayKey, value);
            Preferences.SaveSoon();
        }
    }

    /// <summary>The permissions that are denied to everyone who signs in from now on, such as "user_friends".</summary>
    public IReadOnlyList<string> Refused
    {
        get => Preferences.GetText(RefusedKey)?.Split(',', StringSplitOptions.RemoveEmptyEntries) ?? [];
        set
        {
            Preferences.SetText(RefusedKey, string.Join(',', value));
            Preferences.SaveSoon();
        }
    }

    private SimulatedSession? Session => _end <= Clock.UtcNow ? null : _session;

    public void Init(SocialNetworkSettings settings, Action onReady)
    {
        if (Answer == SimulatedChoice.Never)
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

    public void LogInWithReadPermissions(IReadOnlyList<string> permissions, Action<SocialLogin> onAnswer) =>
        LogIn(new LoginRequest(Granted(permissions)), onAnswer);

    public void LogInWithPublishPermissions(IReadOnlyList<string> permissions, Action<SocialLogin> onAnswer) =>
        LogIn(new LoginRequest(Granted(permissions)), onAnswer);

    public void LogInLimited(IReadOnlyList<string> permissions, string nonce, Action<SocialLogin> onAnswer) =>
        LogIn(new LoginRequest(Granted(permissions), nonce), onAnswer);

    public void LogOut()
    {
        _logouts++;
        _end = Clock.UtcNow + TimeSpan.FromSeconds(LogoutSeconds);
        SimulatedSession.Forget();
    }

    public void Ask(HttpMethod method, string path, IReadOnlyDictionary<string, string>? form, Action<SocialAnswer> onAnswer)
    {
        Guard.FireAndForget(Run());

        async Task Run()
        {
            // Without a network connection, the callback would otherwise run inside this call.
            await Task.Yield();
            Guard.Run(onAnswer, await SimulatedPeople.Ask(method, path, form, CurrentAccessToken?.Text));
        }
    }

    public void SendRequest(SocialRequest request, Action<SocialRequestAnswer> onAnswer)
    {
        if (Session is { IsValid: true } session)
        {
            RequestPanel.Open(request, session, onAnswer);
        }
        else
        {
            MainThread.Post(() => onAnswer(new SocialRequestAnswer(Error: "No player is signed in.")));
        }
    }

    private string[] Granted(IReadOnlyList<string> permissions) => [.. permissions.Prepend(Visible).Distinct().Except(Refused)];

    private void LogIn(LoginRequest wish, Action<SocialLogin> onAnswer)
    {
        switch (Answer)
        {
            // If only the session has expired, the player does not have to choose an account again.
            case SimulatedChoice.Asks when Session is { IsValid: false } old:
                Guard.FireAndForget(SignInAgain(old.Profile.UserId, wish, onAnswer));
                break;
            case SimulatedChoice.Asks:
                SimulatedNetworkPanel.Open(wish, session => End(session, new SocialLogin(IsCancelled: true), onAnswer));
                break;
            case SimulatedChoice.Silent:
                Guard.FireAndForget(SignInAgain(Preferences.GetText(PersonKey, null), wish, onAnswer));
                break;
            case SimulatedChoice.Cancelled:
                MainThread.Post(() => onAnswer(new SocialLogin(IsCancelled: true)));
                break;
            case SimulatedChoice.Failed:
                MainThread.Post(() => onAnswer(new SocialLogin(Error: "The simulated social network is set to reject all sign-ins.")));
                break;
        }
    }

    private async Task SignInAgain(string? person, LoginRequest wish, Action<SocialLogin> onAnswer)
    {
        var logouts = _logouts;
        await Task.Yield();
        if (person == null)
        {
            var people = await SimulatedPeople.List();
            person = people?.FirstOrDefault()?.Id;
        }

        var session = person == null ? null : await SimulatedPeople.SignIn(person, wish);

        if (logouts == _logouts)
        {
            End(session, new SocialLogin(Error: SimulatedPeople.Silence), onAnswer);
        }
        else
        {
            // The player has signed out while the request was running.
            Guard.Run(onAnswer, new SocialLogin(IsCancelled: true));
        }
    }

    private void End(SimulatedSession? session, SocialLogin failure, Action<SocialLogin> onAnswer)
    {
        if (session == null)
        {
            Guard.Run(onAnswer, failure);
            return;
        }

        _session = session;
        _end = null;
        session.Save();
        Preferences.SetText(PersonKey, session.Profile.UserId);
        Guard.Run(onAnswer, new SocialLogin(session.Token, Proof: session.Proof));
    }
}
