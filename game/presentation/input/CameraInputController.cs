using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Scrolls the view horizontally over the farm.</summary>
public sealed class CameraInputController : IInputController
{
    /// <summary>The width of the zones at the edges of the window in which the view scrolls, in world units.</summary>
    private const float Edge = 1.5f;

    /// <summary>
    /// The width of these zones while the player holds an item, in world units. Smaller, because the item may be meant for a tile there.
    /// </summary>
    private const float HeldEdge = 0.9f;

    /// <summary>How far a touch that began near an edge must move outwards before the view scrolls, in world units.</summary>
    private const float Outwards = 0.4f;

    /// <summary>The maximum scroll speed in world units per second.</summary>
    private const float FastestScroll = 6;
    private const float SecondsToFullSpeed = 0.8f;

    /// <summary>
    /// The distance from the centre of the screen to the end of the board at the camera's limit, and the visible space beside the board in
    /// a closer view, in world units.
    /// </summary>
    private const float HalfScreen = 5;
    private const float BesideBoard = 0.4f;

    /// <summary>The width of the visible meadow beside the usable land, in world units.</summary>
    private const float BesideLand = 0.6f;

    /// <summary>
    /// The minimum share of a column that must be visible, and must be cut off, at the edge of the window. Otherwise the land would seem to
    /// end there.
    /// </summary>
    private const float SmallestCut = 0.2f;

    /// <summary>
    /// The width of the scroll zones for a tool, in world units. Very small, because a tool often passes the edges during a harvest.
    /// </summary>
    private const float ToolEdge = 0.5f;

    /// <summary>The scroll speed for a tool in world units per second.</summary>
    private const float ToolSpeed = 3;
    private const float SmallestGlide = 0.05f;

    /// <summary>The minimum distance between a tile that is scrolled into view and the edge of the window, in world units.</summary>
    private const float Margin = 0.3f;

    /// <summary>The distance that the view scrolls for each notch of the mouse wheel, in world units.</summary>
    private const float Notch = 1.6f;
    private const float WheelSpeed = 12;
    private readonly TileInputController tileInputController;
    private readonly Pool gamePool = Pools.sharedInstance.game!;
    private readonly ViewGlide _glide;
    private Vector2 lastFingerWorldPosition;
    private Vector2 worldDelta;
    private bool fingerMoved;
    private float floatSpeed;
    private float _turned;
    private (Finger? Finger, float Seconds) _atEdge;
    private (Rect Window, float Size) _shown;

    /// <summary>
    /// The position of the view after it was last set automatically. If the current position differs, the player has scrolled since.
    /// </summary>
    private float _placed = float.NaN;

    /// <summary>
    /// The position that the player chose before the view was set automatically. It is the basis for each new window size, because
    /// otherwise the view would drift while the window is being resized.
    /// </summary>
    private float _chosen;

    public CameraInputController(TileInputController tileInputController)
    {
        this.tileInputController = tileInputController;
        _glide = new ViewGlide(() =>
        {
            FarmView.Take();
            ShowLand(isNewWindow: false);
        });
    }

    /// <summary>The distance from the centre of the window to its left and right edges in world units.</summary>
    private static float Reach => InWorld(Drawing.Window.Width / 2);

    private static SceneObject View => Camera.Main.Object;

    public void OnFingerDown(Finger finger)
    {
        tileInputController.OnFingerDown(finger);
        lastFingerWorldPosition = Under(finger);
        worldDelta = Vector2.Zero;
        fingerMoved = false;
        _turned = 0;
    }

    /// <summary>Scrolls with the finger, so that the touched point of the farm stays below it.</summary>
    public void OnFingerDrag(Finger finger)
    {
        if (MayPan())
        {
            var start = InputUtils.ToWorld(finger.StartPosition);
            if (tileInputController.IsDrag(start, InputUtils.GetWorldPosition(finger)))
            {
                tileInputController.DeSelectTileEntity();
            }

            fingerMoved = false;
            worldDelta = Under(finger) - lastFingerWorldPosition;
            Pan(-worldDelta.X);
        }
        else if (IsInUse(InputStatus.HARVESTER) && Lessons.IsDone(Lessons.Merge))
        {
            DragCamera(finger, InputUtils.GetWorldPosition(finger) + GridDraggingController.Lift);
        }
    }

    public void OnFingerUp(Finger finger)
    {
        tileInputController.OnFingerUp(finger);
        fingerMoved = true;
        floatSpeed = 1;
    }

    /// <summary>Continues scrolling after a swipe, and updates the view for a changed farm or window. Must be called every frame.</summary>
    public void Update()
    {
        FitWindow();
        if (Layout.IsWide)
        {
            FollowFarm();
        }
        else if (_shown.Size != Camera.Main.Size)
        {
            ShowLand(isNewWindow: false);
        }

        if (fingerMoved && MathF.Abs(worldDelta.X) > SmallestGlide)
        {
            floatSpeed /= 1.5f;
            Pan(floatSpeed * -worldDelta.X);
        }

        if (_turned != 0)
        {
            FollowWheel();
        }
    }

