namespace Backend;

/// <summary>A picture to find among others, by the names under which a game draws them.</summary>
internal sealed record Captcha(string Wanted, string[] Shown, string? Token = null);

/// <summary>Small tasks for those who must show that they are no machine.</summary>
internal sealed class Captchas(BackendState world)
{
    private const int Count = 4;
    private static readonly string[] Things = ["carrot", "chicken", "corn", "cow", "grape", "pumpkin", "strawberry", "tomato", "wheat"];

    private readonly Records<Captcha> _captchas = world.Records<Captcha>("captchas");

    /// <summary>Sets a task and gives its id.</summary>
    public string Create()
    {
        var id = BackendState.NewId();
        Draw(id);
        return id;
    }

    public Captcha Find(string id) => _captchas.Find(id) ?? throw new ServiceException(404, "", 0, $"There is no captcha '{id}'.");

    /// <summary>The solved task, which has a token now, or after a wrong answer another one.</summary>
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
