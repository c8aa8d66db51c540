using System.Numerics;
using MenuSystem;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>
/// Passes each touch of the farm to the controller that is responsible for it. The controller is chosen at the start of the touch. Only one
/// touch is handled at a time.
/// </summary>
public sealed class InputController : Component
{
    /// <summary>The radius of a flying seed in which it can be touched, in world units.</summary>
    private const float SeedSize = 0.8f;

    /// <summary>The same radius in front of a building or pen. It is smaller, because these are tapped often.</summary>
    private const float SeedMiddle = 0.4f;

    /// <summary>The seed that flies in front of the touched item, or null. A tap catches the seed, but a drag moves the item.</summary>
    private Entity? _seedBefore;

    /// <summary>The frame in which a touch has closed a menu.</summary>
    private int _clearedAt = -1;
    private bool _isTapSpent;

    public GridDraggingController gridDraggingController { get; set; } = null!;

    public CameraInputController cameraInputController { get; set; } = null!;

    public FloatingInputController floatingInputController { get; set; } = null!;

    public TileInputController tileInputController { get; set; } = null!;

    public HarvestInputController harvestInputController { get; set; } = null!;

    public InputType currentInputType { get; private set; }

    public Finger? currentFinger { get; private set; }

    public InputState currentState { get; private set; }

    /// <summary>Starts a touch. Ignores further fingers while another touch is active.</summary>
    public void OnFingerDown(Finger finger)
    {
        if (currentState != InputState.NONE)
        {
            return;
        }

        currentFinger = finger;
        _isTapSpent = _clearedAt == Time.Frame;
        currentInputType = GetInputType(finger);
        DeselectTile();
        var isSeedOverItem = currentInputType == InputType.FLOATING_OBJ && InputUtils.GetItem(finger) != null;
        _seedBefore = isSeedOverItem ? InputUtils.GetFloatingObject(finger) : null;
        var controller = ControllerOf(_seedBefore == null ? currentInputType : InputType.GRID_DRAGGING);
        controller?.OnFingerDown(finger);
        currentState = InputState.DOWN;
    }

    public void OnFingerDrag(Finger finger)
    {
        if (currentState is not (InputState.DOWN or InputState.DRAG) || currentFinger == null)
        {
            return;
        }

        DeselectTile();
        PreferItem(currentFinger);
        ControllerOf(currentInputType)?.OnFingerDrag(currentFinger);
        currentState = InputState.DRAG;
    }

    /// <summary>
    /// Ends the touch at the position of its first finger, whichever finger was lifted. If the system has lost the finger, nothing is
    /// tapped or dropped.
    /// </summary>
    public void OnFingerUp(Finger finger)
    {
        if (currentState != InputState.DRAG || currentFinger == null)
        {
            return;
        }

        var lifted = currentFinger;
        currentFinger = null;
        currentState = InputState.NONE;
        var hasMoved = gridDraggingController.DragTreshold(lifted.StartPosition, lifted.Position);
        var isCancelled = finger.IsLost || (_isTapSpent && !hasMoved);
        if (isCancelled && currentInputType != InputType.HARVESTER)
        {
            gridDraggingController.SendHome();
            return;
        }

        PreferItem(lifted);
        if (_seedBefore is { IsEnabled: true })
        {
            gridDraggingController.SendHome();
            floatingInputController.ActivateFlyingSeed(_seedBefore);
            return;
        }

        ControllerOf(currentInputType)?.OnFingerUp(lifted);
    }

    /// <summary>Lets the touch that has just closed a menu continue on the farm. Only a drag has an effect there, not a tap.</summary>
    public void GoOnBelow() => _clearedAt = Time.Frame;

    public InputType GetInputType(Finger finger)
    {
        if (IsOnHarvester(finger))
        {
            return InputType.HARVESTER;
        }

        // The panel of a lesson covers the farm, but the lesson requires touching the farm.
        if (Lessons.IsDone(Lessons.Merge) && IsFarmCovered(finger))
        {
            return InputType.NONE;
        }

        var place = InputUtils.GetWorldPosition(finger);
        var hits = InputUtils.GetEntities(place);
        var item = InputUtils.GetItem(place);
        var seed = hits.Find(static hit => hit.hasFlyingSeed);
        var isLandForSale = hits.Exists(static hit => hit is { hasTile: true, tile.data: { isSelected: true, isBought: false } });
        var isNothingBehindSeed = item == null && !isLandForSale;
        if (seed != null && (isNothingBehindSeed || IsMeant(seed, place, item)))
        {
            return InputType.FLOATING_OBJ;
        }

        return item != null ? InputType.GRID_DRAGGING : InputType.CAMERA;
    }

