using Nexo;
using Outside.Simulation;

namespace Vrelworks.Orchado;

/// <summary>Draws the task of a captcha's page: one picture among others has to be found.</summary>
internal sealed class CaptchaWindow
{
    private readonly string _page;
    private readonly Action<string> _solve;
    private readonly Action _fail;
    private readonly Question _question;
    private SceneObject _task = null!;

    private CaptchaWindow(SignInScreen screen, Uri page, Action<string> solve, Action fail, Action giveUp)
    {
        (_page, _solve, _fail) = (page.AbsoluteUri, solve, fail);
        _question = new Question(screen, "A small task", giveUp);
    }

    /// <param name="solve">Gets the token that the page gives for the right answer.</param>
    /// <param name="fail">The page does not answer, or has another kind of task.</param>
    public static async Task Ask(SignInScreen screen, Uri page, Action<string> solve, Action fail, Action giveUp)
    {
        if (await SimulationClient.Ask<Captcha>(HttpMethod.Get, page.AbsoluteUri) is { Shown.Length: > 0 } task)
        {
            new CaptchaWindow(screen, page, solve, fail, giveUp).Show(task);
        }
        else
        {
            fail();
        }
    }

    private static string PictureOf(string thing) => Resources.FindSprite($"fruits/{thing}") == null ? $"animals/{thing}-pen-3" : $"fruits/{thing}";

    private void Show(Captcha task)
    {
        _question.Ask(Ui.Column(gap: 30).FillWidth().StoreIn(out _task), _question.Message);
        Draw(task);
    }

    private void Draw(Captcha task) => _task.ReplaceChildren(
        Ui.Text($"Touch the {task.Wanted}.", Styles.Headline).Wrap(780),
        Ui.Box("things").FillWidth().Grid(2, 290, 24).Children([.. task.Shown.Select(Card)]));

    private SceneObject? Card(string thing) =>
        Ui.Box(thing, Styles.Stage).OnClick(() => Guard.FireAndForget(Choose(thing))).Children(Ui.Image(PictureOf(thing)).Size(200, 200));

    private Task Choose(string thing) => _question.Submit(async () =>
    {
        switch (await SimulationClient.Ask<Captcha>(HttpMethod.Post, _page, new { answer = thing }))
        {
            case null:
                _fail();
                return null;
            case { Token: { } token }:
                _solve(token);
                return null;
            case var next:
                Draw(next);
                return $"That was the {thing}. Here is another task.";
        }
    });

    private sealed record Captcha(string Wanted, string[] Shown, string? Token);
}
