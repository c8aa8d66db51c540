namespace Backend;

/// <summary>The captcha's page as data: a game draws the task and gets a token for the right answer.</summary>
internal sealed class CaptchaService : SimulatorService
{
    public CaptchaService(BackendState world)
        : base(world)
    {
        var captchas = new Captchas(world);
        On("GET", "{id}", call => Show(captchas.Find(call["id"])));
        On("POST", "{id}", call => Show(captchas.Solve(call["id"], call.Read<Choice>().Answer)));
    }

    private static Response Show(Captcha captcha) => Response.Json(new { wanted = captcha.Wanted, shown = captcha.Shown, token = captcha.Token });

    private sealed record Choice(string Answer);
}
