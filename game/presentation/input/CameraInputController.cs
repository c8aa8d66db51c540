using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Moves the view over the farm, from side to side.</summary>
public sealed class CameraInputController : IInputController
{
    /// <summary>World units from an edge of the screen within which the view scrolls.</summary>
    private const float Edge = 1.5f;

    /// <summary>World units from an edge within which the view scrolls for an item in the hand, which may be meant for a tile there.</summary>
    private const float HeldEdge = 0.9f;

    /// <summary>How far a finger that begins near an edge goes on towards it to mean the farm beyond.</summary>
    private const float Outwards = 0.4f;

    /// <summary>World units in a second.</summary>
    private const float FastestScroll = 6;
    private const float SecondsToFullSpeed = 0.8f;

    /// <summary>From the middle of the screen to the end of the board when the camera is there, and what a nearer view shows beyond.</summary>
    private const float HalfScreen = 5;
    private const float BesideBoard = 0.4f;

    /// <summary>What is seen of the meadow beside the land where an item could go.</summary>
    private const float BesideLand = 0.6f;

    /// <summary>The share of a column that must be seen, and be cut off, at the edge of the window: otherwise the land seems to end there.</summary>
    private const float SmallestCut = 0.2f;

    /// <summary>World units from an edge within which the view scrolls for a tool, which is led over the whole farm and passes there all the time.</summary>
    private const float ToolEdge = 0.5f;

    /// <summary>How fast the view scrolls for a tool, in world units in a second.</summary>
    private const float ToolSpeed = 3;
    private const float SmallestGlide = 0.05f;

    /// <summary>Between something that is to be seen and the edge of the window.</summary>
    private const float Margin = 0.3f;

    /// <summary>World units for a notch of the wheel.</summary>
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

    /// <summary>Where the view came to stand by itself, until somebody moves it.</summary>
    private float _placed = float.NaN;

    /// <summary>Where it stood before that, from which each shape of a pulled window finds its place: the farm would wander off otherwise.</summary>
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

    /// <summary>World units from the middle of the window to its edges at the sides.</summary>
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

    /// <summary>Keeps the point that was grabbed under the finger.</summary>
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

    /// <summary>Lets the view glide on after a swipe; called each frame.</summary>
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

    /// <summary>Shows the farm as it belongs into a window that has changed, at once.</summary>
    public void FitWindow()
    {
        if (_shown.Window != Drawing.Window && gamePool.gridEntity != null)
        {
            FarmView.Take();
            ShowLand(isNewWindow: true);
        }
    }

    /// <summary>Moves the view along the farm, which lies sideways, so the ordinary wheel does too; and no further than there is land to see.</summary>
    public void OnWheel(Vector2 turn)
    {
        if (MayPan())
        {
            tileInputController.DeSelectTileEntity();
            fingerMoved = false;
            _turned = OverLand(_turned + ((turn.X != 0 ? turn.X : -turn.Y) * Notch));
        }
    }

    /// <summary>Whether a place lies between the edges at the sides of the window.</summary>
    public static bool IsInView(Vector3 place) => BeyondEdge(place, 0) == 0;

    /// <summary>Glides until something is seen as a whole.</summary>
    /// <param name="middle">Its place.</param>
    /// <param name="width">In tiles.</param>
    public void Show(Vector3 middle, int width)
    {
        fingerMoved = false;
        _turned = BeyondEdge(middle, (width * gamePool.gridEntity!.gridConfig.tileSize.X / 2) + Margin);
    }

    /// <summary>How far the camera may go to either side; not at all over a board that fits the window.</summary>
    public float GetXLimit() => MathF.Max(0, (GridUtils.GetBoardWidth(gamePool.gridEntity!.gridConfig) * 0.5f)
        - MathF.Min(HalfScreen, InWorld(Screen.Width / 2f) - BesideBoard) - InWorld(-Drawing.Window.X));

    public void CheckBounds() => MoveBy(0);

    /// <summary>
    /// Scrolls for a finger that holds something over the meadow near the left or right edge, slowly at first: what only passes by there
    /// does not move the farm.
    /// </summary>
    public void DragCamera(Finger finger, Vector3 worldPosition) =>
        Scroll(worldPosition, SpeedFor(finger, IsHeldOutwards(finger) ? BeyondEdge(worldPosition, HeldEdge) : 0));

    /// <summary>Scrolls at a pace at which one can harvest, for a tool that is held at the very edge, and only as far as there are fields.</summary>
    public void FollowTool(Finger finger, Vector3 place)
    {
        var beyond = BeyondEdge(place, ToolEdge);
        var speed = SpeedFor(finger, beyond);
        if (Lessons.IsDone(Lessons.Delivery))
        {
            MoveBy(Towards(static tile => tile.isBought, MathF.Sign(beyond) * ToolSpeed * speed * Time.DeltaTime, BesideLand));
        }
    }

    /// <summary>Scrolls while something is held near the left or right edge of the screen.</summary>
    public void DragCamera(Vector3 worldPosition) => Scroll(worldPosition, 1);

    private void Scroll(Vector3 held, float speed)
    {
        if (Lessons.IsDone(Lessons.Delivery))
        {
            var way = BeyondEdge(held, Edge) * 0.5f * speed;
            MoveBy(OverLand(MathF.CopySign(MathF.Min(MathF.Abs(way), FastestScroll * Time.DeltaTime), way)));
        }
    }

    /// <summary>Follows a finger. A wide window may show the whole farm, and there is nothing to see beyond.</summary>
    private void Pan(float way) => MoveBy(Layout.IsWide ? OverLand(way) : way);

    /// <summary>As much of a way as there is land to come, with what can be bought.</summary>
    private float OverLand(float way) => Towards(static tile => tile.isUnlocked || tile.isBought, way, 0);

    /// <summary>As much of a way as there is some land to come.</summary>
    /// <param name="spare">What need not be seen of the meadow beside it.</param>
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

    /// <summary>
    /// In a window that has changed, no land is out of sight beside meadow that is not; what can be seen as a whole, or nearly, is in the middle.
    /// Land that goes on to both sides is cut in the middle of a column, and not between two, where it would seem to end. Where only the room for
    /// the banner has changed, the player goes on looking at the place that he has chosen.
    /// </summary>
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

    /// <summary>Where nobody has moved the view meanwhile, the middle of the farm comes along as well.</summary>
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

    /// <summary>Where the camera stands when some land ends at the left edge of the window, and at the right one.</summary>
    private (float Left, float Right) ViewsOfEnds(Predicate<TileData> isMeant)
    {
        var land = FarmView.LandOf(gamePool.gridEntity!.gridConfig, isMeant);
        return (land.X - BesideLand + Reach, land.Right + BesideLand - Reach);
    }

    /// <summary>
    /// Whether a finger near an edge wants to see the farm beyond. One that took something up there may only move it along the last column, so it
    /// has to go on towards the edge first.
    /// </summary>
    private static bool IsHeldOutwards(Finger finger)
    {
        var (start, now) = (InWorld(finger.StartPosition.X - (Screen.Width / 2f)), InWorld(finger.Position.X - (Screen.Width / 2f)));
        return MathF.Abs(start) < Reach - Edge || start * now < 0 || MathF.Abs(now) > MathF.Abs(start) + Outwards;
    }

    /// <summary>The share of the full speed that a finger has reached at an edge; none where it is over a button.</summary>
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

    /// <summary>How far a point lies within one of the zones at the edges, to the right (above 0) or left; 0 between them.</summary>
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
