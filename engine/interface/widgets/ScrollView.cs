using System.Numerics;

namespace Nexo;

/// <summary>Determines whether the content of a scroll view can be moved beyond its ends.</summary>
public enum ScrollMovement
{
    /// <summary>The content can be dragged slightly beyond its ends and springs back.</summary>
    Elastic,

    /// <summary>The content can be moved to any position.</summary>
    Unrestricted,
}

/// <summary>Shows a part of larger content that can be scrolled with a finger, a mouse wheel, a trackpad or keys.</summary>
public class ScrollView : Component, IPointerDrag, IPointerWheel, IFocusable, IKeyHandler
{
    private const float WheelStep = 160;

    /// <summary>The preferred margin around an element that is scrolled into view, in canvas units.</summary>
    private const float Margin = 60;

    /// <summary>The distance that keeps the focus frame from covering text at the edge of the view, in canvas units.</summary>
    private const float FocusMargin = 8;

    /// <summary>The length in canvas units below which a distance is not noticeable.</summary>
    private const float MinNoticeableLength = 1;
    private const float MinSpeed = 5;
    private const float Tolerance = 0.01f;

    /// <summary>How fast the velocity adapts to the movement of the finger, per second.</summary>
    private const float VelocityAdaptation = 20;

    /// <summary>
    /// How fast the content moves after the mouse wheel has been turned, as a fraction of the remaining distance per second.
    /// </summary>
    private const float WheelResponse = 18;
    private const float ReturnStiffness = 170;

    /// <summary>How far the content follows the finger when dragged past its end. A smaller value means more resistance.</summary>
    private const float PullFactor = 0.55f;
    private Vector2 _velocity;
    private Vector2 _remainingScroll;
    private Vector2 _dragOffset;
    private Vector2 _lastContentPosition;
    private bool _isDragged;
    private ClipArea _clip = null!;

    /// <summary>The element that is scrolled, which must be a child of this object.</summary>
    public UiTransform? Content { get; set; }

    public bool IsHorizontal { get; set; }

    public bool IsVertical { get; set; } = true;

    public ScrollMovement Movement { get; set; }

    /// <summary>The fraction of the velocity that remains after one second.</summary>
    public float DecelerationRate { get; set; } = 0.135f;

    /// <summary>The scroll velocity, in units per second.</summary>
    public Vector2 Velocity
    {
        get => _velocity;
        set => _velocity = value;
    }

    /// <summary>How far the content will still move on the screen until the view has finished scrolling.</summary>
    internal Vector2 RemainingScreenDistance
    {
        get
        {
            var distance = new Rect(0, 0, IsHorizontal ? _remainingScroll.X : 0, IsVertical ? _remainingScroll.Y : 0);
            var screenDistance = View.ToScreen(distance);
            return new Vector2(screenDistance.Width, screenDistance.Height);
        }
    }

    /// <summary>
    /// 1 if the view can have the focus, so that the arrow keys scroll it, otherwise 0. In a list with buttons, the arrow keys move the
    /// focus between the buttons instead.
    /// </summary>
    int IFocusable.FocusStopCount => (CanScroll(-1) || CanScroll(1)) && Object.GetInChildren<Pressable>() == null ? 1 : 0;

    private UiTransform View => Object.UiTransform!;

    /// <summary>Stops all movement of the content.</summary>
    public void Stop()
    {
        _velocity = Vector2.Zero;
        _remainingScroll = Vector2.Zero;
    }

    /// <summary>
    /// If the content has been moved beyond its ends, moves it back without an animation. Needed after the size of the view or of the
    /// content has changed.
    /// </summary>
    public void MoveInsideView() => MoveContentTo(Content!.AnchoredPosition - GetOvershoot());

    void IPointerDrag.OnDragReady(PointerEvent pointer) => Stop();

    public virtual void OnDragBegin(PointerEvent pointer)
    {
        if (Content != null && View.TryGetLocalPoint(pointer.Position, out var point, pointer.Camera))
        {
            _isDragged = true;
            _lastContentPosition = Content.AnchoredPosition;
            _dragOffset = Content.AnchoredPosition - point;
        }
    }

    public virtual void OnDrag(PointerEvent pointer)
    {
        if (!_isDragged || Content == null || !View.TryGetLocalPoint(pointer.Position, out var point, pointer.Camera))
        {
            return;
        }

        MoveContentTo(_dragOffset + point);
        if (Movement == ScrollMovement.Elastic)
        {
            var overshoot = GetOvershoot();
            MoveContentTo(Content.AnchoredPosition - overshoot + ReduceOvershoot(overshoot));
        }
    }

