using Nexo;
using Vrelworks.Framework.Core.App;

namespace Vrelworks.Orchado;

/// <summary>What the player sees until the farm stands: its title, and what is waited for if that takes long or fails.</summary>
public sealed class StartScreen : Component
{
    private const int AboveMenus = 100;
    private const float Patience = 2;
    private Label _message = null!;
    private Button _retry = null!;
    private SceneObject _news = null!;
    private float _waited;
    private bool _hasFailed;

    public static UiPart Build()
    {
        var screen = new StartScreen();
        return Ui.Canvas("start").With<Canvas>(static canvas => canvas.SortingOrder = AboveMenus).With(screen).Children(
            Ui.Image("title/logo").Top(180),
            Ui.Image("title/clouds").Wide().Shift(0, -60),
            Ui.Image("title/farm").Wide().Shift(0, -60),
            Ui.Column(gap: 30).Bottom(90).Hidden().Out(out screen._news).Children(
                Ui.Text("Still connecting ...", Looks.Strong).Wrap(900).Out(out screen._message),
                Ui.Button("Try again", Looks.Green).Hidden().Out(out screen._retry)));
    }

    protected override void OnCreated()
    {
        VXApp.OnInitFailed += ShowFailure;
        _retry.Clicked += Retry;
    }

    protected override void OnDestroyed() => VXApp.OnInitFailed -= ShowFailure;

    protected override void OnUpdate()
    {
        if (SavedGame.HasFarm)
        {
            EngineConsole.Log("The farm can be played.");
            Object.Destroy();
        }
        else
        {
            // Behind a question there is nothing to wait for but its answer.
            _waited = VXApp.IsWaitingForPlayer ? 0 : _waited + Time.UnscaledDeltaTime;
            _news.SetActive(_hasFailed || _waited > Patience);
        }
    }

    private void ShowFailure(string reason)
    {
        _message.Text = $"The farm could not be opened. {reason}";
        _retry.Object.SetActive(true);
        _hasFailed = true;
    }

    private void Retry()
    {
        _message.Text = "Still connecting ...";
        _retry.Object.SetActive(false);
        _hasFailed = false;
        VXApp.Retry();
    }
}
