using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A menu on a sheet over the farm, which cannot be touched meanwhile. A tap beside the sheet closes it.</summary>
/// <param name="screen">The name under which the use of the menu is reported.</param>
public abstract class WindowMenu(MenuType type, string screen) : Menu(type, isOverlay: true), IPointerClick
{
    public Button CloseButton = null!;

    /// <summary>What the menu gives for watching a video, if it does.</summary>
    private protected VideoOffer? Faster { get; init; }

    public override void Present(Action onComplete)
    {
        GameServices.PlayEffect("uiwindowopen");
        onComplete();
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        Pools.sharedInstance.game?.ReplaceInputStatus(InputStatus.NONE);
        Faster?.Open();
    }

    public override void OnMenuWillDisappear()
    {
        base.OnMenuWillDisappear();
        Faster?.Close();
    }

    void IPointerClick.OnPointerClick(PointerEvent pointer)
    {
        if (pointer.PressedObject == Object && CloseButton.IsActive && !isAnimating && IsClosedBy(pointer))
        {
            onCloseButtonClicked();
        }
    }

    /// <summary>Whether a click beside the sheet is about the sheet.</summary>
    private protected virtual bool IsClosedBy(PointerEvent beside) => true;

    protected override void OnStart() => CloseButton.Clicked += onCloseButtonClicked;

    protected virtual void onCloseButtonClicked()
    {
        Report("close");
        GameServices.PlayEffect("uiclose");
        menuManager.Pop();
    }

    protected void Report(string action) => AnalyticsUtils.SendUIEvent(action, screen);
}
