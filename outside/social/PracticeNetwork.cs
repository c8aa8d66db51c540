using System.Text.Json;
using Nexo;

namespace Outside.Social;

/// <summary>A social network of made-up people, on which everybody can sign in without a real account.</summary>
public sealed class PracticeNetwork : ISocialNetwork
{
    private const string LoginKey = "practice_network_login";
    private const string PersonKey = "practice_network_person";
    private const string AnswerKey = "practice_network_answer";
    private const string DelayKey = "practice_network_logout_seconds";

    private SocialToken? _token;

    /// <summary>When a logout takes effect.</summary>
    private DateTime? _end;

    public bool IsInitialized { get; private set; }

    public bool IsLoggedIn => CurrentAccessToken?.Expires > Clock.UtcNow;

    public SocialToken? CurrentAccessToken => _end <= Clock.UtcNow ? null : _token;

    public PracticeAnswer Answer
    {
        get => (PracticeAnswer)Preferences.GetInt(AnswerKey);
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

    public void Init(SocialNetworkSettings settings, Action onReady)
    {
        if (Answer == PracticeAnswer.Never)
        {
            return;
        }

        MainThread.Post(() =>
        {
            if (!IsInitialized)
            {
                (IsInitialized, _token) = (true, ReadLogin());
            }

            onReady();
        });
    }

    public void LogInWithReadPermissions(IReadOnlyList<string> permissions, Action<SocialLogin> onAnswer)
    {
        switch (Answer)
        {
            case PracticeAnswer.Asks:
                PracticePanel.Open(permissions, token => End(token == null ? new SocialLogin(IsCancelled: true) : new SocialLogin(token), onAnswer));
                break;
            case PracticeAnswer.Silent:
                _ = SignInAgain(permissions, onAnswer);
                break;
            case PracticeAnswer.Cancelled:
                MainThread.Post(() => onAnswer(new SocialLogin(IsCancelled: true)));
                break;
            case PracticeAnswer.Failed:
                MainThread.Post(() => onAnswer(new SocialLogin(Error: "The practice network lets nobody in today.")));
                break;
        }
    }

    public void LogOut()
    {
        _end = Clock.UtcNow + TimeSpan.FromSeconds(LogoutSeconds);
        Preferences.Delete(LoginKey);
        Preferences.SaveSoon();
    }

    private static SocialToken? ReadLogin()
    {
        try
        {
            return Preferences.GetText(LoginKey) is { Length: > 0 } stored ? JsonSerializer.Deserialize<SocialToken>(stored) : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    private async Task SignInAgain(IReadOnlyList<string> permissions, Action<SocialLogin> onAnswer)
    {
        var person = Preferences.GetText(PersonKey, (await PracticePeople.List())?.FirstOrDefault()?.Id);
        var token = person == null ? null : await PracticePeople.SignIn(person, permissions);
        End(token == null ? new SocialLogin(Error: PracticePeople.Silence) : new SocialLogin(token), onAnswer);
    }

    private void End(SocialLogin login, Action<SocialLogin> onAnswer)
    {
        if (login.Token is { } token)
        {
            (_token, _end) = (token, null);
            Preferences.SetSecret(LoginKey, JsonSerializer.Serialize(token));
            Preferences.SetText(PersonKey, token.UserId);
            Preferences.SaveSoon();
        }

        onAnswer(login);
    }
}
