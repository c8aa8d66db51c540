namespace Backend;

/// <summary>Sends captchas, which the game displays. For a correct answer, the game receives a token.</summary>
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
