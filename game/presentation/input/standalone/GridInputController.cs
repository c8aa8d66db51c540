using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>All touches of the board in one component, for scenes without an <see cref="InputController"/> and its harvester.</summary>
public sealed class GridInputController : Component
{
    private readonly TileInputController _land = new();
    private readonly FloatingInputController _seeds = new();
    private CameraInputController _view = null!;
    private GridDraggingController _items = null!;

    /// <summary>Whether the touch caught a seed as it began, and is over with that.</summary>
    public bool didActionOnTapDown { get; private set; }

    /// <summary>Whether the touch began on the interface, and is not about the farm.</summary>
    public bool isStartedOverUI { get; private set; }

    public Entity? selectedEntity => _items.selectedEntity;

    public void OnTapDown(Finger finger)
    {
        isStartedOverUI = finger.IsOverInterface && ConfigUtils.IsTutorialCompleted(3);
        var seed = isStartedOverUI ? null : InputUtils.GetFloatingObject(finger);
        didActionOnTapDown = seed != null;
        if (seed != null)
        {
            _land.DeSelectTileEntity();
            _seeds.ActivateFlyingSeed(seed);
        }
        else if (!isStartedOverUI)
        {
            _items.OnFingerDown(finger);
            _view.OnFingerDown(finger);
        }
    }

    public void OnTap(Finger finger)
    {
        if (IsAboutTheBoard())
        {
            Receiver().OnFingerDrag(finger);
        }
    }

    public void OnTapUp(Finger finger)
    {
        if (IsAboutTheBoard())
        {
            Receiver().OnFingerUp(finger);
        }
    }

    protected override void OnCreated()
    {
        _view = new CameraInputController(_land);
        _items = new GridDraggingController(_view);
    }

    protected override void OnEnabled()
    {
        Touch.FingerDown += OnTapDown;
        Touch.FingerHeld += OnTap;
        Touch.FingerUp += OnTapUp;
    }

    protected override void OnUpdate() => _view.Update();

    protected override void OnDisabled()
    {
        Touch.FingerDown -= OnTapDown;
        Touch.FingerHeld -= OnTap;
        Touch.FingerUp -= OnTapUp;
    }

    private bool IsAboutTheBoard() =>
        !didActionOnTapDown && !isStartedOverUI && Pools.sharedInstance.game!.inputStatus.status == InputStatus.GRID_SELECTING;

    private IInputController Receiver() => selectedEntity != null ? _items : _view;
}
