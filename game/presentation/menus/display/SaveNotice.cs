/*
 * Swaps two messages on one canvas, both built hidden, whenever the result of the last save
 * disagrees with what is shown. The failure message's active state is the only memory of the
 * previous result, so nothing else may toggle it. It stays until a save succeeds, while the
 * confirmation ends by countdown.
 */
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows a notice over the farm while the game cannot be saved, and a confirmation when saving works again.</summary>
public sealed class SaveNotice : Component
{
    private const int SortingOrderAboveMenus = 90;
    private const float SuccessDuration = 6;
    private static readonly BoxStyle FailureStyle = Styles.Card with { Padding = new Insets(30, 26, 34, 20), Text = Styles.Small };
    private static readonly BoxStyle SuccessStyle = FailureStyle with { Sprite = "ui/panel-green", Text = Styles.Tag };
    private SceneObject _failureMessage = null!;
    private SceneObject _successMessage = null!;
    private float _successTimeLeft;

    public static UiBuilder Build()
    {
        var notice = new SaveNotice();
        return Ui.Canvas("save notice").With<Canvas>(static canvas => canvas.SortingOrder = SortingOrderAboveMenus)
            .With<GraphicGroup>(static group => group.IsTouchable = false).With(notice).Children(
            Ui.IconBox("ui/alert", "The farm cannot be saved. Is the disk full?", FailureStyle).Bottom(300).With<PopIn>().Hidden()
                .StoreIn(out notice._failureMessage),
            Ui.IconBox("ui/check", "The farm can be saved again.", SuccessStyle).Bottom(300).With<PopIn>().Hidden()
                .StoreIn(out notice._successMessage));
    }

    protected override void OnUpdate()
    {
        var canSave = Preferences.LastSaveSucceeded;
        var isFailureShown = _failureMessage.ActiveSelf;
        // Equal values mean a mismatch: failure shown although saving works, or hidden although it
        // fails. On a normal start they differ (false, true), so no confirmation appears.
        var hasChanged = isFailureShown == canSave;
        if (hasChanged)
        {
            _failureMessage.SetActive(!canSave);
            _successMessage.SetActive(canSave);
            // Also runs after a failure, where it merely hides the already hidden confirmation.
            _successTimeLeft = SuccessDuration;
            return;
        }

        if (_successTimeLeft <= 0)
        {
            return;
        }

        // Unscaled, so the confirmation expires even while game time is paused.
        _successTimeLeft -= Time.UnscaledDeltaTime;
        if (_successTimeLeft <= 0)
        {
            _successMessage.SetActive(false);
        }
    }
}
