using System.Numerics;

namespace Nexo;

/// <summary>How far the content of a scroll view moves.</summary>
public enum ScrollMovement
{
    /// <summary>The content can be moved a little past its ends, and comes back.</summary>
    Elastic,

    /// <summary>The content can be moved anywhere.</summary>
    Unrestricted,
}

/// <summary>Shows a part of a larger content, which is moved by finger, wheel or trackpad.</summary>
public class ScrollView : Component, IPointerDrag, IPointerWheel, IFocusable, IKeyHandler
{
    private const float WheelStep = 160;

    /// <summary>Room that is left around what is scrolled into view, where there is some.</summary>
    private const float Margin = 60;
    private const float Slowest = 5;
    private const float Unseen = 0.01f;
    private Vector2 _velocity;
    private Vector2 _wheel;
    private Vector2 _grip;
    private Vector2 _last;
    private bool _isDragged;
    private Clip _clip = null!;

    /// <summary>What is moved; a rectangle below this one.</summary>
    public Rectangle? Content { get; set; }

    public bool IsHorizontal { get; set; }

    public bool IsVertical { get; set; } = true;

    public ScrollMovement Movement { get; set; }

    /// <summary>The part of the speed that is left after a second.</summary>
    public float DecelerationRate { get; set; } = 0.135f;

    /// <summary>Units for each second.</summary>
    public Vector2 Velocity
    {
        get => _velocity;
        set => _velocity = value;
    }

    /// <summary>What can only be read is scrolled by the arrows; in a list of things to press they go from one to the next.</summary>
    int IFocusable.FocusStops => (CanMove(-1) || CanMove(1)) && Object.GetInChildren<Pressable>() == null ? 1 : 0;

    private Rectangle View => Object.Rectangle!;

    /// <summary>Leaves the content where it is now.</summary>
    public void Stop() => _velocity = _wheel = Vector2.Zero;

    /// <summary>Has the content end where the view does, at once, when the view or the content has another size now.</summary>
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
        // A list that only moves sideways follows the ordinary wheel too.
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

    /// <summary>Brings a part of the content into view.</summary>
    /// <param name="part">Lies in the content.</param>
    /// <param name="area">The area to be seen, in the units of the part.</param>
    public void Reveal(Rectangle part, Rect area)
    {
        _velocity = Vector2.Zero;
        _wheel = WayIntoView(part, area, Margin);
    }

    /// <summary>Whether a part of the content is seen as a whole.</summary>
    public bool IsInView(Rectangle part) => IsInView(part, part.Area);

    /// <inheritdoc cref="IsInView(Rectangle)"/>
    /// <param name="area">The area that counts, in the units of the part.</param>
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

    /// <summary>How far something must move to lie between two ends; its upper or right one counts when it is too long.</summary>
    private static float Into(float low, float high, float from, float to, float margin)
    {
        margin = Math.Clamp((to - from - (high - low)) / 2, 0, margin);
        return high > to - margin ? to - margin - high : MathF.Max(0, from + margin - low);
    }

    /// <summary>Scrolls towards the end, or back; false when it is there already.</summary>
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

    /// <summary>Whether something is hidden beyond the end (above 0) or before the beginning.</summary>
    private bool CanMove(float direction)
    {
        if (Content == null)
        {
            return false;
        }

        // Once all turns are done.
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

    /// <summary>How much of the content lies beyond each edge; below 0 where there is room left.</summary>
    private Insets Hidden(Vector2 moved)
    {
        var (view, area, place) = (View.Area, Content!.Area, Content.Object.LocalPosition);
        var (x, y) = (place.X + moved.X, place.Y + moved.Y);
        return new Insets(view.X - x - area.X, view.Y - y - area.Y, x + area.Right - view.Right, y + area.Top - view.Top);
    }

    /// <summary>Lets the mouse enlarge a button at an edge beyond which nothing is hidden.</summary>
    private void ShowEdges()
    {
        var hidden = Hidden(Vector2.Zero);
        _clip.Spare = new Insets(Spare(hidden.Left), Spare(hidden.Bottom), Spare(hidden.Right), Spare(hidden.Top));

        static float Spare(float hidden) => hidden > Unseen ? 0 : Pressable.Growth;
    }

    /// <summary>Moves a part of what the wheel has turned, so that coarse notches look smooth. The wheel never leaves the ends.</summary>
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

    /// <summary>How far the content has been moved past its end, with the sign of that movement.</summary>
    private Vector2 Excess()
    {
        var (view, area) = (View.Area, Content!.Area);
        var place = Content.Object.LocalPosition;
        return new Vector2(
            IsHorizontal ? Excess(place.X + area.X, area.Width, view.X, view.Width, true) : 0,
            IsVertical ? Excess(place.Y + area.Y, area.Height, view.Y, view.Height, false) : 0);
    }

    /// <summary>Content that is smaller than the view rests at its beginning: at the left, or at the top.</summary>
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

    /// <summary>The further a finger pulls past an end, the less follows; nothing of what is seen as a whole.</summary>
    private Vector2 Resist(Vector2 excess)
    {
        var (view, content) = (View.Size, Content!.Size);
        return new Vector2(Resist(excess.X, view.X, content.X), Resist(excess.Y, view.Y, content.Y));
    }

    private static float Resist(float excess, float view, float content) =>
        view <= 0 || content <= view ? 0 : MathF.CopySign(view * (1 - (1 / ((MathF.Abs(excess) * 0.55f / view) + 1))), excess);
}