    /// <summary>
    /// Returns whether a touch on an item or on land for sale is meant for the seed that flies in front of it. The touch must hit the seed
    /// itself. In front of a building or pen, there must also be a free tile for the seed.
    /// </summary>
    private static bool IsMeant(Entity seed, Vector3 place, Entity? item)
    {
        var distance = Vector3.Distance(seed.view.controller.position, place);
        if (item is { hasBuilding: true } or { hasAnimal: true })
        {
            return distance < SeedMiddle && GridUtils.HasEmptyTile(Pools.sharedInstance.game!.gridEntity!);
        }

        return distance < SeedSize;
    }

    private bool IsFarmCovered(Finger finger)
    {
        if (TutorialPanel.HidesFarmAt(finger.StartPosition))
        {
            return true;
        }

        return finger.IsOverInterface && !TutorialPanel.ShowsFarmAt(finger.StartPosition) && !IsCleared(finger);
    }

    /// <summary>Returns whether the touch has just closed the only menu between the finger and the farm.</summary>
    private bool IsCleared(Finger finger)
    {
        if (_clearedAt != Time.Frame)
        {
            return false;
        }

        var hits = EventSystem.RaycastAll(finger.StartPosition);
        return hits.TrueForAll(static hit => hit.Object.GetInParents<ItemDiscoveredMenu>() != null);
    }

    /// <summary>Turns a touch of a seed into a drag of the item behind it when the finger has moved far enough.</summary>

    private void PreferItem(Finger finger)
    {
        if (_seedBefore != null && gridDraggingController.DragTreshold(finger.StartPosition, finger.Position))
        {
            _seedBefore = null;
            currentInputType = InputType.GRID_DRAGGING;
        }
    }

    protected override void OnCreated()
    {
        tileInputController = new TileInputController();
        cameraInputController = new CameraInputController(tileInputController);
        tileInputController.Reveal = tile => cameraInputController.Show(tile, width: 1);
        gridDraggingController = new GridDraggingController(cameraInputController);
        floatingInputController = new FloatingInputController();
        harvestInputController = new HarvestInputController(this, cameraInputController);
        Touch.FingerDown += OnFingerDown;
        Touch.FingerHeld += OnFingerDrag;
        Touch.FingerUp += OnFingerUp;
        Touch.WheelTurned += cameraInputController.OnWheel;
    }

    protected override void OnDestroyed()
    {
        Touch.FingerDown -= OnFingerDown;
        Touch.FingerHeld -= OnFingerDrag;
        Touch.FingerUp -= OnFingerUp;
        Touch.WheelTurned -= cameraInputController.OnWheel;
    }

    protected override void OnUpdate() => cameraInputController.Update();

    /// <summary>
    /// Returns whether a finger takes the harvester from the shelf. While a lesson blocks other actions, this is possible only in the
    /// lesson about the harvester.
    /// </summary>
    private static bool IsOnHarvester(Finger finger)
    {
        var lesson = Main.tutorialController?.activeTutorial;
        var isAllowed = lesson == null || lesson.id == Lessons.Harvest || TutorialMilestones.StopsNobody(lesson);
        if (!isAllowed || Main.GetInstance().menuManager.activeMenu?.type != MenuType.InGame)
        {
            return false;
        }

        return EventSystem.RaycastAll(finger.Position).Exists(static hit => hit.Object.GetInParents<HarvesterButton>() != null);
    }

    /// <summary>Deselects land for sale if the touch has another purpose than scrolling or tapping land.</summary>
    private void DeselectTile()
    {
        if (currentInputType != InputType.CAMERA)
        {
            tileInputController.DeSelectTileEntity();
        }
    }

    private IInputController? ControllerOf(InputType type) => type switch
    {
        InputType.GRID_DRAGGING => gridDraggingController,
        InputType.CAMERA => cameraInputController,
        InputType.FLOATING_OBJ => floatingInputController,
        InputType.HARVESTER => harvestInputController,
        _ => null,
    };
}
