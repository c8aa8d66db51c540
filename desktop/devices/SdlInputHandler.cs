using System.Numerics;
using Nexo;
using SDL;

namespace Orchado;

/// <summary>Passes mouse, touch and keyboard events on to the engine.</summary>
internal sealed class SdlInputHandler(GameWindow window)
{
    /// <summary>The pointer number of the mouse. Fingers have higher numbers.</summary>
    public const int MousePointer = 0;
    private const int FirstFingerPointer = 1;

    private readonly MouseDebouncer _debouncer = new();
    private readonly List<SDL_FingerID?> _activeFingers = [];

    /// <summary>
    /// Whether SDL missed the release of the mouse button while the window was minimised. SDL then does not report the next press either.
    /// </summary>
    private bool _hasMissedRelease;

    /// <summary>Passes an event on to the engine if it comes from an input device, and ignores it otherwise.</summary>
    public void Handle(in SDL_Event sdlEvent)
    {
        switch ((SDL_EventType)sdlEvent.type)
        {
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                SendMouse(InputKind.PointerMoved, sdlEvent.motion.x, sdlEvent.motion.y);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE:
                Send(new InputEvent(InputKind.PointerLeft, MousePointer));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when sdlEvent.button.Button == SDLButton.SDL_BUTTON_LEFT:
                SendMouse(InputKind.PointerDown, sdlEvent.button.x, sdlEvent.button.y);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when sdlEvent.button.Button == SDLButton.SDL_BUTTON_LEFT:
                // If SDL missed the previous release, it did not report the press that belongs to this release.
                SendUnreportedPress(sdlEvent.button.x, sdlEvent.button.y);
                SendMouse(InputKind.PointerUp, sdlEvent.button.x, sdlEvent.button.y);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                var position = window.Viewport.MouseToScreen(sdlEvent.wheel.mouse_x, sdlEvent.wheel.mouse_y);
                var scrollDistance = new Vector2(sdlEvent.wheel.x, sdlEvent.wheel.y);
                Send(new InputEvent(InputKind.Wheel, MousePointer, position, scrollDistance));
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN when Keyboard.ToKeyPress(sdlEvent.key) is { } key:
                Send(new InputEvent(InputKind.Key, Key: key));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT when sdlEvent.text.GetText() is { Length: > 0 } text:
                Send(new InputEvent(InputKind.Text, Text: text));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                var composition = sdlEvent.edit.GetText() ?? "";
                var caret = Keyboard.ToUtf16Index(composition, sdlEvent.edit.start);
                Send(new InputEvent(InputKind.Composition, Text: composition, Caret: caret));
                break;
            case >= SDL_EventType.SDL_EVENT_FINGER_DOWN and <= SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                HandleTouch(sdlEvent.tfinger);
                break;
        }
    }

    /// <summary>
    /// Discards delayed mouse events and active touches. Called when the window loses the focus or is hidden, because SDL then does not
    /// report when the player releases the button or lifts a finger.
    /// </summary>
    public void Reset()
    {
        _debouncer.Reset();
        _activeFingers.Clear();
    }

    /// <summary>
    /// Checks whether SDL missed the release of the mouse button while the window was hidden. Called when the window is visible again.
    /// </summary>
    public unsafe void DetectMissedRelease()
    {
        var isPressedForSdl = IsLeftButtonPressed(SDL3.SDL_GetMouseState(null, null));
        var isReallyPressed = IsLeftButtonPressed(SDL3.SDL_GetGlobalMouseState(null, null));
        _hasMissedRelease = isPressedForSdl && !isReallyPressed;
    }

    /// <summary>Sends the engine the delayed mouse events that are due. Called each frame.</summary>
    /// <remarks>If SDL missed a release of the mouse button, it does not report the next press, so this method sends that press.</remarks>
    public unsafe void Update()
    {
        _debouncer.Update(SDL3.SDL_GetTicksNS());
        if (_hasMissedRelease && IsLeftButtonPressed(SDL3.SDL_GetGlobalMouseState(null, null)))
        {
            float x, y;
            SDL3.SDL_GetMouseState(&x, &y);
            SendUnreportedPress(x, y);
        }
    }

    private static bool IsLeftButtonPressed(SDL_MouseButtonFlags pressedButtons) =>
        (pressedButtons & SDL_MouseButtonFlags.SDL_BUTTON_LMASK) != 0;

    private static bool IsTouchpad(SDL_TouchID device) => SDL3.SDL_GetTouchDeviceType(device) is
        SDL_TouchDeviceType.SDL_TOUCH_DEVICE_INDIRECT_ABSOLUTE or SDL_TouchDeviceType.SDL_TOUCH_DEVICE_INDIRECT_RELATIVE;

    /// <summary>
    /// If SDL missed the previous release of the mouse button, sends the press that followed it, which SDL does not report.
    /// </summary>
    private void SendUnreportedPress(float x, float y)
    {
        if (_hasMissedRelease)
        {
            _hasMissedRelease = false;
            SendMouse(InputKind.PointerDown, x, y);
        }
    }

    // The player reacted to the frame before the last one, because that frame was on the screen when the event occurred.
    private void Send(InputEvent input) =>
        _debouncer.Handle(input with { VisibleFrame = Rendering.FrameNumber - 1 }, SDL3.SDL_GetTicksNS());

    private void SendMouse(InputKind kind, float x, float y) =>
        Send(new InputEvent(kind, MousePointer, window.Viewport.MouseToScreen(x, y)));

    private void HandleTouch(in SDL_TouchFingerEvent touch)
    {
        var position = window.FingerToScreen(touch.x, touch.y);
        if (touch.type == SDL_EventType.SDL_EVENT_FINGER_DOWN)
        {
            // Touchpads report fingers too, but not as positions on the screen.
            if (!IsTouchpad(touch.touchID))
            {
                Send(new InputEvent(InputKind.PointerDown, AssignPointerNumber(touch.fingerID), position));
            }

            return;
        }

        var fingerIndex = _activeFingers.IndexOf(touch.fingerID);
        if (fingerIndex < 0)
        {
            return;
        }

        var kind = touch.type switch
        {
            SDL_EventType.SDL_EVENT_FINGER_MOTION => InputKind.PointerMoved,
            SDL_EventType.SDL_EVENT_FINGER_UP => InputKind.PointerUp,
            _ => InputKind.PointerCanceled,
        };
        var pointer = FirstFingerPointer + fingerIndex;
        Send(new InputEvent(kind, pointer, position));
        if (kind != InputKind.PointerMoved)
        {
            // Another finger can use the pointer number now.
            _activeFingers[fingerIndex] = null;
        }
    }

    /// <summary>Assigns the lowest free pointer number to a new finger.</summary>
    private int AssignPointerNumber(SDL_FingerID finger)
    {
        var freeIndex = _activeFingers.IndexOf(null);
        if (freeIndex < 0)
        {
            freeIndex = _activeFingers.Count;
            _activeFingers.Add(null);
        }

        _activeFingers[freeIndex] = finger;
        return FirstFingerPointer + freeIndex;
    }
}