    /// <summary>Updates the view immediately if the window size has changed.</summary>
    public void FitWindow()
    {
        if (_shown.Window != Drawing.Window && gamePool.gridEntity != null)
        {
            FarmView.Take();
            ShowLand(isNewWindow: true);
        }
    }

    /// <summary>Scrolls horizontally with the mouse wheel, also with the vertical one, but not beyond the available land.</summary>
    public void OnWheel(Vector2 turn)
    {
        if (!MayPan())
        {
            return;
        }

        tileInputController.DeSelectTileEntity();
        fingerMoved = false;

        // The farm is wider than the screen, so the ordinary wheel scrolls horizontally too.
        var notches = turn.X != 0 ? turn.X : -turn.Y;
        _turned = OverLand(_turned + (notches * Notch));
    }

    /// <summary>Returns whether a position is between the left and right edges of the window.</summary>
    public static bool IsInView(Vector3 place) => BeyondEdge(place, 0) == 0;

    /// <summary>Scrolls smoothly until an object is completely visible.</summary>
    /// <param name="middle">The centre of the object.</param>
    /// <param name="width">The width of the object in tiles.</param>
    public void Show(Vector3 middle, int width)
    {
        fingerMoved = false;
        var halfWidth = width * gamePool.gridEntity!.gridConfig.tileSize.X / 2;
        _turned = BeyondEdge(middle, halfWidth + Margin);
    }

    /// <summary>Returns how far the camera can move from the centre to either side. Zero if the whole board fits into the window.</summary>
    public float GetXLimit()
    {
        var halfBoard = GridUtils.GetBoardWidth(gamePool.gridEntity!.gridConfig) * 0.5f;
        var halfView = MathF.Min(HalfScreen, InWorld(Screen.Width / 2f) - BesideBoard);
        var besideScreen = InWorld(-Drawing.Window.X);
        return MathF.Max(0, halfBoard - halfView - besideScreen);
    }

    public void CheckBounds() => MoveBy(0);

    /// <summary>
    /// Scrolls while the player holds an item near the left or right edge. Scrolling starts slowly, so that an item that only passes the
    /// edge does not move the view.
    /// </summary>
    public void DragCamera(Finger finger, Vector3 worldPosition)
    {
        var distance = IsHeldOutwards(finger) ? BeyondEdge(worldPosition, HeldEdge) : 0;
        Scroll(worldPosition, SpeedFor(finger, distance));
    }

    /// <summary>
    /// Scrolls while the player holds a tool at the very edge, slowly enough for harvesting, and only as far as there are fields.
    /// </summary>
    public void FollowTool(Finger finger, Vector3 place)
    {
        var beyond = BeyondEdge(place, ToolEdge);
        var speed = SpeedFor(finger, beyond);
        if (!Lessons.IsDone(Lessons.Delivery))
        {
            return;
        }

        var distance = MathF.Sign(beyond) * ToolSpeed * speed * Time.DeltaTime;
        MoveBy(Towards(static tile => tile.isBought, distance, BesideLand));
    }

    /// <summary>Scrolls while an item is held near the left or right edge, at full speed.</summary>
    public void DragCamera(Vector3 worldPosition) => Scroll(worldPosition, 1);

    private void Scroll(Vector3 held, float speed)
    {
        if (!Lessons.IsDone(Lessons.Delivery))
        {
            return;
        }

        var distance = BeyondEdge(held, Edge) * 0.5f * speed;
        var maxDistance = FastestScroll * Time.DeltaTime;
        MoveBy(OverLand(Math.Clamp(distance, -maxDistance, maxDistance)));
    }

    /// <summary>
    /// Scrolls by a distance. In a wide window, which may show the whole farm, does not scroll beyond the available land.
    /// </summary>
    private void Pan(float way) => MoveBy(Layout.IsWide ? OverLand(way) : way);

    /// <summary>Limits a scroll distance to the land that the player owns or can buy.</summary>
    private float OverLand(float way) => Towards(static tile => tile.isUnlocked || tile.isBought, way, 0);

    /// <summary>Limits a scroll distance to the part of the land that is not visible yet.</summary>
    /// <param name="isMeant">Selects the tiles that count as land.</param>
    /// <param name="spare">The width of the meadow beside the land that does not need to be visible.</param>
    private float Towards(Predicate<TileData> isMeant, float way, float spare)
    {
        if (way == 0)
        {
            return 0;
        }

        var (leftEnd, rightEnd) = ViewsOfEnds(isMeant);
        var hiddenWidth = way > 0 ? rightEnd - View.Position.X : View.Position.X - leftEnd;
        var distance = Math.Clamp(hiddenWidth - spare, 0, MathF.Abs(way));
        return MathF.CopySign(distance, way);
    }

