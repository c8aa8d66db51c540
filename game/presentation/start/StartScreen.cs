using System.Numerics;
using Nexo;
using Vrelworks.Framework.Core.App;

namespace Vrelworks.Orchado;

/// <summary>Shows the game's title until the farm is ready, with a message if startup takes long or fails.</summary>
public sealed class StartScreen : Component
{
    private const int SortingOrderAboveMenus = 100;
    private const float MessageDelay = 2;

    /// <summary>The maximum scale of the title image in a wide window.</summary>
    private const float MaxPictureScale = 1.35f;
    private const float PictureWidth = 1120;

    /// <summary>How far the farm moves up in a wide window, closer to the logo, in canvas units.</summary>
    private const float IslandOffset = 120;

    /// <summary>How far the logo and the farm move down in a wide window to be centred there, in canvas units at scale 1.</summary>
    private const float CenteringOffset = 197;

    /// <summary>
    /// How far the logo and the farm move up in a wide window to make space for messages below them, in canvas units. While a dialog is
    /// open, they do not move up.
    /// </summary>
    private const float OffsetForMessages = 80;

    /// <summary>
    /// How fast the title image moves aside for a dialog, per second. In 0.01 seconds, it covers 7% of the remaining distance.
    /// </summary>
    private const float MoveSpeed = 7;

    /// <summary>
    /// How long the title image stays at the side after a dialog has closed, in seconds. It does not return immediately, because another
    /// dialog may follow.
    /// </summary>
    private const float ReturnDelay = 1;
    private Label _messageLabel = null!;
    private Button _retryButton = null!;
    private SceneObject _messagePanel = null!;
    private UiTransform _picture = null!;
    private float _moveAsideProgress;
    private float _timeWithoutDialog = ReturnDelay;
    private float _waitingTime;
    private bool _hasFailed;

    /// <summary>The scale of the title image, which consists of the logo and the farm, in the current window.</summary>
    public static float PictureScale => Layout.IsWide ? MathF.Min(MaxPictureScale, 2 * LeftSideImage.OffsetToHalfCenter / PictureWidth) : 1;

    public static UiBuilder Build()
    {
        var screen = new StartScreen();
        var canvasBuilder = Ui.Canvas("start").With<Canvas>(static canvas => canvas.SortingOrder = SortingOrderAboveMenus);
        return canvasBuilder.With(screen).With<LeftSideImage>().Children(
            Ui.Box("picture").Fill().StoreIn(out screen._picture).AdaptToWindow(_ => screen.UpdatePicture()).Children(
                Ui.Image("title/logo").Top(180),
                Ui.Box("island").Fill().AdaptToWindow(PlaceIsland).Children(
                    Ui.Image("title/clouds").FillWidth().Offset(0, -60),
                    Ui.Image("title/farm").FillWidth().Offset(0, -60))),
            Ui.Column(gap: 30).Bottom(90).Hidden().StoreIn(out screen._messagePanel).Children(
                Ui.Text("Still connecting ...", Styles.Strong).Wrap(900).StoreIn(out screen._messageLabel),
                Ui.Button("Try again", Styles.Green).Hidden().StoreIn(out screen._retryButton)));
    }

    private static void PlaceIsland(UiBuilder island)
    {
        var offset = Layout.IsWide ? IslandOffset : 0;
        island.FillHeight(top: -offset, bottom: offset);
    }

    protected override void OnCreated()
    {
        VXApp.OnInitFailed += ShowFailure;
        _retryButton.Clicked += Retry;
    }

    protected override void OnDestroyed() => VXApp.OnInitFailed -= ShowFailure;

    protected override void OnUpdate()
    {
        if (SavedGame.HasFarm)
        {
            EngineConsole.Log("The farm can be played.");
            Object.Destroy();
            return;
        }

        // Do not count the time that the player spends in a dialog.
        _waitingTime = VXApp.IsWaitingForPlayer ? 0 : _waitingTime + Time.UnscaledDeltaTime;
        _messagePanel.SetActive(_hasFailed || _waitingTime > MessageDelay);
        MoveAsideForDialog();
    }

    /// <summary>Moves the title image to one half of a wide window while a dialog is shown in the other half.</summary>
    private void MoveAsideForDialog()
    {
        _timeWithoutDialog = VXApp.IsWaitingForPlayer ? 0 : _timeWithoutDialog + Time.UnscaledDeltaTime;
        var targetProgress = _timeWithoutDialog < ReturnDelay ? 1 : 0;
        _moveAsideProgress = float.Lerp(_moveAsideProgress, targetProgress, MathF.Min(1, Time.UnscaledDeltaTime * MoveSpeed));
        UpdatePicture();
    }

    /// <summary>Places and scales the title image for the current window and any open dialog.</summary>
    private void UpdatePicture()
    {
        var scale = PictureScale;
        _picture.Object.LocalScale = new Vector3(scale, scale, 1);
        if (!Layout.IsWide)
        {
            _picture.AnchoredPosition = Vector2.Zero;
            return;
        }

        var x = -LeftSideImage.OffsetToHalfCenter * _moveAsideProgress;
        var offsetForMessages = OffsetForMessages * (1 - _moveAsideProgress);
        var centeringOffset = CenteringOffset * scale;
        _picture.AnchoredPosition = new Vector2(x, offsetForMessages - centeringOffset);
    }

    private void ShowFailure(string reason)
    {
        _messageLabel.Text = $"The game could not start. {reason}";
        _retryButton.Object.SetActive(true);
        _hasFailed = true;
        SafeInvoker.Run(DataErrorDialog.Show);
    }

    private void Retry()
    {
        _messageLabel.Text = "Still connecting ...";
        _retryButton.Object.SetActive(false);
        _hasFailed = false;
        VXApp.Retry();
    }
}
