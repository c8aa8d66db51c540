using Nexo;
using Outside.Simulation;

namespace Vrelworks.Orchado;

/// <summary>Shows the task from a captcha page. To solve it, the player must tap the correct image.</summary>
internal sealed class CaptchaWindow
{
    private readonly string _url;
    private readonly Action<string> _onSolved;
    private readonly Action _onFailed;
    private readonly SignInDialog _dialog;
    private SceneObject _captchaArea = null!;

    private CaptchaWindow(SignInScreen screen, Uri page, Action<string> onSolved, Action onFailed, Action onCancel)
    {
        _url = page.AbsoluteUri;
        _onSolved = onSolved;
        _onFailed = onFailed;
        _dialog = new SignInDialog(screen, "A small task", onCancel);
    }

    /// <param name="onSolved">Called with the page's token if the player has solved the task.</param>
    /// <param name="onFailed">Called if the page does not respond or has an unsupported kind of task.</param>
    public static async Task Show(SignInScreen screen, Uri page, Action<string> onSolved, Action onFailed, Action onCancel)
    {
        var captcha = await SimulatedServerClient.Send<Captcha>(HttpMethod.Get, page.AbsoluteUri);
        if (captcha is not { Shown.Length: > 0 })
        {
            onFailed();
            return;
        }

        new CaptchaWindow(screen, page, onSolved, onFailed, onCancel).ShowDialog(captcha);
    }

    /// <summary>Returns the path of the sprite that shows a fruit or an animal.</summary>
    private static string GetSpritePath(string item)
    {
        var fruitPath = $"fruits/{item}";
        return Resources.FindSprite(fruitPath) == null ? $"animals/{item}-pen-3" : fruitPath;
    }

    private void ShowDialog(Captcha captcha)
    {
        _dialog.Show(Ui.Column(gap: 30).FillWidth().StoreIn(out _captchaArea), _dialog.BuildMessageLabel());
        ShowCaptcha(captcha);
    }

    private void ShowCaptcha(Captcha captcha) => _captchaArea.ReplaceChildren(
        Ui.Text($"Touch the {captcha.Wanted}.", Styles.Headline).Wrap(780),
        Ui.Box("things").FillWidth().Grid(2, 290, 24).Children([.. captcha.Shown.Select(BuildCard)]));

    private SceneObject? BuildCard(string item) =>
        Ui.Box(item, Styles.Stage).OnClick(() => SafeInvoker.FireAndForget(SubmitAnswer(item))).Children(
            Ui.Image(GetSpritePath(item)).Size(200, 200));

    /// <summary>Submits the image that the player has tapped. If it is the wrong one, shows the next task.</summary>
    private Task SubmitAnswer(string tappedItem) => _dialog.Submit(async () =>
    {
        var response = await SimulatedServerClient.Send<Captcha>(HttpMethod.Post, _url, new { answer = tappedItem });
        if (response == null)
        {
            _onFailed();
            return null;
        }

        if (response.Token != null)
        {
            _onSolved(response.Token);
            return null;
        }

        ShowCaptcha(response);
        return $"That was the {tappedItem}. Here is another task.";
    });

    private sealed record Captcha(string Wanted, string[] Shown, string? Token);
}
