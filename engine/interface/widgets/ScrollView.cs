using System.Numerics;

namespace Nexo;

/// <summary>How far the content of a scroll view can be moved.</summary>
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

    /// <summary>The space around an element that is scrolled into view, if there is enough space.</summary>
    private const float Margin = 60;
    private const float Slowest = 5;
    private const float Unseen = 0.01f;
    private Vector2 _velocity;
    private Vector2 _wheel;
    private Vector2 _grip;
    private Vector2 _last;
    private bool _isDragged;
    private Clip _clip = null!;

    /// <summary>The rectangle that is scrolled, which must be a descendant of this object.</summary>
    public Rectangle? Content { get; set; }

    public bool IsHorizontal { get; set; }

    public bool IsVertical { get; set; } = true;

    public ScrollMovement Movement { get; set; }

    /// <summary>The share of the velocity that remains after one second.</summary>
    public float DecelerationRate { get; set; } = 0.135f;

    /// <summary>The scroll velocity, in units per second.</summary>
    public Vector2 Velocity
    {
        get => _velocity;
        set => _velocity = value;
    }

    /// <summary>Whether the arrow keys scroll this view. In a list with buttons they move the focus from button to button instead.</summary>
    int IFocusable.FocusStops => (CanMove(-1) || CanMove(1)) && Object.GetInChildren<Pressable>() == null ? 1 : 0;

    private Rectangle View => Object.Rectangle!;

    /// <summary>Stops all movement of the content.</summary>
    public void Stop() => _velocity = _wheel = Vector2.Zero;

    /// <summary>Moves the content back between its ends immediately, after the size of the view or the content has changed.</summary>
    public void StayInside() => MoveTo(Content!.AnchoredPosition - Excess());

    void IPointerDrag.OnDragReady(PointerEvent pointer) => Stop();

    public virtual void OnDragBegin(PointerEvent pointer)
    {
        if (Content != null && View.TryGetLocalPoint(pointer.Position, out var point, pointer.Camera))
        {
            _isDragged = true;
            _last = Content.AnchoredPosition;
            _grip = Content.AnchoredPosition - point;
        }
    }

    public virtual void OnDrag(PointerEvent pointer)
    {
        if (_isDragged && Content != null && View.TryGetLocalPoint(pointer.Position, out var point, pointer.Camera))
        {
            MoveTo(_grip + point);
            if (Movement == ScrollMovement.Elastic)
            {
                var excess = Excess();
                MoveTo(Content.AnchoredPosition - excess + Resist(excess));
            }
        }
    }

    public virtual void OnDragEnd(PointerEvent pointer) => _isDragged = false;

    void IPointerWheel.OnWheel(Vector2 turn)
    {
        // A list that only scrolls horizontally also reacts to a vertical mouse wheel.
        var along = IsHorizontal && !IsVertical && turn.X == 0 ? new Vector2(turn.Y, 0) : new Vector2(-turn.X, -turn.Y);
        _velocity = Vector2.Zero;
        _wheel += along * WheelStep;
    }

    Rect IFocusable.FocusArea(int stop) => View.Area;

    bool IFocusable.OnKey(KeyPress press, int stop) => press.Key switch
    {
        Key.Up or Key.Left => TurnBy(-WheelStep),
        Key.Down or Key.Right => TurnBy(WheelStep),
        _ => OnKey(press),
    };

    public bool OnKey(KeyPress press)
    {
        var page = View.Size[IsVertical ? 1 : 0] - Margin;
        return press.Key switch
        {
            Key.PageUp => TurnBy(-page),
            Key.PageDown => TurnBy(page),
            Key.Home => TurnBy(-Content!.Size[IsVertical ? 1 : 0]),
            Key.End => TurnBy(Content!.Size[IsVertical ? 1 : 0]),
            _ => false,
        };
    }

    /// <summary>Scrolls until a part of the content is visible.</summary>
    /// <param name="part">An element inside the content.</param>
    /// <param name="area">The area that must be visible, in the units of the part.</param>
    public void Reveal(Rectangle part, Rect area)
    {
        _velocity = Vector2.Zero;
        _wheel = WayIntoView(part, area, Margin);
    }

    /// <summary>Returns whether a part of the content is completely visible.</summary>
    public bool IsInView(Rectangle part) => IsInView(part, part.Area);

    /// <inheritdoc cref="IsInView(Rectangle)"/>
    /// <param name="area">The area to check, in the units of the part.</param>
    public bool IsInView(Rectangle part, Rect area) => WayIntoView(part, area, 0).Length() < 1;

    internal override void OnAttached()
    {
        _clip = Object.GetOrAdd<Clip>();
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

        ShowEdges();
        if (_isDragged)
        {
            var speed = (Content.AnchoredPosition - _last) / seconds;
            _velocity = Vector2.Lerp(_velocity, speed, MathF.Min(1, seconds * 20));
            _last = Content.AnchoredPosition;
            return;
        }

        if (_wheel != Vector2.Zero)
        {
            Turn(seconds);
        }

        Glide(seconds);
    }

    private Vector2 WayIntoView(Rectangle part, Rect area, float margin)
    {
        if (!Matrix3x2.Invert(Object.World, out var toView))
        {
            return Vector2.Zero;
        }

        toView = part.Object.World * toView;
        var low = Vector2.Transform(new Vector2(area.X, area.Y), toView);
        var high = Vector2.Transform(new Vector2(area.Right, area.Top), toView);
        var view = View.Area;
        return new Vector2(Into(low.X, high.X, view.X, view.Right, margin), Into(low.Y, high.Y, view.Y, view.Top, margin));
    }

    /// <summary>Returns the distance that an interval must move to lie between two limits. If the interval is too long, its end is aligned.</summary>
    private static float Into(float low, float high, float from, float to, float margin)
    {
        margin = Math.Clamp((to - from - (high - low)) / 2, 0, margin);
        return high > to - margin ? to - margin - high : MathF.Max(0, from + margin - low);
    }

    /// <summary>Scrolls towards the end, or towards the start if the distance is negative. Returns false if the content is already there.</summary>
    private bool TurnBy(float distance)
    {
        var canMove = CanMove(distance);
        if (canMove)
        {
            _velocity = Vector2.Zero;
            _wheel += IsVertical ? new Vector2(0, distance) : new Vector2(-distance, 0);
        }

        return canMove;
    }

    /// <summary>Returns whether there is hidden content towards the end, or towards the start if the direction is negative.</summary>
    private bool CanMove(float direction)
    {
        if (Content == null)
        {
            return false;
        }

        // Includes the remaining movement of previous scroll events.
        var hidden = Hidden(_wheel);
        var isAbove = IsVertical == direction < 0;
        return (IsVertical, isAbove) switch
        {
            (true, true) => hidden.Top,
            (true, false) => hidden.Bottom,
            (false, true) => hidden.Right,
            _ => hidden.Left,
        } > 1;
    }

    /// <summary>Returns the length of the hidden content beyond each edge. A length is negative if there is free space.</summary>
    private Insets Hidden(Vector2 moved)
    {
        var (view, area, place) = (View.Area, Content!.Area, Content.Object.LocalPosition);
        var (x, y) = (place.X + moved.X, place.Y + moved.Y);
        return new Insets(view.X - x - area.X, view.Y - y - area.Y, x + area.Right - view.Right, y + area.Top - view.Top);
    }

    /// <summary>Enlarges the visible area at the ends of the content, so that buttons that grow under the mouse are not cut off.</summary>
    private void ShowEdges()
    {
        var hidden = Hidden(Vector2.Zero);
        _clip.Spare = new Insets(Spare(hidden.Left), Spare(hidden.Bottom), Spare(hidden.Right), Spare(hidden.Top));

        static float Spare(float hidden) => hidden > Unseen ? 0 : Pressable.Growth;
    }

    /// <summary>Moves the content by a part of the remaining wheel distance, so that coarse notches look smooth. Stops at the ends of the content.</summary>
    private void Turn(float seconds)
    {
        var part = _wheel.Length() < 1 ? _wheel : _wheel * (1 - MathF.Exp(-18 * seconds));
        _wheel -= part;
        MoveTo(Content!.AnchoredPosition + part);
        if (Movement == ScrollMovement.Elastic && Excess() is var excess && excess != Vector2.Zero)
        {
            MoveTo(Content.AnchoredPosition - excess);
            _wheel = Vector2.Zero;
        }
    }

    private void Glide(float seconds)
    {
        var excess = Movement == ScrollMovement.Elastic ? Excess() : Vector2.Zero;
        if (_velocity == Vector2.Zero && excess == Vector2.Zero)
        {
            return;
        }

        var place = Content!.AnchoredPosition;
        for (var axis = 0; axis < 2; axis++)
        {
            var speed = _velocity[axis];
            var moved = excess[axis] == 0 ? Coast(ref speed, seconds) : PullBack(excess[axis], ref speed, seconds);
            _velocity = _velocity.WithElement(axis, speed);
            place = place.WithElement(axis, place[axis] + moved);
        }

        MoveTo(place);
    }

    private float Coast(ref float speed, float seconds)
    {
        speed *= MathF.Pow(DecelerationRate, seconds);
        speed = MathF.Abs(speed) < Slowest ? 0 : speed;
        return speed * seconds;
    }

    private static float PullBack(float excess, ref float speed, float seconds)
    {
        var pull = new Spring(170, 1) { Value = excess, Speed = speed };
        pull.Move(0, seconds);
        var isBack = pull.IsAtRest(0, 0.5f) || MathF.Sign(pull.Value) != MathF.Sign(excess);
        speed = isBack ? 0 : pull.Speed;
        return (isBack ? 0 : pull.Value) - excess;
    }

    private void MoveTo(Vector2 place)
    {
        var now = Content!.AnchoredPosition;
        Content.AnchoredPosition = new Vector2(IsHorizontal ? place.X : now.X, IsVertical ? place.Y : now.Y);
    }

    /// <summary>Returns how far the content has been moved beyond its ends, with the sign of the movement.</summary>
    private Vector2 Excess()
    {
        var (view, area) = (View.Area, Content!.Area);
        var place = Content.Object.LocalPosition;
        return new Vector2(
            IsHorizontal ? Excess(place.X + area.X, area.Width, view.X, view.Width, true) : 0,
            IsVertical ? Excess(place.Y + area.Y, area.Height, view.Y, view.Height, false) : 0);
    }

    /// <summary>Returns the excess on one axis. Content that is smaller than the view belongs at the left or at the top.</summary>
    private static float Excess(float start, float length, float viewStart, float viewLength, bool beginsAtStart)
    {
        var toStart = start - viewStart;
        var toEnd = start + length - viewStart - viewLength;
        var excess = beginsAtStart ? toStart : toEnd;
        if (length > viewLength)
        {
            excess = toStart > 0 ? toStart : MathF.Min(0, toEnd);
        }

        return MathF.Abs(excess) < Unseen ? 0 : excess;
    }

    /// <summary>Reduces the movement beyond an end: the further the finger pulls, the less the content follows. Content that fits the view does not move.</summary>
    private Vector2 Resist(Vector2 excess)
    {
        var (view, content) = (View.Size, Content!.Size);
        return new Vector2(Resist(excess.X, view.X, content.X), Resist(excess.Y, view.Y, content.Y));
    }

    private static float Resist(float excess, float view, float content) =>
        view <= 0 || content <= view ? 0 : MathF.CopySign(view * (1 - (1 / ((MathF.Abs(excess) * 0.55f / view) + 1))), excess);
}
