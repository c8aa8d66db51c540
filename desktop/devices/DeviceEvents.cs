using System.Numerics;
using Nexo;
using SDL;

namespace Orchado;

/// <summary>Hands the events of mouse, fingers and keys over to the engine.</summary>
internal sealed class DeviceEvents(GameWindow window)
{
    private const int Mouse = 0;
    private readonly SteadyMouse _mouse = new();
    private readonly List<SDL_FingerID?> _fingers = [];

    /// <summary>
    /// Whether the mouse was released while the window was away. Some systems do not tell of that, so its button counts as pressed, and the next
    /// press as none.
    /// </summary>
    private bool _isPressHidden;

    /// <summary>Takes an event when it comes from a device.</summary>
    public void Take(in SDL_Event happened)
    {
        switch ((SDL_EventType)happened.type)
        {
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                Point(InputKind.PointerMoved, happened.motion.x, happened.motion.y);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE:
                Add(new InputEvent(InputKind.PointerLeft, Mouse));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when happened.button.Button == SDLButton.SDL_BUTTON_LEFT:
                Point(InputKind.PointerDown, happened.button.x, happened.button.y);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when happened.button.Button == SDLButton.SDL_BUTTON_LEFT:
                RevealPress(happened.button.x, happened.button.y);
                Point(InputKind.PointerUp, happened.button.x, happened.button.y);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                var turned = new Vector2(happened.wheel.x, happened.wheel.y);
                Add(new InputEvent(InputKind.Wheel, Mouse, window.Fit.MouseToScreen(happened.wheel.mouse_x, happened.wheel.mouse_y), turned));
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN when Keyboard.Read(happened.key) is { } key:
                Add(new InputEvent(InputKind.Key, Key: key));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT when happened.text.GetText() is { Length: > 0 } text:
                Add(new InputEvent(InputKind.Text, Text: text));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                var composed = happened.edit.GetText() ?? "";
                Add(new InputEvent(InputKind.Composition, Text: composed, Caret: Keyboard.Place(composed, happened.edit.start)));
                break;
            case >= SDL_EventType.SDL_EVENT_FINGER_DOWN and <= SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                Touch(happened.tfinger);
                break;
        }
    }

    /// <summary>The releases of what is pressed will not be seen.</summary>
    public void Forget()
    {
        _mouse.Forget();
        _fingers.Clear();
    }

    /// <summary>Called when the window comes back.</summary>
    public unsafe void Return() => _isPressHidden = IsPressed(SDL3.SDL_GetMouseState(null, null)) && !IsPressed(SDL3.SDL_GetGlobalMouseState(null, null));

    /// <summary>Looks for a press that no event tells of, and for what has waited; called each frame.</summary>
    public unsafe void Look()
    {
        _mouse.Look(SDL3.SDL_GetTicksNS());
        if (_isPressHidden && IsPressed(SDL3.SDL_GetGlobalMouseState(null, null)))
        {
            float x, y;
            SDL3.SDL_GetMouseState(&x, &y);
            RevealPress(x, y);
        }
    }

    private static bool IsPressed(SDL_MouseButtonFlags buttons) => (buttons & SDL_MouseButtonFlags.SDL_BUTTON_LMASK) != 0;

    private void RevealPress(float x, float y)
    {
        if (_isPressHidden)
        {
            _isPressHidden = false;
            Point(InputKind.PointerDown, x, y);
        }
    }

    /// <summary>What has come by now was done while the picture before the last one was seen, also when the last frame took long.</summary>
    private void Add(InputEvent input) => _mouse.Take(input with { Seen = Drawing.Number - 1 }, SDL3.SDL_GetTicksNS());

    private void Point(InputKind kind, float x, float y) => Add(new InputEvent(kind, Mouse, window.Fit.MouseToScreen(x, y)));

    private void Touch(in SDL_TouchFingerEvent touch)
    {
        var place = window.FingerToScreen(touch.x, touch.y);
        if (touch.type == SDL_EventType.SDL_EVENT_FINGER_DOWN)
        {
            // A touchpad reports fingers too, but they rest beside the screen, not on it.
            if (SDL3.SDL_GetTouchDeviceType(touch.touchID) is not (SDL_TouchDeviceType.SDL_TOUCH_DEVICE_INDIRECT_ABSOLUTE or SDL_TouchDeviceType.SDL_TOUCH_DEVICE_INDIRECT_RELATIVE))
            {
                Add(new InputEvent(InputKind.PointerDown, Begin(touch.fingerID), place));
            }

            return;
        }

        var finger = _fingers.IndexOf(touch.fingerID);
        if (finger < 0)
        {
            return;
        }

        var kind = touch.type switch
        {
            SDL_EventType.SDL_EVENT_FINGER_MOTION => InputKind.PointerMoved,
            SDL_EventType.SDL_EVENT_FINGER_UP => InputKind.PointerUp,
            _ => InputKind.PointerLost,
        };
        Add(new InputEvent(kind, finger + 1, place));
        if (kind != InputKind.PointerMoved)
        {
            _fingers[finger] = null;
        }
    }

    /// <summary>Gives a new finger the lowest free number, counted from 1.</summary>
    private int Begin(SDL_FingerID finger)
    {
        var free = _fingers.IndexOf(null);
        if (free < 0)
        {
            free = _fingers.Count;
            _fingers.Add(null);
        }

        _fingers[free] = finger;
        return free + 1;
    }
}
