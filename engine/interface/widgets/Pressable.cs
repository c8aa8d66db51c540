using System.Numerics;

namespace Nexo;

/// <summary>
/// Base class of clickable controls such as buttons. They are squashed slightly while they are pressed, and grow slightly under the mouse.
/// </summary>
public abstract class Pressable : Component, IPointerDown, IPointerUp, IPointerClick, IFocusable
{
    /// <summary>
    /// The maximum growth on each side while the mouse is over the element, in canvas units. The limit is the same for elements of all
    /// sizes, so that large ones do not reach their neighbours.
    /// </summary>
    internal const float HoverGrowth = 5;
    private const float PressedDarkening = 0.14f;
    private const float MaxHoverGrowth = 0.07f;
    private static readonly Vector2 PressedScaleChange = new(0.03f, -0.07f);
    private Spring _pressAnimation = new(stiffness: 1000, damping: 0.4f);
    private Spring _hoverAnimation = new(stiffness: 1000, damping: 0.6f);
    private PointerEvent? _press;
    private bool _isAnimating;

    /// <summary>Whether the element reacts to clicks. If not, it is tinted with <see cref="DisabledTint"/>.</summary>
    public bool IsInteractable
    {
        get;
        set
        {
            field = value;
            UpdateAppearance();
        }
    } = true;

    /// <summary>The tint of the element while <see cref="IsInteractable"/> is false.</summary>
    public Color DisabledTint
    {
        get;
        set
        {
            field = value;
            UpdateAppearance();
        }
    } = new(0.85f, 0.85f, 0.85f, 0.6f);

    /// <summary>Whether the mouse is over the element.</summary>
    internal bool IsHovered
    {
        get;
        set
        {
            field = value;
            _isAnimating = true;
        }
    }

    // An element that is disabled while it has the focus keeps it, so that the player does not lose their place.
    int IFocusable.FocusStopCount => IsInteractable || Focus.Owner == this ? 1 : 0;

    private GraphicGroup? VisualGroup => IsAlive ? Object.GetOrAdd<GraphicGroup>() : null;

    void IPointerDown.OnPointerDown(PointerEvent pointer)
    {
        _press = IsInteractable ? pointer : null;
        _isAnimating = true;
    }

    void IPointerUp.OnPointerUp(PointerEvent pointer) => _press = null;

    Rect IFocusable.GetFocusArea(int stopIndex) => Object.UiTransform!.Area;

    bool IFocusable.OnKey(KeyPress press, int stopIndex)
    {
        if (press.Key is not (Key.Enter or Key.Space))
        {
            return false;
        }

        if (IsInteractable)
        {
            // The element is shown as pressed for a moment.
            _isAnimating = true;
            _pressAnimation.Value = 1;
            Click();
        }

        return true;
    }

    /// <summary>Clicks the element. Can also be called to forward a click from another element.</summary>
    public void OnPointerClick(PointerEvent pointer) => Click();

    /// <summary>Clicks the element, unless it is disabled or inactive.</summary>
    public void Click()
    {
        if (IsInteractable && IsActive)
        {
            OnClick();
        }
    }

    internal override void OnAttached()
    {
        Graphic.MakeTouchable(Object);
        UpdateAppearance();
    }

    protected abstract void OnClick();

    protected override void OnUpdate()
    {
        if (!_isAnimating)
        {
            return;
        }

        var isPressed = _press is { IsOnTarget: true };
        var isRaised = IsHovered && IsInteractable;
        _pressAnimation.Advance(isPressed ? 1 : 0, Time.UnscaledDeltaTime);
        _hoverAnimation.Advance(isRaised ? 1 : 0, Time.UnscaledDeltaTime);
        var isAtRest = _pressAnimation.IsAtRest(0, tolerance: 0.01f) && _hoverAnimation.IsAtRest(0, tolerance: 0.01f);
        if (_press == null && !IsHovered && isAtRest)
        {
            ResetAnimations();
        }

        UpdateAppearance();
    }

    protected override void OnDisabled()
    {
        _press = null;
        ResetAnimations();
        UpdateAppearance();
    }

    private void ResetAnimations()
    {
        _isAnimating = false;
        _pressAnimation.Value = 0;
        _pressAnimation.Speed = 0;
        _hoverAnimation.Value = 0;
        _hoverAnimation.Speed = 0;
    }

    private void UpdateAppearance()
    {
        var group = VisualGroup;
        if (group == null)
        {
            return;
        }

        var brightness = 1 - (PressedDarkening * Math.Clamp(_pressAnimation.Value, 0, 1));
        group.Tint = IsInteractable ? new Color(brightness, brightness, brightness) : DisabledTint;
        group.VisualScale = Vector2.One + (PressedScaleChange * _pressAnimation.Value);
        if (_hoverAnimation.Value != 0)
        {
            // The element grows on both sides, but small elements grow only by a fraction of their size.
            var growth = Vector2.Min(new Vector2(2 * HoverGrowth) / Object.UiTransform!.Size, new Vector2(MaxHoverGrowth));
            group.VisualScale += growth * _hoverAnimation.Value;
        }
    }
}
