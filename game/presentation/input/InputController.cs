using System.Numerics;
using MenuSystem;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>
/// Passes each touch on the farm to the responsible controller. The controller is chosen at the start of the touch. Only one
/// touch is handled at a time.
/// </summary>
public sealed class InputController : Component
{
    /// <summary>The radius around a flying seed within which a touch hits the seed, in world units.</summary>
    private const float SeedRadius = 0.8f;

    /// <summary>
    /// The touch radius of a flying seed while it is over a building or pen, in world units. It is smaller than elsewhere, because
    /// buildings and pens are tapped often.
    /// </summary>
    private const float SeedRadiusOverBuilding = 0.4f;

    /// <summary>The seed that flies in front of the touched item, or null. A tap catches the seed, but a drag moves the item.</summary>
    private Entity? _seedOverItem;

    /// <summary>The frame in which a touch last closed a menu.</summary>
    private int _menuClosedFrame = -1;
    private bool _isTapIgnored;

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

        // A touch that has just closed a menu can drag something on the farm, but a tap has no further effect.
        _isTapIgnored = _menuClosedFrame == Time.Frame;
        currentInputType = GetInputType(finger);
        DeselectTile();
        // A seed that flies in front of an item is caught only by a tap. A drag moves the item, so the item receives the touch.
        var isSeedOverItem = currentInputType == InputType.FLOATING_OBJ && InputUtils.GetItem(finger) != null;
        _seedOverItem = isSeedOverItem ? InputUtils.GetFloatingObject(finger) : null;
        var controller = GetController(_seedOverItem == null ? currentInputType : InputType.GRID_DRAGGING);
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

