using Nexo;

namespace Outside.Social;

/// <summary>A social network of made-up people, on which everybody can sign in without a real account.</summary>
public sealed class SimulatedNetwork : ISocialNetwork
{
    private const string Visible = "public_profile";
    private const string PersonKey = "practice_network_person";
    private const string AnswerKey = "practice_network_answer";
    private const string DelayKey = "practice_network_logout_seconds";
    private const string RefusedKey = "practice_network_refused";

    private SimulatedSession? _session;

    /// <summary>When a logout takes effect.</summary>
    private DateTime? _end;
    private int _logouts;

    public bool IsInitialized { get; private set; }

    public bool IsLoggedIn => Session?.IsValid == true;

    public string? AppId { get; private set; }

    public SocialToken? CurrentAccessToken => Session?.Token;

    public SocialProof? CurrentProof => Session?.Proof;

    public SocialProfile? CurrentProfile => Session?.Profile;

    /// <summary>The rules that the program has named for the player's data.</summary>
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

    /// <summary>How many seconds a logout takes.</summary>
    public float LogoutSeconds
    {
        get => Preferences.GetFloat(DelayKey);
        set
        {
            Preferences.SetFloat(DelayKey, value);
            Preferences.SaveSoon();
        }
    }

    /// <summary>Permissions that nobody grants who signs in from now on, such as "user_friends".</summary>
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
                (IsInitialized, _session) = (true, SimulatedSession.Load());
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
            // Without a network the answer would come within this call.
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
            MainThread.Post(() => onAnswer(new SocialRequestAnswer(Error: "Nobody is signed in.")));
        }
    }

    private string[] Granted(IReadOnlyList<string> permissions) => [.. permissions.Prepend(Visible).Distinct().Except(Refused)];

    private void LogIn(LoginRequest wish, Action<SocialLogin> onAnswer)
    {
        switch (Answer)
        {
            // Whoever has only been away for long need not say again who he is.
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
                MainThread.Post(() => onAnswer(new SocialLogin(Error: "The practice network lets nobody in today.")));
                break;
        }
    }

    private async Task SignInAgain(string? person, LoginRequest wish, Action<SocialLogin> onAnswer)
    {
        var logouts = _logouts;
        await Task.Yield();
        person ??= (await SimulatedPeople.List())?.FirstOrDefault()?.Id;
        var session = person == null ? null : await SimulatedPeople.SignIn(person, wish);

        if (logouts == _logouts)
        {
            End(session, new SocialLogin(Error: SimulatedPeople.Silence), onAnswer);
        }
        else
        {
            // Whoever has signed out meanwhile stays out.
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

        (_session, _end) = (session, null);
        session.Save();
        Preferences.SetText(PersonKey, session.Profile.UserId);
        Guard.Run(onAnswer, new SocialLogin(session.Token, Proof: session.Proof));
    }
}
