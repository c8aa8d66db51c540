using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Scrolls the view horizontally over the farm.</summary>
public sealed class CameraInputController : IInputController
{
    /// <summary>
    /// The width of the zones at the left and right edges of the window, in world units. The deeper a dragged item is in such a zone, the
    /// faster the view scrolls.
    /// </summary>
    private const float ScrollZoneWidth = 1.5f;

    /// <summary>
    /// How close to the edge of the window a dragged item must be before the view starts to scroll, in world units. This distance is short,
    /// because the player may want to drop the item on a tile near the edge.
    /// </summary>
    private const float HeldItemZoneWidth = 0.9f;

    /// <summary>How far a touch that began near an edge must move outwards before the view scrolls, in world units.</summary>
    private const float MinOutwardDistance = 0.4f;

    /// <summary>The maximum scroll speed in world units per second.</summary>
    private const float MaxScrollSpeed = 6;
    private const float SecondsToFullSpeed = 0.8f;

    /// <summary>
    /// The scroll distance per frame, as a fraction of the distance between the dragged item and the inner edge of the scroll zone.
    /// </summary>
    private const float ScrollPerFrame = 0.5f;

    /// <summary>
    /// The maximum distance between the centre of the view and the end of the board after the player has scrolled all the way to that end,
    /// in world units. In a wide window, the margin beside the game area is added to this distance.
    /// </summary>
    private const float MaxHalfView = 5;

    /// <summary>
    /// The minimum width of the space beyond the end of the board after the player has scrolled all the way to that end, in world units.
    /// </summary>
    private const float BoardMargin = 0.4f;

    /// <summary>The width of the visible meadow beside the usable land, in world units.</summary>
    private const float LandMargin = 0.6f;

    /// <summary>
    /// The minimum distance between the right edge of the window and the nearest gap between two columns of tiles, as a fraction of the
    /// column width. If the window ended at a gap, the land would seem to end there.
    /// </summary>
    private const float MinVisibleColumnFraction = 0.2f;

    /// <summary>
    /// How close to the edge of the window a tool, such as the harvester, must be before the view starts to scroll, in world units. This
    /// distance is very short, because a tool often passes the edges during a harvest.
    /// </summary>
    private const float ToolZoneWidth = 0.5f;

    /// <summary>The scroll speed while the player holds a tool, in world units per second.</summary>
    private const float ToolScrollSpeed = 3;
    private const float MinGlideDistance = 0.05f;

    /// <summary>The number by which the scroll speed is divided in each frame after a swipe.</summary>
    private const float GlideSlowdownPerFrame = 1.5f;

    /// <summary>The minimum distance between a tile that is scrolled into view and the edge of the window, in world units.</summary>
    private const float TileMargin = 0.3f;

    /// <summary>The distance that the view scrolls for each notch of the mouse wheel, in world units.</summary>
    private const float DistancePerNotch = 1.6f;
    private const float WheelSpeed = 12;
    private readonly TileInputController tileInputController;
    private readonly Pool gamePool = Pools.sharedInstance.game!;
    private readonly ViewTransition _transition;
    private Vector2 lastFingerWorldPosition;
    private Vector2 worldDelta;
    private bool fingerMoved;
    private float floatSpeed;
    private float _remainingScroll;
    private (Finger? Finger, float Seconds) _edgeTouch;
    private (Rect Window, float HalfHeight) _lastView;

    /// <summary>
    /// The position of the view after it was last set automatically. If the current position differs, the player has scrolled since.
    /// </summary>
    private float _automaticPosition = float.NaN;

    /// <summary>
    /// The position that the player last scrolled to. Automatic positions are computed from it, so that the view does not drift while the
    /// window is being resized.
    /// </summary>
    private float _chosenPosition;

    public CameraInputController(TileInputController tileInputController)
    {
        this.tileInputController = tileInputController;
        _transition = new ViewTransition(() =>
        {
            FarmCamera.Update();
            UpdatePosition(isNewWindow: false);
        });
    }

    /// <summary>The distance from the centre of the window to its left and right edges in world units.</summary>
    private static float HalfViewWidth => PixelsToWorld(Rendering.Window.Width / 2);

    private static SceneObject CameraObject => Camera.Main.Object;

    public void OnFingerDown(Finger finger)
    {
        tileInputController.OnFingerDown(finger);
        lastFingerWorldPosition = GetTouchedPoint(finger);
        worldDelta = Vector2.Zero;
        fingerMoved = false;
        _remainingScroll = 0;
    }

