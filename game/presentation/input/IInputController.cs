using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Takes over a touch from its beginning to its end.</summary>
public interface IInputController
{
    void OnFingerDown(Finger finger);

    /// <summary>Called in each frame in which the finger touches, the first one included.</summary>
    void OnFingerDrag(Finger finger);

    void OnFingerUp(Finger finger);
}

/// <summary>How far the present touch has come.</summary>
public enum InputState
{
    NONE = 0,
    DOWN = 1,
    DRAG = 2,
    UP = 3,
}

/// <summary>What the present touch is about.</summary>
public enum InputType
{
    NONE = 0,
    GRID_DRAGGING = 1,
    CAMERA = 2,
    FLOATING_OBJ = 3,
    HARVESTER = 4,
}
