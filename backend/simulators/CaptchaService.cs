namespace Backend;

/// <summary>The captcha page as data. The game displays the challenge, and receives a token for the correct answer.</summary>
internal sealed class CaptchaService : SimulatorService
{
    public CaptchaService(BackendState state)
        : base(state)
    {
        var captchas = new Captchas(state);
        AddOperation("GET", "{id}", request => CreateResponse(captchas.Get(request["id"])));
        AddOperation("POST", "{id}", request =>
            CreateResponse(captchas.CheckAnswer(request["id"], request.ReadBody<AnswerRequest>().Answer)));
    }

    private static Response CreateResponse(Captcha captcha) =>
        Response.Json(new { wanted = captcha.Wanted, shown = captcha.Shown, token = captcha.Token });

    private sealed record AnswerRequest(string Answer);
}
