using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A menu on a panel over the farm. Blocks touches to the farm. Tapping outside the panel closes the menu.</summary>
/// <param name="analyticsName">The name of the menu in analytics events.</param>
public abstract class WindowMenu(MenuType type, string analyticsName) : Menu(type, isOverlay: true), IPointerClick
{
    public Button CloseButton = null!;

    /// <summary>The menu's offer of a reward for watching a video, or null.</summary>
    private protected VideoOffer? SpeedUpOffer { get; init; }

    public override void Present(Action onComplete)
    {
        GameServices.PlayEffect("uiwindowopen");
        onComplete();
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        Pools.sharedInstance.game?.ReplaceInputStatus(InputStatus.NONE);
        SpeedUpOffer?.Open();
    }

    public override void OnMenuWillDisappear()
    {
        base.OnMenuWillDisappear();
        SpeedUpOffer?.Close();
    }

    void IPointerClick.OnPointerClick(PointerEvent pointer)
    {
        var isBesideSheet = pointer.PressedObject == Object;
        if (isBesideSheet && CloseButton.IsActive && !isAnimating && IsClosedByClick(pointer))
        {
            onCloseButtonClicked();
        }
    }

    /// <summary>Whether a click outside the menu's panel closes the menu.</summary>
    private protected virtual bool IsClosedByClick(PointerEvent click) => true;

    protected override void OnStart() => CloseButton.Clicked += onCloseButtonClicked;

    protected virtual void onCloseButtonClicked()
    {
        SendEvent("close");
        GameServices.PlayEffect("uiclose");
        menuManager.Pop();
    }

    protected void SendEvent(string action) => AnalyticsUtils.SendUIEvent(action, analyticsName);
}
