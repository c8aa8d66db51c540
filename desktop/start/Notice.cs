using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>Tells the player why the program cannot go on: in a box on the screen, and always on the error output.</summary>
internal static unsafe class Notice
{
    public static void Show(string sentence)
    {
        Console.Error.WriteLine(sentence);
        try
        {
            SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, "Orchado", sentence, null);
        }
        catch (Exception e) when (e is DllNotFoundException or EntryPointNotFoundException or BadImageFormatException)
        {
            // The library that would show the box is what is missing; the error output has the sentence.
        }
    }
}
