using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Handles a touch from start to end.</summary>
public interface IInputController
{
    void OnFingerDown(Finger finger);

    /// <summary>Called every frame while the finger touches the screen, including the first frame.</summary>
    void OnFingerDrag(Finger finger);

    void OnFingerUp(Finger finger);
}

/// <summary>The phase of the current touch.</summary>
public enum InputState
{
    NONE = 0,
    DOWN = 1,
    DRAG = 2,
    UP = 3,
}

/// <summary>The purpose of the current touch.</summary>
public enum InputType
{
    NONE = 0,
    GRID_DRAGGING = 1,
    CAMERA = 2,
    FLOATING_OBJ = 3,
    HARVESTER = 4,
}