    public virtual void OnDragEnd(PointerEvent pointer) => _isDragged = false;

    void IPointerWheel.OnScroll(Vector2 notches)
    {
        // To show what is further up, the content moves down. To show what is further right, it moves left.
        var distance = new Vector2(-notches.X, -notches.Y);
        if (IsHorizontal && !IsVertical && notches.X == 0)
        {
            // A list that only scrolls horizontally also reacts to a vertical mouse wheel.
            distance = new Vector2(notches.Y, 0);
        }

        _velocity = Vector2.Zero;
        _remainingScroll += distance * WheelStep;
    }

    Rect IFocusable.GetFocusArea(int stopIndex)
    {
        var view = View.Area;
        return new Rect(
            view.X - FocusMargin, view.Y - FocusMargin, view.Width + (2 * FocusMargin), view.Height + (2 * FocusMargin));
    }

    bool IFocusable.OnKey(KeyPress press, int stopIndex) => press.Key switch
    {
        Key.Up or Key.Left => TryScroll(-WheelStep),
        Key.Down or Key.Right => TryScroll(WheelStep),
        _ => OnKey(press),
    };

    public bool OnKey(KeyPress press)
    {
        if (Content == null)
        {
            return false;
        }

        var axis = IsVertical ? Axis.Y : Axis.X;
        var pageLength = View.Size[axis] - Margin;
        return press.Key switch
        {
            Key.PageUp => TryScroll(-pageLength),
            Key.PageDown => TryScroll(pageLength),
            Key.Home => TryScroll(-Content.Size[axis]),
            Key.End => TryScroll(Content.Size[axis]),
            _ => false,
        };
    }

    /// <summary>Scrolls until an area of the content is visible.</summary>
    /// <param name="element">An element inside the content.</param>
    /// <param name="area">The area that must be visible, in the units of the element.</param>
    public void ScrollIntoView(UiTransform element, Rect area)
    {
        _velocity = Vector2.Zero;
        _remainingScroll = GetOffsetIntoView(element, area, Margin);
    }

    /// <summary>Returns whether an element inside the content is completely visible, or fills the view if it is too large.</summary>
    public bool IsInView(UiTransform element) => IsInView(element, element.Area);

    /// <inheritdoc cref="IsInView(UiTransform)"/>
    /// <param name="area">The area to check, in the units of the element.</param>
    public bool IsInView(UiTransform element, Rect area) => GetOffsetIntoView(element, area, 0).Length() < MinNoticeableLength;

    /// <summary>
    /// Returns whether at least half of an element is visible, or will be visible when the view has finished scrolling. An element that is
    /// larger than the view only has to fill half of the view.
    /// </summary>
    /// <param name="area">The area of the element, in its own units.</param>
    internal bool IsScrolledTo(UiTransform element, Rect area)
    {
        if (!TryConvertToView(element, area, out var target))
        {
            return false;
        }

        var view = View.Area;
        var finalTarget = target with { X = target.X + _remainingScroll.X, Y = target.Y + _remainingScroll.Y };
        var visible = finalTarget.Intersect(view);
        return visible.Width >= MathF.Min(target.Width, view.Width) / 2
            && visible.Height >= MathF.Min(target.Height, view.Height) / 2;
    }

    internal override void OnAttached()
    {
        _clip = Object.GetOrAdd<ClipArea>();
        Graphic.MakeTouchable(Object);
    }

    protected override void OnDisabled()
    {
        _isDragged = false;
        Stop();
    }

    protected override void OnLateUpdate()
    {
        var seconds = Time.UnscaledDeltaTime;
        if (Content == null || seconds <= 0)
        {
            return;
        }

        UpdateVisibleMargins();
        if (_isDragged)
        {
            var velocity = (Content.AnchoredPosition - _lastContentPosition) / seconds;
            _velocity = Vector2.Lerp(_velocity, velocity, MathF.Min(1, seconds * VelocityAdaptation));
            _lastContentPosition = Content.AnchoredPosition;
            return;
        }

        if (_remainingScroll != Vector2.Zero)
        {
            ApplyScroll(seconds);
        }

        ApplyInertia(seconds);
    }

    /// <summary>Returns the offset by which the content must move to make an area visible.</summary>
    private Vector2 GetOffsetIntoView(UiTransform element, Rect area, float margin)
    {
        if (!TryConvertToView(element, area, out var target))
        {
            return Vector2.Zero;
        }

        var view = View.Area;
        return new Vector2(
            GetDistanceIntoRange(target.X, target.Right, view.X, view.Right, margin),
            GetDistanceIntoRange(target.Y, target.Top, view.Y, view.Top, margin));
    }

