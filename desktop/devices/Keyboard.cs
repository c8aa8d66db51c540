using Nexo;
using SDL;

namespace Orchado;

/// <summary>Converts SDL's keyboard events to the key presses of the engine.</summary>
internal static class Keyboard
{
    private const SDL_Keymod ControlModifier = SDL_Keymod.SDL_KMOD_CTRL;
    private const SDL_Keymod AltModifier = SDL_Keymod.SDL_KMOD_ALT;
    private const SDL_Keymod CommandModifier = SDL_Keymod.SDL_KMOD_GUI;

    /// <summary>
    /// Converts a keyboard event to a key press, or returns null for a key that only types a character. Typed text is reported by separate
    /// events.
    /// </summary>
    public static KeyPress? ToKeyPress(in SDL_KeyboardEvent keyEvent)
    {
        bool isShortcut, movesByWord;
        if (OperatingSystem.IsMacOS())
        {
            isShortcut = (keyEvent.mod & CommandModifier) != 0;
            movesByWord = (keyEvent.mod & AltModifier) != 0;
        }
        else
        {
            // Ctrl+Alt (AltGr) types characters on many keyboards, so it does not count as Ctrl.
            var modifiers = keyEvent.mod & (ControlModifier | AltModifier | CommandModifier);
            isShortcut = modifiers != 0 && (modifiers & ~ControlModifier) == 0;
            movesByWord = isShortcut;
        }

        var shortcut = isShortcut ? ToShortcut(keyEvent.key) : null;
        if ((shortcut ?? ToKey(keyEvent.key)) is not { } key)
        {
            return null;
        }

        var hasShift = (keyEvent.mod & SDL_Keymod.SDL_KMOD_SHIFT) != 0;
        return new KeyPress(key, hasShift, movesByWord, keyEvent.repeat);
    }

    /// <summary>Converts an index in Unicode code points to an index in UTF-16 characters.</summary>
    public static int ToUtf16Index(string text, int codePointIndex) =>
        text.EnumerateRunes().Take(codePointIndex).Sum(static rune => rune.Utf16SequenceLength);

    private static Key? ToKey(SDL_Keycode keyCode) => keyCode switch
    {
        SDL_Keycode.SDLK_ESCAPE or SDL_Keycode.SDLK_AC_BACK => Key.Escape,
        SDL_Keycode.SDLK_BACKSPACE => Key.Backspace,
        SDL_Keycode.SDLK_DELETE => Key.Delete,
        SDL_Keycode.SDLK_RETURN or SDL_Keycode.SDLK_KP_ENTER => Key.Enter,
        SDL_Keycode.SDLK_SPACE => Key.Space,
        SDL_Keycode.SDLK_TAB => Key.Tab,
        SDL_Keycode.SDLK_LEFT => Key.Left,
        SDL_Keycode.SDLK_RIGHT => Key.Right,
        SDL_Keycode.SDLK_UP => Key.Up,
        SDL_Keycode.SDLK_DOWN => Key.Down,
        SDL_Keycode.SDLK_PAGEUP => Key.PageUp,
        SDL_Keycode.SDLK_PAGEDOWN => Key.PageDown,
        SDL_Keycode.SDLK_HOME => Key.Home,
        SDL_Keycode.SDLK_END => Key.End,
        SDL_Keycode.SDLK_F12 => Key.DeveloperConsole,
        _ => null,
    };

    private static Key? ToShortcut(SDL_Keycode keyCode) => keyCode switch
    {
        SDL_Keycode.SDLK_A => Key.SelectAll,
        SDL_Keycode.SDLK_C => Key.Copy,
        SDL_Keycode.SDLK_X => Key.Cut,
        SDL_Keycode.SDLK_V => Key.Paste,

        // On macOS, Command with an arrow key does what Home and End do on other systems.
        SDL_Keycode.SDLK_LEFT when OperatingSystem.IsMacOS() => Key.Home,
        SDL_Keycode.SDLK_RIGHT when OperatingSystem.IsMacOS() => Key.End,
        _ => null,
    };
}