    /// <summary>Scrolls with the finger, so that the touched point of the farm stays under it.</summary>
    public void OnFingerDrag(Finger finger)
    {
        if (CanScroll())
        {
            var startWorldPosition = InputUtils.ScreenToWorld(finger.StartPosition);
            if (tileInputController.IsDrag(startWorldPosition, InputUtils.GetWorldPosition(finger)))
            {
                tileInputController.DeSelectTileEntity();
            }

            // The view glides only after the finger has been lifted.
            fingerMoved = false;
            worldDelta = GetTouchedPoint(finger) - lastFingerWorldPosition;
            ScrollBy(-worldDelta.X);
        }
        else if (HasInputStatus(InputStatus.HARVESTER) && Lessons.IsDone(Lessons.Merge))
        {
            DragCamera(finger, InputUtils.GetWorldPosition(finger) + GridDraggingController.LiftOffset);
        }
    }

    public void OnFingerUp(Finger finger)
    {
        tileInputController.OnFingerUp(finger);
        fingerMoved = true;
        floatSpeed = 1;
    }

    /// <summary>
    /// Continues scrolling after a swipe, and adjusts the view after the farm or the window has changed. Must be called every frame.
    /// </summary>
    public void Update()
    {
        UpdateForWindow();
        if (Layout.IsWide)
        {
            AdaptViewToFarm();
        }
        else if (_lastView.HalfHeight != Camera.Main.HalfHeight)
        {
            UpdatePosition(isNewWindow: false);
        }

        // After a swipe, the view repeats the last movement of the finger in each frame, over a shorter distance each time.
        if (fingerMoved && MathF.Abs(worldDelta.X) > MinGlideDistance)
        {
            floatSpeed /= GlideSlowdownPerFrame;
            ScrollBy(floatSpeed * -worldDelta.X);
        }

        if (_remainingScroll != 0)
        {
            ContinueWheelScroll();
        }
    }

    /// <summary>Updates the view immediately if the window size has changed.</summary>
    public void UpdateForWindow()
    {
        if (_lastView.Window != Rendering.Window && gamePool.gridEntity != null)
        {
            FarmCamera.Update();
            UpdatePosition(isNewWindow: true);
        }
    }

    /// <summary>Scrolls horizontally with either mouse wheel, horizontal or vertical, but not beyond the available land.</summary>
    public void OnWheel(Vector2 wheelMovement)
    {
        if (!CanScroll())
        {
            return;
        }

        tileInputController.DeSelectTileEntity();
        fingerMoved = false;

        // The farm is wider than the screen, so the ordinary wheel scrolls horizontally too.
        var notchCount = wheelMovement.X != 0 ? wheelMovement.X : -wheelMovement.Y;
        _remainingScroll = LimitToAvailableLand(_remainingScroll + (notchCount * DistancePerNotch));
    }

    /// <summary>Returns whether a position is between the left and right edges of the window.</summary>
    public static bool IsInView(Vector3 position) => GetDistanceIntoZone(position, 0) == 0;

    /// <summary>Scrolls smoothly until an object is completely visible.</summary>
    /// <param name="center">The centre of the object.</param>
    /// <param name="width">The width of the object in tiles.</param>
    public void ScrollIntoView(Vector3 center, int width)
    {
        fingerMoved = false;
        var halfWidth = width * gamePool.gridEntity!.gridConfig.tileSize.X / 2;
        _remainingScroll = GetDistanceIntoZone(center, halfWidth + TileMargin);
    }

    /// <summary>Returns how far the camera can move from the centre to either side, or 0 if the whole board fits into the window.</summary>
    public float GetXLimit()
    {
        var halfBoard = GridUtils.GetBoardWidth(gamePool.gridEntity!.gridConfig) * 0.5f;
        var halfView = MathF.Min(MaxHalfView, PixelsToWorld(Screen.Width / 2f) - BoardMargin);
        var spaceBesideScreen = PixelsToWorld(-Rendering.Window.X);
        return MathF.Max(0, halfBoard - halfView - spaceBesideScreen);
    }

    public void CheckBounds() => MoveBy(0);

    /// <summary>
    /// Scrolls while the player holds an item near the left or right edge. Scrolling starts slowly, so that an item that only passes the
    /// edge does not move the view.
    /// </summary>
    public void DragCamera(Finger finger, Vector3 worldPosition)
    {
        var distance = IsPointingOutwards(finger) ? GetDistanceIntoZone(worldPosition, HeldItemZoneWidth) : 0;
        ScrollForItem(worldPosition, UpdateEdgeScrollSpeed(finger, distance));
    }

    /// <summary>
    /// Scrolls while the player holds a tool at the left or right edge of the window. Scrolls slowly enough for harvesting, and only as far
    /// as there are fields.
    /// </summary>
    public void ScrollForTool(Finger finger, Vector3 position)
    {
        var distanceIntoZone = GetDistanceIntoZone(position, ToolZoneWidth);
        var speedFraction = UpdateEdgeScrollSpeed(finger, distanceIntoZone);

        // The view stays in place during the first lessons.
        if (!Lessons.IsDone(Lessons.Delivery))
        {
            return;
        }

        var distance = MathF.Sign(distanceIntoZone) * ToolScrollSpeed * speedFraction * Time.DeltaTime;
        MoveBy(LimitToLand(static tile => tile.isBought, distance, LandMargin));
    }

