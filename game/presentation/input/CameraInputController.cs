using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Scrolls the view horizontally over the farm.</summary>
public sealed class CameraInputController : IInputController
{
    /// <summary>The width of the zones at the edges of the window in which the view scrolls, in world units.</summary>
    private const float Edge = 1.5f;

    /// <summary>The width of these zones while the player holds an item, in world units. Smaller, because the item may be meant for a tile there.</summary>
    private const float HeldEdge = 0.9f;

    /// <summary>How far a touch that began near an edge must move outwards before the view scrolls, in world units.</summary>
    private const float Outwards = 0.4f;

    /// <summary>The maximum scroll speed in world units per second.</summary>
    private const float FastestScroll = 6;
    private const float SecondsToFullSpeed = 0.8f;

    /// <summary>
    /// The distance from the centre of the screen to the end of the board at the camera's limit, and the visible space beside the board in a closer view,
    /// in world units.
    /// </summary>
    private const float HalfScreen = 5;
    private const float BesideBoard = 0.4f;

    /// <summary>The width of the visible meadow beside the usable land, in world units.</summary>
    private const float BesideLand = 0.6f;

    /// <summary>
    /// The minimum share of a column that must be visible, and must be cut off, at the edge of the window. Otherwise the land would seem to end there.
    /// </summary>
    private const float SmallestCut = 0.2f;

    /// <summary>The width of the scroll zones for a tool, in world units. Very small, because a tool often passes the edges during a harvest.</summary>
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

    /// <summary>The position of the view after it was last set automatically. If the current position differs, the player has scrolled since.</summary>
    private float _placed = float.NaN;