    /// <summary>Converts an area of an element to the units of this view. Returns false if the view is scaled to zero.</summary>
    private bool TryConvertToView(UiTransform element, Rect area, out Rect areaInView)
    {
        areaInView = default;
        if (!Matrix3x2.Invert(Object.WorldMatrix, out var worldToView))
        {
            return false;
        }

        var elementToView = element.Object.WorldMatrix * worldToView;
        var lowerLeft = Vector2.Transform(new Vector2(area.X, area.Y), elementToView);
        var upperRight = Vector2.Transform(new Vector2(area.Right, area.Top), elementToView);
        areaInView = new Rect(lowerLeft.X, lowerLeft.Y, upperRight.X - lowerLeft.X, upperRight.Y - lowerLeft.Y);
        return true;
    }

    /// <summary>
    /// Returns the distance that an interval must move to lie within the view, if possible with a margin. An interval that is too long
    /// moves only until it fills the view.
    /// </summary>
    private static float GetDistanceIntoRange(float start, float end, float viewStart, float viewEnd, float preferredMargin)
    {
        var freeSpace = viewEnd - viewStart - (end - start);
        if (freeSpace < 0)
        {
            // At most one of these distances is not 0.
            return MathF.Max(0, viewEnd - end) + MathF.Min(0, viewStart - start);
        }

        var margin = MathF.Min(freeSpace / 2, preferredMargin);
        if (end > viewEnd - margin)
        {
            return viewEnd - margin - end;
        }

        return MathF.Max(0, viewStart + margin - start);
    }

    /// <summary>
    /// Scrolls towards the end, or towards the start if the distance is negative. Returns false if the content is already there.
    /// </summary>
    private bool TryScroll(float distance)
    {
        if (!CanScroll(distance))
        {
            return false;
        }

        _velocity = Vector2.Zero;

        // To show what is further down, the content moves up. To show what is further right, it moves left.
        _remainingScroll += IsVertical ? new Vector2(0, distance) : new Vector2(-distance, 0);
        return true;
    }

    /// <summary>Returns whether there is hidden content towards the end, or towards the start if the direction is negative.</summary>
    private bool CanScroll(float direction)
    {
        if (Content == null)
        {
            return false;
        }

        // Includes the remaining movement of previous scroll events.
        var hidden = GetHiddenLengths(_remainingScroll);
        float hiddenLength;
        if (IsVertical)
        {
            hiddenLength = direction < 0 ? hidden.Top : hidden.Bottom;
        }
        else
        {
            hiddenLength = direction < 0 ? hidden.Left : hidden.Right;
        }

        return hiddenLength > MinNoticeableLength;
    }

    /// <summary>Returns the length of the hidden content beyond each edge. A length is negative if there is free space.</summary>
    private Insets GetHiddenLengths(Vector2 pendingMovement)
    {
        var view = View.Area;
        var content = Content!.Area;
        var x = Content.Object.LocalPosition.X + pendingMovement.X;
        var y = Content.Object.LocalPosition.Y + pendingMovement.Y;
        return new Insets(view.X - x - content.X, view.Y - y - content.Y, x + content.Right - view.Right, y + content.Top - view.Top);
    }

    /// <summary>Enlarges the visible area at the ends of the content, so that buttons that grow under the mouse are not cut off.</summary>
    private void UpdateVisibleMargins()
    {
        var hidden = GetHiddenLengths(Vector2.Zero);
        _clip.VisibleMargins = new Insets(GetMargin(hidden.Left), GetMargin(hidden.Bottom), GetMargin(hidden.Right), GetMargin(hidden.Top));

        static float GetMargin(float hiddenLength) => hiddenLength > Tolerance ? 0 : Pressable.HoverGrowth;
    }

    /// <summary>
    /// Moves the content by a part of the remaining wheel distance, so that coarse notches look smooth. Stops at the ends of the content.
    /// </summary>
    private void ApplyScroll(float seconds)
    {
        var distance = _remainingScroll;

        // The last part of the distance is covered at once, so that the movement ends.
        if (distance.Length() >= MinNoticeableLength)
        {
            distance *= 1 - MathF.Exp(-WheelResponse * seconds);
        }

        _remainingScroll -= distance;
        MoveContentTo(Content!.AnchoredPosition + distance);
        if (Movement != ScrollMovement.Elastic)
        {
            return;
        }

        var overshoot = GetOvershoot();
        if (overshoot != Vector2.Zero)
        {
            MoveContentTo(Content.AnchoredPosition - overshoot);
            _remainingScroll = Vector2.Zero;
        }
    }

