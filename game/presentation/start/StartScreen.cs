using System.Numerics;
using Nexo;
using Vrelworks.Framework.Core.App;

namespace Vrelworks.Orchado;

/// <summary>What the player sees until the farm stands: its title, and what is waited for if that takes long or fails.</summary>
public sealed class StartScreen : Component
{
    private const int AboveMenus = 100;
    private const float Patience = 2;

    /// <summary>How much larger the picture is in a wide window that has room for it in one half.</summary>
    private const float Largest = 1.35f;
    private const float PictureWidth = 1120;

    /// <summary>By how much the farm is nearer to the name of the game there, and how far above the middle both together are then.</summary>
    private const float Nearer = 120;
    private const float AboveMiddle = 197;

    /// <summary>By how much both are higher while there may be news below them, which there are not beside a question.</summary>
    private const float RoomForNews = 80;

    /// <summary>The larger, the faster the picture makes room for a question.</summary>
    private const float Haste = 7;

    /// <summary>So many seconds without a question the picture waits for the next one before it goes back to the middle.</summary>
    private const float UntilReturn = 1;
    private Label _message = null!;
    private Button _retry = null!;
    private SceneObject _news = null!;
    private Rectangle _picture = null!;
    private float _aside;
    private float _unasked = UntilReturn;
    private float _waited;
    private bool _hasFailed;

    /// <summary>How large its picture is in the present window.</summary>
    public static float PictureSize => Layout.IsWide ? MathF.Min(Largest, 2 * LeftHalfImage.HalfOffset / PictureWidth) : 1;

    public static UiBuilder Build()
    {
        var screen = new StartScreen();
        return Ui.Canvas("start").With<Canvas>(static canvas => canvas.SortingOrder = AboveMenus).With(screen).With<LeftHalfImage>().Children(
            Ui.Box("picture").Fill().StoreIn(out screen._picture).AdaptToWindow(_ => screen.Place()).Children(
                Ui.Image("title/logo").Top(180),
                Ui.Box("island").Fill().AdaptToWindow(static island => island.FillHeight(Layout.IsWide ? -Nearer : 0, Layout.IsWide ? Nearer : 0)).Children(
                    Ui.Image("title/clouds").FillWidth().Offset(0, -60),
                    Ui.Image("title/farm").FillWidth().Offset(0, -60))),
            Ui.Column(gap: 30).Bottom(90).Hidden().StoreIn(out screen._news).Children(
                Ui.Text("Still connecting ...", Styles.Strong).Wrap(900).StoreIn(out screen._message),
                Ui.Button("Try again", Styles.Green).Hidden().StoreIn(out screen._retry)));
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
            MakeRoom();
        }
    }

    /// <summary>A question has one half of a wide window, and the picture the other.</summary>
    private void MakeRoom()
    {
        _unasked = VXApp.IsWaitingForPlayer ? 0 : _unasked + Time.UnscaledDeltaTime;
        _aside = float.Lerp(_aside, _unasked < UntilReturn ? 1 : 0, MathF.Min(1, Time.UnscaledDeltaTime * Haste));
        Place();
    }

    private void Place()
    {
        var size = PictureSize;
        _picture.Object.LocalScale = new Vector3(size, size, 1);
        _picture.AnchoredPosition = Layout.IsWide ? new Vector2(-LeftHalfImage.HalfOffset * _aside, (RoomForNews * (1 - _aside)) - (AboveMiddle * size)) : Vector2.Zero;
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