    /// <summary>
    /// The position that the player chose before the view was set automatically. It is the basis for each new window size, because otherwise the view
    /// would drift while the window is being resized.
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
            if (tileInputController.IsDrag(InputUtils.ToWorld(finger.StartPosition), InputUtils.GetWorldPosition(finger)))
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
        if (MayPan())
        {
            tileInputController.DeSelectTileEntity();
            fingerMoved = false;
            _turned = OverLand(_turned + ((turn.X != 0 ? turn.X : -turn.Y) * Notch));
        }
    }

    /// <summary>Returns whether a position is between the left and right edges of the window.</summary>
    public static bool IsInView(Vector3 place) => BeyondEdge(place, 0) == 0;

    /// <summary>Scrolls smoothly until an object is completely visible.</summary>
    /// <param name="middle">The centre of the object.</param>
    /// <param name="width">The width of the object in tiles.</param>
    public void Show(Vector3 middle, int width)
    {
        fingerMoved = false;
        _turned = BeyondEdge(middle, (width * gamePool.gridEntity!.gridConfig.tileSize.X / 2) + Margin);
    }

    /// <summary>Returns how far the camera can move from the centre to either side. Zero if the whole board fits into the window.</summary>
    public float GetXLimit() => MathF.Max(0, (GridUtils.GetBoardWidth(gamePool.gridEntity!.gridConfig) * 0.5f)
        - MathF.Min(HalfScreen, InWorld(Screen.Width / 2f) - BesideBoard) - InWorld(-Drawing.Window.X));

    public void CheckBounds() => MoveBy(0);

    /// <summary>
    /// Scrolls while the player holds an item near the left or right edge. Scrolling starts slowly, so that an item that only passes the edge does not
    /// move the view.
    /// </summary>
    public void DragCamera(Finger finger, Vector3 worldPosition) =>
        Scroll(worldPosition, SpeedFor(finger, IsHeldOutwards(finger) ? BeyondEdge(worldPosition, HeldEdge) : 0));

    /// <summary>Scrolls while the player holds a tool at the very edge, slowly enough for harvesting, and only as far as there are fields.</summary>
    public void FollowTool(Finger finger, Vector3 place)
    {
        var beyond = BeyondEdge(place, ToolEdge);
        var speed = SpeedFor(finger, beyond);
        if (Lessons.IsDone(Lessons.Delivery))
        {
            MoveBy(Towards(static tile => tile.isBought, MathF.Sign(beyond) * ToolSpeed * speed * Time.DeltaTime, BesideLand));
        }
    }

    /// <summary>Scrolls while an item is held near the left or right edge, at full speed.</summary>
    public void DragCamera(Vector3 worldPosition) => Scroll(worldPosition, 1);

    private void Scroll(Vector3 held, float speed)
    {
        if (Lessons.IsDone(Lessons.Delivery))
        {
            var way = BeyondEdge(held, Edge) * 0.5f * speed;
            MoveBy(OverLand(MathF.CopySign(MathF.Min(MathF.Abs(way), FastestScroll * Time.DeltaTime), way)));
        }
    }

    /// <summary>Scrolls by a distance. In a wide window, which may show the whole farm, does not scroll beyond the available land.</summary>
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

        var (left, right) = ViewsOfEnds(isMeant);
        var toCome = (way > 0 ? right - View.Position.X : View.Position.X - left) - spare;
        return MathF.CopySign(Math.Clamp(toCome, 0, MathF.Abs(way)), way);
    }

    /// <summary>Updates the position of the view after the window, the zoom or the banner has changed.</summary>
    /// <remarks>
    /// In a new window size, land is not hidden on one side while meadow is visible on the other. Land that fits into the window, or nearly fits, is
    /// centred. If land continues on both sides, the window cuts through a column and not between two, where the land would seem to end. If only the
    /// zoom or the banner has changed, the position that the player has chosen is kept.
    /// </remarks>
    private void ShowLand(bool isNewWindow)
    {
        _shown = (Drawing.Window, Camera.Main.Size);
        if (!isNewWindow && View.Position.X != _placed)
        {
            CheckBounds();
            return;
        }

        _chosen = View.Position.X == _placed ? _chosen : View.Position.X;
        var (left, right) = ViewsOfEnds(static tile => tile.isBought);
        var board = gamePool.gridEntity!.gridConfig;
        var column = board.tileSize.X + board.spacing.X;
        if (right - left <= (2 * BesideLand) + (column / 2))
        {
            MoveBy(((left + right) / 2) - View.Position.X);
            _placed = _chosen = View.Position.X;
            return;
        }

        var cut = (_chosen - right + BesideLand) / column;
        var isBetween = MathF.Abs(cut - MathF.Round(cut)) < SmallestCut;
        MoveBy(Math.Clamp(_chosen + (isBetween ? column / 2 : 0), left, right) - View.Position.X);
        _placed = View.Position.X;
    }

    /// <summary>Adapts the view to a farm that has grown. The position is adapted too, unless the player has scrolled.</summary>
    private void FollowFarm()
    {
        var isPlaced = View.Position.X == _placed;
        if (_glide.Update(IsPlayerFree()) && isPlaced)
        {
            _placed = View.Position.X;
        }
    }

    private bool IsPlayerFree() => !Touch.IsTouched && !Modal.IsOpen && _turned == 0 && !tileInputController.IsOffering
        && Main.tutorialController?.activeTutorial == null && Main.GetInstance().menuManager.activeMenu is null or InGameMenu;

    /// <summary>Returns the positions of the camera at which the land ends at the left and at the right edge of the window.</summary>
    private (float Left, float Right) ViewsOfEnds(Predicate<TileData> isMeant)
    {
        var land = FarmView.LandOf(gamePool.gridEntity!.gridConfig, isMeant);
        return (land.X - BesideLand + Reach, land.Right + BesideLand - Reach);
    }

    /// <summary>
    /// Returns whether a finger near an edge should scroll the view. If the touch began there, the player may be moving an item within the last column,
    /// so the finger must first move further outwards.
    /// </summary>
    private static bool IsHeldOutwards(Finger finger)
    {
        var (start, now) = (InWorld(finger.StartPosition.X - (Screen.Width / 2f)), InWorld(finger.Position.X - (Screen.Width / 2f)));
        return MathF.Abs(start) < Reach - Edge || start * now < 0 || MathF.Abs(now) > MathF.Abs(start) + Outwards;
    }

    /// <summary>Returns the scroll speed of a finger in the edge zone as a share of the full speed. Zero while the finger is over a button.</summary>
    private float SpeedFor(Finger finger, float beyond)
    {
        if (beyond == 0 || EventSystem.RaycastAll(finger.Position).Count > 0)
        {
            _atEdge = default;
            return 0;
        }

        _atEdge = (finger, _atEdge.Finger == finger ? _atEdge.Seconds + Time.DeltaTime : 0);
        return MathF.Pow(MathF.Min(1, _atEdge.Seconds / SecondsToFullSpeed), 3);
    }

    /// <summary>Returns how far a point is inside an edge zone: positive on the right, negative on the left, 0 between the zones.</summary>
    private static float BeyondEdge(Vector3 point, float edge)
    {
        var reach = Reach - edge;
        var away = point.X - View.Position.X;
        return MathF.Abs(away) > reach ? away - MathF.CopySign(reach, away) : 0;
    }

    private bool MayPan() => IsInUse(InputStatus.GRID_SELECTING) && Lessons.IsDone(Lessons.Delivery);

    private bool IsInUse(string status) => gamePool.hasInputStatus && gamePool.inputStatus.status == status;

    private void FollowWheel()
    {
        var way = MathF.Abs(_turned) < 0.01f ? _turned : _turned * MathF.Min(1, Time.UnscaledDeltaTime * WheelSpeed);
        _turned -= way;
        MoveBy(way);
    }

    private static float InWorld(float pixels) => 2 * Camera.Main.Size * pixels / Screen.Height;

    private static Vector2 Under(Finger finger) => Camera.Main.ScreenToWorld(finger.Position);

    private void MoveBy(float way)
    {
        var limit = GetXLimit();
        View.Position = View.Position with { X = Math.Clamp(View.Position.X + way, -limit, limit) };
    }
}
