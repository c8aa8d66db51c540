using Nexo;
using SDL;

namespace Orchado;

/// <summary>Knows what the keys of a system's keyboard mean.</summary>
internal static class Keyboard
{
    private const SDL_Keymod Control = SDL_Keymod.SDL_KMOD_CTRL;
    private const SDL_Keymod Alt = SDL_Keymod.SDL_KMOD_ALT;
    private const SDL_Keymod Command = SDL_Keymod.SDL_KMOD_GUI;

    /// <summary>None for a key that means nothing by itself, such as a letter: what it writes comes as text.</summary>
    public static KeyPress? Read(in SDL_KeyboardEvent pressed)
    {
        // Control together with Alt writes letters on many keyboards.
        var held = pressed.mod & (Control | Alt | Command);
        var (isCommand, byWord) = OperatingSystem.IsMacOS() ? ((held & Command) != 0, (held & Alt) != 0) : (IsOnly(held, Control), IsOnly(held, Control));
        var key = isCommand ? ShortcutOf(pressed.key) ?? KeyOf(pressed.key) : KeyOf(pressed.key);
        return key is { } known ? new KeyPress(known, (pressed.mod & SDL_Keymod.SDL_KMOD_SHIFT) != 0, byWord, pressed.repeat) : null;
    }

    /// <summary>The place of a character that the system counts in whole characters.</summary>
    public static int Place(string text, int character)
    {
        var place = 0;
        foreach (var rune in text.EnumerateRunes())
        {
            if (character-- <= 0)
            {
                break;
            }

            place += rune.Utf16SequenceLength;
        }

        return place;
    }

    private static bool IsOnly(SDL_Keymod held, SDL_Keymod kind) => held != 0 && (held & ~kind) == 0;

    private static Key? KeyOf(SDL_Keycode code) => code switch
    {
        SDL_Keycode.SDLK_ESCAPE or SDL_Keycode.SDLK_AC_BACK => Key.Back,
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
        SDL_Keycode.SDLK_F12 => Key.Developer,
        _ => null,
    };

    private static Key? ShortcutOf(SDL_Keycode code) => code switch
    {
        SDL_Keycode.SDLK_A => Key.SelectAll,
        SDL_Keycode.SDLK_C => Key.Copy,
        SDL_Keycode.SDLK_X => Key.Cut,
        SDL_Keycode.SDLK_V => Key.Paste,

        // What Home and End are elsewhere.
        SDL_Keycode.SDLK_LEFT when OperatingSystem.IsMacOS() => Key.Home,
        SDL_Keycode.SDLK_RIGHT when OperatingSystem.IsMacOS() => Key.End,
        _ => null,
    };
}