    /// <summary>Updates the position of the view after the window, the zoom or the banner has changed.</summary>
    /// <remarks>
    /// In a new window size, land is not hidden on one side while meadow is visible on the other. Land that fits into the window, or nearly
    /// fits, is centred. If land continues on both sides, the window cuts through a column and not between two, where the land would seem
    /// to end. If only the zoom or the banner has changed, the position that the player has chosen is kept.
    /// </remarks>
    private void ShowLand(bool isNewWindow)
    {
        _shown = (Drawing.Window, Camera.Main.Size);
        var hasPlayerScrolled = View.Position.X != _placed;
        if (!isNewWindow && hasPlayerScrolled)
        {
            CheckBounds();
            return;
        }

        if (hasPlayerScrolled)
        {
            _chosen = View.Position.X;
        }

        var (left, right) = ViewsOfEnds(static tile => tile.isBought);
        var board = gamePool.gridEntity!.gridConfig;
        var columnWidth = board.tileSize.X + board.spacing.X;
        var fitsWindow = right - left <= (2 * BesideLand) + (columnWidth / 2);
        if (fitsWindow)
        {
            MoveBy(((left + right) / 2) - View.Position.X);
            _placed = View.Position.X;
            _chosen = View.Position.X;
            return;
        }

        // If the edge of the window is between two columns, move it to the middle of a column.
        var columnsToEdge = (_chosen - right + BesideLand) / columnWidth;
        var isBetweenColumns = MathF.Abs(columnsToEdge - MathF.Round(columnsToEdge)) < SmallestCut;
        var target = isBetweenColumns ? _chosen + (columnWidth / 2) : _chosen;
        MoveBy(Math.Clamp(target, left, right) - View.Position.X);
        _placed = View.Position.X;
    }

    /// <summary>Adapts the view to a farm that has grown. The position is adapted too, unless the player has scrolled.</summary>
    private void FollowFarm()
    {
        var isPlaced = View.Position.X == _placed;
        var hasNewTarget = _glide.Update(IsPlayerFree());
        if (hasNewTarget && isPlaced)
        {
            _placed = View.Position.X;
        }
    }

    private bool IsPlayerFree()
    {
        var isPlayerActive = Touch.IsTouched || Modal.IsOpen || _turned != 0 || tileInputController.IsOffering;
        if (isPlayerActive || Main.tutorialController?.activeTutorial != null)
        {
            return false;
        }

        return Main.GetInstance().menuManager.activeMenu is null or InGameMenu;
    }

    /// <summary>Returns the positions of the camera at which the land ends at the left and at the right edge of the window.</summary>
    private (float Left, float Right) ViewsOfEnds(Predicate<TileData> isMeant)
    {
        var land = FarmView.LandOf(gamePool.gridEntity!.gridConfig, isMeant);
        return (land.X - BesideLand + Reach, land.Right + BesideLand - Reach);
    }

    /// <summary>
    /// Returns whether a finger near an edge should scroll the view. If the touch began there, the player may be moving an item within the
    /// last column, so the finger must first move further outwards.
    /// </summary>
    private static bool IsHeldOutwards(Finger finger)
    {
        var start = InWorld(finger.StartPosition.X - (Screen.Width / 2f));
        var current = InWorld(finger.Position.X - (Screen.Width / 2f));
        var hasStartedNearEdge = MathF.Abs(start) >= Reach - Edge;
        var hasChangedSide = start * current < 0;
        return !hasStartedNearEdge || hasChangedSide || MathF.Abs(current) > MathF.Abs(start) + Outwards;
    }

    /// <summary>
    /// Returns the scroll speed of a finger in the edge zone as a share of the full speed. Zero while the finger is over a button.
    /// </summary>
    private float SpeedFor(Finger finger, float beyond)
    {
        if (beyond == 0 || EventSystem.RaycastAll(finger.Position).Count > 0)
        {
            _atEdge = default;
            return 0;
        }

        var seconds = _atEdge.Finger == finger ? _atEdge.Seconds + Time.DeltaTime : 0;
        _atEdge = (finger, seconds);
        return MathF.Pow(MathF.Min(1, seconds / SecondsToFullSpeed), 3);
    }

    /// <summary>Returns how far a point is inside an edge zone: positive on the right, negative on the left, 0 between the zones.</summary>
    private static float BeyondEdge(Vector3 point, float edge)
    {
        var zoneStart = Reach - edge;
        var offset = point.X - View.Position.X;
        var isInZone = MathF.Abs(offset) > zoneStart;
        return isInZone ? offset - MathF.CopySign(zoneStart, offset) : 0;
    }

    private bool MayPan() => IsInUse(InputStatus.GRID_SELECTING) && Lessons.IsDone(Lessons.Delivery);

    private bool IsInUse(string status) => gamePool.hasInputStatus && gamePool.inputStatus.status == status;

    private void FollowWheel()
    {
        var isAlmostDone = MathF.Abs(_turned) < 0.01f;
        var step = isAlmostDone ? _turned : _turned * MathF.Min(1, Time.UnscaledDeltaTime * WheelSpeed);
        _turned -= step;
        MoveBy(step);
    }

    private static float InWorld(float pixels) => 2 * Camera.Main.Size * pixels / Screen.Height;

    private static Vector2 Under(Finger finger) => Camera.Main.ScreenToWorld(finger.Position);

    private void MoveBy(float distance)
    {
        var limit = GetXLimit();
        View.Position = View.Position with { X = Math.Clamp(View.Position.X + distance, -limit, limit) };
    }
}