        // Only the first finger of the touch counts, even if another finger has moved.
        SwitchToItemIfDragged(currentFinger);
        GetController(currentInputType)?.OnFingerDrag(currentFinger);
        currentState = InputState.DRAG;
    }

    /// <summary>
    /// Ends the touch. If several fingers touch the screen, only the position of the first one counts. If the system has cancelled the
    /// touch, nothing is tapped or dropped.
    /// </summary>
    public void OnFingerUp(Finger finger)
    {
        // Even a short tap is in this state, because Touch.FingerUpdated is also raised in the first frame of each touch.
        if (currentState != InputState.DRAG || currentFinger == null)
        {
            return;
        }

        var firstFinger = currentFinger;
        currentFinger = null;
        currentState = InputState.NONE;
        var hasMoved = gridDraggingController.DragTreshold(firstFinger.StartPosition, firstFinger.Position);
        var isCancelled = finger.IsCanceled || (_isTapIgnored && !hasMoved);
        if (isCancelled && currentInputType != InputType.HARVESTER)
        {
            gridDraggingController.CancelDrag();
            return;
        }

        SwitchToItemIfDragged(firstFinger);
        if (_seedOverItem is { IsEnabled: true })
        {
            gridDraggingController.CancelDrag();
            floatingInputController.ActivateFlyingSeed(_seedOverItem);
            return;
        }

        GetController(currentInputType)?.OnFingerUp(firstFinger);
    }

    /// <summary>Lets the touch that has just closed a menu continue on the farm. Only a drag has an effect there, not a tap.</summary>
    public void ContinueTouchOnFarm() => _menuClosedFrame = Time.Frame;

    public InputType GetInputType(Finger finger)
    {
        if (IsTakingHarvester(finger))
        {
            return InputType.HARVESTER;
        }

        // Until the merge lesson is completed, lessons cover the farm, although the player must touch it.
        if (Lessons.IsDone(Lessons.Merge) && IsFarmCovered(finger))
        {
            return InputType.NONE;
        }

        var position = InputUtils.GetWorldPosition(finger);
        var touchedEntities = InputUtils.GetEntities(position);
        var item = InputUtils.GetItem(position);
        var seed = touchedEntities.Find(static entity => entity.hasFlyingSeed);
        var isSelectedLandForSale = touchedEntities.Exists(
            static entity => entity is { hasTile: true, tile.data: { isSelected: true, isBought: false } });
        var isNothingBehindSeed = item == null && !isSelectedLandForSale;
        if (seed != null && (isNothingBehindSeed || IsMeantForSeed(seed, position, item)))
        {
            return InputType.FLOATING_OBJ;
        }

        return item != null ? InputType.GRID_DRAGGING : InputType.CAMERA;
    }

    /// <summary>Returns whether a touch on an item or on land for sale is meant for the seed that flies in front of it.</summary>
    /// <remarks>The touch must hit the seed itself. In front of a building or pen, there must also be a free tile for the seed.</remarks>
    private static bool IsMeantForSeed(Entity seed, Vector3 position, Entity? item)
    {
        var distance = Vector3.Distance(seed.view.controller.position, position);
        if (item is { hasBuilding: true } or { hasAnimal: true })
        {
            return distance < SeedRadiusOverBuilding && GridUtils.HasEmptyTile(Pools.sharedInstance.game!.gridEntity!);
        }

        return distance < SeedRadius;
    }

    /// <summary>Returns whether a menu or a lesson's character keeps a touch from reaching the farm.</summary>
    private bool IsFarmCovered(Finger finger)
    {
        if (TutorialPanel.IsFarmHiddenAt(finger.StartPosition))
        {
            return true;
        }

        return finger.IsOverUi && !TutorialPanel.CanTouchFarmAt(finger.StartPosition) && !HasJustClosedMenu(finger);
    }

    /// <summary>Returns whether the touch has just closed the only menu between the finger and the farm.</summary>
    private bool HasJustClosedMenu(Finger finger)
    {
        if (_menuClosedFrame != Time.Frame)
        {
            return false;
        }

        var hits = EventSystem.RaycastAll(finger.StartPosition);
        return hits.TrueForAll(static hit => hit.Object.GetInParents<ItemDiscoveredMenu>() != null);
    }

    /// <summary>Turns a touch of a seed into a drag of the item behind it when the finger has moved far enough.</summary>
    private void SwitchToItemIfDragged(Finger finger)
    {
        if (_seedOverItem != null && gridDraggingController.DragTreshold(finger.StartPosition, finger.Position))
        {
            _seedOverItem = null;
            currentInputType = InputType.GRID_DRAGGING;
        }
    }

    protected override void OnCreated()
    {
        tileInputController = new TileInputController();
        cameraInputController = new CameraInputController(tileInputController);
        tileInputController.ScrollIntoView = tileCenter => cameraInputController.ScrollIntoView(tileCenter, width: 1);
        gridDraggingController = new GridDraggingController(cameraInputController);
        floatingInputController = new FloatingInputController();
        harvestInputController = new HarvestInputController(this, cameraInputController);
        Touch.FingerDown += OnFingerDown;
        Touch.FingerUpdated += OnFingerDrag;
        Touch.FingerUp += OnFingerUp;
        Touch.WheelTurned += cameraInputController.OnWheel;
    }

    protected override void OnDestroyed()
    {
        Touch.FingerDown -= OnFingerDown;
        Touch.FingerUpdated -= OnFingerDrag;
        Touch.FingerUp -= OnFingerUp;
        Touch.WheelTurned -= cameraInputController.OnWheel;
    }

    protected override void OnUpdate() => cameraInputController.Update();

    /// <summary>
    /// Returns whether a finger is taking the harvester from the shelf. Always false while a lesson blocks other actions, unless it is the
    /// lesson about the harvester.
    /// </summary>
    private static bool IsTakingHarvester(Finger finger)
    {
        var lesson = Main.tutorialController?.activeTutorial;
        var isAllowed = lesson == null || lesson.id == Lessons.Harvest || !TutorialMilestones.IsBlocking(lesson);
        if (!isAllowed || Main.GetInstance().menuManager.activeMenu?.type != MenuType.InGame)
        {
            return false;
        }

        return EventSystem.RaycastAll(finger.Position).Exists(static hit => hit.Object.GetInParents<HarvesterButton>() != null);
    }

    /// <summary>Deselects the selected tile, unless the touch scrolls the view or taps a tile without an item.</summary>
    private void DeselectTile()
    {
        if (currentInputType != InputType.CAMERA)
        {
            tileInputController.DeSelectTileEntity();
        }
    }

    private IInputController? GetController(InputType type) => type switch
    {
        InputType.GRID_DRAGGING => gridDraggingController,
        InputType.CAMERA => cameraInputController,
        InputType.FLOATING_OBJ => floatingInputController,
        InputType.HARVESTER => harvestInputController,
        _ => null,
    };
}
