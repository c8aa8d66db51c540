using System.Text;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>Tells the player why the program cannot go on: in a box on the screen, and always on the error output.</summary>
internal static unsafe class Notice
{
    private const int LongestLine = 72;

    public static void Show(string sentence)
    {
        try
        {
            Console.Error.WriteLine(sentence);
        }
        catch (IOException)
        {
            // Its disk is full; the box needs none.
        }

        if (EndSignals.HaveCome)
        {
            return;
        }

        try
        {
            SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, "Orchado", OperatingSystem.IsLinux() ? Wrapped(sentence) : sentence, null);
        }
        catch (Exception e) when (e is DllNotFoundException or EntryPointNotFoundException or BadImageFormatException)
        {
            // The library that would show the box is what is missing; the error output has the sentence.
        }
    }

    /// <summary>On Linux the box is as wide as its longest line. Other systems break the lines themselves.</summary>
    private static string Wrapped(string sentence)
    {
        var lines = new StringBuilder();
        var length = 0;
        foreach (var word in sentence.Split(' '))
        {
            if (length > 0 && length + word.Length >= LongestLine)
            {
                lines.Append('\n');
                length = 0;
            }
            else if (length > 0)
            {
                lines.Append(' ');
            }

            lines.Append(word);
            length += word.Length + 1;
        }

        return lines.ToString();
    }
}