    /// <summary>Scrolls at full speed while an item is held near the left or right edge.</summary>
    public void DragCamera(Vector3 worldPosition) => ScrollForItem(worldPosition, speedFraction: 1);

    /// <param name="speedFraction">The scroll speed as a fraction of the full speed, from 0 to 1.</param>
    private void ScrollForItem(Vector3 position, float speedFraction)
    {
        // The view stays in place during the first lessons.
        if (!Lessons.IsDone(Lessons.Delivery))
        {
            return;
        }

        // The deeper the item is inside the zone, the faster the view scrolls.
        var distance = GetDistanceIntoZone(position, ScrollZoneWidth) * ScrollPerFrame * speedFraction;
        var maxDistance = MaxScrollSpeed * Time.DeltaTime;
        MoveBy(LimitToAvailableLand(Math.Clamp(distance, -maxDistance, maxDistance)));
    }

    /// <summary>
    /// Scrolls by a distance. In a wide window, which may show the whole farm, does not scroll beyond the available land.
    /// </summary>
    private void ScrollBy(float distance) => MoveBy(Layout.IsWide ? LimitToAvailableLand(distance) : distance);

    /// <summary>Shortens a scroll distance, so that the view does not move beyond the land that the player owns or can buy.</summary>
    private float LimitToAvailableLand(float distance) => LimitToLand(static tile => tile.isUnlocked || tile.isBought, distance, 0);

    /// <summary>
    /// Shortens a scroll distance, so that the view does not extend beyond the land by more than <see cref="LandMargin"/>.
    /// </summary>
    /// <param name="isLand">Selects the tiles that count as land.</param>
    /// <param name="uncountedMargin">By how much to reduce this margin, in world units.</param>
    private float LimitToLand(Predicate<TileData> isLand, float requestedDistance, float uncountedMargin)
    {
        if (requestedDistance == 0)
        {
            return 0;
        }

        var (leftEnd, rightEnd) = GetPositionsAtLandEnds(isLand);
        var hiddenWidth = requestedDistance > 0 ? rightEnd - CameraObject.Position.X : CameraObject.Position.X - leftEnd;
        var distance = Math.Clamp(hiddenWidth - uncountedMargin, 0, MathF.Abs(requestedDistance));
        return MathF.CopySign(distance, requestedDistance);
    }

    /// <summary>Updates the position of the view after the window, the zoom or the banner has changed.</summary>
    /// <remarks>
    /// Land that fits into the window, or nearly fits, is centred. Otherwise, the view shows at most <see cref="LandMargin"/> of the meadow
    /// beside the land. If land continues on both sides, the right edge of the window cuts through a column of tiles, because land that
    /// ended exactly at the edge would seem to stop there. If only the zoom or the banner has changed, the view stays where the player has
    /// scrolled to.
    /// </remarks>
    private void UpdatePosition(bool isNewWindow)
    {
        _lastView = (Rendering.Window, Camera.Main.HalfHeight);
        var hasPlayerScrolled = CameraObject.Position.X != _automaticPosition;
        if (!isNewWindow && hasPlayerScrolled)
        {
            CheckBounds();
            return;
        }

        if (hasPlayerScrolled)
        {
            _chosenPosition = CameraObject.Position.X;
        }

        var (cameraXAtLeftEnd, cameraXAtRightEnd) = GetPositionsAtLandEnds(static tile => tile.isBought);
        var board = gamePool.gridEntity!.gridConfig;
        var columnWidth = board.tileSize.X + board.spacing.X;
        var fitsWindow = cameraXAtRightEnd - cameraXAtLeftEnd <= (2 * LandMargin) + (columnWidth / 2);
        if (fitsWindow)
        {
            var centerPosition = (cameraXAtLeftEnd + cameraXAtRightEnd) / 2;
            MoveBy(centerPosition - CameraObject.Position.X);
            _automaticPosition = CameraObject.Position.X;
            _chosenPosition = CameraObject.Position.X;
            return;
        }

        // If the edge of the window is between two columns, move it to the middle of a column.
        var columnsToLandEnd = (_chosenPosition - cameraXAtRightEnd + LandMargin) / columnWidth;
        var isBetweenColumns = MathF.Abs(columnsToLandEnd - MathF.Round(columnsToLandEnd)) < MinVisibleColumnFraction;
        var newPosition = isBetweenColumns ? _chosenPosition + (columnWidth / 2) : _chosenPosition;
        MoveBy(Math.Clamp(newPosition, cameraXAtLeftEnd, cameraXAtRightEnd) - CameraObject.Position.X);
        _automaticPosition = CameraObject.Position.X;
    }

