using Nexo;
using Outside.Simulation;

namespace Vrelworks.Orchado;

/// <summary>Shows the task of a captcha page, in which the player has to tap the right image.</summary>
internal sealed class CaptchaWindow
{
    private readonly string _page;
    private readonly Action<string> _solve;
    private readonly Action _fail;
    private readonly Question _question;
    private SceneObject _task = null!;

    private CaptchaWindow(SignInScreen screen, Uri page, Action<string> solve, Action fail, Action giveUp)
    {
        _page = page.AbsoluteUri;
        _solve = solve;
        _fail = fail;
        _question = new Question(screen, "A small task", giveUp);
    }

    /// <param name="solve">Called with the page's token if the player has solved the task.</param>
    /// <param name="fail">Called if the page does not respond or has an unsupported kind of task.</param>
    public static async Task Ask(SignInScreen screen, Uri page, Action<string> solve, Action fail, Action giveUp)
    {
        var task = await SimulationClient.Ask<Captcha>(HttpMethod.Get, page.AbsoluteUri);
        if (task is not { Shown.Length: > 0 })
        {
            fail();
            return;
        }

        new CaptchaWindow(screen, page, solve, fail, giveUp).Show(task);
    }

    private static string PictureOf(string thing)
    {
        var fruit = $"fruits/{thing}";
        return Resources.Sprite(fruit) == null ? $"animals/{thing}-pen-3" : fruit;
    }

    private void Show(Captcha task)
    {
        _question.Ask(Ui.Column(gap: 30).Wide().Out(out _task), _question.Message);
        Draw(task);
    }

    private void Draw(Captcha task) => _task.Refill(
        Ui.Text($"Touch the {task.Wanted}.", Styles.Headline).Wrap(780),
        Ui.Box("things").Wide().Grid(2, 290, 24).Children([.. task.Shown.Select(Card)]));

    private SceneObject? Card(string thing) =>
        Ui.Box(thing, Styles.Stage).OnClick(() => Guard.FireAndForget(Choose(thing))).Children(Ui.Image(PictureOf(thing)).Size(200, 200));

    private Task Choose(string thing) => _question.Submit(async () =>
    {
        var response = await SimulationClient.Ask<Captcha>(HttpMethod.Post, _page, new { answer = thing });
        if (response == null)
        {
            _fail();
            return null;
        }

        if (response.Token != null)
        {
            _solve(response.Token);
            return null;
        }

        Draw(response);
        return $"That was the {thing}. Here is another task.";
    });

    private sealed record Captcha(string Wanted, string[] Shown, string? Token);
}
