namespace Backend;

/// <summary>A task to find one image among others. The images are identified by the names that they have in the game.</summary>
internal sealed record Captcha(string Wanted, string[] Shown, string? Token = null);

/// <summary>Creates and checks captchas.</summary>
internal sealed class Captchas(BackendState world)
{
    private const int Count = 4;
    private static readonly string[] Things = ["carrot", "chicken", "corn", "cow", "grape", "pumpkin", "strawberry", "tomato", "wheat"];

    private readonly Records<Captcha> _captchas = world.Records<Captcha>("captchas");

    /// <summary>Creates a captcha and returns its ID.</summary>
    public string Create()
    {
        var id = BackendState.NewId();
        Draw(id);
        return id;
    }

    public Captcha Find(string id) => _captchas.Find(id) ?? throw new ServiceException(404, "", 0, $"The captcha '{id}' does not exist.");

    /// <summary>Checks an answer. If it is correct, the returned captcha has a token. Otherwise, it is a new task.</summary>
    public Captcha Solve(string id, string answer)
    {
        var captcha = Find(id);
        if (answer != captcha.Wanted)
        {
            return Draw(id);
        }

        captcha = captcha with { Token = captcha.Token ?? BackendState.NewId() };
        _captchas.Set(id, captcha);
        return captcha;
    }

    public bool IsSolved(string? token) => token != null && _captchas.All().Any(captcha => captcha.Token == token);

    private Captcha Draw(string id)
    {
        var shown = Things.OrderBy(_ => world.Dice.Next()).Take(Count).ToArray();
        var captcha = new Captcha(shown[world.Dice.Next(Count)], shown);
        _captchas.Set(id, captcha);
        return captcha;
    }
}