    /// <summary>
    /// Adapts the zoom and the vertical position of the view to a farm that has grown. Also adapts the horizontal position, unless the
    /// player has scrolled.
    /// </summary>
    private void AdaptViewToFarm()
    {
        var hasPlayerScrolled = CameraObject.Position.X != _automaticPosition;
        var isMoving = _transition.Update(IsPlayerIdle());
        if (isMoving && !hasPlayerScrolled)
        {
            _automaticPosition = CameraObject.Position.X;
        }
    }

    private bool IsPlayerIdle()
    {
        var isPlayerActive = Touch.IsTouched || Modal.IsOpen || _remainingScroll != 0 || tileInputController.IsPriceShown;
        if (isPlayerActive || Main.tutorialController?.activeTutorial != null)
        {
            return false;
        }

        return Main.GetInstance().menuManager.activeMenu is null or InGameMenu;
    }

    /// <summary>
    /// Returns the camera positions at which the left or right edge of the window is <see cref="LandMargin"/> beyond the end of the land.
    /// </summary>
    private (float Left, float Right) GetPositionsAtLandEnds(Predicate<TileData> isLand)
    {
        var land = FarmCamera.GetLandArea(gamePool.gridEntity!.gridConfig, isLand);
        return (land.X - LandMargin + HalfViewWidth, land.Right + LandMargin - HalfViewWidth);
    }

    /// <summary>
    /// Returns whether a finger near an edge should scroll the view. A finger that started near the edge must first move further outwards,
    /// because the player may only be moving an item within the last column.
    /// </summary>
    private static bool IsPointingOutwards(Finger finger)
    {
        var startOffset = PixelsToWorld(finger.StartPosition.X - (Screen.Width / 2f));
        var currentOffset = PixelsToWorld(finger.Position.X - (Screen.Width / 2f));
        var hasStartedNearEdge = MathF.Abs(startOffset) >= HalfViewWidth - ScrollZoneWidth;
        var hasChangedSide = startOffset * currentOffset < 0;
        var hasMovedOutwards = MathF.Abs(currentOffset) > MathF.Abs(startOffset) + MinOutwardDistance;
        return !hasStartedNearEdge || hasChangedSide || hasMovedOutwards;
    }

    /// <summary>
    /// Measures how long a finger has been near the edge of the window, and returns the resulting scroll speed as a fraction of the full
    /// speed. Returns 0 while the finger is over a UI element.
    /// </summary>
    private float UpdateEdgeScrollSpeed(Finger finger, float distanceIntoZone)
    {
        if (distanceIntoZone == 0 || EventSystem.RaycastAll(finger.Position).Count > 0)
        {
            _edgeTouch = default;
            return 0;
        }

        var secondsInZone = _edgeTouch.Finger == finger ? _edgeTouch.Seconds + Time.DeltaTime : 0;
        _edgeTouch = (finger, secondsInZone);

        // The cube makes the scrolling start slowly.
        var timeFraction = MathF.Min(1, secondsInZone / SecondsToFullSpeed);
        return MathF.Pow(timeFraction, 3);
    }

    /// <summary>Returns how far a point is inside an edge zone: positive on the right, negative on the left, 0 between the zones.</summary>
    private static float GetDistanceIntoZone(Vector3 point, float zoneWidth)
    {
        var zoneStart = HalfViewWidth - zoneWidth;
        var offset = point.X - CameraObject.Position.X;
        var isInZone = MathF.Abs(offset) > zoneStart;
        return isInZone ? offset - MathF.CopySign(zoneStart, offset) : 0;
    }

    private bool CanScroll() => HasInputStatus(InputStatus.GRID_SELECTING) && Lessons.IsDone(Lessons.Delivery);

    private bool HasInputStatus(string status) => gamePool.hasInputStatus && gamePool.inputStatus.status == status;

    private void ContinueWheelScroll()
    {
        var isAlmostDone = MathF.Abs(_remainingScroll) < 0.01f;
        var scrollDistance = isAlmostDone ? _remainingScroll : _remainingScroll * MathF.Min(1, Time.UnscaledDeltaTime * WheelSpeed);
        _remainingScroll -= scrollDistance;
        MoveBy(scrollDistance);
    }

    private static float PixelsToWorld(float pixels) => 2 * Camera.Main.HalfHeight * pixels / Screen.Height;

    private static Vector2 GetTouchedPoint(Finger finger) => Camera.Main.ScreenToWorld(finger.Position);

    private void MoveBy(float distance)
    {
        var limit = GetXLimit();
        CameraObject.Position = CameraObject.Position with { X = Math.Clamp(CameraObject.Position.X + distance, -limit, limit) };
    }
}
