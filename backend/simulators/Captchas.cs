namespace Backend;

/// <summary>A challenge to find one image among others. The images are identified by their names in the game.</summary>
internal sealed record Captcha(string Wanted, string[] Shown, string? Token = null);

/// <summary>Creates and checks captchas.</summary>
internal sealed class Captchas(BackendState state)
{
    private const int ImageCount = 4;
    private static readonly string[] ImageNames = ["carrot", "chicken", "corn", "cow", "grape", "pumpkin", "strawberry", "tomato", "wheat"];

    private readonly Records<Captcha> _captchas = state.Records<Captcha>("captchas");

    /// <summary>Creates a captcha and returns its ID.</summary>
    public string Create()
    {
        var id = BackendState.CreateId();
        CreateChallenge(id);
        return id;
    }

    public Captcha Get(string id) =>
        _captchas.Find(id) ?? throw ServiceException.WithoutErrorCode(404, $"The captcha '{id}' does not exist.");

    /// <summary>Checks an answer. Returns the captcha with a token if the answer is correct, or a new captcha otherwise.</summary>
    public Captcha CheckAnswer(string id, string answer)
    {
        var captcha = Get(id);
        if (answer != captcha.Wanted)
        {
            return CreateChallenge(id);
        }

        captcha = captcha with { Token = captcha.Token ?? BackendState.CreateId() };
        _captchas.Set(id, captcha);
        return captcha;
    }

    public bool IsSolved(string? token) => token != null && _captchas.All().Any(captcha => captcha.Token == token);

    private Captcha CreateChallenge(string id)
    {
        var shown = ImageNames.OrderBy(_ => state.Random.Next()).Take(ImageCount).ToArray();
        var captcha = new Captcha(shown[state.Random.Next(ImageCount)], shown);
        _captchas.Set(id, captcha);
        return captcha;
    }
}
