using System.Numerics;
using MenuSystem;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Decides at the beginning of a touch what it is about, and hands it on until it ends. There is one touch at a time.</summary>
public sealed class InputController : Component
{
    /// <summary>How far the picture of a flying seed reaches from its middle.</summary>
    private const float SeedSize = 0.8f;

    /// <summary>Before a building or a pen, which is touched all the time, only its middle counts.</summary>
    private const float SeedMiddle = 0.4f;

    /// <summary>The seed that flies in front of the touched item. A tap catches it, while a drag takes the item.</summary>
    private Entity? _seedBefore;

    /// <summary>The frame in which a touch has closed a sheet.</summary>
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

    /// <summary>A further finger starts nothing.</summary>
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
        _seedBefore = currentInputType == InputType.FLOATING_OBJ && InputUtils.GetItem(finger) != null ? InputUtils.GetFloatingObject(finger) : null;
        ControllerOf(_seedBefore == null ? currentInputType : InputType.GRID_DRAGGING)?.OnFingerDown(finger);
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

    /// <summary>Whichever finger is lifted, the touch ends where its own finger is. One that is lost neither taps nor drops anything.</summary>
    public void OnFingerUp(Finger finger)
    {
        if (currentState != InputState.DRAG || currentFinger == null)
        {
            return;
        }

        var lifted = currentFinger;
        currentFinger = null;
        currentState = InputState.NONE;
        if ((finger.IsCanceled || (_isTapSpent && !gridDraggingController.DragTreshold(lifted.StartPosition, lifted.Position)))
            && currentInputType != InputType.HARVESTER)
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

    /// <summary>The touch that has just closed a sheet goes on below it as a stroke. As a tap it has done its work.</summary>
    public void GoOnBelow() => _clearedAt = Time.Frame;

    public InputType GetInputType(Finger finger)
    {
        if (IsOnHarvester(finger))
        {
            return InputType.HARVESTER;
        }

        // The panel of a lesson lies over the farm that it is about.
        if (Lessons.IsDone(Lessons.Merge) && (TutorialPanel.HidesFarmAt(finger.StartPosition)
            || (finger.IsOverInterface && !TutorialPanel.ShowsFarmAt(finger.StartPosition) && !IsCleared(finger))))
        {
            return InputType.NONE;
        }

        var place = InputUtils.GetWorldPosition(finger);
        var hits = InputUtils.GetEntities(place);
        var item = InputUtils.GetItem(place);
        var isOnOffer = hits.Exists(static hit => hit is { hasTile: true, tile.data: { isSelected: true, isBought: false } });
        if (hits.Find(static hit => hit.hasFlyingSeed) is { } seed && ((item == null && !isOnOffer) || IsMeant(seed, place, item)))
        {
            return InputType.FLOATING_OBJ;
        }

        return item != null ? InputType.GRID_DRAGGING : InputType.CAMERA;
    }

    /// <summary>
    /// Whether a touch on an item, or on land that is offered, is about the seed that flies before it: only where the seed is seen, and not on
    /// a building or a pen while there is no field for the seed.
    /// </summary>
    private static bool IsMeant(Entity seed, Vector3 place, Entity? item)
    {
        var distance = Vector3.Distance(seed.view.controller.position, place);
        return item is { hasBuilding: true } or { hasAnimal: true }
            ? distance < SeedMiddle && GridUtils.HasEmptyTile(Pools.sharedInstance.game!.gridEntity!)
            : distance < SeedSize;
    }

    private bool IsCleared(Finger finger) => _clearedAt == Time.Frame
        && EventSystem.RaycastAll(finger.StartPosition).TrueForAll(static hit => hit.Object.GetInParents<ItemDiscoveredMenu>() != null);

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

    /// <summary>Whether a finger takes the harvester off its shelf. Of the lessons that stop the player only the first one is about it.</summary>
    private static bool IsOnHarvester(Finger finger) =>
        (Main.tutorialController?.activeTutorial is not { } lesson || lesson.id == Lessons.Harvest || TutorialMilestones.StopsNobody(lesson))
        && Main.GetInstance().menuManager.activeMenu?.type == MenuType.InGame
        && EventSystem.RaycastAll(finger.Position).Exists(static hit => hit.Object.GetInParents<HarvesterButton>() != null);

    /// <summary>A tile that is offered is forgotten as soon as something else is touched.</summary>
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