    /// <summary>Continues the movement after a drag, and pulls the content back if it is beyond its end.</summary>
    private void ApplyInertia(float seconds)
    {
        var overshoot = Movement == ScrollMovement.Elastic ? GetOvershoot() : Vector2.Zero;
        if (_velocity == Vector2.Zero && overshoot == Vector2.Zero)
        {
            return;
        }

        var position = Content!.AnchoredPosition;
        for (var axis = 0; axis < 2; axis++)
        {
            var speed = _velocity[axis];
            var distance = overshoot[axis] == 0 ? SlowDown(ref speed, seconds) : SpringBack(overshoot[axis], ref speed, seconds);
            _velocity = _velocity.WithElement(axis, speed);
            position = position.WithElement(axis, position[axis] + distance);
        }

        MoveContentTo(position);
    }

    /// <summary>Reduces the speed of the content after a drag. Returns the distance that the content moves in this frame.</summary>
    private float SlowDown(ref float speed, float seconds)
    {
        speed *= MathF.Pow(DecelerationRate, seconds);
        if (MathF.Abs(speed) < MinSpeed)
        {
            speed = 0;
        }

        return speed * seconds;
    }

    /// <summary>Pulls the content back to its end. Returns the distance that the content moves in this frame.</summary>
    private static float SpringBack(float overshoot, ref float speed, float seconds)
    {
        var spring = new Spring(ReturnStiffness, damping: 1) { Value = overshoot, Speed = speed };
        spring.Advance(0, seconds);
        var isBack = spring.IsAtRest(0, tolerance: 0.5f) || MathF.Sign(spring.Value) != MathF.Sign(overshoot);
        if (isBack)
        {
            speed = 0;
            return -overshoot;
        }

        speed = spring.Speed;
        return spring.Value - overshoot;
    }

    private void MoveContentTo(Vector2 position)
    {
        var current = Content!.AnchoredPosition;
        Content.AnchoredPosition = new Vector2(IsHorizontal ? position.X : current.X, IsVertical ? position.Y : current.Y);
    }

    /// <summary>
    /// Returns how far the content has been moved beyond its ends. The distance is positive to the right and up, and negative to the left
    /// and down.
    /// </summary>
    private Vector2 GetOvershoot()
    {
        var view = View.Area;
        var content = Content!.Area;
        var position = Content.Object.LocalPosition;
        return new Vector2(
            IsHorizontal ? GetOvershoot(position.X + content.X, content.Width, view.X, view.Width, beginsAtStart: true) : 0,
            IsVertical ? GetOvershoot(position.Y + content.Y, content.Height, view.Y, view.Height, beginsAtStart: false) : 0);
    }

    /// <summary>
    /// Returns how far the content has been moved beyond its ends on one axis. The distance is positive to the right and up, and negative
    /// to the left and down.
    /// </summary>
    /// <param name="beginsAtStart">Whether content that is shorter than the view belongs at the left, instead of at the top.</param>
    private static float GetOvershoot(float start, float length, float viewStart, float viewLength, bool beginsAtStart)
    {
        var toStart = start - viewStart;
        var toEnd = start + length - viewStart - viewLength;
        var overshoot = beginsAtStart ? toStart : toEnd;
        if (length > viewLength)
        {
            overshoot = toStart > 0 ? toStart : MathF.Min(0, toEnd);
        }

        return MathF.Abs(overshoot) < Tolerance ? 0 : overshoot;
    }

    /// <summary>
    /// Returns how far the content moves past its end if the finger has pulled it by the given distance. The further the finger pulls, the
    /// less the content follows.
    /// </summary>
    /// <remarks>Content that fits the view does not move.</remarks>
    private Vector2 ReduceOvershoot(Vector2 overshoot)
    {
        var view = View.Size;
        var content = Content!.Size;
        return new Vector2(ReduceOvershoot(overshoot.X, view.X, content.X), ReduceOvershoot(overshoot.Y, view.Y, content.Y));
    }

    private static float ReduceOvershoot(float overshoot, float viewLength, float contentLength)
    {
        if (viewLength <= 0 || contentLength <= viewLength)
        {
            return 0;
        }

        var relativePull = MathF.Abs(overshoot) * PullFactor / viewLength;
        var distance = viewLength * (1 - (1 / (relativePull + 1)));
        return MathF.CopySign(distance, overshoot);
    }
}
